#include "game/manager/ViewManager.h"

ViewManager& ViewManager::instance()
{
    static ViewManager manager;
    return manager;
}

void ViewManager::showAlert(const String& title, const String& content, const Value& buttons,
    const Value& fun, bool isSys, int lineMax)
{
    m_alerts.clear();
    m_alerts.push_back({ title, content, buttons, fun, isSys, lineMax });
}
