/*
 * Leads a test through the game's screens and back to the city. A Step is a named attempt that
 * take() repeats, with frames in between, until it returns true or patience ends. visit() reaches
 * a stop by first visiting the one it starts from, then taking the steps of its way and waiting
 * for its panel. goHome() works the other way, closing whatever lies on top until nothing covers
 * the city. The steps below are the pieces from which such ways are built.
 */
#include "tests/journeys/Tour.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/EquipData.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/ui/UiLayer.h"
#include "game/view/panel/main/center/RoleScene.h"
#include "platform/app/Clock.h"
#include "platform/native/TextInput.h"
#include "platform/value/Json.h"

#include <ranges>

namespace {

constexpr double kRestSeconds = 0.6, kPatienceSeconds = 20;
constexpr double kStrideSeconds = 0.1; // Longer frames than a player sees, where nothing is looked at.
constexpr int kMostWaysOut = 40;
constexpr Point kBeside { 4, 200 }; // No pop-up reaches there.
constexpr double kSquareY = 300, kFingerWidth = 10;

void pass(TestApp& app, double seconds)
{
    // Time is rounded up to whole strides: 0.25 s takes three. The small limit keeps a rounding
    // remainder, as after six strides of 0.6 s, from adding another.
    for (; seconds > 0.001; seconds -= kStrideSeconds)
        app.step(kStrideSeconds);
}

// Asks before the first frame, so a condition that already holds costs no time. The condition may
// act as well as look: take() passes whole attempts here.
bool passUntil(TestApp& app, const std::function<bool()>& isMet)
{
    for (double waited = 0; !isMet(); waited += kStrideSeconds) {
        if (waited > kPatienceSeconds)
            return false;
        app.step(kStrideSeconds);
    }
    return true;
}

// Goes through the children from last to first and into their depths, as later ones lie on top.
// Hidden children are skipped, and null means that there is no button.
Ref<C_Button> lastButton(Node& node)
{
    if (const auto button = dynamic_cast<C_Button*>(&node))
        return button;
    if (Container* const container = node.asContainer())
        for (const Ref<Node>& child : container->childrenView() | std::views::reverse)
            if (const auto button = child->visible() ? lastButton(*child) : nullptr)
                return button;
    return nullptr;
}

bool isFighting() { return CommandFight::instance && CommandFight::instance->isFight; }

// Strikes the team down again on each attempt, so units that arrive later fall too. The fight is
// read anew each time, as it may be gone by then. Without a fight the step is done at once, so
// untilFighting belongs before it.
Tour::Step defeat(int team)
{
    return { "the end of the battle", [team](Tour&) {
                CommandFight* const fight = CommandFight::instance;
                if (isFighting() && !fight->isSceneEnd())
                    for (const auto& unit : fight->getTeamList(team))
                        unit->dead();
                return !fight || !fight->hasUnits();
            } };
}

}

// Only the pointer is kept for the attempt, so the name must outlive the step, as a literal does.
// The same goes for the other steps that take a const char*.
Tour::Step::Step(const char* control)
    : Step(control, [control](Tour& tour) { return tour.app.tapName(control); })
{
}

Tour::Step::Step(int text)
    : Step("text " + std::to_string(text), [text](Tour& tour) { return tour.app.tapText(tour.text(text)); })
{
}

Tour::Step::Step(String what, std::function<bool(Tour&)> attempt)
    : m_what(std::move(what))
    , m_attempt(std::move(attempt))
{
}

// Always reports success, so the deed is done once and not repeated.
Tour::Step::Step(void (*deed)(Tour&))
    : Step("a deed", [deed](Tour& tour) {
        deed(tour);
        return true;
    })
{
}

const Tour::Stop& Tour::stop(std::string_view name)
{
    // The name must be one of the stops.
    const auto found = std::ranges::find(stops(), name, &Stop::name);
    assert(found != stops().end());
    return *found;
}

void Tour::startTour(const std::function<void(Player& player)>& change)
{
    startGrown([&](Player& player) {
        // Runs before the test's own change, which therefore has the last word.
        prepare(player);
        if (change)
            change(player);
    });
}

// An attempt may run many times before it succeeds, so it must bear repetition. A failure is
// recorded and also returned, so that callers can stop.
bool Tour::take(const Step& step)
{
    const bool isDone = passUntil(app, [&] { return step.attempt(*this); });
    EXPECT_TRUE(isDone) << "Stuck at: " << step.what();
    return isDone;
}

bool Tour::take(const Steps& steps)
{
    // Ends at the first step that fails. The comma lets the game rest after each one that succeeds
    // and still yields true.
    return std::ranges::all_of(steps, [this](const Step& step) { return take(step) && (rest(), true); });
}

void Tour::rest()
{
    // A wait named "web" on top does not hold the tour up. Other waits are given the usual
    // patience, after which it goes on regardless.
    passUntil(app, [] { return gameModel().waiting.empty() || gameModel().waiting.back() == "web"; });
    pass(app, kRestSeconds);
}

bool Tour::approach(const Stop& stop)
{
    // Takes all steps but the last and so stops just short of the panel: of three steps, two are
    // taken. A way therefore needs at least one step.
    return (!stop.from || visit(Tour::stop(stop.from))) && take(Steps(stop.way.begin(), stop.way.end() - 1));
}

bool Tour::visit(const Stop& stop)
{
    SCOPED_TRACE(stop.name);
    // The last step gets no rest of its own, since the wait for the panel follows directly.
    if (!approach(stop) || !take(stop.way.back()) || !take(steps::until(stop.panel)))
        return false;
    rest();
    return true;
}

bool Tour::isHome() const
{
    const ViewManager& views = ViewManager::instance();
    const Ref<Stage> stage = Stage::current();
    if (!stage || !stage->isRunning() || !gameModel().waiting.empty() || !views.alerts().empty()
        || views.checkScene() || views.getThreeLength() > 0)
        return false;
    // What the middle of the window hits must belong to the UiLayer. This finds covers that the
    // checks above do not know of; a hit on nothing counts as not home.
    const Node* touched = stage->hit({ app.system.windowSize.x / 2, app.system.windowSize.y / 2 });
    while (touched && !dynamic_cast<const UiLayer*>(touched))
        touched = touched->parent();
    return touched;
}

bool Tour::answerMessage()
{
    const auto& alerts = ViewManager::instance().alerts();
    // The last alert is the topmost one, and it may have no box.
    const auto button = !alerts.empty() && alerts.back().box ? lastButton(*alerts.back().box) : nullptr;
    if (button)
        pass(app, kRestSeconds); // At first it takes no tap.
    return button && app.tap(*button);
}

// Tries one way out per call, from the most to the least pressing: a message, the known panels
// from the top down, the login page, and last a tap beside a pop-up.
void Tour::leaveTopmost()
{
    if (answerMessage())
        return;
    // Collected first and held by reference, since closing a panel changes the tree that walk()
    // goes through.
    std::vector<Ref<Node>> open;
    app.walk([&](Node& node) {
        if (std::ranges::find(stops(), node.typeName(), &Stop::panel) != stops().end())
            open.emplace_back(&node);
    });
    for (const Ref<Node>& node : open | std::views::reverse) {
        const Stop& known = *std::ranges::find(stops(), node->typeName(), &Stop::panel);
        const auto panel = refCast<PanelBase>(node);
        // A stop's own way out goes before the close button and is tried just once; if neither
        // works, the panel beneath gets its turn.
        if (known.out ? known.out->attempt(*this) : panel && panel->_close && app.tap(*panel->_close))
            return;
    }
    if (isAtLogin())
        std::ignore = app.tapText(text(kEnterText));
    else if (!open.empty())
        app.tap(kBeside);
}

bool Tour::goHome()
{
    // One screen may need several rounds, so they are limited: 40 with 0.6 s of rest each.
    for (int ways = 0; ways < kMostWaysOut && !isHome(); ++ways) {
        leaveTopmost();
        pass(app, kRestSeconds);
    }
    EXPECT_TRUE(isHome()) << "No way home from: " << layers();
    return isHome();
}

namespace steps {

// A menu that is already unfolded counts as done, as another tap might fold it again.
const Tour::Step unfoldMenu { "the menu",
    [](Tour& tour) { return ViewManager::instance().getMenuTag() || tour.app.tapName("menu"); } };

// The plus turns the lambda into the plain function pointer that the deed constructor takes.
const Tour::Step logOut { +[](Tour&) { announce(MainEvent::EXIT_GAME); } };

const Tour::Step tapMiddle { +[](Tour& tour) {
    tour.app.tap({ tour.app.system.windowSize.x / 2, tour.app.system.windowSize.y / 2 });
} };

const Tour::Step fillSeats { "a hero to seat", [](Tour& tour) {
                                for (const auto& tile : tour.app.findAll<ItemIcon>()) {
                                    const auto hero = tile->data().as<AvatarData>();
                                    // Taps the hero's tile until the seat shows up by name, so a
                                    // hero who is already seated is not tapped again.
                                    if (hero && tile->owner() && hero->id == "A001")
                                        return tour.app.findName("seat A001") || tour.app.tap(*tile);
                                }
                                return false;
                            } };

const Tour::Step agreeIfAsked { "the question", [](Tour& tour) {
                                   const auto& alerts = ViewManager::instance().alerts();
                                   // Done at once if no message is open, so the question must have
                                   // had time to appear before this step.
                                   return alerts.empty() || alerts.back().isSys
                                       || tour.app.tapText(tour.text(kConfirm));
                               } };

const Tour::Step untilFighting { "the battle", [](Tour&) { return isFighting(); } };
const Tour::Step win = defeat(2), lose = defeat(1);

Tour::Step pause(double seconds)
{
    return { "a pause", [seconds](Tour& tour) {
                pass(tour.app, seconds);
                return true;
            } };
}

Tour::Step until(const char* panel)
{
    return { String("waiting for ") + panel, [panel](Tour& tour) { return tour.isOpen(panel); } };
}

Tour::Step show(const char* panel)
{
    return { panel, [panel](Tour&) {
                showPanel(panel);
                return true;
            } };
}

Tour::Step raise(std::string_view event, const char* json)
{
    return { String(event), [event, json](Tour&) {
                announce(event, readJson(json).value());
                return true;
            } };
}

Tour::Step walkTo(int building)
{
    return { "the square", [building](Tour& tour) {
                const auto scenes = tour.app.findAll<RoleScene>();
                // The building's place comes from the configuration, with 0 if it has none.
                if (!scenes.empty())
                    scenes[0]->setRolePosition(systemConstant("build")[building][7].toNumber(0), kSquareY);
                return !scenes.empty();
            } };
}

Tour::Step tapBuilding(int building)
{
    const String name = "building_" + std::to_string(building);
    return { name,
        [name](Tour& tour) {
            const Node* const node = tour.app.findName(name);
            const Rect box = node ? node->bounds(node->stage()) : Rect();
            // Looks from the middle of the box upwards for a spot where nothing covers the
            // building. A box at y 100 with height 80 is tried at 140, 130, 120 and 110.
            for (double y = box.y + box.height / 2; node && y > box.y; y -= kFingerWidth) {
                if (const Point point { box.x + box.width / 2, y }; Stage::current()->hit(point) == node) {
                    tour.app.tap(point);
                    return true;
                }
            }
            return false;
        } };
}

Tour::Step tapItem(const char* id)
{
    return { id, [id](Tour& tour) {
                for (const auto& cell : tour.app.findAll<ItemEquip>())
                    if (const auto item = cell->data().as<EquipData>();
                        item && item->id == id && cell->owner())
                        return tour.app.tap(*cell);
                return false;
            } };
}

Tour::Step tapTab(const char* panel, int index)
{
    return { String("a tab of ") + panel, [panel, index](Tour& tour) {
                const auto open = ViewManager::instance().checkExisit(panel);
                // Fails, and is tried again, until the panel is open and has its tabs.
                return open && open->_tabBar && tour.app.tap(*open->_tabBar->tabAt(index));
            } };
}

Tour::Step tapActivity(const char* kind)
{
    return { kind, [tab = String("tab_") + kind](Tour& tour) {
                // Tabs further right are first brought closer: the row is dragged 120 to the left,
                // and the false at the end makes take() look again.
                if (const Node* const node = tour.app.findName(tab); node && node->toGlobal({}).x < 520)
                    return tour.app.tapName(tab);
                const double y = tour.app.system.windowSize.y / 2 - 220;
                tour.app.drag({ 500, y }, { 380, y }, 30);
                pass(tour.app, 1);
                return false;
            } };
}

Tour::Step type(const char* typed, int field)
{
    return { "a field", [typed, field](Tour& tour) {
                const auto fields = TextInput::shown();
                // Fields count from 0, so field 1 needs two on show; until then the step waits.
                if (std::ssize(fields) <= field)
                    return false;
                fields[static_cast<size_t>(field)]->setText("");
                tour.write(field, typed);
                return true;
            } };
}

}
