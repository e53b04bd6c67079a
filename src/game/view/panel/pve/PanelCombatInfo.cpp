/*
 * Builds the card of one stage in two steps. init takes the stage from ModelPVE and draws the
 * frame, the boss niche and the buttons; fill adds drops, energy, sweep row and team shortly
 * after, using the stage record, the seats and the drop container that the first step left. From
 * then on events change single parts: the counts, the boss figure and the pointing hand. A
 * campaign stage is looked up here by its id, while for a weekday dungeon ModelPVE's select has to
 * be filled beforehand.
 */
#include "game/view/panel/pve/PanelCombatInfo.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_CheckBox.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/Place.h"
#include "game/view/control/Popups.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/PanelCombatSelect.h"
#include "game/view/panel/pve/StageParts.h"
#include "game/view/panel/pve/StageRules.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/display/Slices.h"

using namespace StageParts;
using StageRules::Elite;

namespace {

constexpr int kEnergyText = 20172, kDropsText = 20114, kFormationText = 21528, kStartText = 21028;
constexpr int kResetText = 20571, kSweepText = 20173, kTriesText = 30120, kPassedText = 20860;
constexpr int kNoTeamText = 20865, kTenFoldText = 21529, kSweepAllText = 30110, kNoSweepText = 20784;
// Index into the "unlock" constant, whose entry begins with the level needed.
constexpr int kFormationFunction = 17;
constexpr double kFillSeconds = 0.045; // A sliding card gets going first.

constexpr int kTextSize = 22, kNameSize = 26;
constexpr Point kPointer { -13, -22 }; // From the selected icon's slot.
constexpr Rect kName { 18, 16, 320, 54 };
constexpr Rect kTries { 30, 80, 210, 46 }, kReset { 236, 80, 100, 46 };
constexpr Rect kDescription { 30, 130, 310, 104 };
// Used when the row of tries above the description is hidden.
constexpr double kDescriptionAloneY = 90;
constexpr Rect kEnergyLabel { 30, 238, 60, 40 }, kEnergy { 132, 238, 60, 40 };
constexpr Point kEnergyIcon { 86, 238 }, kSaleBadge { 186, 242 };

constexpr Rect kBossNiche { 352, 16, 260, 264 };
constexpr Point kBossFeet { 478, 262 }, kBossMark { 358, 244 }, kBossJob { 440, 259 };
constexpr double kBadgeScale = 0.6;
constexpr const char* kBossMarkName = "boss_mark";
constexpr double kUsualBossSize = 2500, kShrinkPerUnit = 0.00045;
constexpr double kTalkWidth = 220;
constexpr int kTalkSize = 20, kTalkLine = 9;

constexpr Rect kDropsPlate { 18, 288, 594, 112 }, kDropsLabel { 36, 294, 56, 100 },
    kDrops { 106, 298, 500, 100 };
constexpr int kDropPlaces = 5;
constexpr double kDropGap = 10;

constexpr Rect kFormation { 24, 410, 130, 56 }, kRule { 168, 414, 2, 48 }, kNoTeam { 184, 410, 400, 56 };
constexpr Point kTeam { 184, 415 };
constexpr double kTeamScale = 0.5, kTeamGap = 2;
constexpr uint32_t kRuleColor = 0x9A9285;

constexpr Rect kStart { 416, 476, 192, 74 }, kSweep { 24, 486, 130, 56 }, kTickets { 212, 470, 120, 40 };
constexpr Point kTicketIcon { 168, 470 }, kTenFold { 166, 510 };

// The first one of the last wave that has any.
Value findBoss(const Value& waves)
{
    // Goes from the last wave to the first, so a boss in a late wave is preferred to one in an
    // early wave. A wave keeps its units in entry 1, as rows.
    for (int wave = waves.size() - 1; wave >= 0; --wave)
        for (const Value& row : waves[wave][1].items())
            for (const Value& unit : row.items())
                if (unit.has("boss"))
                    return unit;
    return {};
}

std::vector<String> dropIds(const Value& stage, bool isElite)
{
    // For each id taken, shown keeps its getEquipId. An id that is already listed, or that an
    // earlier one stands for in this way, is left out.
    std::vector<String> ids, shown;
    const auto add = [&](const String& id) {
        if (std::ranges::count(shown, id) > 0 || std::ranges::count(ids, id) > 0)
            return;
        ids.push_back(id);
        shown.push_back(EquipData(id, 1).getEquipId());
    };
    // Elite rewards go in first and so lead the row of drops. Their ids are the keys of each
    // entry's first element, and those without an equipment type are skipped.
    if (isElite)
        for (const Value& entry : stage["advanced_reward"].items())
            for (const String& id : entry[0].keys())
                if (EquipData::getType(id) >= 0)
                    add(id);
    for (const Value& id : stage["show_reward"].items())
        add(id.toText());
    return ids;
}

}

PanelCombatInfo::PanelCombatInfo()
    : m_pve(model<ModelPVE>())
{
}

PanelCombatInfo::~PanelCombatInfo() = default;

bool PanelCombatInfo::isElite() const { return m_pve.type == ModelPVE::ADVANCED; }

int PanelCombatInfo::triesLeft() const { return m_pve.getLastCount(stageId(), m_pve.type); }

void PanelCombatInfo::init()
{
    // Set before anything else, since the steps below branch on it.
    m_isGrave = m_pve.type == ModelPVE::GRAVE;
    // Has to run before the drawing, which reads m_combat_info.
    takeStage();
    addFrame();
    addBoss();
    // Asked here because updateHand would otherwise call for the hand to be hidden, though nothing
    // has changed yet.
    if (_guideModel->isHandGuide())
        updateHand();
    // Until this call has run there is no sweep button or ticket label, and updateCounts has to
    // cope with that.
    delayedCall(kFillSeconds, { this, &PanelCombatInfo::fill }, { .owner = this });
    setX((_gameModel->stageWidth - panelWidth) / 2);

    // Listening begins when the widgets of the first step exist, because the handlers change them.
    m_listeners.add(MainEvent::PVE_COMBAT_ADVANCED_UPDATE, { this, &PanelCombatInfo::updateCounts });
    m_listeners.add(MainEvent::PAY_UPDATE, { this, &PanelCombatInfo::updateCounts });
    m_listeners.add(MainEvent::PVE_SHOW_AVATAR, { this, &PanelCombatInfo::showAvatar });
    m_listeners.add(MainEvent::UPDATE_INIT_MENU, { this, &PanelCombatInfo::updateHand });
    m_listeners.add(MainEvent::SAVE_GUIDE, { this, &PanelCombatInfo::guideSaved });
}

void PanelCombatInfo::clear()
{
    // Goes first, so that no event reaches a card that is being taken down.
    m_listeners.clear();
    removeTweensOf(*this);
    // Emptied so that the next getCurrentTeamIds reads the line-up anew, even without being asked
    // to update.
    m_pve.currentItem = {};
    PanelBase::clear();
}

void PanelCombatInfo::takeStage()
{
    if (m_isGrave) {
        // The dungeon's stage is already in select; what is taken here is which heroes may join.
        m_pve.sex = m_pve.cycleSel["gender"].toInt();
    } else {
        // Read before select is replaced, because setArgs is given the old key together with the
        // new record.
        const String keyBefore = m_pve.select["only_key"].toText();
        m_pve.select = m_pve.getCombatInfoByID(m_pve.combatId, m_pve.type);
        // Slot and origin replace the defaults of getCombatInfoByID, so the record tells where on
        // the strip the card was opened and from where the player came.
        m_pve.select.set("select_key", m_pve.m_combat_selectIndex);
        m_pve.select.set("from_key", m_pve.pveFrom);
        // The chapter's screen comes back on this stage.
        if (m_pve.select && !keyBefore.empty())
            ViewManager::instance().setArgs("only_key", keyBefore, m_pve.select);
    }
    m_combat_info = m_pve.select;
    const Value seats = m_combat_info["team_line"];
    // A stage without its own list of seats gets three in front and two on the bench. This must be
    // settled before addTeam reads the line-up.
    m_pve.teamDisn = seats.isList() ? seats : Value::list({ 3, 2 });
}

// The upper part and the buttons

void PanelCombatInfo::addFrame()
{
    _bg = Place::plate(*this, Config::UI_BG_PVE, { 0, 0, panelWidth, kHeight });
    _bg->setTouchable(true);
    if (!m_isGrave) {
        // The slot must lie within ICON_ARR: at() throws beyond its end, and a negative slot
        // becomes a huge index through the cast.
        const double slotX = PanelCombatSelect::ICON_ARR.at(static_cast<size_t>(m_pve.m_combat_selectIndex));
        addChild(Tools::getImage("ui_bg_pve_pointer", slotX + kPointer.x, kPointer.y));
        // A dungeon's card has no pointer and no neighbours on a strip, so it doesn't listen for
        // swipes.
        on(TouchEvent::kType, this, &PanelCombatInfo::onSwipe);
    }
    addChild(Tools::getImage("ui_bg_title_2", kName.x, kName.y));
    Place::label(*this, m_combat_info["name"].toText(), kName, { .size = kNameSize, .align = "center" })
        ->setFontBold(true);
    m_tries = Place::label(*this, "", kTries, { .size = kTextSize, .color = Config::COLOR_B31806 });
    // A dungeon's longer text under "desc1" is preferred to "info". Both are keys for msg, while a
    // campaign stage's text is used as it stands.
    const Value story = m_pve.cycleSel["desc1"] ? m_pve.cycleSel["desc1"] : m_pve.cycleSel["info"];
    m_description = Place::label(*this, m_isGrave ? msg(story) : m_combat_info["info"].toText(), kDescription,
        { .size = kTextSize, .color = Config::COLOR_BLACK });
    m_description->setVAlign("top");
    m_reset = Place::button(
        *this, msg(kResetText), C_Button::SMALL1, kReset, { this, &PanelCombatInfo::offerReset });
    // Needs the tries label, the description and the reset button made above. The sweep row is
    // still missing, so its part is skipped this time.
    updateCounts();

    Place::label(*this, msg(kEnergyText), kEnergyLabel, { .size = kTextSize, .color = Config::COLOR_5D2800 });
    addChild(Tools::getImage(Tools::getCostTypeRes("energy"), kEnergyIcon.x, kEnergyIcon.y));
    Place::plate(*this, "ui_bg_0010", kDropsPlate);
    Place::label(
        *this, msg(kDropsText), kDropsLabel, { .size = kTextSize, .color = kCream, .align = "center" });
    m_drops = make<ScrollContainer>(kDrops.width, kDrops.height);
    m_drops->name = "drops";
    m_drops->setPosition(kDrops.x, kDrops.y);
    addChild(m_drops);

    m_formation = Place::button(
        *this, msg(kFormationText), C_Button::NORMAL2, kFormation, { this, &PanelCombatInfo::openFormation });
    m_formation->name = "formation";
    // Below the level in the config the button stays on the card but is disabled.
    m_formation->setEnabled(systemConstant("unlock")[kFormationFunction][0].toInt() <= userModel().lv);
    m_start = Place::button(
        *this, msg(kStartText), C_Button::NORMAL, kStart, { this, &PanelCombatInfo::checkStart });
    m_start->name = "start";
    ignoreSecondTap(*m_start);
}

// Works only once addFrame has made the drop container.
void PanelCombatInfo::setGetSpriteTouchable(bool isTouchable) { m_drops->setTouchable(isTouchable); }

void PanelCombatInfo::addBoss()
{
    const Value unit = findBoss(m_combat_info["line"]);
    if (unit.isNone()) {
        // With no niche beside it the description runs across the card, keeping its left margin of
        // 30 on the right too.
        m_description->setWidth(panelWidth - 2 * kDescription.x);
        return;
    }
    m_boss = make<WarriorData>(unit);
    Place::plate(*this, Config::UI_BG_LINE_3, kBossNiche);
    const auto mark = Tools::getImage(Config::UI_BG_HELL_BOSS, kBossMark.x, kBossMark.y);
    // showAvatar finds the mark by this name to learn how deep the figure belongs.
    mark->name = kBossMarkName;
    addChild(mark);
    const auto job
        = Tools::getImage(numbered(Config::UI_BG_ROLETYPE_, m_boss->getType()), kBossJob.x, kBossJob.y, true);
    job->setScale(kBadgeScale);
    addChild(job);
    // In the campaign the figure waits for PVE_SHOW_AVATAR; a dungeon's card shows it at once.
    if (m_isGrave)
        showAvatar();
}

void PanelCombatInfo::showAvatar(const Value&)
{
    // Taking the boss out of m_boss means that the figure is made once, however often the event
    // comes. A stage without a boss ends here as well.
    const Ref<WarriorData> boss = std::exchange(m_boss, nullptr);
    if (!boss)
        return;
    const double size = boss->config() ? boss->config()->width + boss->config()->height : 0;
    // Width and height together up to 2500 leave the scale at 1. A sum of 3500 gives 1 / (1 + 1000
    // * 0.00045), about 0.69, so big figures shrink gradually and never reach 0.
    const double scale = 1 / (1 + std::max(0.0, size - kUsualBossSize) * kShrinkPerUnit);
    const auto figure = Tools::getWarrior(boss->id, kBossFeet.x, kBossFeet.y);
    figure->name = "boss";
    // The negative sign mirrors the figure.
    figure->setScaleX(-scale);
    figure->setScaleY(scale);
    figure->setTouchable(false);
    addChildAt(figure, childIndex(*childByName(kBossMarkName))); // Behind its badges.
    if (const Value talk = m_combat_info["talk"])
        figure->showPop(Tools::formatFontColor(
                            Tools::formatLineMax(msg(talk), kTalkLine), Config::COLOR_BLACK, kTalkSize),
            0, "textpop_top", {}, kTalkWidth);
}

// The lower part

void PanelCombatInfo::fill()
{
    addDrops();
    addEnergy();
    addSweep();
    addTeam();
}

void PanelCombatInfo::addDrops()
{
    m_drops->setVerticalPolicy(ScrollPolicy::Off);
    m_drops->setElasticEdges(false);
    const Value items = previewItems(dropIds(m_combat_info, isElite()));
    // Shows at least five places: three items are followed by two empty frames, while seven items
    // make seven cells and a row that scrolls.
    for (int place = 0; place < std::max(items.size(), kDropPlaces); ++place) {
        const double x = place * (ItemCell::kSize + kDropGap);
        if (place >= items.size()) {
            m_drops->addChild(Tools::getImage(numbered(Config::UI_BG_EQUIP_, 0), x));
            continue;
        }
        placeCell<ItemEquip>(*m_drops, items[place], { x, 0 });
    }
}

void PanelCombatInfo::addEnergy()
{
    m_spend_energy = StageRules::shownEnergy(m_combat_info);
    Place::label(
        *this, std::to_string(m_spend_energy), kEnergy, { .size = kNameSize, .color = Config::COLOR_BLACK })
        ->name
        = "energy";
    if (StageRules::isOnSale(m_combat_info))
        addChild(Tools::getImage(Config::UI_BG_SALE2, kSaleBadge.x, kSaleBadge.y));
}

void PanelCombatInfo::addTeam()
{
    _teamIds = m_pve.getCurrentTeamIds(true); // The card that slides out may have other seats.
    // A line-up with no hero gets a line of text in place of the rule and the portraits.
    if (StageRules::countHeroes(_teamIds) == 0) {
        Place::label(*this, msg(kNoTeamText), kNoTeam, { .size = kTextSize, .color = Config::COLOR_5D2800 });
        return;
    }
    const auto rule = make<Quad>(kRule.width, kRule.height, kRuleColor);
    rule->setPosition(kRule.x, kRule.y);
    addChild(rule);
    double x = kTeam.x;
    // Goes through the rows and seats backwards while x grows. [[a, b, c], [d, e]] is drawn as e,
    // d, c, b, a, so the first seat of row 0 stands at the right end.
    for (const int row : { 1, 0 })
        for (int seat = _teamIds[row].size() - 1; seat >= 0; --seat) {
            const auto portrait = placeCell<ItemIcon>(
                *this, Value::owning(userModel().getAvatarById(_teamIds[row][seat].toText())));
            portrait->clearType();
            portrait->setTouchable(false);
            portrait->setScale(kTeamScale);
            portrait->setPosition(x, kTeam.y);
            x += portrait->width() + kTeamGap;
        }
}

void PanelCombatInfo::addSweep()
{
    // Sweeping is offered for a big campaign stage with all three stars, from the level in the
    // config on. Otherwise m_sweep stays null, which updateCounts takes as the sign that there is
    // no row to fill.
    if (m_isGrave || userModel().lv < systemConstant("combat_sweep")[3].toInt()
        || m_combat_info["star"] != ModelPVE::kAllStars || !ModelPVE::isCombat_B(stageId()))
        return;
    m_sweep = Place::button(
        *this, msg(kSweepText), C_Button::NORMAL1, kSweep, { this, &PanelCombatInfo::checkSweep });
    addChild(Tools::getImage(Config::UI_BG_SWEEP_ICON, kTicketIcon.x, kTicketIcon.y));
    m_tickets = Place::label(*this, "", kTickets, { .size = kTextSize, .color = Config::COLOR_BLACK });
    m_tickets->name = "tickets";
    m_tenFold = Tools::getCheckBox(msg(kTenFoldText), C_CheckBox::SKIN0, kTenFold.x, kTenFold.y);
    addChild(m_tenFold);
    m_tenFold->setFontColor(Config::COLOR_5D2800);
    m_tenFold->setFontSize(kTextSize);
    // The box is made even for a player who is no VIP and is merely hidden, so updateCounts can
    // set its text without a test.
    m_tenFold->setVisible(_gameModel->getIsVip());
    m_combat_sweep_time_unlock = StageRules::lowestVipLevelWith("combat_sweep_time");
    m_vip_unlock = StageRules::lowestVipLevelWith("combat_sweep_times");
    // The call in addFrame came before the sweep row existed; this one fills in the tickets and,
    // for an elite stage, the texts that depend on the tries.
    updateCounts();
}

// Tries and tickets
void PanelCombatInfo::updateCounts(const Value&)
{
    const ModelUser& user = userModel();
    // The normal mode has no limit of tries; the 0 is a filler that is not used there.
    const int left = isElite() ? triesLeft() : 0;
    // An elite stage shows its tries, a normal one shows that it has been passed. A dungeon has no
    // frontier, so checkCombatIdIsPass is false, the row is hidden and the description moves up
    // from 130 to 90.
    const bool hasRow = isElite() || m_pve.checkCombatIdIsPass(stageId(), m_pve.type);
    m_tries->setVisible(hasRow);
    m_tries->setText(
        isElite() ? msg(kTriesText, { left, StageRules::elite(Elite::Tries) }) : msg(kPassedText));
    m_description->setY(hasRow ? kDescription.y : kDescriptionAloneY);
    // Resetting needs an elite stage with no tries left and a VIP level whose row allows buying.
    // The level is tested first, so getVip is not asked for level 0.
    m_reset->setVisible(
        isElite() && left <= 0 && user.vip_Lv > 0 && _gameModel->getVip(user.vip_Lv)["combat_advanced_buy"]);
    if (!m_sweep)
        return;
    m_tickets->setText(std::to_string(user.getItemCountById(StageRules::kSweepTicket)));
    if (isElite()) {
        m_sweep->setEnabled(left > 0, false, left > 0);
        // For an elite stage the box names the tries that are left, 2 for example, instead of the
        // fixed text it was made with.
        m_tenFold->setText(left > 0 ? msg(kSweepAllText, { left }) : msg(kNoSweepText));
    }
}

// The pointing hand

void PanelCombatInfo::updateHand(const Value&)
{
    // Without a guide the hand is put away. With one it points only at the frontier's stage; on
    // another stage it is left as it is.
    if (!_guideModel->isHandGuide())
        _guideModel->hideHandGuide();
    else if (m_pve.isFrontier(stageId()))
        pointAtStart();
}

void PanelCombatInfo::guideSaved(const Value& data)
{
    // Points at the start button for this one step without asking isHandGuide or whether the stage
    // is the frontier.
    if (data["gid"] == "A" && data["code"] == -1)
        pointAtStart();
}

void PanelCombatInfo::pointAtStart()
{
    // The centre of the start button, (512, 513) with the present layout, so the hand follows if
    // kStart changes.
    _guideModel->showHandGuide(this, kStart.x + kStart.width / 2, kStart.y + kStart.height / 2);
}
