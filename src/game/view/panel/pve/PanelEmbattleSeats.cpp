/*
 * Keeps the seated figures in _teams and the stored line-up in step while heroes are tapped in and
 * out or dragged. showTeam() builds both rows from _teamIds. After that a change edits _teams
 * first, updateTeam() orders the row, rewrites its ids and sends the figures to their places, and
 * setEmbattle() stores the result. Tapped changes lock out further ones through _isComplete, from
 * beginChange() to endChange(). A drag runs from pickUp() over drag() to drop(), which ends in
 * exchange() or sends the figure home.
 */
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/utils/Config.h"
#include "game/utils/LocalStore.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/PanelEmbattle.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"

namespace {

constexpr int kFullText = 20223;

constexpr double kLeftmostX = 25, kSeatStep = 117, kLastSeat = 4; // Seat 0 is the rightmost.
constexpr double kSeatY = 170, kMineSeatY = 160;
constexpr Point kBase { 0, 52 }; // From its seat.
constexpr Rect kGrip { 0, -40, 92, 132 }; // Takes touches, however slim the hero is.
constexpr Point kDropReach { 46, 92 };
constexpr double kChangeSeconds = 0.3, kMoveSeconds = 0.2, kFlightSeconds = 0.15;

// Null for a placeholder, whose data is a plain record. This is how the code below knows an empty
// seat.
AvatarData* heroOf(const ItemIcon& figure) { return figure.data().as<AvatarData>(); }

// Those who reach least stand foremost, placeholders last.
auto frontOrder(const Ref<ItemIcon>& figure)
{
    const AvatarData* const hero = heroOf(*figure);
    String id = hero ? hero->id : String();
    std::ranges::transform(id, id.begin(), [](unsigned char letter) { return std::tolower(letter); });
    // False sorts before true: heroes precede placeholders, and the leader comes first among
    // heroes of equal range. The lower-cased id settles the remaining ties.
    return std::tuple(!hero, hero ? hero->range() : 0, hero && !hero->leader, id);
}

void flyTo(ItemIcon& figure, Point place, double seconds, TweenOptions options)
{
    // An older flight would go on pulling the figure towards its former place.
    removeTweensOf(figure);
    Tween::to(figure, seconds, { { "x", place.x }, { "y", place.y } }, std::move(options));
}

}

void PanelEmbattle::showTeam()
{
    m_seats->removeChildren(Disposal::Dispose);
    // The figure held so far may be among the children just disposed of.
    m_dragged = nullptr;
    for (const size_t row : { kFront, kBack }) {
        _teams[row].clear();
        for (size_t index = 0; index < m_seatCounts[row]; ++index) {
            const Point place = getTeamPosition({ row, index });
            const String base = numbered(Config::UI_BG_TEAMSEAT_, row == kBack);
            // Index 0 puts the base below the figures of seats built earlier.
            m_seats->addChildAt(Tools::getImage(base, place.x + kBase.x, place.y + kBase.y), 0);
            _teams[row].push_back(
                addFigure(userModel().getAvatarById(_teamIds[row][index].toText()), { row, index }));
        }
        // Ids without a hero, and those beyond the seat count, drop out of _teamIds here.
        sortTeam(row);
    }
}

// The figure only joins the display here; the caller has to put it into _teams.
Ref<ItemIcon> PanelEmbattle::addFigure(const Ref<AvatarData>& hero, Seat seat)
{
    const auto figure = make<ItemIcon>();
    const Point place = getTeamPosition(seat);
    figure->setPosition(place.x, place.y);
    figure->setIndex(static_cast<int>(seat.index));
    m_seats->addChild(figure);
    if (hero) {
        hero->tag = EM_INTEAM;
        figure->name = "seat " + hero->id;
        figure->setData(Value::owning(hero));
        const auto grip = make<Quad>(kGrip.width, kGrip.height, 0, 0);
        grip->setPosition(kGrip.x, kGrip.y);
        figure->addChild(grip);
    } else {
        figure->name = std::to_string(seat.row) + "_" + std::to_string(seat.index);
        figure->setData(Value::record({ { "tag", EM_NULL }, { "id", figure->name } }));
    }
    return figure;
}

Point PanelEmbattle::getTeamPosition(Seat seat) const
{
    // The back row goes on counting where the front row ends. With three front seats, back seat 1
    // is number 4 and stands at x = 25, while front seat 0 stands at 25 + 117 * 4 = 493.
    const auto number = static_cast<double>(seat.index + (seat.row == kBack ? m_seatCounts[kFront] : 0));
    return { kLeftmostX + kSeatStep * (kLastSeat - number), isMineSetup() ? kMineSeatY : kSeatY };
}

// Searches the front row first and each row from index 0, so getEmptyIndex() fills the front
// before the back.
std::optional<PanelEmbattle::Seat> PanelEmbattle::findSeat(
    const std::function<bool(ItemIcon&, Seat)>& isWanted) const
{
    for (const size_t row : { kFront, kBack })
        for (size_t index = 0; index < _teams[row].size(); ++index)
            if (isWanted(*_teams[row][index], { row, index }))
                return Seat { row, index };
    return {};
}

std::optional<PanelEmbattle::Seat> PanelEmbattle::getEmptyIndex() const
{
    return findSeat([](ItemIcon& figure, Seat) { return !heroOf(figure); });
}

std::optional<PanelEmbattle::Seat> PanelEmbattle::getIndexById(const String& id) const
{
    return findSeat([&id](ItemIcon& figure, Seat) { return heroOf(figure) && heroOf(figure)->id == id; });
}

// Seating and unseating

void PanelEmbattle::PVE_CHANGEEMBATTLE_TOTEAM(const Value& move)
{
    // A full team is reported before _isComplete is looked at, so the message also comes during a
    // flight.
    const auto seat = getEmptyIndex();
    if (!seat)
        return toast(kFullText);
    const AvatarData* const tapped = move["data"].as<AvatarData>();
    const auto hero = tapped ? userModel().getAvatarById(tapped->id) : nullptr;
    if (!_isComplete || !hero || getIndexById(hero->id))
        return;
    beginChange();
    Tools::clearDisplayObject(at(*seat));
    at(*seat) = addFigure(hero, *seat);
    // Starts the figure at the tapped tile, allowing for the list's scroll; effectTeam() then
    // flies it to its seat. This has to precede updateTeam(), after which the seat may hold
    // another figure.
    at(*seat)->setPosition(
        _list->x() + move["x"].toNumber(0), _list->y() + move["y"].toNumber(0) - _list->scrollY());
    markTile(hero->id, true);
    updateTeam(seat->row);
    setEmbattle();
    // 0.3 s outlasts the 0.2 s flight in effectTeam(), so the button returns after the figures
    // have arrived.
    delayedCall(kChangeSeconds, { this, &PanelEmbattle::endChange }, { .owner = this });
}

void PanelEmbattle::PVE_CHANGEEMBATTLE_TOAVATAR(const Value& move)
{
    const AvatarData* const tapped = move["data"].as<AvatarData>();
    const auto seat = tapped ? getIndexById(tapped->id) : std::nullopt;
    if (!_isComplete || !seat)
        return;
    beginChange();
    // A placeholder takes the seat, so the row keeps its length. The hero's figure stays a child
    // of m_seats until landed() takes it out.
    const Ref<ItemIcon> leaving = std::exchange(at(*seat), addFigure(nullptr, *seat));
    heroOf(*leaving)->tag = EM_OUTTEAM;
    leaving->setTouchable(false);
    updateTeam(seat->row);
    if (m_pve.isCampaign()) // Only its line-up fills itself.
        LocalStore::setString(LocalStore::AUTO_EMBATTLE, "true");
    setEmbattle();

    // The goal when the hero's tile is out of view: the middle of the list's upper edge.
    const Point gridTop { _list->x() + (_list->width() - ItemIcon::kSize) / 2, _list->y() };
    const auto landed = [this, figure = leaving.get()] {
        Tools::clearDisplayObject(figure);
        endChange();
    };
    flyTo(*leaving, markTile(heroOf(*leaving)->id, false).value_or(gridTop), kFlightSeconds,
        { .onComplete = { this, landed } });
}

// While _isComplete is false, taps change no seat, no figure can be picked up, and a dragged one
// goes home on release.
void PanelEmbattle::beginChange()
{
    _isComplete = false;
    m_enter->setEnabled(false, false, false);
}

void PanelEmbattle::endChange()
{
    updatePower();
    _isComplete = true;
    m_enter->setEnabled(true);
}

// In the mine setup sortTeam() has already changed _graveTeams, because _teamIds is one of its
// lists.
void PanelEmbattle::setEmbattle() { userModel().setEmbattleId(isMineSetup() ? _graveTeams : _teamIds); }

// The order of a row

void PanelEmbattle::updateTeam(size_t row)
{
    // The order settled here is what the next two steps read.
    bubbleSort(row);
    sortTeam(row);
    effectTeam(row);
}

// The back row keeps the player's order and only closes its gaps: hero A, placeholder, hero B
// becomes A, B, placeholder.
void PanelEmbattle::bubbleSort(size_t row)
{
    if (row == kFront)
        std::ranges::stable_sort(_teams[row], {}, frontOrder);
    else
        std::ranges::stable_partition(
            _teams[row], [](const auto& figure) { return heroOf(*figure) != nullptr; });
}

// The line-up follows the seats.
void PanelEmbattle::sortTeam(size_t row)
{
    // Placeholders give no id: three seats with two heroes make a list of two, by which
    // checkTeam() notices the free front seat.
    const Value ids = Value::list();
    for (const auto& figure : _teams[row])
        if (const AvatarData* const hero = heroOf(*figure))
            ids.push(hero->id);
    _teamIds.set(row, ids);
}

void PanelEmbattle::effectTeam(size_t row)
{
    for (size_t index = 0; index < _teams[row].size(); ++index) {
        ItemIcon& figure = *_teams[row][index];
        figure.setIndex(static_cast<int>(index));
        // Raised one after the other, so a higher index lies above a lower one.
        m_seats->setChildIndex(figure, m_seats->childCount() - 1);
        flyTo(figure, getTeamPosition({ row, index }), kMoveSeconds, { .easing = "easeOutBack" });
    }
}

// Dragging. The figure has heard of each touch before, and may have taken it for a tap.

void PanelEmbattle::item_Touch(Event& event)
{
    for (const Ref<Touch>& touch : static_cast<TouchEvent&>(event).touches()) {
        // One finger drags at a time: while a figure is held, touches with another id are passed
        // over.
        if (!m_dragged && touch->phase == TouchPhase::Began)
            pickUp(*touch);
        else if (m_dragged && touch->id == m_dragTouch && touch->phase == TouchPhase::Moved)
            drag(*touch);
        else if (m_dragged && touch->id == m_dragTouch && touch->phase == TouchPhase::Ended)
            drop(*touch);
    }
}

void PanelEmbattle::pickUp(const Touch& touch)
{
    const auto seat
        = findSeat([&touch](ItemIcon& figure, Seat) { return heroOf(figure) && touch.isOn(figure); });
    if (!seat || !_isComplete)
        return;
    m_dragged = at(*seat);
    m_dragTouch = touch.id;
    // drop() compares the end with this point to tell a tap from a drag.
    m_dragStart = touch.global;
    m_seats->setChildIndex(*m_dragged, m_seats->childCount() - 1);
    m_dragged->showInjured();
}

void PanelEmbattle::drag(const Touch& touch)
{
    // Searched at each move, because the figure may have been unseated or its row sorted since
    // pickUp().
    const auto home = findSeat([this](ItemIcon& figure, Seat) { return &figure == m_dragged.get(); });
    if (!_isComplete || !home)
        return;
    const Point finger = touch.position(*m_seats);
    // The figure may still be flying after exchange(), which leaves _isComplete true.
    removeTweensOf(*m_dragged);
    m_dragged->setPosition(finger.x - ItemIcon::kSize / 2, finger.y - ItemIcon::kSize / 2);
    // The front row orders itself, so a swap inside it would change nothing.
    const auto target = checkSelect(*m_dragged);
    highlight(target && (home->row == kBack || target->row == kBack) ? target : std::nullopt);
}

void PanelEmbattle::drop(const Touch& touch)
{
    // Released before the early returns, so that the next touch can pick up a figure in every
    // case.
    const Ref<ItemIcon> dropped = std::exchange(m_dragged, nullptr);
    highlight({});
    const auto home = findSeat([&dropped](ItemIcon& figure, Seat) { return &figure == dropped.get(); });
    if (!home)
        return; // Unseated meanwhile.
    if (!_isComplete || touch.global == m_dragStart || touch.isBrokenOff)
        return flyTo(*dropped, getTeamPosition(*home), kFlightSeconds, {});
    const auto target = checkSelect(*dropped);
    // A back hero gains nothing from an empty back seat, since bubbleSort() would close the gap
    // again. A front hero may go there, but checkTeam() then refuses the fight until the front row
    // is full.
    if (!target || (home->row == kBack && target->row == kBack && !heroOf(*at(*target))))
        comback(*dropped, *home);
    else
        exchange(*home, *target);
}

std::optional<PanelEmbattle::Seat> PanelEmbattle::checkSelect(const ItemIcon& dragged) const
{
    // Measures from the seats, not from figures that may be moving. Seats are 117 apart and the
    // reach is below 46 to either side, so at most one matches: x = 460 is 33 from seat 0 at 493
    // and hits it, while x = 440 hits none.
    return findSeat([&](ItemIcon& figure, Seat seat) {
        const Point place = getTeamPosition(seat);
        return &figure != &dragged && std::abs(dragged.x() - place.x) < kDropReach.x
            && std::abs(dragged.y() - place.y) < kDropReach.y;
    });
}

void PanelEmbattle::highlight(std::optional<Seat> seat)
{
    // Without a seat the comparison fails everywhere, which turns all the marks off.
    for (const size_t row : { kFront, kBack })
        for (size_t index = 0; index < _teams[row].size(); ++index)
            _teams[row][index]->showEmbattle(seat == Seat { row, index });
}

void PanelEmbattle::comback(ItemIcon& figure, Seat home)
{
    _isComplete = false;
    flyTo(figure, getTeamPosition(home), kFlightSeconds, {});
    delayedCall(kFlightSeconds, [this] { _isComplete = true; }, { .owner = this });
}

void PanelEmbattle::exchange(Seat source, Seat target)
{
    std::swap(at(source), at(target));
    // Until both rows are updated, a hero who changed rows can stand in both id lists, so
    // setEmbattle() has to wait. Within one row the second call repeats the first.
    updateTeam(target.row);
    updateTeam(source.row);
    setEmbattle();
}
