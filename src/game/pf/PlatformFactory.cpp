#include "game/pf/PlatformFactory.h"

#include "game/base/Shorthand.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/value/ClassRegistry.h"

namespace {

using Factory = PlatformFactory;

constexpr std::pair<std::string_view, std::string_view> kAdapters[] = {
    { Factory::PF_LOCAL, "EX_LOCAL" },
    { Factory::PF_IOS, "EX_IOS" },
    { Factory::PF_VRASKIOS, "EX_VRASKIOS" },
    { Factory::PF_PELLAN, "EX_PELLAN" },
    { Factory::PF_MORVANE, "EX_MORVANE" },
    { Factory::PF_DESKARO, "EX_DESKARO" },
    { Factory::PF_FENTRILO, "EX_FENTRILO" },
    { Factory::PF_OSKEL, "EX_OSKEL" },
    { Factory::PF_TIRMAN, "EX_TIRMAN" },
    { Factory::PF_RAVESH, "EX_RAVESH" },
    { Factory::PF_GOLVAR, "EX_GOLVAR" },
    { Factory::PF_QZNIMBRA, "EX_NIMBRA" },
    { Factory::PF_HASKIN, "EX_HASKIN" },
    { Factory::PF_QZULVEN, "EX_ULVEN" },
    { Factory::PF_QUENBY, "EX_QUENBY" },
    { Factory::PF_KVD, "EX_KVD" },
    { Factory::PF_SORVELX, "EX_SORVELL" },
    { Factory::PF_QZPX, "EX_PRAXEL" },
    { Factory::PF_TBN, "EX_TBN" },
    { Factory::PF_ZOLVE, "EX_ZOLVE" },
    { Factory::PF_VELTA, "EX_VELTA" },
    { Factory::PF_BRAMMEL, "EX_BRAMMEL" },
    { Factory::PF_TESSIN, "EX_TESSIN" },
    { Factory::PF_MIRROK, "EX_MIRROK" },
    { Factory::PF_QZ88, "EX_QZ88" },
    { Factory::PF_QZBOOK, "EX_QZBOOK" },
};

Ref<EX_LOCAL> makeAdapter(std::string_view channel)
{
    const auto adapter
        = std::ranges::find(kAdapters, channel, &std::pair<std::string_view, std::string_view>::first);
    return adapter == std::end(kAdapters) ? nullptr
                                          : ClassRegistry::instance().create<EX_LOCAL>(adapter->second);
}

}

PlatformFactory& PlatformFactory::instance()
{
    static PlatformFactory instance;
    return instance;
}

Value PlatformFactory::getConfig()
{
    const ModelGame* const game = findModel<ModelGame>();
    if (!m_extension && game) {
        m_extension = makeAdapter(game->pf);
        if (m_extension)
            m_config = m_extension->getConfig();
    }
    return m_config;
}

EX_LOCAL* PlatformFactory::getExtension()
{
    getConfig();
    return m_extension.get();
}

bool PlatformFactory::isStoreOfIos()
{
    const String& channel = gameModel().pf;
    return channel == PF_IOS || channel == PF_VRASKIOS;
}

void PlatformFactory::clear()
{
    m_extension = nullptr;
    m_config = {};
}
