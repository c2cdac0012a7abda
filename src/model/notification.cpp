/*
 * Tells whether a push type is switched on, by the settings from replies; a type without a setting
 * is off.
 */
#include "model/notification.h"

#include "model/stateobject.h"

template NotificationProxy& stateObject<NotificationProxy>();

bool NotificationProxy::isOpen(int code) const {
    auto setting = notifications.find(code);
    return setting != notifications.end() && setting->second == 1;
}

static const ReplyKey settings(
    "messageNotification", [](const Value& settings) { proxy::notificationProxy.setData(settings); });
