/*
 * Carries the requests of the artifact hall to the server and its replies back to the screens. The
 * tabs announce GOD_BUY, GOD_UP or GOD_CAST on the bus, viewMessage picks the matching call of
 * ServerGodMain, and serverMessage sorts the reply by the same action name. The handlers write the
 * new artifacts and quests into the user model before they announce GOD_TASK_SHOWTAG, because its
 * listeners read that model again. A reply without usable data goes to serverFailed, which frees
 * the tab.
 */
#include "game/view/panel/godweapon/CommandGodMain.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/ServerGodMain.h"
#include "game/view/panel/godweapon/godToolsClass/GodParts.h"
#include "game/view/panel/godweapon/godToolsClass/PanelGodFunc.h"
#include "game/view/panel/roleinfo/ModelRole.h"

using namespace GodParts;

namespace {

constexpr bool kShowsGains = true;

void takeArtifacts(const Value& artifacts)
{
    // Replaces the whole set; a reply without one leaves the artifacts as they were.
    if (artifacts.isRecord())
        userModel().attrs.set("god", artifacts);
}

// Comes after the artifacts have changed, so that the hero's new record counts them.
void rereadComparedHero()
{
    if (ModelRole& heroes = model<ModelRole>(); heroes.select && heroes.selectOld)
        heroes.reselect();
}

void starRaised(const Value& data)
{
    ModelUser& user = userModel();
    // g maps the raised artifact to its new star, as in {id: 3}.
    const String gid = data["g"].keys().front();
    // The star later serves as an index into the price and factor tables, so it is kept between 0
    // and maxStar().
    const int star = std::clamp(data["g"][gid].toInt(), 0, model<ModelGodMain>().maxStar());
    if (model<ModelGodMain>().checkUserOwnGodById(gid))
        user.attrs["god"].set(gid, star);
    user.setData(data["syn_data"], kShowsGains);
    // Unlike rereadComparedHero this needs no selectOld: one selected hero is enough, and it is
    // read after the star has been set.
    if (ModelRole& heroes = model<ModelRole>(); heroes.select)
        heroes.reselect();
    if (data["god_task"])
        user.god_task = data["god_task"];
    announce(
        MainEvent::GOD_STAR_UPDATE_AFTER_SERVER, Value::record({ { "god_id", gid }, { "god_lv", star } }));
    announce(MainEvent::GOD_TASK_SHOWTAG);
    announce(MainEvent::ROLE_UPDAEINFO);
}

void recastDone(const Value& params, const Value& data)
{
    ModelUser& user = userModel();
    // Counted before setData so that the two counts can be compared: 30 before and 35 after mean
    // that the recast gave stones, and playMc is 1.
    const int stones = model<ModelGodMain>().getStoneNumGet();
    user.setData(data["syn_data"]);
    if (data["god_task"])
        user.god_task = data["god_task"];
    takeArtifacts(data["god"]);
    rereadComparedHero();
    const bool gaveStones = model<ModelGodMain>().getStoneNumGet() != stones;
    announce(MainEvent::UPDATE_HEAD);
    announce(MainEvent::GOD_RECAST_UPDATE_AFTER_SERVER,
        Value::record(
            { { "old_g", params["gid"] }, { "new_g", data["new_g"] }, { "playMc", gaveStones ? 1 : 0 } }));
    announce(MainEvent::GOD_TASK_SHOWTAG);
}

}

void CommandGodMain::init()
{
    m_listeners.add(MainEvent::GOD_BUY, { this, &CommandGodMain::summon });
    m_listeners.add(MainEvent::GOD_UP, { this, &CommandGodMain::raiseStar });
    m_listeners.add(MainEvent::GOD_CAST, { this, &CommandGodMain::recast });
}

void CommandGodMain::summon(const Value&) { viewMessage(String(MainEvent::GOD_BUY), Value::record()); }

void CommandGodMain::raiseStar(const Value& data) { viewMessage(String(MainEvent::GOD_UP), data); }

void CommandGodMain::recast(const Value& data) { viewMessage(String(MainEvent::GOD_CAST), data); }

void CommandGodMain::viewMessage(const String& action, const Value& data)
{
    const auto sender = server<ServerGodMain>();
    if (!sender)
        return;
    if (action == MainEvent::GOD_BUY) {
        sender->send_god_buy(action, data);
    } else if (action == MainEvent::GOD_UP) {
        Tutorial::hold(kStarLesson);
        sender->send_god_up(action, data);
    } else if (action == MainEvent::GOD_CAST) {
        sender->send_god_recast(action, data);
    } else if (action == MainEvent::GOD_GET_NEW_INFO) {
        sender->send_godTask_info(action, data);
    }
}

void CommandGodMain::serverMessage(const String& action, const Value& reply)
{
    if (!findModel<ModelGodMain>())
        return;
    const Value data = reply["data"];
    // starRaised takes the first key of g without a check, so a star reply with no key has to
    // count as failed here.
    if (!data.isRecord() || (action == MainEvent::GOD_UP && data["g"].keys().empty())) {
        serverFailed(action, reply["params"]);
    } else if (action == MainEvent::GOD_BUY) {
        summoned(data);
    } else if (action == MainEvent::GOD_UP) {
        starRaised(data);
    } else if (action == MainEvent::GOD_CAST) {
        recastDone(reply["params"], data);
    } else if (action == MainEvent::GOD_GET_NEW_INFO) {
        userModel().god_task = data["god_task"];
        announce(MainEvent::GOD_TASK_SHOWTAG);
    }
}

// The tab can be used again at once, and so can a tutorial's step.
void CommandGodMain::serverFailed(const String& action, const Value&)
{
    // The guide hears of a failure just when the running lesson asked for this very action; a
    // failed recast or quest query leaves it alone.
    const bool isAskedFor = (action == MainEvent::GOD_BUY && Tutorial::running(kSummonLesson))
        || (action == MainEvent::GOD_UP && Tutorial::running(kStarLesson));
    if (isAskedFor)
        model<ModelGuide>().requestFailed();
    const bool hasLocked
        = action == MainEvent::GOD_BUY || action == MainEvent::GOD_UP || action == MainEvent::GOD_CAST;
    if (const auto hall = view<PanelGodFunc>(); hall && hasLocked)
        hall->unlockTab();
}

void CommandGodMain::summoned(const Value& data)
{
    ModelGodMain& artifacts = model<ModelGodMain>();
    // No artifact came, so no reveal will run that could reset playingGet_mc; it is reset here,
    // and the player's data stays untouched.
    if (data["new_god"].isNone()) {
        artifacts.playingGet_mc = false;
        toast(kNoOtherText);
        return;
    }
    // Asked before takeArtifacts, while the count is still the old one: it is 0 just for the first
    // artifact, which opens the star and recast tabs.
    if (!artifacts.checkStarAndCastIsOpen())
        announce(MainEvent::GOD_UPDATA_TABBAR_STATUS);
    userModel().setData(data["syn_data"], kShowsGains);
    takeArtifacts(data["god"]);
    rereadComparedHero();
    userModel().god_task = data["god_task"];
    announce(MainEvent::GOD_GET_UPDATE_AFTER_SERVER, Value::record({ { "gid", data["new_god"] } }));
    announce(MainEvent::GOD_TASK_SHOWTAG);
    if (view() && artifacts.tableIndex == ModelGodMain::kSummonTab) // Only a reveal releases it.
        Tutorial::hold(kSummonLesson);
}
