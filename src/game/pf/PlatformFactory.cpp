#include "game/pf/PlatformFactory.h"

#include "game/manager/ModelManager.h"
#include "game/view/layer/game/ModelGame.h"

PlatformFactory& PlatformFactory::instance()
{
    static PlatformFactory factory;
    return factory;
}

Value PlatformFactory::getConfig()
{
    if (m_adapter)
        return m_config;
    const String& channel = ModelManager::instance().getModel<ModelGame>()->pf;
    const auto factory = m_factories.find(channel);
    if (factory == m_factories.end())
        return {};
    m_adapter = factory->second();
    m_config = m_adapter->getConfig(channel);
    return m_config;
}

Ref<EX_LOCAL> PlatformFactory::getExtension()
{
    getConfig();
    return m_adapter;
}

void PlatformFactory::clear()
{
    m_adapter = nullptr;
    m_config = {};
}
