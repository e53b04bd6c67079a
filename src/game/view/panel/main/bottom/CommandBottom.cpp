/*
 * Turns the bottom menu's taps into opened features, and the game's events into dots on its
 * entries. Taps arrive as MENU_CLICK or straight from the panel, and both end in viewMessage,
 * which checks the unlock before it opens anything. Dots arrive by tag id or are worked out here
 * for the heroes, and go through setTag to the entry. The dot of the menu's own button is a
 * separate step, refreshButton, since the panel derives it from the entries.
 */
#include "game/view/panel/main/bottom/CommandBottom.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/data/StageKey.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/bingo/ModelBingo.h"
#include "game/view/panel/chat/ChatSession.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/main/bottom/ItemMenu.h"
#include "game/view/panel/main/bottom/PanelBottom.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/task/ModelTask.h"

namespace {

constexpr int kPassChapterFirst = 30257;
constexpr std::string_view kHeroes = "10";

void openHeroes()
{
    announce(MainEvent::ROLE_UPDAELIST);
    showPanel("PanelRoleList");
}

void openDragons()
{
    const auto& dragons = model<ModelDragon>();
    if (dragons.dragonIsOpen()) {
        showPanel("PanelDragon");
        return;
    }
    // The first key in the opening order names the stage that unlocks dragons, and the toast tells
    // the player its chapter.
    const StageKey unlock = StageKey::parse(dragons.getDragonOpenOrder()[0]["unlock"].toText());
    const String chapter = gameModel().cfg_Battle[unlock.chapter]["name"].toText();
    // Only the part of the chapter's name before the first space is shown. Without a space, find
    // gives npos and substr keeps the whole name.
    toast(msg(kPassChapterFirst, { chapter.substr(0, chapter.find(' ')) }));
}

// The number is both the function whose unlock is checked and, as text, the action that
// viewMessage compares. An entry with an empty body still goes through the unlock check.
constexpr std::pair<int, void (*)()> kFeatures[] = {
    { 5, [] {} },
    { 10, openHeroes },
    { 11, [] { showPanel("PanelBag"); } },
    { 12, [] { showPanel("PanelTask"); } },
    { 13, openDragons },
    { 14, [] { showPanel("PanelHorcrux"); } },
    { 20, [] { showPanel("PanelPVP"); } },
    { 21, [] { showPanel("PanelBingo"); } },
    { 22, [] {} },
    { 23, [] { showPanel("PanelHellMain"); } },
    { 25, [] { showPanel("PanelGraveOre"); } },
    { 50, [] { ChatSession::instance().open(); } },
};

// Which entry the id of a dot lights.
constexpr std::pair<std::string_view, std::string_view> kTags[] = {
    { "10", kHeroes },
    { ModelTask::TAG_TASK, "12" },
    { "dragon_tag", "13" },
    { ModelBingo::BINGO, "21" },
    { ModelGraveOre::GRAVEORE_TAG, "25" },
};

// True when the player can improve the hero in at least one way: enough fragments, an equipment
// slot that can be made, a rank to gain, or a skill that has a tag.
bool canGrow(const Ref<AvatarData>& hero)
{
    const int needed = hero->getAvatarFragmentMax(false);
    const auto isMakeable = [](const Ref<EquipData>& slot) { return slot->state == EquipData::kCanBeMade; };
    // A negative maximum rules the fragments out; without that test a hero with 0 fragments would
    // pass against -1.
    return (needed >= 0 && hero->fragment >= needed) || std::ranges::any_of(hero->getEquips(), isMakeable)
        || hero->getRankUpIsOk() || model<ModelRole>().checkSkillTag(hero->id);
}

}

void CommandBottom::init()
{
    m_listeners.add(MainEvent::UPDATE_TAG, { this, &CommandBottom::tagChanged });
    m_listeners.add(MainEvent::UPDATE_MENU_TAG, { this, &CommandBottom::refreshButton });
    m_listeners.add(MainEvent::UPDATE_BAG, { this, &CommandBottom::refreshHeroTag });
    m_listeners.add(MainEvent::MENU_CLICK, { this, &CommandBottom::entryTapped });
    m_listeners.add(MainEvent::SHOW_BOTTOMMENU, { this, &CommandBottom::stateAsked });
    m_listeners.add(MainEvent::UPDATE_BOTTOM_CLOSE, { this, &CommandBottom::fold });
    m_listeners.add(MainEvent::UPDATE_VIEW_OPENCLOSE, { this, &CommandBottom::panelsChanged });
    m_listeners.add(MainEvent::UPDATE_LVUP, { this, &CommandBottom::levelRose });
}

// PanelBottom asks this when it makes the chat's button, and panelsChanged asks again whenever
// views open or close. One failed condition hides the button.
bool CommandBottom::isChatShown()
{
    const ViewManager& views = ViewManager::instance();
    return systemConstant("chat")["open_status"].toInt() > 0 && views.getLastPanel().empty()
        && !views.isLoginMain() && !model<ModelFight>().isFight;
}

void CommandBottom::viewMessage(const String& action, const Value&)
{
    if (action == "init") {
        checkAllTags();
        return;
    }
    for (const auto& [function, open] : kFeatures) {
        // The second argument makes getUnlock tell the player about a locked function, so a tap on
        // one is answered though nothing opens.
        if (action == std::to_string(function) && userModel().getUnlock(function, true))
            open();
    }
}

void CommandBottom::checkAllTags()
{
    refreshHeroTag({});
    model<ModelTask>().checkAllTag();
    model<ModelDragon>().checkTag();
    model<ModelBingo>().checkTag();
    model<ModelGraveOre>().checkTag();
    // Comes last because the menu's button sums up the dots of the entries.
    refreshButton({});
}

void CommandBottom::setTag(std::string_view entry, bool isShown)
{
    // An entry that is switched off is not built, so getMenu gives null and its dot is dropped.
    if (const auto item = view<PanelBottom>()->getMenu(entry))
        item->setTag(isShown);
}

void CommandBottom::tagChanged(const Value& data)
{
    const String id = data["id"].toText();
    // Ids that are not in the table are ignored. Only the entry changes here; the menu's button
    // waits for UPDATE_MENU_TAG.
    for (const auto& [tag, entry] : kTags) {
        if (id == tag)
            setTag(entry, data["tag"].toBool());
    }
}

void CommandBottom::refreshButton(const Value&) { view<PanelBottom>()->updateEnterTag(); }

void CommandBottom::refreshHeroTag(const Value&)
{
    const ModelUser& user = userModel();
    // A non-empty result of getAvatarLock lights the dot by itself; the heroes are gone through
    // only when it is empty.
    setTag(kHeroes,
        !user.getAvatarLock(true, true, "lock").empty() || std::ranges::any_of(user.getAvatars(), canGrow));
}

void CommandBottom::entryTapped(const Value& data) { viewMessage(data["id"].toText(), {}); }

// The panel treats a value other than kUnfold as a wish to fold.
void CommandBottom::stateAsked(const Value& data) { view<PanelBottom>()->showEffect(data["tag"].toInt()); }

void CommandBottom::fold(const Value&) { view<PanelBottom>()->showEffect(PanelBottom::kFold); }

void CommandBottom::panelsChanged(const Value&) { view<PanelBottom>()->setChatVisible(isChatShown()); }

// A new level may unlock the chat. Once its button exists, the call does nothing.
void CommandBottom::levelRose(const Value&) { view<PanelBottom>()->checkChat(); }
