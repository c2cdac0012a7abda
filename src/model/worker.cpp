/*
 * Tracks the builders by id and tells which of them is free. Replies bring either the whole set or
 * one worker, and both go through store. Idleness isn't stored but follows from comparing
 * workEndTime with the clock.
 */
#include "model/worker.h"

#include "model/building.h"
#include "model/stateobject.h"
#include "model/system.h"

template WorkerProxy& stateObject<WorkerProxy>();

using proxy::workerProxy;

static const ReplyKey keys[] = {
    {"workers", [](const Value& workers) { workerProxy.setData(workers); }},
    {"worker", [](const Value& worker) { workerProxy.setWorker(worker); }},
};

using proxy::now;

void WorkerProxy::store(const Value& record) {
    // An id not seen before gets a new entry here, as with a first hire.
    Worker& worker = workers[int(record["id"].num())];
    fill(worker, record);
}

int64_t Worker::startTime() const {
    auto* building = proxy::buildingProxy.getBuildingById(buildingId);
    if (!building) return 0;
    // Demolition and upgrade keep separate start times on the building, so its state decides which
    // one applies.
    return building->isTornDown() ? building->beginDestroyTime : building->beginUpgradeTime;
}

void WorkerProxy::setData(const Value& records) {
    // An empty value leaves the known workers alone; otherwise the set is replaced, so those not
    // listed are gone.
    if (!records) return;
    workers.clear();
    for (auto [id, record] : records.members()) store(record);
}

void WorkerProxy::setWorker(const Value& record) {
    if (!record) return;
    store(record);
}

void WorkerProxy::setEnd(int64_t buildingId, const Value& milliseconds) {
    for (auto& [id, worker] : workers)
        if (worker.buildingId == buildingId) fill(worker.workEndTime, milliseconds);
}

const Worker* WorkerProxy::find(int id) const {
    auto found = workers.find(id);
    return found == workers.end() ? nullptr : &found->second;
}

const Worker* WorkerProxy::getShortestWorker() const {
    const Worker* first = nullptr;
    // The lowest id is the starting choice whatever its exceedTime; a later worker replaces it
    // only if he is free sooner and still hired.
    for (auto& [id, worker] : workers)
        if (!first || (worker.workEndTime < first->workEndTime && worker.exceedTime > now())) first = &worker;
    return first;
}

bool WorkerProxy::hasIdleWorker() const {
    return std::any_of(workers.begin(), workers.end(),
        [](auto& each) { return each.second.workEndTime <= now() && each.second.exceedTime > now(); });
}
