/*
 * Builds the screen after a fight and leads back out of it. init() picks a layout by mode and
 * outcome; victory layouts stack a banner and sliding groups in m_content, with m_bottom as the
 * running height, and the whole is then centred. Heroes come from a line-up through heroesOf() and
 * are spread by placeHero(). The return button ends in btn2_Click(), which closes the fight and,
 * for hell, goes on to rewards and the check for heroes still fit to fight.
 */
#include "game/view/panel/fight/PanelFightEnd.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Bar.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/Place.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/fight/ItemIconExp.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/task/ModelTask.h"
#include "platform/display/Tween.h"

namespace {

const bool isRegistered = registerPanel<PanelFightEnd>("PanelFightEnd", { .regainsMask = true });

constexpr int kGainText = 30144, kOldRankText = 30228, kSameRankText = 20635, kRewardText = 20089;
constexpr int kFloorText = 35105;

constexpr int kLost = 0, kWon = 1, kTimeOut = 2;
constexpr double kSlideSeconds = 0.2, kFirstDelay = 0.3, kSecondDelay = 0.8;

constexpr double kBannerHeight = 176, kDefeatBannerGap = 50, kDefeatReturnGap = 10;
constexpr double kBackdropMargin = 22, kBackdropPadding = 14, kBackdropAlpha = 0.88;
constexpr double kRankHeight = 120, kRankY = 22, kRankRewardY = 82, kRankAloneLower = 60;
constexpr double kFloorHeight = 90, kOutputHeight = 64, kOutputGap = 25;
constexpr Rect kPlayerBar { 265, 19, 320, 26 };
constexpr double kBarEnd = 14, kBarMiddle = 202; // Of its pictures.
constexpr double kSecondGainX = 265, kHeroPitch = 109, kHeroMargin = 8;
constexpr LabelStyle kGain { .size = 23, .isOutlined = true };
constexpr LabelStyle kRank { .size = 28, .color = Config::COLOR_GOLD, .isBold = true, .isOutlined = true };

int sign() { return model<ModelFight>().sign; }

// Any sign other than a victory or a time-out gets the picture of defeat.
const char* bannerOf(int sign)
{
    return sign == kWon ? "ui_bg_iswin_0000" : sign == kTimeOut ? Config::UI_BG_TIMEOUT : "ui_bg_iswin_0001";
}

// The front row first, up to the first empty seat; those that the player no longer has are left out.
std::vector<Ref<AvatarData>> heroesOf(const Value& lineUp)
{
    std::vector<Ref<AvatarData>> heroes;
    for (const Value& row : lineUp.items())
        for (const Value& seat : row.items()) {
            // A seat is either a record with an id or the bare id.
            const String id = (seat.isRecord() ? seat["id"] : seat).toText();
            // Leaves both loops, not just the row: with seats a, b in the first row and c, empty
            // in the second, a third row is not read.
            if (id.empty())
                return heroes;
            if (const auto hero = userModel().getAvatarById(id))
                heroes.push_back(hero);
        }
    return heroes;
}

Ref<ItemIconExp> addHeroCell(Container& group, const Ref<AvatarData>& hero)
{
    // The cell is given the hero alone, so it has no line of text, and its bar stands at the
    // hero's present share.
    const auto cell = make<ItemIconExp>();
    group.addChild(cell);
    cell->setData(Value::record({ { "data", Value::owning(hero) } }));
    return cell;
}

void checkHellHeroes()
{
    const Value rules = gameModel().cfg_Hell;
    // With a player at level 50 and a hero_level of 10, heroes from level 40 count.
    const int lowest = numberToInt(userModel().lv - rules["hero_level"].toNumber(0));
    // The comparison includes equality: with a hero_number of 5, exactly five fit heroes still
    // open the panel.
    if (std::ssize(userModel().getAvatarsByLevelAndHp(lowest, /*checkHp*/ true))
        <= rules["hero_number"].toInt())
        showPanel("PanelHellFightFail");
}

}

PanelFightEnd::PanelFightEnd() = default;
PanelFightEnd::~PanelFightEnd() = default;

void PanelFightEnd::init()
{
    // Shared by all treasure boxes; btn2_Click() turns it off again.
    m_playMc = true;
    initScreen();
    m_content = Place::group(*this);
    const int mode = model<ModelPVE>().type;
    // Arena and robbery are tested before the outcome, so they keep their own layout after a
    // defeat as well. For the other modes, bind2() takes both defeat and time-out.
    if (mode == ModelPVE::PVP)
        pvpWinEnd();
    else if (mode == ModelPVE::GRAVEORE)
        graveOreBind();
    else if (sign() != kWon)
        bind2();
    else if (mode == ModelPVE::HELL)
        hellBind();
    else
        pveWinEnd();
    // bind2() places its parts on the panel itself and does not raise m_bottom, so a defeat gets
    // no backdrop.
    if (m_bottom > 0)
        addBackdrop();
    // Centred only now, when the height is known, and cut to a whole number: a height of 960 with
    // 701 filled gives 129.
    m_content->setY(std::trunc((height() - m_bottom) / 2));
    DispatchManager::instance().registerListener(
        MainEvent::UPDATE_LVUP_CLOSE, this, &PanelFightEnd::UPDATE_LVUP_CLOSE);
}

void PanelFightEnd::clear()
{
    // Must match the registration in init(), or the dispatcher would keep calling a panel that is
    // gone.
    DispatchManager::instance().unregisterListener(
        MainEvent::UPDATE_LVUP_CLOSE, this, &PanelFightEnd::UPDATE_LVUP_CLOSE);
    // findModel() can come back empty, in which case there are no tags to check.
    if (const auto quests = findModel<ModelTask>())
        quests->checkAllTag();
    PanelBase::clear();
}

// Parts

Ref<Container> PanelFightEnd::addGroup(double height, From from, double delay, Callback<void()> onArrival)
{
    // The group starts one screen width to the side, at the height reached so far.
    const auto group = Place::group(*m_content, { from == From::Left ? -width() : width(), m_bottom });
    // Grows at once and does not wait for the slide, so the next group and the centring in init()
    // can rely on it. After the banner it stands at 176 + 14 = 190, the top of the first group.
    m_bottom += height;
    Tween::to(*group, kSlideSeconds, { { "x", 0 } },
        { .delay = delay, .easing = "easeOutBack", .onComplete = std::move(onArrival) });
    return group;
}

// Behind all that stands under the banner, so that it reads on any battlefield.
void PanelFightEnd::addBackdrop()
{
    // The last group ends with the return button, so stepping back by half its height lets the
    // plate end across the button's middle.
    const double bottom = m_bottom - kReturnHeight / 2;
    const auto backdrop = Place::plate(
        *m_content, "ui_bg_0004", { kBackdropMargin, m_top, width() - 2 * kBackdropMargin, bottom - m_top });
    backdrop->setAlpha(kBackdropAlpha);
    // Goes in at the index after the banner's parts: over the banner, under the groups.
    m_content->setChildIndex(*backdrop, m_bannerParts);
}

void PanelFightEnd::addBanner()
{
    const Point middle { kMiddle, kBannerHeight / 2 };
    // The glow is added before the banner, which then lies over it.
    if (sign() == kWon)
        Place::glow(*m_content, middle);
    Place::picture(*m_content, bannerOf(sign()), middle);
    endBanner(kBannerHeight);
}

// Call it once the banner is complete and before the first group: it counts the children so far,
// and addBackdrop() uses that count as its place.
void PanelFightEnd::endBanner(double height)
{
    m_top = height;
    m_bottom = height + kBackdropPadding;
    m_bannerParts = m_content->childCount();
}

void PanelFightEnd::addGain(Container& group, double x, const String& icon, const String& text)
{
    PlacedLine(group, { x, kGainsHeight / 2 }).icon(icon).gap(6).text(text, kGain);
}

// Makes the player's line with its caption and rule, and returns the bar unfilled; the caller sets
// the share.
Ref<C_Bar> PanelFightEnd::addPlayerExp(Container& group, const String& caption)
{
    // The gain centres itself in a line of kGainsHeight, so a group shifted by half the difference
    // centres it in this taller row.
    addGain(
        *Place::group(group, { 0, (kExpHeight - kGainsHeight) / 2 }), kLeft, Config::UI_BG_TEAMEXP, caption);
    const Rect slices { kBarEnd, kBarMiddle, kPlayerBar.width, 0 };
    const auto bar
        = make<C_Bar>("ui_bg_bar_0000", "ui_bg_bar_0003", slices, slices, 1, /*isCheckToEmpty*/ true);
    bar->name = "player_exp";
    bar->setPosition(kPlayerBar.x, kPlayerBar.y);
    group.addChild(bar);
    addRule(group, kExpHeight);
    return bar;
}

void PanelFightEnd::placeHero(Node& cell, int index, int count, double top)
{
    cell.setPosition(
        kMiddle + (index - (count - 1) / 2.0) * kHeroPitch - ItemCell::kSize / 2, top + kHeroMargin);
}

void PanelFightEnd::addRule(Container& group, double y)
{
    Place::picture(group, Config::UI_BG_LINE, { kMiddle, y });
}

// Layouts call this with their own top. It is placed from the right edge inwards, and a tap leads
// to btn2_Click().
void PanelFightEnd::addReturn(Container& parent, double top)
{
    m_return = Place::button(parent, {}, "ui_bg_return_0003",
        { kRight - kReturnHeight, top, kReturnHeight, kReturnHeight }, { this, &PanelFightEnd::btn2_Click });
    m_return->name = "return";
}

double PanelFightEnd::playerShare(int exp) { return ItemIconExp::share(exp, userModel().getExpMax()); }

// Defeat

void PanelFightEnd::bind2()
{
    const bool isHell = model<ModelPVE>().type == ModelPVE::HELL;
    // Kept in the model because leaveHell() and the reward listener need it after this screen is
    // closed.
    if (isHell)
        model<ModelHellScene>().isFightFail = true;
    const auto back = Place::picture(*this, Config::UI_BM_FAIL, { kMiddle, height() / 2 });
    // The banner's place follows from the height of the picture, which is why the picture is made
    // first.
    const Point banner { kMiddle, back->y() - back->height() / 2 - kDefeatBannerGap };
    if (sign() == kLost && !isHell)
        Place::glow(*this, banner)->setBlend("normal|1,1,1.8");
    // Adding the picture again brings it in front of the glow that was placed after it; the banner
    // then goes over both.
    addChild(back);
    Place::picture(*this, bannerOf(sign()), banner);
    addReturn(*this, back->y() + back->height() / 2 + kDefeatReturnGap);
}

// Arena

void PanelFightEnd::pvpWinEnd()
{
    addBanner();
    addArenaGains();
    createExpSprite_PVP();
    createTeamSprite_PVP();
}

void PanelFightEnd::addArenaGains()
{
    const ModelPVE& arena = model<ModelPVE>();
    const bool hasReward = arena.pvpMark > 0 || arena.pvpCoin > 0;
    // Without a reward the rank moves down by 60, from 22 to 82, where the reward line would be,
    // and the block keeps its height.
    PlacedLine rank(*m_content, { kMiddle, m_bottom + kRankY + (hasReward ? 0 : kRankAloneLower) });
    rank.text(msg(kOldRankText, { arena.pvpOldRank }), kRank).gap(14);
    // An unchanged rank gets a note in place of the arrow and the new number.
    if (arena.pvpRank == arena.pvpOldRank)
        rank.text(msg(kSameRankText), kGain);
    else
        rank.icon(Config::UI_BG_UP0).gap(14).text(std::to_string(arena.pvpRank), kRank);
    if (arena.pvpUp)
        rank.gap(14).icon(Config::UI_BG_HIGHT);
    // Centred last, when the line has its full width.
    rank.centre();

    if (hasReward) {
        PlacedLine reward(*m_content, { kMiddle, m_bottom + kRankRewardY });
        reward.text(msg(kRewardText), kGain);
        // A currency with nothing won is left out, with its gap and icon.
        for (const auto& [currency, amount] : { std::pair("mark", arena.pvpMark), { "coin", arena.pvpCoin } })
            if (amount > 0)
                reward.gap(20)
                    .icon(Tools::getCostTypeRes(currency))
                    .gap(6)
                    .text(std::to_string(amount), kGain);
        reward.centre();
    }
    // This block does not go through addGroup(), so it has to raise m_bottom itself, or the first
    // group would slide over it.
    m_bottom += kRankHeight;
}

void PanelFightEnd::createExpSprite_PVP()
{
    // The gain is shown as 0, and the bar is set straight to the player's present share.
    addPlayerExp(*addGroup(kExpHeight, From::Right, kFirstDelay), msg(kGainText, { 0 }))
        ->percent(playerShare(userModel().exp));
}

void PanelFightEnd::createTeamSprite_PVP()
{
    // Also the offset of the button inside the group, whose height has to include the button for
    // addBackdrop() to end in the right place.
    const double returnTop = kGainsHeight + kHeroesHeight;
    const auto group = addGroup(returnTop + kReturnHeight, From::Left, kSecondDelay);
    const auto gains = Place::group(*group, { 0, kHeroMargin / 2 });
    addGain(*gains, kLeft, Tools::getCostTypeRes("gold"), msg(kGainText, { 0 }));
    addGain(*gains, kSecondGainX, Config::UI_BG_EXP_ICON, msg(kGainText, { 0 }));
    const Heroes heroes = heroesOf(userModel().getEmbattleId());
    for (int i = 0, count = static_cast<int>(heroes.size()); i < count; ++i)
        placeHero(*addHeroCell(*group, heroes[i]), i, count, kGainsHeight);
    addReturn(*group, returnTop);
}

// Robbery

void PanelFightEnd::graveOreBind()
{
    addBanner();
    createExpSprite_GraveOre();
    createTeamSprite_GraveOre();
}

void PanelFightEnd::createTeamSprite_GraveOre()
{
    const double returnTop = kOutputHeight + kHeroesHeight + kHeroMargin;
    const auto group = addGroup(returnTop + kReturnHeight, From::Left, kSecondDelay);

    const Value output = userModel().attrs["grave_battle"]["rob_output"];
    std::vector<String> currencies = output.keys();
    // Gold first, coin second, the rest after them in the order they had: mark, coin, gold becomes
    // gold, coin, mark.
    std::ranges::stable_sort(currencies, {}, [](const String& key) {
        return key == "gold" ? 0 : key == "coin" ? 1 : 2;
    });
    PlacedLine robbed(*group, { kLeft, kOutputHeight / 2 });
    robbed.icon(numbered(Config::UI_BG_GRAVE_WIN, 0));
    for (const String& currency : currencies) {
        // After a failed robbery the currencies are still listed, each with 0.
        const int amount = model<ModelGraveOre>().robSuccess ? output[currency].toInt() : 0;
        robbed.gap(kOutputGap).iconOf(currency).gap(6).text(msg(kGainText, { amount }), kGain);
    }
    // A line too long for the space between the margins is shrunk as a whole: 500 of room for a
    // width of 625 gives a scale of 0.8.
    if (const double room = kRight - kLeft; robbed.width() > room)
        robbed.node()->setScale(room / robbed.width());

    const bool isWon = sign() == kWon;
    // The outcome decides which check applies to the line-up: checkHp after a victory, checkGod
    // otherwise.
    const Heroes heroes = heroesOf(
        userModel().getEmbattleId(ModelUser::kCurrentMode, /*checkGod*/ !isWon, /*checkHp*/ isWon));
    for (int i = 0, count = static_cast<int>(heroes.size()); i < count; ++i) {
        // The hero that comes back from setAvatarGraveore_HpMp() is the one shown, as the cell
        // displays health and mana here in place of the experience bar.
        const auto cell = addHeroCell(*group, userModel().setAvatarGraveore_HpMp(heroes[i]));
        cell->isShowexpProgress(false);
        cell->ShowHpMp();
        placeHero(*cell, i, count, kOutputHeight);
    }
    addReturn(*group, returnTop);
}

// Hell

void PanelFightEnd::hellBind()
{
    addBanner();
    createExpSprite_HELL();
    createTeamSprite_HELL();
}

// The floor takes the row where the other layouts show the player's experience.
void PanelFightEnd::createExpSprite_HELL()
{
    const auto title = getTitle(msg(kFloorText, { model<ModelHellScene>().currentFloor }), 0, 0,
        Config::COLOR_YELLOW, /*isCenter*/ true);
    title->setPosition(kMiddle, kFloorHeight / 2);
    addGroup(kFloorHeight, From::Right, kFirstDelay)->addChild(title);
}

void PanelFightEnd::createTeamSprite_HELL()
{
    const double returnTop = kHeroesHeight + kHeroMargin;
    const auto group = addGroup(returnTop + kReturnHeight, From::Left, kSecondDelay);
    // The line-up is the one stored with the fight, not the one the user model holds.
    const Heroes heroes = heroesOf(model<ModelFight>().teams);
    for (int i = 0, count = static_cast<int>(heroes.size()); i < count; ++i) {
        const auto portrait
            = placeCell<ItemIcon>(*group, Value::owning(userModel().setAvatarHell_HpMp(heroes[i])));
        portrait->showStarAndLv();
        portrait->showVrask(0, 0, /*isCheck*/ true);
        portrait->setTouchable(false);
        placeHero(*portrait, i, count, 0);
    }
    addReturn(*group, returnTop);
}

// Leaving

// The city's layer must stand again before this screen closes: the screens that come back are built on it.
void PanelFightEnd::btn2_Click()
{
    const ModelPVE& campaign = model<ModelPVE>();
    // Taken before the announcements below, so the later choices do not depend on what their
    // listeners do to the campaign.
    const int mode = campaign.type;
    // Boxes that have not opened yet now stay shut while the screen goes away.
    m_playMc = false;
    _gameModel->isBottomFrist = true;
    announce(MainEvent::CLOSE_FIGHT, Value::record({ { "fight", 1 } }));
    closePanel("PanelFightEnd");
    if (campaign.m_changeToMap)
        closePanel("PanelPVECombat");
    // The combat panel is closed only while at least one whole unit of 1000 is left of the
    // cooldown.
    if (mode == ModelPVE::GRAVE && numberToInt(campaign.getCDTime() / 1000) > 0)
        closePanel("PanelGraveCombat");
    announce(MainEvent::CHECK_SHOP_ISOPEN); // Last of these, as a shop covers what is to be closed.
    if (mode == ModelPVE::HELL)
        leaveHell();
}

void PanelFightEnd::leaveHell()
{
    ModelHellScene& tower = model<ModelHellScene>();
    // The rewards are taken out of the model as they are read, so a second call finds none and
    // cannot show them twice.
    if (const Value rewards = std::exchange(tower.fightRewards, {}); !rewards.isEmpty())
        showRewardWindow(userModel().getRewards(rewards, /*isSyn*/ false));
    // With nothing to show no window opens, and none will close.
    if (!ViewManager::instance().exisit("PanelReward"))
        rewardOkClickHandler();
    else if (tower.isFightFail)
        DispatchManager::instance().registerListener(MainEvent::CLOSE_REWARD, rewardListener());
}

// It outlives the screen.
const BusListener& PanelFightEnd::rewardListener()
{
    // One static object serves both registering and unregistering, so the two calls name the same
    // listener.
    static const BusListener listener(&PanelFightEnd::rewardOkClickHandler);
    return listener;
}

void PanelFightEnd::rewardOkClickHandler(const Value&)
{
    // Unregisters itself first, so one defeat leads to one check and later reward windows do not
    // bring it back.
    DispatchManager::instance().unregisterListener(MainEvent::CLOSE_REWARD, rewardListener());
    // Reads and resets the flag in one step; after a victory it is false and nothing more happens.
    if (std::exchange(model<ModelHellScene>().isFightFail, false))
        checkHellHeroes();
}
