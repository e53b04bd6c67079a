/*
 * Makes Main::enter() the module's entry through the export macro.
 */
#include "game/Main.h"
#include "platform/file/ModuleExport.h"

LANTERNWARD_MODULE(&Main::enter)
