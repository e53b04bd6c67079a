/*
 * Builds the screen for browsing units and handles its buttons. Browsing, resetting and changing
 * the mode end in pageNum, which throws away the whole group and builds it anew from choiceType,
 * the page and the unit's id. clear() takes the Warrior objects down together with the group, so
 * it has to run before new figures are made. Actions and bans need no rebuild and reach the
 * figures through forEachFigure. The mode chosen by button is kept in LocalStore, while the unit's
 * index lasts only as long as this object.
 */
#include "game/view/layer/fight/view/WarriorViewer.h"

#include "game/utils/LocalStore.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/Place.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/FightParts.h"
#include "game/view/layer/fight/view/WarriorBar.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "game/view/layer/single/SingleLocalStore.h"
#include "game/view/layer/single/SingleTools.h"
#include "platform/display/Image.h"
#include "platform/ui/Slider.h"

namespace {

constexpr std::string_view kStoreKey = "FightPop";
constexpr bool kPerPlayer = false, kDeviceWide = true;
constexpr uint32_t kYellow = 0xFFFF00;

constexpr int kColumns = 6;
constexpr Point kFirstFigure { 60, 220 }, kFigureStep { 104, 155 }, kCaption { -15, 8 };
constexpr Point kLargeFigure { 420, 700 }, kLargeCaption { 410, 738 };
constexpr Point kPageRow { 10, 760 }, kActionRow { 170, 815 }, kBrowseRow { 145, 880 };
constexpr double kButtonSize = 50, kActionWidth = 76, kBrowseWidth = 138, kBrowseScale = 0.7;
constexpr int kButtonFont = 22;

int unitCount() { return static_cast<int>(SingleTools::getWarriorIdList().size()); }

}

struct WarriorViewer::Command {
    String caption;
    std::function<void()> run;
};

WarriorViewer::WarriorViewer()
{
    const int stored = LocalStore::getObject(kStoreKey, kPerPlayer, kDeviceWide)["choiceType"].toInt();
    // A stored value other than kOneUnit opens the overview, so kRepeatedUnit does not come back
    // after a restart.
    choiceType = stored == kOneUnit ? kOneUnit : kAllUnits;
}

WarriorViewer::~WarriorViewer() = default;

void WarriorViewer::open(Container& parent)
{
    m_parent = &parent;
    refreshShow();
}

void WarriorViewer::clear()
{
    // The list is emptied before the units are cleared, so code called back from a unit's clear()
    // finds no half-cleared figures in it.
    for (const Ref<Warrior>& unit : std::exchange(m_showWarriorList, {}))
        unit->clear();
    m_slidersDic.clear();
    discard(m_showSpr);
}

String WarriorViewer::currentId() const
{
    // With an empty unit list, index 0 has nothing to fetch; the empty id then tells pageNum to
    // show no large figure.
    return m_checkIndex < unitCount() ? SingleTools::getWarriorIdList()[m_checkIndex] : String();
}

WarriorSprite* WarriorViewer::firstFigure() const
{
    return m_showWarriorList.empty() ? nullptr : m_showWarriorList.front()->warriorSpr();
}

// Building

void WarriorViewer::refreshShow() { pageNum(0, currentId()); }

void WarriorViewer::pageNum(int page, const String& id, const String& anm)
{
    // Runs before the check of the parent, so the old units go even when there is nowhere to show
    // new ones.
    clear();
    if (!m_parent)
        return;
    m_showSpr = Place::group(*m_parent.get());
    m_showPage = page;
    if (choiceType != kOneUnit) {
        // An id fills the page with copies of one unit, and an empty id lists the units
        // themselves. The page buttons pass no id, so they lead back to the list.
        addPage(page, choiceType == kAllUnits ? String() : id);
        addPageButtons();
    } else if (!id.empty()) {
        addFigure(id, anm, 1, kLargeFigure, 2);
        addCaption(*m_showWarriorList.back(), kLargeCaption, 30, 0.6, 50);
    }
    addActionButtons();
}

void WarriorViewer::addPage(int page, const String& id)
{
    const int first = page * PAGE_NUM;
    for (int i = first; i < std::min(unitCount(), first + PAGE_NUM); ++i) {
        // first is a multiple of 24 and so of kColumns, which lets i % kColumns give the column
        // directly. On page 1, i = 31 lands in column 1 and row 1, at 164 and 375, for team 2.
        const Point place { kFirstFigure.x + i % kColumns * kFigureStep.x,
            kFirstFigure.y + (i - first) / kColumns * kFigureStep.y };
        addFigure(id.empty() ? SingleTools::getWarriorIdList()[i] : id, {}, 1 + i % 2, place, 0.8);
        addCaption(*m_showWarriorList.back(), { place.x + kCaption.x, place.y + kCaption.y }, 20, 0.4, 25);
    }
}

void WarriorViewer::addFigure(const String& id, const String& anm, int team, Point place, double scale)
{
    const auto unit = make<Warrior>(id, Value::record({ { "isg", 1 }, { "ct", 1 }, { "anm", anm } }));
    unit->team = team;
    // Listed even if it has no sprite, because the callers take the caption's unit from back() and
    // clear() must reach it.
    m_showWarriorList.push_back(unit);
    WarriorSprite* const figure = unit->warriorSpr();
    if (!figure)
        return;
    figure->name = id;
    figure->setPosition(place.x, place.y);
    figure->setScaleX(scale);
    figure->setScaleY(scale);
    // Index 0 puts the figure beneath what the group already holds, so a later figure does not
    // cover an earlier caption.
    m_showSpr->addChildAt(figure, 0);
}

void WarriorViewer::addCaption(const Warrior& unit, Point place, int size, double iconScale, double iconGap)
{
    const auto label = Tools::getTextField(unit.id(), -1, -1, size, false, kYellow);
    label->setPosition(place.x, place.y);
    m_showSpr->addChild(label);
    const Ref<Image> icon = Tools::getImage(WarriorBar::jobTexture(unit), place.x - iconGap, place.y);
    icon->setScale(iconScale);
    m_showSpr->addChild(icon);
}

void WarriorViewer::addPageButtons()
{
    // With 48 units there are pages 0 and 1; the 49th adds page 2.
    for (int page = 0; page * PAGE_NUM < unitCount(); ++page) {
        const auto button = Place::button(*m_showSpr, std::to_string(page), C_Button::SMALL,
            { kPageRow.x + page * kButtonSize, kPageRow.y, kButtonSize, kButtonSize },
            { this, [this, page] { pageOn(page); } });
        if (page == m_showPage)
            button->setFontColor(kYellow);
    }
}

void WarriorViewer::addRow(
    Point place, std::initializer_list<Command> commands, const char* skin, double width, double scale)
{
    for (const Command& command : commands) {
        // The height is divided by the scale, so the button shows 50 high at either scale in use.
        const auto button = Place::button(*m_showSpr, command.caption, skin,
            { place.x, place.y, width, kButtonSize / scale }, { this, command.run });
        // The caption identifies the button that saveAnimationName relabels. The weak reference
        // does not keep it alive once the group is discarded.
        if (command.caption == sourceCaption())
            m_sourceButton = button;
        // The text shrinks less than the button: at a scale of 0.7 the font is set to 26 and
        // appears at about 18, not 15.
        button->setFontSize(static_cast<int>(kButtonFont / std::sqrt(scale)));
        button->setScale(scale);
        place.x += width * scale;
    }
}

void WarriorViewer::addActionButtons()
{
    const auto run = [this](void (WarriorViewer::*step)()) { return [this, step] { (this->*step)(); }; };
    if (choiceType == kOneUnit)
        addRow(kActionRow,
            { { "重置", run(&WarriorViewer::checkReset) }, { "切换", [this] { setChoice(kAllUnits); } },
                { "变形", run(&WarriorViewer::allDonesRandom) }, { "换装", [this] { changeBone(); } },
                { sourceCaption(), run(&WarriorViewer::saveAnimationName) },
                { "换骨", run(&WarriorViewer::changeAnimationName) } },
            C_Button::SMALL, kActionWidth, 1);
    else
        addRow(kActionRow,
            { { "测效", run(&WarriorViewer::checkReset) }, { "切换", [this] { setChoice(kOneUnit); } },
                { "全禁", run(&WarriorViewer::allBanOn) }, { "全解", run(&WarriorViewer::allBanOff) } },
            C_Button::SMALL, kActionWidth, 1);
    addRow(kBrowseRow,
        { { "上个战士", run(&WarriorViewer::checkPrev) }, { "随机战士", run(&WarriorViewer::checkRandom) },
            { "下个战士", run(&WarriorViewer::checkNext) },
            { "随机动作", run(&WarriorViewer::showActionRandom) },
            { "下个动作", run(&WarriorViewer::showActionNext) } },
        C_Button::NORMAL1, kBrowseWidth, kBrowseScale);
}

// Buttons

void WarriorViewer::browseTo(int index)
{
    const int count = std::max(1, unitCount());
    // Adding count before the remainder wraps both ends: with 30 units, -1 becomes 29 and 30
    // becomes 0. The lower bound of 1 for count avoids a division by zero when the list is empty.
    m_checkIndex = (index + count) % count;
    // The overview gives way to copies of the chosen unit, while kOneUnit stays as it is.
    if (choiceType == kAllUnits)
        choiceType = kRepeatedUnit;
    refreshShow();
}

void WarriorViewer::checkPrev() { browseTo(m_checkIndex - 1); }

void WarriorViewer::checkNext() { browseTo(m_checkIndex + 1); }

void WarriorViewer::checkRandom() { browseTo(Tools::getRandom(0, std::max(0, unitCount() - 1))); }

void WarriorViewer::checkReset()
{
    // addBonesUI reads the stored scales when it sets up a figure, so they go before the rebuild.
    m_bonesScale.clear();
    browseTo(choiceType == kAllUnits ? 0 : m_checkIndex);
}

void WarriorViewer::setChoice(int type)
{
    choiceType = type;
    refreshShow();
    LocalStore::setObject(kStoreKey, Value::record({ { "choiceType", type } }), kPerPlayer, kDeviceWide);
}

void WarriorViewer::forEachFigure(const std::function<void(WarriorSprite&)>& act) const
{
    for (const Ref<Warrior>& unit : m_showWarriorList)
        if (WarriorSprite* const figure = unit->warriorSpr())
            act(*figure);
}

void WarriorViewer::banAll(bool isBanned)
{
    // No rebuild follows: the figures on show stay, but from now on a tap flips a ban even if
    // browsing had set kRepeatedUnit.
    choiceType = kAllUnits;
    SingleLocalStore::instance().allWarriorBan(isBanned);
    forEachFigure(&WarriorSprite::showBan);
}

void WarriorViewer::allBanOn() { banAll(true); }

void WarriorViewer::allBanOff() { banAll(false); }

void WarriorViewer::showActionRandom()
{
    forEachFigure([](WarriorSprite& figure) { figure.randomAction(); });
}

void WarriorViewer::showActionNext()
{
    forEachFigure([](WarriorSprite& figure) { figure.nextAction(); });
}

String WarriorViewer::sourceCaption() const { return m_animationName.empty() ? "存骨" : m_animationName; }

void WarriorViewer::saveAnimationName()
{
    if (!m_sourceButton || m_showWarriorList.empty())
        return;
    m_animationName = m_showWarriorList.front()->id();
    m_sourceButton->setText(m_animationName);
}

void WarriorViewer::changeAnimationName()
{
    // Rebuilds with the same unit and passes the saved id along as anm. Only the kOneUnit branch
    // of pageNum hands it on to addFigure.
    if (!m_animationName.empty())
        pageNum(0, currentId(), m_animationName);
}
