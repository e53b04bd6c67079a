#pragma once

#include "platform/file/InterfaceNumber.h" // Made by the build.
#include "platform/file/Module.h"

// Stands once in a module's sources. The text is read before any of the module's code may run.
#define LANTERNWARD_MODULE(ENTRY)                                                                            \
    extern "C" __attribute__((visibility("default"))) const char lanternwardInterface[]                      \
        = LANTERNWARD_INTERFACE_MARK LANTERNWARD_INTERFACE_NUMBER;                                           \
    extern "C" __attribute__((visibility("default"))) ModuleExport lanternwardModule()                       \
    {                                                                                                        \
        return { LANTERNWARD_INTERFACE_NUMBER_VALUE, ENTRY };                                                \
    }
