/*
 * Shows the activity hub: a banner, a strip of tabs and one page for the chosen kind. init
 * registers the command and collects the tabs, initShow builds the fixed frame once, and updateTxt
 * swaps the page whenever another tab is chosen. A page is stacked from top to bottom, each block
 * returning where the next one starts. The update methods refresh single parts of the shown page
 * through m_parts, whose members are empty when the page lacks that part, so they can be called
 * whichever tab is open.
 */
#include "game/view/panel/activity/PanelActivity.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/LocalStore.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_ScrollContainer.h"
#include "game/view/control/Place.h"
#include "game/view/control/Rewards.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/activity/CommandActivity.h"
#include "game/view/panel/activity/ItemActivity.h"
#include "game/view/panel/activity/ModelActivity.h"
#include "game/view/panel/activity/ServerActivity.h"
#include "game/view/panel/activity/SpendingBar.h"
#include "game/view/panel/rank/ModelRank.h"

namespace {

// The initialiser is here for its side effect: it registers the panel under its name as the
// program loads.
const bool isRegistered = registerPanel<PanelActivity>("PanelActivity");

constexpr const char* kTutorial = "ACTIVITY";
constexpr int kTimeText = 21515, kInfoText = 21516, kTipsText = 21517, kRewardsText = 20104,
              kMyRankText = 30207;
constexpr double kMiddle = PanelActivity::kWidth / 2;
// The areas stack: the banner ends at 172, the tabs run from 174 to 324, and the page starts at
// 324.
constexpr Rect kBanner { 6, 6, 608, 166 }, kTabs { 16, 174, 588, 150 }, kPageArea { 8, 324, 604, 558 };
constexpr Rect kTitle { 40, 330, 540, 46 }, kScroll { 26, 382, 568, 374 };
constexpr Point kPortraitMiddle { 460, 300 };
constexpr double kPortraitHeight = 460, kPortraitAlpha = 0.6;

// In the scrolling page
constexpr Point kHeading { 290, 34 };
constexpr double kTextX = 12, kTextWidth = 544, kTextGap = 6, kBlockGap = 12;
constexpr double kTipLineHeight = 25;
constexpr int kTipLineLength = 24;
constexpr LabelStyle kHeadingStyle { .size = 22, .color = 0xFFCC5E },
    kTextStyle { .size = 21, .vAlign = "top" };

Value shownTabs()
{
    const ModelActivity& rules = model<ModelActivity>();
    const Value tabs = Value::list();
    for (const auto& [index, kind] : gameModel().cfg_PloySystemSimple["show_action"].entries()) {
        const String id = kind.toText();
        const Value tab = ModelActivity::settingsOf(id);
        if (!tab.isRecord() || rules.checkIsColse(id) || !rules.checkIsStart(id))
            continue;
        tab.set("index", index);
        // Other code here passes the result of settingsOf as a tab and reads its id, so it depends
        // on the id being set on the settings' record.
        tab.set("id", id);
        tabs.push(tab);
    }
    return tabs;
}

void markAsSeen(const String& kind)
{
    const Value stored = LocalStore::getObject(LocalStore::ACTIVITY);
    if (stored[kind])
        return;
    // Until something has been stored there may be no record to add to, so the first mark starts a
    // new one.
    const Value seen = stored.isRecord() ? stored : Value::record();
    seen.set(kind, true);
    LocalStore::setObject(LocalStore::ACTIVITY, seen);
}

bool countsDays(const Value& tab)
{
    return tab["id"] == ModelActivity::kChess || tab["id"] == ModelActivity::kLogin;
}

String timeText(const Value& tab)
{
    const double created = userModel().add_Time;
    const double start = countsDays(tab) ? created : Tools::instantOf(tab["start_time"]);
    const double end = countsDays(tab) ? created + tab["day"].toNumber() * ModelActivity::kDayMs
                                       : Tools::instantOf(tab["end_time"]);
    // A missing date, or a missing day count, leaves the text empty rather than showing half a
    // range.
    if (std::isnan(start) || std::isnan(end))
        return {};
    // Unlike endOf, the end is not cut back to the hour; only dates are shown, and that cut cannot
    // move it to another day.
    const auto date = [](double ms) { return Tools::formatTimes(ms, true, true, true, /*hasHour*/ false); };
    return date(start) + " - " + date(end);
}

String infoText(const Value& tab)
{
    const Value arguments = Value::list();
    // The text's placeholders are filled by kind: a cd_time of 90 goes in as 90 / 60 = 1.5, the
    // spend gift puts in its cost as money, and the ranking its rank_cost. Other kinds pass no
    // arguments.
    if (countsDays(tab))
        arguments.push(Tools::toNumber(tab["cd_time"].toNumber(0) / 60, 2));
    else if (tab["id"] == ModelActivity::kSpendGift)
        arguments.push(gameModel().getMoney(model<ModelActivity>().getSpendGiftCost()));
    else if (tab["id"] == ModelActivity::kRanking)
        arguments.push(tab["rank_cost"]);
    return Tools::replaceString(tab["info"].toText(), arguments);
}

int giftRank(const String& id)
{
    constexpr int kOrder[] { EquipConfig::UNDEFINE, EquipConfig::AVATAR, EquipConfig::AVATAR_FRAGMENT,
        EquipConfig::EQUIP, EquipConfig::EQUIP_FRAGMENT, EquipConfig::CONSUMABLES };
    // A type outside the list gets 6, one past the last position, and so sorts behind the listed
    // ones.
    return static_cast<int>(std::ranges::find(kOrder, EquipData::getType(id)) - std::begin(kOrder));
}

// Gives the place of the words on it.
Ref<Container> addHeadingPlate(Container& page, double y)
{
    Place::stretched(page, Config::UI_BG_HALF, { 0, y, kHeading.x, kHeading.y });
    return Place::group(page, { kTextX, y + kHeading.y / 2 });
}

}

PanelActivity::PanelActivity() = default;
PanelActivity::~PanelActivity() = default;

ModelGuide* PanelActivity::tutorial() { return Tutorial::running(kTutorial); }

void PanelActivity::init()
{
    // The command has to exist before anything is sent, as send drops every action without one.
    m_command = CommandManager::instance().regsiter<CommandActivity, ServerActivity>(*this);
    initPop({ .w = kWidth, .h = kHeight, .bgType = 1 });
    Place::stretched(*this, Config::UI_BM_ACTIVITY, kBanner);
    resetClose();
    m_tabs = shownTabs();
    // While the ranking is open, no page is built here: its figures are requested first, and
    // initShow is left for a later call.
    if (model<ModelActivity>().checkIsColse(ModelActivity::kRanking))
        initShow();
    else
        send("get_consume_cost_info", Value::record({ { "rank_type", ModelActivity::kRanking } }));
}

void PanelActivity::clear()
{
    // The exchange makes this part run once even if clear is called again, and from here on send
    // does nothing.
    if (std::exchange(m_command, nullptr)) {
        if (ModelGuide* const guides = tutorial())
            guides->nextGuide();
        // findModel is tested because there may be no ranking model to clear.
        if (const auto ranking = findModel<ModelRank>())
            ranking->clear();
    }
    m_parts = {};
    PanelBase::clear();
}

void PanelActivity::send(const String& action, const Value& data)
{
    if (m_command)
        m_command->viewDispatch(action, data);
}

void PanelActivity::initShow()
{
    // m_buttons doubles as the sign that the frame stands, so a repeated call adds nothing twice.
    if (m_buttons)
        return;
    Place::stretched(*this, Config::UI_BM_BINGOBG, kPageArea);
    m_portrait = Place::group(*this, { kPageArea.x, kPageArea.y });
    // The portrait is scaled to a fixed height and may reach beyond the page, so the clip cuts it
    // off at the page's edges.
    m_portrait->setClip(make<ClipRect>(0, 0, kPageArea.width, kPageArea.height));
    Place::stretched(*this, Config::UI_BG_TITLE_7, kTitle);
    m_title = Place::label(*this, "", kTitle, { .color = 0xFFCC5E, .align = "center", .isBold = true });
    m_buttons = Place::group(*this);
    const auto frame = Tools::getNineSliceImage("ui_bg_mask_0001");
    frame->setWidth(kWidth);
    frame->setHeight(kHeight);
    addChild(frame);
    // The frame has just been added above everything so far, so the close button is set up again
    // after it.
    resetClose();

    send("showactivity", Value::record({ { "arr", m_tabs } }));
    updateTxt(m_tabs[0]);
    if (model<ModelActivity>().checkIsInActivity(ModelActivity::kSpending))
        send("get_amass_cost_info");
    // Its steps point at the login gift's page, which need not be the first.
    const Value login = ModelActivity::settingsOf(ModelActivity::kLogin);
    // The tutorial is asked to start only if the login tab is listed; otherwise its steps would
    // have no page to point at.
    if (m_tabs.holds(login) && _guideModel->startIfDue(kTutorial))
        updateTxt(login);
}

void PanelActivity::bind(const Value& tabs)
{
    setList(kTabs.x, kTabs.y, kTabs.width, kTabs.height, horizontalLayout());
    // By then the player may have chosen another tab than the first.
    const auto markShown = [this] {
        if (!m_kind.empty())
            announce(MainEvent::ACTIVITY_CHANGE, ModelActivity::settingsOf(m_kind));
    };
    setTimeList<ItemActivity>(tabs, { .complete = { this, markShown } });
}

void PanelActivity::updateTxt(const Value& tab)
{
    // Tapping the shown tab again must not rebuild its page. Before initShow there is no title or
    // portrait to fill, so such calls are dropped too.
    if (!m_buttons || !tab.isRecord() || tab["id"] == m_kind)
        return;
    m_kind = tab["id"].toText();
    markAsSeen(m_kind);
    // These parts belong to the old page, which buildPage disposes of. They are emptied before the
    // new page fills them, so the update methods never reach a removed node.
    m_parts = {};
    m_title->setText(tab["name"].toText());
    showPortrait(tab);
    buildPage(tab);
    buildButtons();
    updateGetBtn(m_kind);
}

void PanelActivity::showPortrait(const Value& tab)
{
    // The old portrait goes before the check, so that tabs without one do not keep it.
    m_portrait->removeChildren(Disposal::Dispose);
    if (m_kind != ModelActivity::kRanking || !_gameModel->cfg_Avatar.has(tab["last_res"]))
        return;
    const auto hero = make<AvatarData>(Value::record({ { "id", tab["last_res"] } }));
    const auto picture = Place::picture(*m_portrait, hero->bigRes(), kPortraitMiddle);
    // A picture 920 high is scaled by 460 / 920 = 0.5, so every portrait comes out equally tall.
    picture->setScale(kPortraitHeight / picture->height());
    picture->setAlpha(kPortraitAlpha);
}

void PanelActivity::buildPage(const Value& tab)
{
    if (m_scroll)
        m_scroll->removeFromParent(Disposal::Dispose);
    m_scroll = make<C_ScrollContainer>(kScroll.width, kScroll.height);
    m_scroll->setPosition(kScroll.x, kScroll.y);
    // Inserting at the index of the button group keeps each new page below the buttons and the
    // frame, which were added earlier.
    addChildAt(m_scroll, childIndex(*m_buttons));
    m_page = Place::group(*m_scroll);

    double y = 0;
    if (model<ModelActivity>().checkIsAddTime(m_kind))
        y = addBlock(kTimeText, timeText(tab), y);
    if (tab["info"])
        y = addBlock(kInfoText, infoText(tab), y);
    if (m_kind == ModelActivity::kRanking)
        y = addSpendingBar(y);
    if (const Value tips = tab["prompt"]) {
        // Rounds up to whole lines: a length of 50 gives (50 + 23) / 24 = 3 lines, so the block is
        // at least 75 high.
        const int lines = (tips.size() + kTipLineLength - 1) / kTipLineLength;
        y = addBlock(kTipsText, tips.toText(), y, lines * kTipLineHeight);
    }
    if (tab["gift"])
        addRewardsBlock(y);
}

double PanelActivity::addBlock(int heading, const String& text, double y, double leastHeight)
{
    PlacedLine(*addHeadingPlate(*m_page, y), {}).text(msg(heading), kHeadingStyle);
    y += kHeading.y + kTextGap;
    // This label only measures the text in a tall box; it is removed, and the visible one is built
    // with the height found.
    const auto gauge = Place::label(*m_page, text, { kTextX, y, kTextWidth, kHeight }, kTextStyle);
    const double height = std::max(std::ceil(gauge->textBounds().bottom()), leastHeight) + kTextGap;
    gauge->removeFromParent(Disposal::Dispose);
    Place::label(*m_page, text, { kTextX, y, kTextWidth, height }, kTextStyle)->shadowFilter(0x030205);
    // height already includes kTextGap, so it is taken off again: text 40 high puts the next block
    // 40 + 12 below the text's top.
    return y + height + kBlockGap - kTextGap;
}

double PanelActivity::addSpendingBar(double y)
{
    PlacedLine heading(*addHeadingPlate(*m_page, y), {});
    heading.text(msg(kMyRankText, { "" }), kHeadingStyle);
    const auto badge = model<ModelRank>().getMyRank();
    // The badge stands in for the number that the text leaves blank, so its place depends on the
    // width of the words already added.
    badge->setX(heading.width());
    heading.node()->addChild(badge);

    // Tapping a box only sends the claim, with the box's threshold as gift_id; the box itself
    // changes through updateBoxEffect.
    m_parts.bar = make<SpendingBar>(Callback<void(int)>(this, [this](int threshold) {
        send("getRankReward",
            Value::record({ { "rank_type", ModelActivity::kRanking }, { "gift_id", threshold } }));
    }));
    m_parts.bar->setY(y + kHeading.y);
    m_page->addChild(m_parts.bar);
    return y + kHeading.y + SpendingBar::kHeight;
}

void PanelActivity::addRewardsBlock(double y)
{
    m_parts.rewardsHeading = addHeadingPlate(*m_page, y);
    showRewardsHeading(kRewardsText, /*withGoal*/ false);
    m_parts.gifts = Place::group(*m_page, { 0, y + kHeading.y + kBlockGap });
    showGifts(model<ModelActivity>().getGift(m_kind));
}

void PanelActivity::showGifts(const Value& gifts)
{
    // Pages without gifts have no group to fill, and a late update must then do nothing.
    if (!m_parts.gifts)
        return;
    m_parts.gifts->removeChildren(Disposal::Dispose);
    // The page's zero is the left edge of the scroll area, so the panel's middle is shifted by
    // kScroll.x.
    Rewards::place(*m_parts.gifts, Rewards::sorted(gifts, giftRank), { kMiddle - kScroll.x, 0 });
}

void PanelActivity::updateLoginGift() { showGifts(model<ModelActivity>().getGift(m_kind)); }

void PanelActivity::updateAmassBuyGift(const String& kind)
{
    // An update for another kind is ignored, or it would put that kind's rewards on the page being
    // shown.
    if (kind == m_kind)
        showGifts(model<ModelActivity>().getAmassBuyGift(kind));
}

void PanelActivity::updateBoxEffect(int threshold)
{
    if (m_parts.bar)
        m_parts.bar->updateBox(threshold);
}

void PanelActivity::updateCost()
{
    showAmount();
    // A changed amount can reach a tier and so move the next goal, which is why the gifts are
    // looked up again along with the number and the button.
    if (m_kind == ModelActivity::kRecharge || m_kind == ModelActivity::kSpending)
        updateAmassBuyGift(m_kind);
    updateNum();
    updateGetBtn(m_kind);
}
