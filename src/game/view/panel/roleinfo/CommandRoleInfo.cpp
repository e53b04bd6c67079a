/*
 * Carries out the growth of the selected hero: stars, ranks, equipment, skills and experience. A
 * request arrives over the bus or from the view, is checked where a rule applies, and goes to the
 * server under an action name that serverMessage() later uses to pick the handler. Before some
 * requests and animations, touch is locked or the tutorial held, so each path that ends one,
 * failures included, has to undo exactly that. ModelRole holds the state shared with the tabs and
 * item rows: the selected hero, the one before it and the experience being previewed.
 */
#include "game/view/panel/roleinfo/CommandRoleInfo.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/data/RankConfig.h"
#include "game/event/MainEvent.h"
#include "game/manager/SoundManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/roleinfo/PanelRoleInfo.h"
#include "game/view/panel/roleinfo/ServerRoleInfo.h"
#include "game/view/panel/task/ModelTask.h"
#include "platform/display/Tween.h"

namespace {

constexpr int kTopStarText = 20137, kFewFragmentsText = 30037, kLowLevelText = 35124, kNoPurchaseText = 30083,
              kPurchaseText = 30035, kRechargeText = 20482, kFewCoinsText = 20257, kBoughtText = 20140;
constexpr int kRechargeFunction = 31;
constexpr double kDressSeconds = 1, kDressAllSeconds = 2; // Before a tutorial goes on.
const char *const kStarUp = "star_up", *const kRankUp = "rank_up", *const kEquipUp = "equip_up",
                  *const kEquipUpAll = "equip_up_all", *const kSkillUse = "skill_use",
                  *const kSkillBuy = "skill_buy", *const kUseExp = "use_exp";

ModelRole& heroes() { return model<ModelRole>(); }
AvatarData& hero() { return *heroes().select; }
Value heroParams() { return Value::record({ { "aid", hero().id } }); }

// Tells whether a request concerned the hero now selected, who may have changed while it was under
// way. Experience requests carry a record keyed by hero id, so { 7: 3 } matches hero 7. Others
// carry "aid", and a request without one counts as a match.
bool isAboutSelected(const Value& params)
{
    if (params["info"].isRecord())
        return params["info"].has(hero().id);
    return params["aid"].isNone() || params["aid"] == hero().id;
}

void countSkillQuest()
{
    ModelTask::addDaily(ModelTask::SKILL_UP);
    if (model<ModelTask>().getEverydayTaskIsComplete(ModelTask::SKILL_UP))
        announceTag(ModelTask::TAG_EVERYDAYTASK, true);
}

// Takes over what a reply says about the player. The message number and skill points are optional
// in a reply, so a missing one leaves the old value as it was.
void applyToPlayer(const Value& data)
{
    ModelUser& user = userModel();
    user.setData(data["syn_data"]);
    if (data["msg_num"].isNumeric())
        user.new_Num = data["msg_num"].toNumber(0);
    if (data["skill_point_add"].isRecord())
        user.attrs.set("skill_point_add", data["skill_point_add"]);
    if (data["skill_point_buy"].isNumeric())
        user.attrs.set("skill_point_buy", data["skill_point_buy"]);
}

void addDressedSlots(const Value& slots)
{
    // Goes through the hero's own slots and not the reply's list, so a slot number outside the
    // hero's range is ignored.
    for (int slot = 0; slot < hero().getEquipCountMax(); ++slot)
        if (slots.holds(slot))
            heroes().dressId.push_back(slot);
}

}

void CommandRoleInfo::init()
{
    const std::pair<std::string_view, void (CommandRoleInfo::*)(const Value&)> listeners[] {
        { MainEvent::ROLE_STARUP_ENTER, &CommandRoleInfo::ROLE_STARUP_ENTER },
        { MainEvent::ROLE_RANKUP, &CommandRoleInfo::ROLE_RANKUP },
        { MainEvent::ROLE_RANKUP_ENTER, &CommandRoleInfo::ROLE_RANKUP_ENTER },
        { MainEvent::ROLE_RANKUPEFFECT_COMPLETE, &CommandRoleInfo::ROLE_RANKUPEFFECT_COMPLETE },
        { MainEvent::ROLE_EQUIPUP, &CommandRoleInfo::ROLE_EQUIPUP },
        { MainEvent::ROLE_EQUIPUPALL, &CommandRoleInfo::ROLE_EQUIPUPALL },
        { MainEvent::ROLE_SKILLUSE, &CommandRoleInfo::ROLE_SKILLUSE },
        { MainEvent::ROLE_SKILLBUY, &CommandRoleInfo::ROLE_SKILLBUY },
        { MainEvent::ROLE_EXP_USE, &CommandRoleInfo::ROLE_EXP_USE },
        { MainEvent::ROLE_EXPUSE_ONMYSELF, &CommandRoleInfo::ROLE_EXPUSE_ONMYSELF },
        { MainEvent::ROLE_EXPUSE_LEVELUP, &CommandRoleInfo::ROLE_EXPUSE_LEVELUP },
        { MainEvent::ROLE_UPDAEINFO, &CommandRoleInfo::ROLE_UPDAEINFO },
        { MainEvent::MENU_CLICK, &CommandRoleInfo::MENU_CLICK },
    };
    for (const auto& [event, method] : listeners)
        m_listeners.add(event, { this, method });
}

void CommandRoleInfo::clear()
{
    // Has to be read before the base class clears. The quest tags are checked again only if there
    // was a view.
    const bool wasOpen = view() != nullptr;
    // dressed() may have left a delayed resumeGuide() with this object as its owner. It must not
    // run after the clearing, and the hold it would have ended is released on the next line.
    removeTweensOf(*this);
    releaseGuide();
    CommandBase::clear();
    if (const auto quests = findModel<ModelTask>(); quests && wasOpen)
        quests->checkAllTag();
}

void CommandRoleInfo::viewMessage(const String& action, const Value& data)
{
    if (action == kStarUp)
        offerStarUp();
    else if (action == kUseExp)
        ROLE_EXP_USE(data);
}

void CommandRoleInfo::serverMessage(const String& action, const Value& reply)
{
    const Value data = reply["data"], params = reply["params"];
    // Comes before any look at the panel, because the player's data has changed even if nobody is
    // there to see it.
    applyToPlayer(data);
    const auto panel = view<PanelRoleInfo>();
    // With the panel open, this branch means that another hero is selected by now. The preview is
    // then dropped and the panel redrawn, but no effect is played, since it would appear on the
    // wrong hero.
    if (!panel || !isAboutSelected(params)) {
        announce(MainEvent::UPDATE_HEAD);
        if (action == kSkillUse)
            countSkillQuest();
        serverFailed(action, params); // There is nothing to show, but the same to let go of.
        if (panel) {
            heroes().dropPreview();
            panel->update();
            announce(MainEvent::ROLE_UPDATEEQUIP);
        }
        return;
    }
    // The handlers below read hero(), so the selection is renewed first.
    heroes().reselect();
    if (action == kStarUp) {
        starredUp(*panel);
    } else if (action == kRankUp) {
        rankedUp(*panel);
    } else if (action == kEquipUp) {
        dressed(*panel, kDressSeconds);
    } else if (action == kEquipUpAll) {
        // The slots must be listed before dressed() announces the equipment update.
        addDressedSlots(data["e_index"]);
        dressed(*panel, kDressAllSeconds);
    } else if (action == kSkillUse) {
        skillRaised(*panel, params["index"]);
    } else if (action == kSkillBuy) {
        pointsBought(*panel);
    } else if (action == kUseExp) {
        fed(*panel, params["info"]);
    }
}

// Undoes what was done before sending. Star-up and dressing all lock touch, dressing one slot
// holds the tutorial, and experience shows a preview. Rank-up and the skill actions change nothing
// in advance, so they have no branch. serverMessage() calls this too, for replies that it cannot
// show.
void CommandRoleInfo::serverFailed(const String& action, const Value&)
{
    const auto panel = view<PanelRoleInfo>();
    if (!panel)
        return;
    if (action == kStarUp || action == kEquipUpAll) {
        panel->setTouchable(true);
    } else if (action == kEquipUp) {
        heroes().dressId.clear();
        releaseGuide();
    } else if (action == kUseExp) {
        heroes().dropPreview();
        panel->updatePower();
        panel->updateLv();
        announce(MainEvent::ROLE_UPDATELEVELUP);
    }
}

// Stars

void CommandRoleInfo::offerStarUp()
{
    const int need = hero().getAvatarFragmentMax();
    // A need of -1 means that there is no further star.
    if (need == -1)
        return toast(kTopStarText);
    if (userModel().getItemCountById(role::fragmentOf(hero())) < need)
        return toast(kFewFragmentsText);
    // The tutorial moves on only after both checks, so a refused attempt leaves it on its step.
    Tutorial::advanceAny();
    heroes().upType = ModelRole::kStarUp;
    showPanel("PanelRoleStarRankUp");
}

void CommandRoleInfo::ROLE_STARUP_ENTER(const Value&)
{
    if (!userModel().checkCurrency(hero().getUpPrice(), "gold"))
        return;
    // Touch stays locked until starUpShown() or serverFailed() opens it again, which keeps a
    // second tap from sending twice.
    view()->setTouchable(false);
    server<ServerRoleInfo>()->send_StarUp(kStarUp, heroParams());
}

void CommandRoleInfo::starredUp(PanelRoleInfo& panel)
{
    // The hold lasts through the animation and the result pop-up, whose callback is resumeGuide().
    holdGuide();
    panel.effectStarUp({ this, &CommandRoleInfo::starUpShown });
}

void CommandRoleInfo::starUpShown()
{
    const auto panel = view<PanelRoleInfo>();
    // The panel may have closed during the animation.
    if (!panel)
        return;
    panel->update();
    showResult("PanelRoleStarUp");
    announce(MainEvent::ROLE_UPDATEDETAIL);
    panel->setTouchable(true);
}

// Ranks

void CommandRoleInfo::ROLE_RANKUP(const Value&)
{
    const auto rank = hero().getRank();
    if (!rank)
        return;
    // With a rank that needs level 20, a hero of level 19 gets the notice and one of level 20 gets
    // the pop-up.
    if (hero().lv < rank->lv)
        return showNotice(msg(kLowLevelText, { rank->lv }));
    heroes().upType = ModelRole::kRankUp;
    showPanel("PanelRoleStarRankUp");
}

void CommandRoleInfo::ROLE_RANKUP_ENTER(const Value&)
{
    if (const auto rank = hero().getRank(); rank && userModel().checkCurrency(rank->gold, "gold"))
        server<ServerRoleInfo>()->send_RankUp(kRankUp, heroParams());
}

void CommandRoleInfo::rankedUp(PanelRoleInfo& panel)
{
    panel.showTab(PanelRoleInfo::kEquipTab); // It plays the animation, and tells when that is over.
    heroes().dressRank = true;
    // Touch and the tutorial are held from here until ROLE_RANKUPEFFECT_COMPLETE().
    panel.setTouchable(false);
    holdGuide();
    SoundManager::instance().playEffectSound(Config::EFFECT_ROLE_RANKUPSOUND);
    announce(MainEvent::ROLE_UPDATEEQUIP);
}

void CommandRoleInfo::ROLE_RANKUPEFFECT_COMPLETE(const Value&)
{
    const auto panel = view<PanelRoleInfo>();
    panel->updatePower(PanelRoleInfo::kCountUp);
    const auto& before = heroes().selectOld;
    // Three outcomes are told apart. Without an earlier hero or a changed rank the hold just ends.
    // A new rank name gets a pop-up. A rank that rose under the same name gets none.
    if (!before || before->rank == hero().rank) {
        releaseGuide();
    } else if (before->getRankName() != hero().getRankName()) {
        showResult("PanelRoleRankUp");
    } else { // There is nothing to show, but a tutorial has a step for its opening and one for its closing.
        // The first call releases the hold and advances. The second finds nothing held and only
        // advances.
        resumeGuide();
        resumeGuide();
    }
    panel->setTouchable(true);
}

// Equipment

void CommandRoleInfo::ROLE_EQUIPUP(const Value& data)
{
    // Held before sending, so the tutorial can't move on while the reply is awaited. dressed() or
    // serverFailed() releases it.
    holdGuide();
    server<ServerRoleInfo>()->send_EquipUp(kEquipUp, data);
}

void CommandRoleInfo::ROLE_EQUIPUPALL(const Value&)
{
    view()->setTouchable(false);
    server<ServerRoleInfo>()->send_EquipUpAll(kEquipUpAll, heroParams());
}

void CommandRoleInfo::dressed(PanelRoleInfo& panel, double guideSeconds)
{
    panel.updatePower(PanelRoleInfo::kCountUp);
    SoundManager::instance().playEffectSound(Config::EFFECT_ROLE_EQUIPUPSOUND);
    announce(MainEvent::ROLE_UPDATEEQUIP);
    if (ViewManager::instance().exisit("PanelEquipInfo"))
        closePanel("PanelEquipInfo");
    // Dressing one slot arrives here with a hold, dressing all without. After this pair
    // m_holdsGuide is true only if a tutorial is running now, whichever way was taken, and only
    // then is the delayed step needed.
    releaseGuide();
    holdGuide();
    if (m_holdsGuide)
        delayedCall(guideSeconds, { this, &CommandRoleInfo::resumeGuide }, { .owner = this });
    // Needed after dressing all, which locked touch before sending.
    panel.setTouchable(true);
}

// Skills

void CommandRoleInfo::ROLE_SKILLUSE(const Value& data)
{
    server<ServerRoleInfo>()->send_SkillUse(kSkillUse, data);
}

void CommandRoleInfo::skillRaised(PanelRoleInfo& panel, const Value& index)
{
    announce(MainEvent::ROLE_SKILLINFO_COMPLETE, Value::record({ { "index", index }, { "up", 1 } }));
    announce(MainEvent::UPDATE_HEAD);
    panel.updatePower(PanelRoleInfo::kCountUp);
    countSkillQuest();
    panel.updateSkillTag();
}

void CommandRoleInfo::ROLE_SKILLBUY(const Value&)
{
    const Value rules = systemConstant("skill_point");
    const int vip = userModel().vip_Lv;
    // A negative count is taken as 0, since it also serves as an index into the price list.
    const int made = std::max(userModel().attrs["skill_point_buy"].toInt(), 0);
    const double more = vip > 0 ? gameModel().cfg_Vip[vip]["skill_point_buy"].toNumber(0) : 0;
    // With a "buy_count" of 3 and 2 more for the player's VIP level, the sixth purchase is
    // refused, because made is 5 by then.
    if (made >= rules["buy_count"].toNumber(0) + more)
        return toast(kNoPurchaseText);
    // The list prices the first purchases, and a straight line those beyond its end. With prices
    // 10, 20, 50 the second purchase (made is 1) costs 20. With "price_c" of 20 and 10 the fifth
    // (made is 4) costs 20 * 4 + 10 = 90.
    const int price = made < rules["price"].size()
        ? rules["price"][made].toInt()
        : numberToInt(rules["price_c"][0].toNumber(0) * made + rules["price_c"][1].toNumber(0));
    showQuestion(msg(kPurchaseText, { rules["buy_add"], price, made }),
        { this, [this, price] { buySkillPoints(price); } });
}

void CommandRoleInfo::buySkillPoints(int price)
{
    // The question may be answered after the screen has closed.
    if (!view())
        return;
    // The coins are compared now and not when the question was asked, since they may have changed
    // meanwhile. The price is the one the player was shown.
    if (userModel().coin >= price)
        server<ServerRoleInfo>()->send_SkillBuy(kSkillBuy, Value::record());
    else if (userModel().getUnlock(kRechargeFunction))
        offerRecharge(msg(kRechargeText));
    else
        toast(kFewCoinsText);
}

void CommandRoleInfo::pointsBought(PanelRoleInfo& panel)
{
    announce(MainEvent::ROLE_SKILLINFO_COMPLETE);
    announce(MainEvent::UPDATE_HEAD);
    toast(kBoughtText);
    panel.updateSkillTag();
}

// Experience

void CommandRoleInfo::ROLE_EXP_USE(const Value& data)
{
    server<ServerRoleInfo>()->send_ExpUse(kUseExp, data);
}

// Shows the hero as it would be with the experience gathered so far. The hero's id and the whole
// sum are passed on each step, not just the last gain. The hero shown until now becomes selectOld.
void CommandRoleInfo::ROLE_EXPUSE_ONMYSELF(const Value&)
{
    const auto preview = userModel().getAvatarByExp(hero().id, heroes().addExp);
    if (!preview)
        return;
    heroes().selectOld = std::exchange(heroes().select, preview);
    const auto panel = view<PanelRoleInfo>();
    panel->updatePower(PanelRoleInfo::kCountUp);
    panel->updateLv();
}

void CommandRoleInfo::ROLE_EXPUSE_LEVELUP(const Value&) { view<PanelRoleInfo>()->showLvUpEffect(); }

void CommandRoleInfo::fed(PanelRoleInfo& panel, const Value& counts)
{
    heroes().addExp = 0;
    // From level 10 to 12 this gives 2. A fall in level gives 0.
    heroes().lvupNum = std::max(numberToInt(static_cast<double>(hero().lv) - heroes().selectOld->lv), 0);
    // The count is the one ItemRoleLevelUp sent: 1 plays the effect here, 5 does not.
    if (counts[hero().id].toInt() <= 1) // During a hold they have risen already.
        panel.showLvUpEffect(heroes().lvupNum);
    announce(
        MainEvent::ROLE_EXPUSE_COMPLETE, Value::record({ { "avatar", Value::owning(heroes().select) } }));
    panel.updatePower(PanelRoleInfo::kCountUp);
    panel.updateLv();
}

// Artifacts

void CommandRoleInfo::ROLE_UPDAEINFO(const Value&) { view<PanelRoleInfo>()->update(); }

void CommandRoleInfo::MENU_CLICK(const Value& data)
{
    if (data["id"] != PanelRoleInfo::kArtifactMenu)
        return;
    ModelGodMain& artifacts = model<ModelGodMain>();
    // Set before initData(), so that the model knows where it was opened from while it loads.
    artifacts.select_from = ModelGodMain::kFromHero;
    artifacts.initData();
    showPanel("PanelGodMain");
}

// The tutorial

void CommandRoleInfo::showResult(std::string_view popUp)
{
    ViewManager::instance().showPanel(popUp, { .fun = { this, &CommandRoleInfo::resumeGuide } });
}

// The flag remembers that the wait was asked for here, so releaseGuide() never ends one that it
// has no part in.
void CommandRoleInfo::holdGuide()
{
    if (ModelGuide& guide = model<ModelGuide>(); guide.isGuide()) {
        m_holdsGuide = true;
        guide.wait();
    }
}

void CommandRoleInfo::releaseGuide()
{
    // The exchange stands first in the condition, so the flag is cleared even when there is no
    // guide model.
    if (const auto guide = findModel<ModelGuide>(); std::exchange(m_holdsGuide, false) && guide)
        guide->noWait();
}

void CommandRoleInfo::resumeGuide()
{
    releaseGuide();
    Tutorial::advanceAny();
}
