/*
 * Prepares memory and the module key before the window opens, then puts the shell on the native
 * stage and starts it.
 */
#include "ModuleKey.h"
#include "platform/app/Memory.h"
#include "platform/app/Window.h"
#include "shell/MainShell.h"

int main()
{
    prepareMemory();
    Module::trust(kModulePublicKey);
    // Declared outside the callback, so that the shell lives until runInWindow returns.
    Ref<MainShell> shell;
    return runInWindow({}, [&shell] {
        shell = make<MainShell>(MainShell::embeddedConfig());
        NativeLayer::instance().root().addChild(shell);
        shell->start();
    });
}
