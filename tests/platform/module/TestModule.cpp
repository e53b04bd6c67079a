/*
 * Logs a line while its statics are initialised, and reports its entries by pushing a running
 * count onto the first argument.
 */
#include "platform/app/Log.h"
#include "platform/file/ModuleExport.h"

// What ModuleTest opens.
namespace {

[[maybe_unused]] const bool g_hasBegun = (logLine("test module", "begins"), true);

void enter(std::span<const Value> arguments)
{
    static int calls = 0;
    arguments[0].push(++calls);
}

}

LANTERNWARD_MODULE(enter)
