/*
 * Passes the events of the host's notification service on to the listeners of one shared object.
 * init has to run first: it looks up the service and builds the options that subFun sends. Without
 * a service, subscribing and unsubscribing do nothing.
 */
#include "game/utils/NotificationsIOS.h"

#include "game/utils/EventUtils.h"
#include "platform/app/Log.h"

NotificationsIOS& NotificationsIOS::getInstance()
{
    static const Ref<NotificationsIOS> instance = make<NotificationsIOS>();
    return *instance;
}

void NotificationsIOS::init(bool debug)
{
    m_isDebug = debug;
    m_options = Value::record({ { "styles", Value::list({ "alert", "badge", "sound" }) } });
    m_notifier = HostService::find("notifications");
    // Leaves m_notifier null, which subFun and unSubFun test before they call.
    if (!m_notifier)
        return;
    m_notifier->on("token", this, &NotificationsIOS::tokenCame);
    m_notifier->on("notification", this, &NotificationsIOS::notificationCame);
    m_notifier->on("status", this, &NotificationsIOS::statusCame);
}

void NotificationsIOS::subFun()
{
    if (m_notifier && !m_notifier->constant("supportedStyles").isEmpty())
        m_notifier->call("subscribe", m_options);
}

void NotificationsIOS::unSubFun()
{
    if (m_notifier)
        m_notifier->call("unsubscribe");
}

void NotificationsIOS::traceFun(std::string_view text) const
{
    if (m_isDebug)
        logLine("notifications", text);
}

void NotificationsIOS::tokenCame(Event& event)
{
    traceFun("token");
    EventUtils token(EVENT_TOKEN, false, false, event.data);
    raise(token);
}

void NotificationsIOS::notificationCame(Event& event)
{
    traceFun("notification");
    EventUtils notification(EVENT_NOTIFICATION, false, false, event.data);
    raise(notification);
}

// Keeps the event's own type, while the other two handlers raise theirs under the constants of
// this class.
void NotificationsIOS::statusCame(Event& event) { raise(event.type, event.data); }
