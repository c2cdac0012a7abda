// The builders: the one whom every player has, and one hired for gold.
#pragma once
#include "model/state.h"

struct Worker {
    int id = 0;  // 1 normal, 2 gold
    int64_t buildingId = 0;
    int buildingCode = 0;
    JobTime workEndTime, exceedTime;  // exceedTime: the end of his hire
    FIELDS(id, buildingId, buildingCode, workEndTime, exceedTime)

    int64_t startTime() const;  // of his job
};

class WorkerProxy : public Owner {
public:
    void setData(const Value& workers);
    void setWorker(const Value& record);
    void setEnd(int64_t buildingId, const Value& milliseconds);  // of the work there
    void finishWork(int64_t buildingId) { setEnd(buildingId, 0); }

    const Worker* getNormalWorker() const { return find(1); }
    const Worker* getGoldWorker() const { return find(2); }  // nullptr before the first hire
    const Worker* getShortestWorker() const;                 // who is free first
    bool hasIdleWorker() const;

private:
    const Worker* find(int id) const;
    void store(const Value& record);

    std::map<int, Worker> workers;
};

namespace proxy {
inline WorkerProxy& workerProxy = stateObject<WorkerProxy>();
}
