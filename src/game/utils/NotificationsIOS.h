#pragma once

#include "platform/native/HostService.h"

// Push messages, where the system offers them as the service "notifications". Its events "token" and
// "notification" are raised here as EventUtils, its "status" as it comes.
class NotificationsIOS final : public EventTarget {
public:
    static constexpr std::string_view EVENT_TOKEN = "event_token";
    static constexpr std::string_view EVENT_NOTIFICATION = "event_notification";

    static NotificationsIOS& getInstance();

    void init(bool debug);
    void subFun(); // Only if the system lists a style that it supports.
    void unSubFun();
    void traceFun(std::string_view text) const; // In debug builds only.

private:
    void tokenCame(Event& event);
    void notificationCame(Event& event);
    void statusCame(Event& event);

    Ref<HostService> m_notifier;
    Value m_options;
    bool m_isDebug = false;
};
