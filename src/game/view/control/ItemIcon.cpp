/*
 * Draws a unit as a portrait, a seat with its figure or an empty seat, and lays marks such as
 * stars, level and bars on it. The look comes from the parents and the tag, so the cell has to be
 * in its place before init runs. The star, level and bar methods first test the portrait or their
 * own field, and so do nothing on a seat. A tap passes the checks in tapped before moveHero
 * announces the move; the line-up itself isn't changed here.
 */
#include "game/view/control/ItemIcon.h"

#include "game/base/PanelBase.h"
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Bar.h"
#include "game/view/control/C_Star.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/sign/ModelSign.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"

namespace {

constexpr std::string_view kFormation = "PanelEmbattle";
const char *const kInTeam = "em_inteam", *const kOutOfTeam = "em_outteam", *const kEmptySeat = "em_null";
constexpr int kLeaderStays = 30265, kHasFallen = 20916; // Texts

constexpr double kMiddle = ItemCell::kSize / 2;
constexpr double kPictureMargin = 3;
constexpr double kJobScale = 0.6;
constexpr double kFigureScale = 0.6, kFigureHigher = 5, kSeatJobLower = 10;
constexpr int kEmptyWidth = 95, kEmptyHeight = 140, kEmptyY = -50;

constexpr int kStarsOfAColour = 5, kStarGap = -7;
constexpr double kStarScale = 0.65;
constexpr int kLevelSize = 15;
constexpr double kLevelLower = 2;

constexpr int kTeamSize = 20;
constexpr double kTeamLower = 5;

constexpr double kHeightWithBars = 120, kBarScale = 0.5, kHpY = 95, kMpY = 110, kKilledHigher = 15;
constexpr Rect kBarEnds { 30, 30, 0, 0 };
constexpr double kPerMille = 1000;

constexpr double kHeightWithName = 100, kNameY = 120;

// In this mode heroes are marked with the number of their team, and their hit points are set to
// full instead of being shown as bars.
bool isGuardTeams()
{
    return model<ModelPVE>().type == ModelPVE::GRAVEORE && model<ModelPVE>().signType == 0;
}

bool isFormation(const Node* node)
{
    // The cast gives null for a null node as well, so a missing parent is simply no formation.
    const auto panel = dynamic_cast<const PanelBase*>(node);
    return panel && panel->className() == kFormation;
}

// Lets callers climb several levels without checking each: once a parent is missing, the rest is
// null.
Node* above(const Node* node) { return node ? node->parent() : nullptr; }

}

ItemIcon::ItemIcon() = default;
ItemIcon::~ItemIcon() = default;

WarriorData* ItemIcon::unit() const { return data().as<WarriorData>(); }

// Null for a WarriorData that is no hero; such a cell can be described but not tapped.
AvatarData* ItemIcon::hero() const { return data().as<AvatarData>(); }

String ItemIcon::tag() const { return (unit() ? unit()->tag : data()["tag"]).toText(); }

// Looks at the parent's grandparent, two levels further up than for a seat, which lies directly in
// the panel.
bool ItemIcon::isFormationRow() const { return isFormation(above(above(parent()))); }

ItemIcon::Look ItemIcon::look() const
{
    // Portraits in the list can carry the same "em_inteam" tag as seats, so the place in the tree
    // is asked before the tag. A list further up doesn't count when the parent is the formation
    // panel itself.
    const bool isInList = dynamic_cast<List*>(above(parent())) && !isFormation(parent());
    const String place = tag();
    return isInList           ? Look::Portrait
        : place == kInTeam    ? Look::Seat
        : place == kEmptySeat ? Look::EmptySeat
                              : Look::Portrait;
}

// Building

void ItemIcon::init()
{
    on(TouchEvent::kType, this, &ItemIcon::onTouch);
    switch (look()) {
    case Look::Seat:
        return initSeat();
    case Look::EmptySeat:
        return addChild(Tools::getQuad(kEmptyWidth, kEmptyHeight, 0, 0, kEmptyY, 0));
    case Look::Portrait:
        return initPortrait();
    }
}

void ItemIcon::initSeat()
{
    const auto seat = Tools::getImage("ui_bg_teamseat_0000", 0, 0, true);
    seat->setPosition(seat->width() / 2, kSize - seat->height() / 2);
    // Hidden, but still the measure for the rest: the figure stands 5 above its centre and the job
    // badge 10 below.
    seat->setVisible(false);
    addChild(seat);
    m_figure = Tools::getWarrior(unit()->id, seat->x(), seat->y() - kFigureHigher);
    m_figure->setScale(kFigureScale);
    addChild(m_figure);
    addJob(seat->x(), seat->y() + kSeatJobLower);
}

void ItemIcon::initPortrait()
{
    WarriorData* const record = unit();
    // Without a unit no portrait is made, and the methods that test m_portrait stay idle.
    if (!record)
        return;
    m_portrait = make<Container>();
    const auto picture = Tools::getImage(record->res(), kPictureMargin, kPictureMargin);
    picture->setTouchable(true);
    m_portrait->addChild(picture);
    m_portrait->addChild(Tools::getImage(numbered(Config::UI_BG_ROLE_, record->rank)));
    m_portrait->flatten();
    addChild(m_portrait);
    addJob(0, 0);
    // Placed only now because its scaled size is needed. A badge 30 wide gets its centre at 92 -
    // 10 = 82, so it reaches 97, 5 beyond the cell.
    m_job->setPosition(kSize - m_job->width() / 3, m_job->height() / 2);

    if (record->hell == 1 && model<ModelPVE>().type == ModelPVE::HELL)
        showVrask(0, 0, true);
    if (model<ModelPVE>().type == ModelPVE::GRAVEORE && isFormationRow()) {
        // The full value is written into the record itself, so the test for fallen heroes in
        // tapped lets these through.
        if (isGuardTeams())
            record->hp = kPerMille;
        else
            showVrask(0, 0, true);
    }
    if (record->boss == 1)
        addChild(Tools::getImage(Config::UI_BG_BOSS));
    // 0 leaves the cell without a mark; a value other than 0 and 1 makes one that is hidden.
    if (record->select != 0)
        showSelect(record->select == 1);
    if (const String place = tag(); place == kInTeam || place == kOutOfTeam)
        showStarAndLv();
}

void ItemIcon::addJob(double x, double y)
{
    // Needs a unit, so it is called only for seats and for portraits with a record.
    m_job = Tools::getImage(numbered(Config::UI_BG_ROLETYPE_, unit()->getType()), x, y, true);
    m_job->setScale(kJobScale);
    addChild(m_job);
}

// Bars and the fallen mark lie below the picture, so the box grows from 92 to 120. Both height()
// and the inside test of the tooltip use this value.
void ItemIcon::layout() { m_boxHeight = m_hpBar || m_killed ? kHeightWithBars : kSize; }

void ItemIcon::clear()
{
    Tools::clearDisplayObject(std::exchange(m_figure, nullptr));
    ItemCell::clear();
    m_portrait = nullptr;
    m_job = m_levelBadge = m_mark = m_killed = nullptr;
    m_stars = nullptr;
    m_level = m_markText = m_name = nullptr;
    m_hpBar = m_mpBar = nullptr;
    // A new figure starts without the highlight. Were the flag left true, showEmbattle(true) would
    // see no change and skip it.
    m_isHighlighted = false;
}

// Touches

void ItemIcon::onTouch(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*this);
    // A cell that was taken out of its parent ignores what is left of the touch.
    if (!touch || touch->phase == TouchPhase::Hover || !parent())
        return;
    notePress(*touch);
    if (tag() == "show_description")
        describe(*touch);
    // The test for a hero comes before tapped, which uses the record without asking again. A cell
    // that describes may get there too, but its tag has no action.
    if (touch->phase == TouchPhase::Ended && !touch->isBrokenOff && hero() && isTap())
        tapped();
}

void ItemIcon::tapped()
{
    const String place = tag();
    const AvatarData& record = *hero();
    if (place == "show_sign_description") {
        model<ModelSign>().current_giftData
            = Value::record({ { "id", record.id }, { "count", 1 }, { "issign", false } });
        showPanel("PanelSignData");
        return;
    }
    if (place != kInTeam && place != kOutOfTeam)
        return;
    const int mode = model<ModelPVE>().type;
    const auto user = findModel<ModelUser>();
    // In these two modes the leader can be moved neither out nor in, so this stands before all the
    // moves.
    if ((mode == ModelPVE::NORMAL || mode == ModelPVE::ADVANCED) && record.id == user->leader) {
        toast(msg(kLeaderStays, { user->name }));
        return;
    }
    // A seat gives up its hero without a look at the hit points, so a fallen one can still be
    // taken off it. From the list, the same hero gets the message instead.
    if (place == kInTeam) {
        moveHero(MainEvent::PVE_CHANGEEMBATTLE_TOAVATAR, index());
    } else if ((mode == ModelPVE::HELL || mode == ModelPVE::GRAVEORE) && record.hp <= 0) {
        toast(kHasFallen);
    } else if (record.select == 1) {
        // The hero is already in the line-up, so a tap in the list takes him out. The portrait
        // doesn't know his seat and sends -1.
        moveHero(MainEvent::PVE_CHANGEEMBATTLE_TOAVATAR, -1);
    } else {
        moveHero(MainEvent::PVE_CHANGEEMBATTLE_TOTEAM, {});
    }
}

void ItemIcon::moveHero(std::string_view event, std::optional<int> seat) const
{
    const Value move = Value::record({ { "data", data() }, { "x", x() }, { "y", y() } });
    // Without a seat the key is left out altogether, which differs from the -1 sent for an unknown
    // one.
    if (seat)
        move.set("index", *seat);
    announce(event, move);
}

// Stars and level

void ItemIcon::showStarAndLv(bool isStar, bool isLv)
{
    if (!m_portrait)
        return;
    // A repeated call replaces the stars instead of adding a second column.
    Tools::clearDisplayObject(std::exchange(m_stars, nullptr));
    if (isStar && unit()->star > 0) {
        const String skin = numbered(Config::UI_BG_STAR_, 1);
        // At most five are built, and higher ranks change their colour: for 7 stars, five get the
        // first skin and placeStars then gives 7 - 5 = 2 the second.
        const int count = std::min(unit()->star, kStarsOfAColour);
        m_stars = make<C_Star>(count, count, kStarGap, skin, skin, 0, C_Star::kColumn);
        m_stars->setScale(kStarScale);
        m_stars->on("added", { this, [this](Event&) { placeStars(); } }); // They are built by then.
        m_portrait->addChild(m_stars);
    }
    // The old badge goes in either case, so with isLv false none is left.
    showLevel(false);
    if (!isLv)
        return;
    m_levelBadge = Tools::getImage(Config::UI_BG_ROLELEVEL, 0, 0, true);
    m_levelBadge->setPosition(kMiddle, kSize - m_levelBadge->height() / 2);
    m_level = Tools::getTextField("", m_levelBadge->width(), -1, kLevelSize, true, 0xFFFFFF);
    m_level->setPosition(kMiddle, m_levelBadge->y() + kLevelLower);
    m_portrait->addChild(m_levelBadge);
    m_portrait->addChild(m_level);
    setLevel(unit()->lv);
    // Level 0 hides the badge and its text. setLevel changes just the text, so it doesn't show
    // them again.
    m_levelBadge->setVisible(unit()->lv != 0);
    m_level->setVisible(unit()->lv != 0);
}

void ItemIcon::placeStars()
{
    // The stars may be gone again by the time their event arrives.
    if (!m_stars)
        return;
    m_stars->setY(kSize - m_stars->height());
    if (unit()->star > kStarsOfAColour)
        m_stars->skin(unit()->star - kStarsOfAColour, numbered(Config::UI_BG_STAR_, 2));
}

void ItemIcon::setLevel(int value)
{
    if (m_level)
        m_level->setText(std::to_string(value));
}

void ItemIcon::showLevel(bool)
{
    Tools::clearDisplayObject(std::exchange(m_levelBadge, nullptr), std::exchange(m_level, nullptr));
}

void ItemIcon::showStar(bool isShown)
{
    if (m_stars)
        m_stars->setVisible(isShown);
}

// Other marks

void ItemIcon::showSelect(bool isSelected)
{
    // Only rows of the formation's list show a team number; elsewhere in that mode the plain mark
    // is used.
    const bool isTeam = isGuardTeams() && isFormationRow();
    // The picture is chosen when the mark is first made, and later calls only show or hide it.
    if (!m_mark) {
        m_mark = Tools::getImage(isTeam ? Config::UI_BG_TEAMBG : Config::UI_BG_SELECT);
        m_mark->setPosition(kSize - m_mark->width(), kSize - m_mark->height());
        addChild(m_mark);
    }
    if (isTeam && !m_markText) {
        m_markText = Tools::getTextField("", m_mark->width(), m_mark->height(), kTeamSize, true, 0xFFFFFF);
        m_markText->setPosition(
            m_mark->x() + m_mark->width() / 2, m_mark->y() + m_mark->height() / 2 + kTeamLower);
        addChild(m_markText);
    }
    m_mark->setVisible(isSelected);
    if (m_markText) {
        // teamIndex counts from 0 and the text from 1, so index 0 reads 1 above the character.
        m_markText->setText(std::to_string(unit()->teamIndex + 1) + "\n队");
        m_markText->setVisible(isSelected);
    }
}

void ItemIcon::showVrask(double per, double mpp, bool isCheck)
{
    if (!m_portrait)
        return;
    if (isCheck) {
        // The record counts in thousandths: 450 becomes 0.45.
        per = unit()->hp / kPerMille;
        mpp = unit()->mp / kPerMille;
    }
    // All three go first, so the cell ends up with either bars or the fallen mark, even when its
    // state changes between calls.
    Tools::clearDisplayObject(
        std::exchange(m_hpBar, nullptr), std::exchange(m_mpBar, nullptr), std::exchange(m_killed, nullptr));
    // Put as a negation so that a value that is not a number also counts as fallen.
    if (!(per > 0)) {
        m_killed = Tools::getImage(Config::UI_BG_KILLED, 0, 0, true);
        // The centre is set so that the lower edge lies at 120 - 15 = 105, whatever the picture's
        // height.
        m_killed->setPosition(kMiddle, kHeightWithBars - m_killed->height() / 2 - kKilledHigher);
        addChild(m_killed);
        // Only the portrait turns grey; the job badge and the marks are children of the cell and
        // keep their colours.
        Tools::setGrayFilter(*m_portrait);
        return;
    }
    const auto bar = [this](const char* fill, double part, double y) {
        const auto result = make<C_Bar>("barBg", fill, kBarEnds, kBarEnds);
        result->setScaleX(kBarScale);
        result->setScaleY(kBarScale);
        // Centred by the scaled width of the background: a texture 100 wide takes 50, so x is (92
        // - 50) / 2 = 21.
        result->setPosition((kSize - Tools::getTexture("barBg")->width() * kBarScale) / 2, y);
        // Values above the whole fill the bar and go no further.
        result->percent(std::min(part, 1.0));
        addChild(result);
        return result;
    };
    m_hpBar = bar("bar1", per, kHpY);
    // Undoes the grey of an earlier call in which the unit had fallen.
    Tools::clearGrayFilter(*m_portrait);
    if (mpp >= 0)
        m_mpBar = bar("bar3", mpp, kMpY);
}

void ItemIcon::clearType() { Tools::clearDisplayObject(std::exchange(m_job, nullptr)); }

void ItemIcon::showName()
{
    const auto config = unit() ? unit()->config() : nullptr;
    // A unit without a config, or data that is no unit, gets an empty name.
    const String name = config ? config->name : String();
    m_boxHeight = kHeightWithName;
    // The field is kept once made, so a later call changes the text and adds nothing.
    if (m_name) {
        m_name->setText(name);
        return;
    }
    m_name = Tools::getTextField(name, 100, 50, 25, true);
    m_name->setPosition(kMiddle, kNameY);
    addChild(m_name);
}

// Seats

void ItemIcon::showEmbattle(bool isHighlighted)
{
    // The blend is set only when the state changes, so this can be called again and again during a
    // drag. Without a figure the flag isn't touched either.
    if (m_figure && std::exchange(m_isHighlighted, isHighlighted) != isHighlighted)
        m_figure->setBlend(isHighlighted ? "normal|5,5,1" : "normal|1,1,1");
}

void ItemIcon::showInjured()
{
    if (m_figure)
        m_figure->play("injured");
}
