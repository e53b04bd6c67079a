#include "tests/journeys/PlayingJourney.h"

#include "game/base/PanelBase.h"
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/data/RankConfig.h"
#include "game/data/SkillData.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/GuideBattle.h"
#include "game/view/panel/main/bottom/PanelBottom.h"
#include "game/view/panel/main/center/ItemRole.h"
#include "game/view/panel/main/center/RoleScene.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/task/ModelTask.h"

namespace {

constexpr int kNormalTab = 20109, kEliteTab = 20110, kMainTab = 20042, kDailyTab = 20043;
constexpr int kEquipTab = 20056, kSkillTab = 20055, kLevelTab = 20190;
constexpr int kMostTries = 20; // Of whatever is repeated until it works.
constexpr int kUltimateReady = 2;
constexpr double kOpeningSeconds = 0.5;
constexpr double kStride = 20;

// A tap anywhere on them closes them.
constexpr const char* kNotices[] { "PanelRoleLvUp", "PanelVipLevelUp", "PanelRandomShopAlert",
    "PanelOpenAwardAvatar", "PanelRoleStarUp", "PanelRoleRankUp" };
constexpr const char* kOils[] { "I4004", "I4003", "I4002", "I4001" };

Point middleOf(const Rect& box) { return { box.x + box.width / 2, box.y + box.height / 2 }; }

// The gate has no place in the table: it stands in the middle.
double siteOf(int building)
{
    const Value x = systemConstant("build")[building][7];
    return x ? x.toNumber() : gameModel().sceneWidth / 2;
}

AvatarData& hero() { return *model<ModelRole>().select; }

bool holds(const Value& items)
{
    for (const auto& [id, count] : items.entries())
        if (userModel().getItemCountById(id.toText()) < count.toInt())
            return false;
    return true;
}

int slotsThatAre(const AvatarData& hero, int state)
{
    return static_cast<int>(std::ranges::count(hero.getEquips("role"), state, &EquipData::state));
}

bool canRankUp(const AvatarData& hero)
{
    const auto rank = hero.getRank();
    return slotsThatAre(hero, EquipData::kWorn) == hero.getEquipCountMax() && hero.lv >= rank->lv
        && userModel().gold >= rank->gold && holds(rank->need);
}

}

// Getting about

bool PlayingJourney::shows(std::string_view panel) { return ViewManager::instance().exisit(panel); }

void PlayingJourney::confirm()
{
    app.run(kOpeningSeconds);
    tap(kConfirm);
}

bool PlayingJourney::closeNotice()
{
    if (std::ranges::any_of(kNotices, shows)) {
        app.tap(Point { 320, app.system.windowSize.y / 2 });
        app.run(kOpeningSeconds);
    } else if (shows("PanelReward") || shows("PanelSignInfo") || shows("panelGetReward")) {
        std::ignore = app.tapText(text(kConfirm)); // It may still be coming in.
        app.run(kOpeningSeconds);
    } else {
        return false;
    }
    return true;
}

void PlayingJourney::settle()
{
    for (int tries = 0; tries < 3 * kMostTries && !HasFailure(); ++tries) {
        if (!step().empty())
            EXPECT_TRUE(followToEnd());
        else if (!gameModel().waiting.empty() || isBlocked())
            app.run(kOpeningSeconds);
        else if (!closeNotice())
            return;
    }
    if (!HasFailure())
        ADD_FAILURE() << "Something stays in the way.";
}

void PlayingJourney::leaveScreen()
{
    ViewManager& views = ViewManager::instance();
    const Ref<PanelBase> panel = views.checkExisit(views.getLastPanel());
    const auto tapIfThere = [this](Node* node) { return node && app.tap(*node); };
    if (!(panel && tapIfThere(panel->_close.get())) && !tapIfThere(app.findName("back"))
        && !tapIfThere(app.findName("close")))
        app.tap(Point { 53, app.system.windowSize.y - 57 }); // The home button, or beside a pop-up.
    app.run(0.7);
}

void PlayingJourney::goHome()
{
    for (int tries = 0; tries < kMostTries && !HasFailure(); ++tries) {
        settle();
        if (ViewManager::instance().checkScene())
            leaveScreen();
        else if (app.findAll<PanelBottom>().at(0)->isShow())
            tapName("menu");
        else
            return;
    }
    if (!HasFailure())
        ADD_FAILURE() << "No way home from " << ViewManager::instance().getLastPanel();
}

void PlayingJourney::openFromMenu(std::string_view entry)
{
    do { // A feature's tutorial may take over when the menu unfolds.
        goHome();
        tapName("menu");
    } while (!step().empty() && !HasFailure());
    app.run(0.3);
    tapName(entry);
    app.run(kOpeningSeconds);
    settle();
}

void PlayingJourney::enterBuilding(int id)
{
    goHome();
    const String name = "building_" + std::to_string(id);
    for (int taps = 0; taps < kMostTries && !HasFailure(); ++taps) {
        Node* const building = app.findName(name); // Those far off are not built.
        const Rect box = building ? building->bounds(building->stage()) : Rect();
        for (Point point { middleOf(box).x, box.y + kStride }; point.y < box.bottom(); point.y += kStride) {
            if (point.x > 0 && point.x < 640 && building->topmost().hit(point) == building) {
                app.tap(point); // Between the people who walk before it.
                app.run(1);
                return settle();
            }
        }
        // Towards it, along the square's lower edge.
        const Ref<RoleScene> scene = app.findAll<RoleScene>().at(0);
        const bool isLeft = building ? middleOf(box).x < 320 : siteOf(id) < scene->avatar().x();
        app.tap({ isLeft ? 90.0 : 550.0, scene->toGlobal({ 0, 150 }).y });
        app.run(0.2);
        app.runUntil([&] { return !scene->avatar().target; });
        goHome();
    }
    ADD_FAILURE() << "No way to " << name;
}

void PlayingJourney::tapInList(const String& name)
{
    const auto lists = app.findAll<ScrollContainer>();
    ASSERT_FALSE(lists.empty()) << name;
    const auto list = lists.back();
    const Point middle = list->toGlobal({ list->width() / 2, list->height() / 2 });
    for (const double way : { -120, 120 }) {
        for (int drags = 0; drags < kMostTries; ++drags) {
            if (app.findName(name) && app.tapName(name))
                return app.run(0.6);
            const double before = list->scrollY();
            app.drag(middle, { middle.x, middle.y + way }, 15);
            app.run(1);
            if (list->scrollY() == before)
                break;
        }
    }
    ADD_FAILURE() << name << " is not in the list.";
}

// Battles

void PlayingJourney::useSkills()
{
    const CommandFight* const battle = CommandFight::instance;
    if (!battle || !battle->canTouchDrag() || !step().empty())
        return;
    const auto tapUnit = [this](const Warrior& unit) {
        if (const auto body = GuideBattle::bodyOf(unit.id(), unit.team))
            app.tap(middleOf(*body));
    };
    for (const Ref<Warrior>& unit : battle->team1List)
        if (unit->hp > 0 && unit->mpWarnType == kUltimateReady)
            return tapUnit(*unit);
    for (const Ref<Warrior>& unit : battle->team2List)
        if (unit->canRage())
            return tapUnit(*unit);
    for (const String& dragon : gameModel().cfg_Dragon.keys())
        if (Node* const button = app.findName(dragon); button && app.tap(*button))
            return;
}

bool PlayingJourney::fight()
{
    if (!waitForFight()) {
        ADD_FAILURE() << "The battle does not begin.";
        return false;
    }
    const Ref<CommandFight> battle(CommandFight::instance);
    bool isWon = false;
    EXPECT_TRUE(followUntil([&] {
        isWon |= battle->winner == 1;
        useSkills();
        return shows("PanelFightEnd");
    }));
    ++battles;
    defeats += !isWon;
    EXPECT_TRUE(followUntil([this] { return !closeNotice() && !shows("PanelFightEnd"); }));
    app.run(1);
    settle();
    return isWon;
}

void PlayingJourney::fillSeats()
{
    ASSERT_TRUE(app.runUntil([] { return shows("PanelEmbattle"); }));
    app.run(kOpeningSeconds);
    for (const auto& own : userModel().getAvatars()) {
        for (const auto& tile : app.findAll<ItemIcon>()) {
            const auto listed = tile->data().as<AvatarData>();
            if (listed && listed->id == own->id && tile->owner() && !app.findName("seat " + own->id)
                && app.tap(*tile))
                app.run(0.6);
        }
    }
}

bool PlayingJourney::fightFromFormation()
{
    fillSeats();
    tapName("enter");
    if (!ViewManager::instance().alerts().empty()) // Seats are empty.
        confirm();
    return fight();
}

void PlayingJourney::openStage(const String& id, int mode)
{
    ModelPVE& campaign = model<ModelPVE>();
    String chapter;
    for (const auto& [key, row] : gameModel().cfg_Battle.entries())
        if (row["combat"].holds(id))
            chapter = key.toText();
    if (!shows("PanelPVECombat") || campaign.battleId != chapter || campaign.type != mode) {
        if (!shows("PanelPVE"))
            enterBuilding(1);
        app.run(2);
        if (campaign.type != mode)
            tap(mode == ModelPVE::NORMAL ? kNormalTab : kEliteTab);
        for (int drags = 0; !app.tapName(chapter); ++drags) {
            ASSERT_TRUE(drags < kMostTries && app.findName(chapter)) << chapter;
            const double way = app.findName(chapter)->toGlobal({}).x < 320 ? 200 : -200;
            app.drag({ 320, 760 }, { 320 + way, 760 }, 15);
            app.run(1);
        }
        app.run(1);
        settle();
    }
    ASSERT_TRUE(app.runUntil([&] { return !campaign.isAnimating(); }));
    if (campaign.combatId != id) {
        tapName(id);
        app.run(kOpeningSeconds);
    }
    ASSERT_EQ(campaign.combatId, id);
}

// Growing

void PlayingJourney::claimOnTab(
    int tab, const std::function<Value()>& rows, bool (*isClaimable)(const Value& row))
{
    tap(tab);
    app.run(1);
    for (int index = 0; index < rows().size() && !HasFailure(); ++index) {
        if (const Value row = rows()[index]; isClaimable(row)) {
            tapInList(row["type"].toText());
            ASSERT_TRUE(shows("PanelReward")) << row["type"].toText();
            settle();
            index = -1;
        }
    }
}

void PlayingJourney::claimQuests()
{
    const ModelTask& quests = model<ModelTask>();
    if (!quests.checkTaskIsComplete() && !quests.checkEverytaskIsComplete())
        return;
    openFromMenu("menu_12");
    if (quests.checkEverytaskIsComplete())
        claimOnTab(
            kDailyTab, [&] { return quests.everytask; }, ModelTask::isDailyRowClaimable);
    if (quests.checkTaskIsComplete())
        claimOnTab(
            kMainTab, [&] { return quests.task; },
            [](const Value& row) { return model<ModelTask>().getTaskIsComplete(row["type"].toText()); });
}

void PlayingJourney::choose(int tab)
{
    tap(tab);
    app.run(kOpeningSeconds);
}

void PlayingJourney::feed()
{
    bool isOnTab = false;
    for (const String oil : kOils) {
        while (hero().lv < hero().getLvMax() && userModel().getItemCountById(oil) > 0 && !HasFailure()) {
            if (!std::exchange(isOnTab, true))
                choose(kLevelTab);
            tapInList("use" + oil);
        }
    }
    if (isOnTab)
        choose(kEquipTab);
}

void PlayingJourney::equip()
{
    while (!HasFailure()) {
        if (slotsThatAre(hero(), EquipData::kCanBeMade) > 0) {
            tapName("equipAll");
        } else if (canRankUp(hero())) {
            tapName("equipAll");
            confirm();
            ASSERT_TRUE(app.runUntil([] { return shows("PanelRoleRankUp"); }));
            settle();
        } else {
            return;
        }
    }
}

void PlayingJourney::addStar()
{
    const int need = hero().getAvatarFragmentMax();
    const String fragment = gameModel().cfg_Avatar[hero().id]["starNeed"].toText();
    if (need < 0 || userModel().getItemCountById(fragment) < need || userModel().gold < hero().getUpPrice())
        return;
    tapName("starBar");
    confirm();
    ASSERT_TRUE(app.runUntil([] { return shows("PanelRoleStarUp"); }));
    settle();
}

// The ultimate, a few levels at a time, so that points and gold last for the others.
void PlayingJourney::teach()
{
    constexpr int kLevelsAtOnce = 4, kSavings = 10'000;
    const auto canRaise = [] {
        const Ref<SkillData> ultimate = hero().getSkills().at(0);
        return userModel().avatars[hero().id]["skills"][0].toInt() < hero().lv
            && userModel().getSkillPoints() > 0 && userModel().gold >= kSavings + ultimate->getUpCost();
    };
    if (!canRaise())
        return;
    choose(kSkillTab);
    for (int levels = 0; levels < kLevelsAtOnce && canRaise(); ++levels)
        tapName("raise0");
    choose(kEquipTab);
}

void PlayingJourney::growTeam()
{
    constexpr int kSeats = 5;
    openFromMenu("menu_10");
    tapInList("hero" + userModel().leader);
    for (int seat = 0; seat < std::min(kSeats, userModel().avatars.size()) && !HasFailure(); ++seat) {
        app.run(kOpeningSeconds);
        feed();
        equip();
        addStar();
        teach();
        tapName("next");
    }
}
