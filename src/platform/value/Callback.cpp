/*
 * Makes identities from a number counting up from 1, so none equals a default one.
 */
#include "platform/value/Callback.h"

CallbackIdentity CallbackIdentity::unique()
{
    static std::uintptr_t next = 0;
    CallbackIdentity identity;
    identity.method[1] = ++next;
    return identity;
}
