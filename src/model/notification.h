// Which push notifications the player wants.
#pragma once
#include "model/state.h"

class NotificationProxy : public Owner {
public:
    void setData(const Value& settings) { fill(notifications, settings); }
    bool isOpen(int code) const;

private:
    std::map<int, int> notifications;  // by type: 1 on
};

namespace proxy {
inline NotificationProxy& notificationProxy = stateObject<NotificationProxy>();
}
