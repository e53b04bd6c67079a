#include "game/manager/ViewManager.h"

ViewManager& ViewManager::instance()
{
    static ViewManager manager;
    return manager;
}

void ViewManager::showAlert(const String& title, const String& content, const Value& btns,
    const Value& fun, bool isSys, int)
{
    m_alerts.clear();
    m_alerts.push_back({ nullptr, title, content, btns, fun, isSys });
}
