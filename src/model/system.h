// The server's clock, and how times are written.
#pragma once
#include "engine/timer.h"
#include "model/state.h"

class SystemProxy : public Owner {
public:
    void start();  // runs on the device's time until a reply tells the server's
    void setServerTime(int64_t seconds);
    void hear(double said, double travelled);  // in a reply that took so many seconds
    int64_t getServerTime() const { return serverTime; }

    static std::string formatDate(int64_t time);   // 2024-05-31 18:30:00, local time
    static std::string formatDate2(int64_t time);  // 2024.05.31
    static std::string formatDates(int64_t begin, int64_t end);
    static std::string ago(int64_t time);  // 3 h ago, a begun minute counts; nothing for what is still to come

private:
    void follow();

    int64_t serverTime = 0;  // seconds; 0: not known yet
    Timer clock;
};

namespace proxy {
inline SystemProxy& systemProxy = stateObject<SystemProxy>();
inline int64_t now() { return systemProxy.getServerTime(); }
}  // namespace proxy
