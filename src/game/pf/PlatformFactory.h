#pragma once

#include "game/pf/EX_LOCAL.h"

#include <map>

// Gives the adapter of the build's channel, one for the run. Adapters sign up in their own .cpp:
//   static const bool isRegistered = registerChannel<EX_QZ88>("qz88");
class PlatformFactory {
public:
    static PlatformFactory& instance();

    // Both are none for a channel without an adapter.
    Value getConfig(); // What the configuration request sends.
    Ref<EX_LOCAL> getExtension();

    using Factory = Ref<EX_LOCAL> (*)();
    void add(std::string_view channel, Factory factory) { m_factories[String(channel)] = factory; }
    void clear(); // Between tests.

private:
    std::map<String, Factory, std::less<>> m_factories;
    Ref<EX_LOCAL> m_adapter;
    Value m_config;
};

template <class Adapter> bool registerChannel(std::string_view channel)
{
    PlatformFactory::instance().add(channel, [] { return Ref<EX_LOCAL>(make<Adapter>()); });
    return true;
}
