/*
 * Carries out the action named by a settings button, then brings the three switches in line with
 * the real state. An action without a branch, such as the panel's "init", merely refreshes them.
 */
#include "game/view/panel/syssetting/CommandSysSetting.h"

#include "game/base/Shorthand.h"
#include "game/manager/SoundManager.h"
#include "game/pf/EX_LOCAL.h"
#include "game/pf/PlatformFactory.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/panel/syssetting/PanelSysSetting.h"

void CommandSysSetting::viewMessage(const String& action, const Value&)
{
    SoundManager& sounds = SoundManager::instance();
    if (action == "sound")
        sounds.setSound(!sounds.isSound());
    else if (action == "music")
        sounds.setMusic(!sounds.isMusic(), /*_toPlay*/ true);
    else if (action == "god")
        ModelFight::setShowGod(!ModelFight::SHOW_GOD);
    else if (action == "number")
        showPanel("PanelExchange");
    else if (const auto channel = PlatformFactory::instance().getExtension(); channel && action == "centre")
        channel->callUserCenter();

    // Reads the values back from their owners instead of assuming that the change took effect.
    if (const auto panel = view<PanelSysSetting>()) {
        panel->showSwitch("sound", sounds.isSound());
        panel->showSwitch("music", sounds.isMusic());
        panel->showSwitch("god", ModelFight::SHOW_GOD);
    }
}
