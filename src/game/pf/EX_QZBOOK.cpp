#include "game/pf/EX_QZBOOK.h"

#include "game/pf/PlatformFactory.h"
#include "platform/value/ClassRegistry.h"

namespace {

const bool kIsRegistered = registerClass<EX_QZBOOK>("EX_QZBOOK");

}

EX_QZBOOK::EX_QZBOOK()
    : EX_QZ88(PlatformFactory::PF_QZBOOK)
{
}
