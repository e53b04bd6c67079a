#include "game/pf/EX_VRASKIOS.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_VRASKIOS>("EX_VRASKIOS");

}

EX_VRASKIOS::EX_VRASKIOS()
    : EX_IOS(PlatformFactory::PF_VRASKIOS)
{
}
