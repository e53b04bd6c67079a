/*
 * Takes a battle from the request that starts it to the return to the city. START_FIGHT or
 * START_FIGHT_SERVER sends the request of the current mode, whose row in kModes is found by
 * m_pve->type, and battleReplies() leads the reply to a handler that fills m_fight and calls
 * startFight(). From there preload() and showFight() bring up the battle screen. CLOSE_FIGHT sends
 * the result, and a second handler takes the settlement into the models and opens the next screen;
 * closeFight() at last removes the battle and puts the city back. Handlers compare old values with
 * new ones, so the order in which they read and overwrite the models matters.
 */
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/SkeletonManager.h"
#include "game/manager/SoundManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Amount.h"
#include "game/view/layer/barrage/BarrageLayer.h"
#include "game/view/layer/effect/EffectLayer.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/fight/PanelFight.h"
#include "game/view/layer/game/CommandGame.h"
#include "game/view/layer/game/Game.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/GuideLayer.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/layer/ui/UiLayer.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/shop/ModelRandomShop.h"
#include "game/view/panel/task/ModelTask.h"
#include "platform/native/NativeLayer.h"
#include "platform/skeleton/Skeleton.h"
#include "shell/ConfigSys.h"

// The city is taken down for a battle and built again after it; the way back through the panels stays
// meanwhile.
namespace {

constexpr int kRivalsChangedText = 20629, kDragonText = 30235;
constexpr const char* kPrologue = "moive"; // Skeletons of the intro, which follows the tutorial battle.

constexpr int kLeft = -1, kResultClosed = 1; // Of {fight: …}.
// Values of "sign" in the parameters of a settlement. A time-out counts for something only in
// hellSettled().
constexpr int kWon = 1, kTimeOut = 2;

// Who starts and settles each mode. Modes below 0 never ask the server.
struct Mode {
    int type;
    // The action names of this table recur as keys in battleReplies(), so a name has to change in
    // both places.
    const char* startAction;
    ServerGame::Sender start;
    const char* settleAction;
    ServerGame::Sender settle;
    // If true, START_FIGHT_SERVER sends the start and the reply's init_data becomes the battle; if
    // false, START_FIGHT builds the battle before it asks.
    bool isDescribed; // By the server, in its reply.
};
// The names cross here: ModelPVE::GRAVE goes with the cycle actions, while the grave actions
// belong to GRAVEORE.
constexpr Mode kModes[] {
    { ModelPVE::NORMAL, "start_fight_normal", &ServerGame::send_FightNormalInit, "close_fight_normal",
        &ServerGame::send_FightNormal, false },
    { ModelPVE::ADVANCED, "start_fight_advance", &ServerGame::send_FightAdvanceInit, "close_fight_advance",
        &ServerGame::send_FightAdvance, false },
    { ModelPVE::GRAVE, "start_fight_cycle", &ServerGame::send_FightCycleInit, "close_fight_cycle",
        &ServerGame::send_FightCycle, false },
    { ModelPVE::DEVIL, "start_fight_rankup", &ServerGame::send_RankUpInit, "close_fight_rankup",
        &ServerGame::send_RankUp, false },
    { ModelPVE::PVP, "start_fight_pvp", &ServerGame::send_FightPVPInit, "close_fight_pvp",
        &ServerGame::send_FightPVP, true },
    { ModelPVE::HELL, "start_fight_hell", &ServerGame::send_FightHellInit, "close_fight_hell",
        &ServerGame::send_FightHell, true },
    { ModelPVE::GRAVEORE, "start_fight_grave", &ServerGame::send_FightGraveoreInit, "close_fight_grave",
        &ServerGame::send_FightGraveore, true },
};

// Null for a type without a row, such as the FIGHT and GUIDE that START_FIGHT sets for its local
// battles; callers then send nothing.
const Mode* findMode(int type)
{
    const auto mode = std::ranges::find(kModes, type, &Mode::type);
    return mode == std::end(kModes) ? nullptr : mode;
}

// Both are the server's, so they may lie further apart than an int reaches.
int difference(int now, int before) { return numberToInt(static_cast<double>(now) - before); }

// Keeps the old value when a reply leaves the key out, instead of overwriting it with none.
void setIfThere(const Value& record, const char* key, const Value& value)
{
    if (!value.isNone())
        record.set(key, value);
}

}

CommandGame::Routes CommandGame::battleReplies()
{
    // Static, because the returned span only points at the table and does not own it.
    static constexpr Route kReplies[] {
        { "start_fight_normal", &CommandGame::normalStarted },
        { "start_fight_advance", &CommandGame::advancedStarted },
        { "start_fight_cycle", &CommandGame::simpleStarted },
        { "start_fight_rankup", &CommandGame::simpleStarted },
        { "start_fight_pvp", &CommandGame::pvpStarted },
        { "start_fight_hell", &CommandGame::hellStarted },
        { "start_fight_grave", &CommandGame::graveStarted },
        { "close_fight_normal", &CommandGame::normalSettled },
        { "close_fight_advance", &CommandGame::advancedSettled },
        { "close_fight_cycle", &CommandGame::cycleSettled },
        { "close_fight_rankup", &CommandGame::rankUpSettled },
        { "close_fight_pvp", &CommandGame::pvpSettled },
        { "close_fight_hell", &CommandGame::hellSettled },
        { "close_fight_grave", &CommandGame::graveSettled },
        { "clear_fight", &CommandGame::quitFight },
    };
    return kReplies;
}

// Start

void CommandGame::START_FIGHT(const Value& data)
{
    if (m_guide->isGuide())
        m_guide->wait(false);
    // Three cases: a filled record asks the server for a battle of the current mode, an empty
    // record starts a random local battle, and anything else starts the tutorial battle.
    if (data.isRecord() && !data.isEmpty()) {
        const Mode* const mode = findMode(m_pve->type);
        if (!mode || mode->isDescribed)
            return;
        // Made before the request, since the reply brings no description for these modes:
        // takeStart() only adds rewards, seed and user data to what is set here.
        m_fight->fightData = make<FightData>();
        m_fight->fightData->setPVEData(m_pve->select);
        m_fight->fightData->seed = data["seed"].toInt();
        send(mode->start, mode->startAction, data);
        return;
    }
    const bool isTest = data.isRecord();
    // Neither type has a row in kModes, so CLOSE_FIGHT will later send no settlement for these
    // battles.
    m_pve->type = isTest ? ModelPVE::FIGHT : ModelPVE::GUIDE;
    m_fight->fightData = isTest ? FightData::getRandomData(FightData::kWaves)
                                : FightData::getTestData(FightData::kTutorial, ModelPVE::GUIDE);
    startFight();
}

void CommandGame::START_FIGHT_SERVER(const Value& data)
{
    // Makes no FightData yet; readyServerFight() does so from the reply. Modes that are not
    // described by the server are ignored here, as START_FIGHT serves them.
    const Mode* const mode = findMode(m_pve->type);
    if (mode && mode->isDescribed && data.isRecord())
        send(mode->start, mode->startAction, data);
}

bool CommandGame::readyServerFight(const Value& description)
{
    // On false nothing has been changed, and the caller must not go on to startFight(), which
    // would take up the battle before this one.
    if (!description.isRecord() || description.isEmpty())
        return false;
    m_fight->fightData = make<FightData>();
    m_fight->fightData->setFightData(description);
    m_fight->rewards = {}; // Such a battle announces none, and the last one's are not its own.
    if (m_pve->type == ModelPVE::PVP) {
        // The rank from the chosen fight, for the duration of the battle; pvpSettled() replaces it
        // with the player's own new rank.
        m_pve->pvpRank = m_pve->pvpFight["rank"].toInt();
        m_pve->pvpRuid = m_pve->pvpFight["ruid"].toText();
    }
    return true;
}

void CommandGame::startFight()
{
    // Held in a local, because m_fight->fightData may be another battle by the time loading ends;
    // preload() compares the two.
    const Ref<FightData> battle = m_fight->fightData;
    if (!battle)
        return;
    const bool isTutorial = battle->id == FightData::kTutorial;
    // Taken away again by showFight(), under the same name.
    m_game->addWait("fightRes");
    root()->loadFight(true, isTutorial);
    // With a battle screen still up there is no city to take down. The flag tells showFight() that
    // the clearing is done, so that it happens once per battle.
    if (!root()->_fightLayer && !m_game->isClearGamed) {
        clearCity();
        m_game->isClearGamed = true;
    }
    // Set before loading begins: preload() shows the battle only while isFight holds, and a battle
    // left meanwhile clears it.
    m_game->isCheckLoad = m_fight->isFight = true;

    const auto loaded = [this, battle](Ref<Skeleton>) { preload(battle); };
    // The tutorial battle asks for the intro's skeleton first. If getArmature() returns true, its
    // callback goes on to preload(); in the other cases preload() is called right here.
    if (!isTutorial || !SkeletonManager::instance().getArmature(kPrologue, {}, { this, loaded }))
        preload(battle);
    announce(MainEvent::UPDATE_VIEW_OPENCLOSE, "Fight");
    if (m_guide->isGuide())
        m_guide->noWait();
}

void CommandGame::preload(const Ref<FightData>& battle)
{
    // isLive() has to be asked first, as m_fight is a plain pointer to a model that goes with the
    // root.
    battle->checkLoad1({ this, [this, battle] {
                            // A logout may have come, and another battle after it.
                            if (isLive() && m_fight->isFight && m_fight->fightData == battle)
                                showFight();
                        } });
}

void CommandGame::clearCity()
{
    // Leaves isClearGamed to the caller. The layers themselves stay in the root's fields, from
    // which closeFight() sets them up again.
    root()->clearGame();
    if (const Ref<UiLayer> city = root()->_uiLayer)
        city->clear();
}

void CommandGame::showFight()
{
    const Ref<Game> game = root();
    m_game->deleteWait("fightRes");
    if (!game->_fightLayer && !m_game->isClearGamed)
        clearCity();
    // Reset so that the next startFight() clears the city again.
    m_game->isClearGamed = m_game->isCheckLoad = false;
    game->loadFight(false);
    // A screen that is already up stays, and no second one is laid over it.
    if (game->_fightLayer)
        return;
    NativeLayer::instance().root().raise(ConfigSys::EVENT_SOUND_STOP);
    game->_fightLayer = PanelRegistry::instance().create("PanelFight");
    game->addChild(game->_fightLayer);
}

// Replies to the start

void CommandGame::takeStart(const Value& data)
{
    // Callers run this before startFight(), so that the battle loads with the seed of the reply
    // and not with the one that START_FIGHT took from the request.
    m_fight->rewards = data["rewards"];
    if (m_fight->fightData)
        m_fight->fightData->seed = data["seed"].toInt();
    m_user->setData(data["syn_data"]);
}

void CommandGame::normalStarted(const Value& reply)
{
    const String stage = m_pve->select["id"].toText();
    takeStart(reply["data"]);
    startFight();
    m_merchants->randomShopBattleBefore();
    // True if the stage had not been passed before this battle.
    m_pve->isCombatFirst = !m_pve->checkCombatIdIsPass(stage, ModelPVE::NORMAL);
    // Only a wish so far: moveFrontier() withdraws it if the battle does not move the player's
    // progress, and so do the ways out without a result.
    m_pve->m_playStarMc = m_pve->isCombatFirst && ModelPVE::isCombat_B(stage);
    if (m_guide->isGuide())
        m_guide->nextGuide();
}

void CommandGame::advancedStarted(const Value& reply)
{
    // Asked before simpleStarted() takes the reply into the user's data. advancedSettled() uses
    // the answer to choose the chapter.
    m_pve->isCombatFirst
        = !m_user->isCombatPass(m_pve->battleId, m_pve->select["id"].toText(), ModelPVE::ADVANCED);
    m_pve->m_playStarMc = m_pve->isCombatFirst;
    simpleStarted(reply);
    m_merchants->randomShopBattleBefore();
}

void CommandGame::simpleStarted(const Value& reply)
{
    takeStart(reply["data"]);
    startFight();
}

void CommandGame::pvpStarted(const Value& reply)
{
    const Value data = reply["data"];
    // A seed of 0 or an empty init_data means that there is no battle; the reply may then carry a
    // new list of rivals, which is shown instead.
    if (data["seed"].toInt() != 0 && readyServerFight(data["init_data"])) {
        startFight();
        return;
    }
    toast(kRivalsChangedText);
    if (data["pk_ranks"].isList())
        m_pve->pvpList = data["pk_ranks"];
    m_user->current_rank = data["current_rank"].toInt();
    announce(MainEvent::PVP_UPDATE_LIST);
}

void CommandGame::hellStarted(const Value& reply)
{
    const Value data = reply["data"];
    // For example, stage 5 sets currentFloor to 5, while stage 0 leaves the floor as it was.
    if (const int floor = data["stage"].toInt(); floor > 0) // On floor 0 the tower would begin a new run.
        model<ModelHellScene>().currentFloor = floor;
    if (readyServerFight(data["init_data"]))
        startFight();
}

void CommandGame::graveStarted(const Value& reply)
{
    const Value data = reply["data"];
    m_user->attrs["grave_battle"].set("battle_t", data["battle_t"]);
    m_user->attrs.set("grave_battle_count", data["grave_battle_count"]);
    if (readyServerFight(data["init_data"]))
        startFight();
    // A Value refers to the user's own list, so set() below changes the attributes themselves.
    // Element 0 of this counter follows grave_battle_count.
    const Value counter = m_user->attrs["everyday_task"]["grave"];
    if (!data["grave_battle_count"].isNone())
        counter.set(0, data["grave_battle_count"]);
}

// End

void CommandGame::CLOSE_FIGHT(const Value& data)
{
    // Two kinds of message arrive here: with "fight" it says how the battle screen was left,
    // without it the data is the result that has to be settled.
    if (const Value how = data["fight"]; !how.isNone()) {
        // The settlement is done by now, so the battle is only taken down, without a step back
        // through the panels.
        if (how == kResultClosed) {
            closeFight();
            return;
        }
        m_pve->m_playStarMc = false;
        // Leaving needs no answer from the server. Any other value asks it to clear the battle
        // first, and the reply to clear_fight leads to quitFight() as well.
        if (how == kLeft)
            quitFight();
        else
            send(&ServerGame::send_ClearFight, "clear_fight");
        return;
    }
    if (data.isEmpty())
        return;
    m_fight->sign = data["sign"].toInt();
    PanelFight::isPlay = false;
    if (PanelFight* const battle = PanelFight::instance)
        battle->settleFight();
    // A local battle finds no mode and ends here without a request.
    if (const Mode* const mode = findMode(m_pve->type))
        send(mode->settle, mode->settleAction, data);
}

void CommandGame::closeFight()
{
    const Ref<Game> game = root();
    m_fight->isFight = false;
    // The field is emptied before the screen is disposed of, so code that runs during the removal
    // finds no battle, and a second call removes nothing.
    if (const Ref<PanelBase> battle = std::exchange(game->_fightLayer, nullptr))
        game->removeChild(*battle, Disposal::Dispose);
    // A player without a leader has no city to return to yet: if the configuration gives a
    // negative begin_fight_guide, the intro follows. A missing value counts as 0 and leads to the
    // city.
    if (m_user->leader.empty() && systemConstant("begin_fight_guide").toNumber(0) < 0) {
        showPanel("PanelMoive");
        return;
    }

    // The order of these blocks is the order of the layers: city, guide, effects, barrage, and the
    // message boxes on top.
    if (game->_uiLayer) {
        game->_uiLayer->init();
        game->addChild(game->_uiLayer);
    }
    if (game->_guideLayer) {
        game->_guideLayer->init();
        game->addChild(game->_guideLayer);
    }
    if (game->_effectLayer)
        game->addChild(game->_effectLayer);
    if (game->_barrageLayer)
        game->addChild(game->_barrageLayer);
    for (const auto& alert : ViewManager::instance().alerts()) // Its message may be why the battle is left.
        if (alert.box->parent() == game.get())
            game->addChild(alert.box);

    SoundManager::instance().playMusic(m_game->getSoundCfg());
    announce(MainEvent::UPDATE_BUILD);
    // The settlement may have completed tasks while the city was down, so the marks are announced
    // once it is back.
    if (m_task->checkEverytaskIsComplete())
        announceTag(ModelTask::TAG_EVERYDAYTASK, true);
    if (m_task->checkTaskIsComplete())
        announceTag(ModelTask::TAG_TASK, true);
}

// Without a result: the stage that the player came from shows again, or what lies under the formation screen.
void CommandGame::quitFight(const Value&)
{
    // The city has to stand again before checkClose() opens a panel over it.
    closeFight();
    ViewManager& views = ViewManager::instance();
    const bool isStage = traitsOf(views.getLastPanel()).isStage;
    views.checkClose(isStage ? ViewManager::Step::Again : ViewManager::Step::Back);
}

void CommandGame::leaveFight()
{
    m_pve->m_playStarMc = false;
    closeFight();
    // Decides by the mode, where quitFight() decides by the last panel: after a rank-up battle
    // that panel shows again, after the others the way leads one step back.
    ViewManager::instance().checkClose(
        m_pve->type == ModelPVE::DEVIL ? ViewManager::Step::Again : ViewManager::Step::Back);
}

// The server will not settle it, and its screen is empty by now.
void CommandGame::leaveLostFight()
{
    // The box that calls this may close late, or because another took its place. isFight is false
    // once the battle has been settled or left, and then nothing happens.
    if (m_fight->isFight)
        leaveFight();
}

// Its way back leads through the result screen only if it has opened that one in its place.
void CommandGame::rankUpClosed()
{
    // closeFight() empties _fightLayer, so a battle that is already closed is not left twice.
    if (root()->_fightLayer && !ViewManager::instance().exisit("PanelFightEnd"))
        leaveFight();
}

// Replies to the settlement

bool CommandGame::refused(const Value& reply)
{
    // Each settlement handler asks this before it touches a model, and returns on true, so a
    // refused battle changes nothing.
    const Value code = reply["data"]["error_code"];
    if (!code)
        return false;
    // Until the box is closed isFight stays true, which is what lets leaveLostFight() act.
    showNotice(msg(code), wayOn([this] { leaveLostFight(); }));
    return true;
}

// The model still holds what was before the battle.
void CommandGame::takeGains(const Value& delta)
{
    const Value gold = delta["gold"];
    // The reply carries the new total, not the gain: with 500 gold before and 620 in the reply,
    // money is 120. After setData() the difference would be lost, so that call comes last.
    m_fight->money = gold.isNone() ? 0 : difference(amountToInt(gold.toNumber()), m_user->gold);
    m_fight->updateExpAndLv(delta);
    m_user->setData(delta);
}

void CommandGame::settled()
{
    // The battle's layer stays beneath the result screen until CLOSE_FIGHT reports that one
    // closed.
    showPanel("PanelFightEnd");
    announce(MainEvent::UPDATE_HEAD);
    m_fight->isFight = false;
}

// The campaign's screens show the way on if this battle has opened it.
void CommandGame::moveFrontier(const Value& reply, std::string_view progress)
{
    // Progress is a list of chapter id and stage index. The old one is read here, before the last
    // step replaces it.
    const Value fought = reply["params"], reached = reply["data"][progress], before = m_user->attrs[progress];
    // For example, with progress at index 4 of a chapter, winning stage 4 of it and reaching index
    // 5 gives true; repeating stage 2 gives false, as the fought stage is not the frontier.
    m_pve->m_isPlayMc = before[0] == fought["bid"] && before[1].toInt() == fought["index"].toInt()
        && reached[1].toInt() > before[1].toInt();
    if (!m_pve->m_isPlayMc)
        m_pve->m_playStarMc = false;
    if (reached.isList())
        m_user->attrs.set(progress, reached);
}

void CommandGame::normalSettled(const Value& reply)
{
    if (refused(reply))
        return;
    const Value data = reply["data"], params = reply["params"];
    // Needs the progress from before the battle, so it runs ahead of the other updates.
    moveFrontier(reply, "combat");
    const Value info = m_user->attrs["combat_info"];
    const Value opened = data["combat_info_nbid"];
    // Stored under the id of the chapter that has opened, not of the one that was fought in.
    if (!data["combat_info_ninfo"].isNone())
        info.set(opened, data["combat_info_ninfo"]);
    // The scores belong to the chapter fought in. They are stored, and the star is read, before
    // chapterOpened() may point battleId at another chapter.
    const Value stars = data["combat_info_score"];
    setIfThere(info[m_pve->battleId][ModelPVE::NORMAL], "score", stars);
    m_fight->star
        = stars[m_pve->getStarIndexByBattleId(m_pve->battleId, m_pve->select["id"].toText())].toInt();
    m_pve->m_backFromBattle = true;
    // Has to come before settled(), which opens the result screen on what m_fight and the user
    // hold by then.
    takeGains(data["syn_data"]);
    chapterOpened(opened);
    settled();
    // A lost battle is settled too, but counts for no task.
    if (params["sign"] == kWon) {
        ModelTask::addDaily(ModelTask::COMBAT);
        m_task->updateTask(params["bid"].toText(), params["index"].toInt());
    }
    merchantsArrive(data);
    dragonsJoin(data);
}

void CommandGame::chapterOpened(const Value& battleId)
{
    const String opened = battleId.toText();
    // An empty id means that no chapter has opened, and the current chapter's own id is no change
    // either; in both cases the selection stays.
    m_pve->m_changeToMap = !opened.empty() && opened != m_pve->battleId;
    // A chapter that has been announced but is not open to the player yet gives way to the one
    // before it.
    if (m_pve->m_changeToMap)
        selectChapter(m_pve->checkBattleIsOpen(opened) ? opened : ModelPVE::getPreBattleId(opened));
}

void CommandGame::selectChapter(const String& battleId)
{
    // The info and the id are set together, so that they name the same chapter; the info is looked
    // up for the current mode.
    m_pve->m_selectBattle = m_pve->getBattleInfoByID(battleId, m_pve->type);
    m_pve->battleId = battleId;
}

void CommandGame::merchantsArrive(const Value& data)
{
    m_merchants->updateData(data);
    m_merchants->randomShopShow();
}

void CommandGame::dragonsJoin(const Value& data)
{
    if (data["dragon"].isNone())
        return;
    ModelDragon& dragons = model<ModelDragon>();
    m_user->attrs.set("dragon", data["dragon"]);
    // Without a list of ids an empty one is stored, so the loop below shows no alert.
    dragons.ids = data["dragon_ids"].isList() ? data["dragon_ids"] : Value::list();
    String text;
    for (const Value& item : dragons.ids.items()) {
        const String id = item.toText();
        text += msg(kDragonText, { dragons.getDragonName(id) }) + "\n";
        m_merchants->showShopAlert(ModelRandomShop::kDragon, text, id);
    }
}

void CommandGame::advancedSettled(const Value& reply)
{
    if (refused(reply))
        return;
    const Value data = reply["data"], params = reply["params"];
    // Read before moveFrontier() overwrites the attribute, or the chapters compared below would be
    // the same.
    const Value reached = data["combat_advanced"], before = m_user->attrs["combat_advanced"];
    m_pve->m_changeToMap = before[0] != reached[0];
    moveFrontier(reply, "combat_advanced");
    // Here combat_info is the whole advanced record of the fought chapter, where the normal mode
    // gets only the scores.
    const Value info = data["combat_info"], chapter = m_user->attrs["combat_info"][m_pve->battleId];
    if (info.isRecord())
        chapter.set(ModelPVE::ADVANCED, info);
    takeGains(data["syn_data"]);
    m_fight->star
        = info["score"][m_pve->getStarIndexByBattleId(m_pve->battleId, m_pve->select["id"].toText())].toInt();
    settled();
    m_pve->m_backFromBattle = true;

    // After a first pass the selection goes to the advanced frontier if it still lies behind the
    // normal one. The ids are text, so they are compared as numbers. This changes battleId, so it
    // follows all that concerns the fought chapter.
    const String elite = m_user->getUserAdvancedBattleId();
    if (m_pve->isCombatFirst
        && ModelPVE::battleId2Int(elite) < ModelPVE::battleId2Int(m_user->getUserBattleId()))
        selectChapter(elite);
    if (params["sign"] == kWon) {
        const String bid = params["bid"].toText();
        const int index = params["index"].toInt();
        ModelTask::addDaily(ModelTask::COMBAT);
        ModelTask::addDaily(ModelTask::COMBAT_ADVANCED);
        m_task->updateCombatmainadvance(bid, index);
        m_task->updateCombatmaintimesadvance(bid, index);
    }
    merchantsArrive(data);
}

void CommandGame::cycleSettled(const Value& reply)
{
    if (refused(reply))
        return;
    const Value data = reply["data"];
    // Both values stay as they were if the reply does not bring them.
    setIfThere(m_user->attrs, "cycle_pve_count", data["cycle_pve_count"]);
    setIfThere(m_user->attrs, "cycle_pve_t", data["cycle_pve_t"]);
    takeGains(data["syn_data"]);
    settled();
    // The mode is asked as well as the sign: the daily task counts wins in GRAVE only.
    if (m_pve->type == ModelPVE::GRAVE && reply["params"]["sign"] == kWon)
        ModelTask::addDaily(ModelTask::PVE_CYCLE);
}

void CommandGame::rankUpSettled(const Value& reply)
{
    if (refused(reply))
        return;
    constexpr const char* kQuest = "rank_up_use";
    const Value data = reply["data"];
    if (!data["msg_num"].isNone())
        m_user->new_Num = data["msg_num"].toNumber(0);
    // The count is kept up here, without waiting for the server: element 1 goes from 2 to 3, for
    // example, and the mark appears if that completes the task.
    if (const Value quest = m_user->task[kQuest]; quest.isList()) {
        quest.set(1, quest[1].toInt() + 1);
        if (m_task->getTaskIsComplete(kQuest))
            announceTag(ModelTask::TAG_TASK, true);
    }
    ModelRole& heroes = model<ModelRole>();
    // The hero as it was before the rank-up stays reachable through selectOld, so this has to
    // precede setData().
    heroes.selectOld = heroes.select;
    m_user->setData(data["syn_data"]);
    // Fetched again by its id, so that select is the hero that the user's data holds after the
    // update.
    if (heroes.select)
        heroes.select = m_user->getAvatarById(heroes.select->id);
    announce(MainEvent::UPDATE_HEAD);
    // The city's layer is empty now.
    ViewManager::instance().showPanel("PanelRoleRankUp", { .isIgore = String(PanelBase::PANEL_TOP) });
    announce(MainEvent::ROLE_UPDAEINFO);
    // Set here because this mode opens its own screen instead of calling settled(). The battle's
    // layer is still there, and rankUpClosed() takes it away.
    m_fight->isFight = false;
}

void CommandGame::pvpSettled(const Value& reply)
{
    if (refused(reply))
        return;
    const Value data = reply["data"], gains = data["syn_data"];
    // Kept before the new rank is taken, so that both are at hand afterwards.
    m_pve->pvpOldRank = m_user->current_rank;
    const Value attrs = m_user->attrs;
    for (const char* key : { "pvp_rank", "current_rank", "pvp_cd_time", "pvp_count" })
        setIfThere(attrs, key, data[key]);
    m_user->pvp_rank = attrs["pvp_rank"].toInt();
    m_user->setData(gains);
    m_pve->pvpUp = data["highest_rank"].toBool();
    // The other way round from takeGains(): setData() has run, and the gain is the new amount less
    // the old, so 900 after 850 gives 50. Without coin in the reply it is 0, whatever coinOld
    // still holds.
    m_pve->pvpCoin = gains["coin"].isNone() ? 0 : difference(m_user->coin, m_user->coinOld);
    m_pve->pvpMark = gains["mark"].isNone() ? 0 : difference(m_user->mark, m_user->markOld);
    m_pve->pvpRank = attrs["current_rank"].toInt();
    settled();
    // Counts whatever the outcome, unlike the campaign's battles.
    ModelTask::addDaily(ModelTask::PVP);
}

void CommandGame::hellSettled(const Value& reply)
{
    if (refused(reply))
        return;
    const Value data = reply["data"], sign = reply["params"]["sign"];
    ModelHellScene& tower = model<ModelHellScene>();
    // The rewards come with the settlement and go to the tower's model, as readyServerFight() has
    // emptied m_fight->rewards.
    tower.fightRewards = data["rewards"];
    tower.hell_avatars = data["hell_avatars"];
    tower.updateData(data); // Its gains too.
    settled();
    // Running out of time counts for the daily task like a win; other outcomes do not.
    if (sign == kWon || sign == kTimeOut)
        ModelTask::addDaily(ModelTask::HELL);
}

void CommandGame::graveSettled(const Value& reply)
{
    if (refused(reply))
        return;
    const Value data = reply["data"], isRobbed = data["is_rob_success"];
    m_user->setData(data["syn_data"]);
    // Without is_rob_success in the reply the player's tag stays as it was.
    if (!isRobbed.isNone())
        m_user->graveTag = isRobbed.toBool();
    setIfThere(m_user->attrs, "grave_battle", data["grave_battle"]);
    ModelGraveOre& mines = model<ModelGraveOre>();
    mines.robSuccess = isRobbed.toBool();
    mines.openPanelFrom = ModelGraveOre::FROM_FIGHT;
    showPanel("PanelFightEnd");
    announce(MainEvent::UPDATE_HEAD);
}
