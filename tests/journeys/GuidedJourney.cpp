/*
 * Plays the client the way a person led by the tutorial would. startAsNewcomer() or
 * restartToGame() brings the player into the game, then followUntil() looks at the screen at short
 * intervals until its condition holds. At each look doStep() answers a step that is ready for
 * touches, and otherwise doWhatIsLeft() deals with battles, notices and results. What to do is
 * read from the tutorial's model and from the nodes in its layer.
 */
#include "tests/journeys/GuidedJourney.h"

#include "game/base/Shorthand.h"
#include "game/manager/GuideManager.h"
#include "game/view/control/C_CheckBox.h"
#include "game/view/layer/fight/CommandFight.h"
#include "game/view/layer/guide/GuideBattle.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "platform/app/Clock.h"

namespace {

constexpr int kQuickStartText = 20329, kRegisteredText = 20012;
constexpr double kPatienceMs = 200'000; // Longer than any battle.
constexpr double kStepPatienceMs = 60'000; // Longer than the wait for a lost reply.
constexpr double kGlanceSeconds = 0.2, kReadingSeconds = 0.5, kResultSeconds = 3;
constexpr Point kMiddle { 320, 480 };

// Searches depth first, beginning with the node itself, and gives the first hand it meets, or
// null.
Node* findHand(Node& node)
{
    if (node.shownTexture() == "ui_hand")
        return &node;
    if (Container* const container = node.asContainer())
        for (const Ref<Node>& child : container->children())
            if (Node* const hand = findHand(*child))
                return hand;
    return nullptr;
}

// Null if there is no layer, or if the layer lets this point through to the game.
Node* hitInTutorial(Point point)
{
    Container* const layer = GuideManager::instance().layer();
    return layer ? layer->hit(point) : nullptr;
}

}

GuidedJourney::GuidedJourney(double height)
    : Journey(height, World::sample())
{
}

// Each tap opens the way to the next one, so the order is fixed; the agreement has to be ticked
// before the first confirmation. It ends on confirming the role and does not wait for what
// follows.
void GuidedJourney::startAsNewcomer(int sex)
{
    start();
    loadPage();
    tap(*app.findAll<C_CheckBox>().at(0)->childAt(0)); // The agreement's.
    tap(kConfirm);
    loadPage();
    tap(kConfirm);
    ASSERT_TRUE(waitFor(kQuickStartText));
    app.run(1);
    tap(kQuickStartText);
    ASSERT_TRUE(waitFor(kRegisteredText));
    tap(kConfirm);
    tap(kEnterText);
    ASSERT_TRUE(app.runUntil([this] { return isOpen("PanelMoive"); }));
    app.run(2);
    tapName("skip");
    app.run(1);
    tapName("sex" + std::to_string(sex));
    tap(kConfirm);
}

void GuidedJourney::restartToGame()
{
    restart();
    loadPage();
    tap(kConfirm);
    ASSERT_TRUE(app.runUntil([this] { return isAtLogin(); }));
    tap(kEnterText);
    ASSERT_TRUE(app.runUntil([this] { return isInCity(); }));
}

// Can be asked before the tutorial's model exists; that gives an empty string as well.
String GuidedJourney::step()
{
    const auto tutorial = findModel<ModelGuide>();
    const Guide* const at = tutorial ? tutorial->guide.get() : nullptr;
    return at ? at->group + "-" + std::to_string(at->id) + "-" + std::to_string(at->step) : String();
}

// The drawing is the lowest child of the layer and bears the name "step". Null if that child is
// missing, hidden or named otherwise.
Node* GuidedJourney::drawing() const
{
    Container* const layer = GuideManager::instance().layer();
    Node* const lowest = layer && layer->childCount() ? layer->childAt(0) : nullptr;
    return lowest && lowest->name == "step" && lowest->visible() ? lowest : nullptr;
}

bool GuidedJourney::isStepWaiting() const
{
    Node* const shown = drawing();
    if (!shown || shown->asContainer()->childCount() == 0)
        return false;
    const Node* const onTop = hitInTutorial(kMiddle);
    // Whatever is hit directly under the layer lies beside the drawing and covers it, so the step
    // is not ready. A hit deeper inside the drawing does no harm.
    return !onTop || onTop->parent() != shown->parent();
}

// Two places are tried, because a hole may lie over one of them.
bool GuidedJourney::isBlocked() const { return hitInTutorial({ 2, 2 }) || hitInTutorial(kMiddle); }

bool GuidedJourney::followUntil(const std::function<bool()>& isThere)
{
    String last = step();
    // The condition is asked before anything is touched, so one that holds already returns at
    // once. Each change of step starts the clock again.
    for (double since = Clock::now(); !isThere(); app.run(kGlanceSeconds)) {
        if (std::exchange(last, step()) != step())
            since = Clock::now();
        // While no tutorial runs a battle may be going on, so 200 seconds are allowed; a step that
        // stays the same gets 60.
        if (Clock::now() - since > (last.empty() ? kPatienceMs : kStepPatienceMs)) {
            see("stuck");
            ADD_FAILURE() << "Stuck at \"" << last << "\" after "
                          << (stepsDone.empty() ? String() : stepsDone.back());
            return false;
        }
        if (isStepWaiting())
            doStep();
        else
            doWhatIsLeft();
    }
    return true;
}

bool GuidedJourney::followTo(const String& wanted)
{
    // The name alone would also match a step that is not drawn yet or is still covered.
    return followUntil([&] { return step() == wanted && isStepWaiting(); });
}

bool GuidedJourney::followToEnd()
{
    return followUntil([] { return step().empty(); });
}

void GuidedJourney::doStep()
{
    const String at = step();
    app.run(kReadingSeconds);
    // The step may have changed or been covered during the pause; the next look decides anew.
    if (step() != at || !isStepWaiting())
        return;
    // A step that needs several tries is noted and pictured once, as long as no other comes
    // between.
    if (stepsDone.empty() || stepsDone.back() != at) {
        stepsDone.push_back(at);
        see(at);
    }
    const ModelGuide& tutorial = model<ModelGuide>();
    const Value mask = tutorial.guide ? tutorial.getGuideAttrs(*tutorial.guide)["mask"] : Value();
    // The order matters: a swap needs a drag and rage needs a slash, whether or not a hand shows.
    // The hand's place is relative to its parent, hence the parent's toGlobal().
    if (mask["swap"])
        dragReserve({ mask["x"].toNumber(), mask["y"].toNumber() }, mask["swap"].toText());
    else if (CommandFight::instance && CommandFight::instance->rageMS > 0)
        slash();
    else if (const Node* const hand = findHand(*drawing()))
        app.tap(hand->parent()->toGlobal({ hand->x(), hand->y() }));
    else if (isBlocked()) // Last words leave the screen to the player.
        app.tap(kMiddle);
}

void GuidedJourney::doWhatIsLeft()
{
    if (CommandFight::instance && CommandFight::instance->isFight) {
        if (CommandFight::instance->rageMS > 0)
            slash();
    } else if (isOpen("PanelOpenAwardAvatar") || isOpen("PanelRoleLvUp")) {
        app.tap(Point { kMiddle.x, 110 });
    } else if (isOpen("PanelFightEnd")) {
        app.run(kResultSeconds);
        // With no button yet, or one that is covered, the next look tries again.
        if (Node* const button = app.findName("return"))
            std::ignore = app.tap(*button); // A new level is announced first.
    }
}

void GuidedJourney::dragReserve(Point from, const String& hero)
{
    // Aims at the middle: a body at 100, 200 that is 80 wide and 120 high gives 140, 260.
    const Rect body = GuideBattle::bodyOf(hero, GuideBattle::kOwnSide).value_or(Rect());
    app.drag(from, { body.x + body.width / 2, body.y + body.height / 2 }, 20);
}

void GuidedJourney::slash() { app.drag({ 160, 600 }, { 500, 380 }); }
