/*
 * Turns a seeded generator into taps, holds, drags, typing and waiting, and searches for the way
 * back from wherever they lead. An action first settles open web pages, then aims at one of the
 * nodes that would take a touch at that moment, or now and then at any point of the window. During
 * play the replies of the server are refused or altered. That change is taken off again when play
 * ends, so the search for the way home meets unaltered replies.
 */
#include "tests/journeys/RandomPlay.h"

#include "game/base/Shorthand.h"
#include "game/manager/ViewManager.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Random.h"
#include "platform/file/Assets.h"
#include "platform/file/Files.h"
#include "platform/native/TextInput.h"
#include "platform/native/WebView.h"

namespace {

constexpr int kMostTapsHome = 1500;
// A code listed more than once is drawn more often: 10000 fills three of the twelve places, a
// quarter of the refusals.
constexpr int kRefusals[] { 10000, 10000, 20256, 20257, 10099, 10000, 20255, 99, 20616, 100000, 100001,
    100002 };
constexpr const char* kTyped[] { "灯", "lamp21", "阿灯的朋友", "<b>&@0", " ", "-1", "ab@b.c",
    "一二三四五六七八九十一二三四五六七八九十一二三四五六七八九十" };

Value nonsense(std::mt19937& chance)
{
    // The smallest int is written as a subtraction, because 2'147'483'648 does not fit an int and
    // its negation would have a wider type.
    const Value all[] { {}, -1, 0, 2'147'483'647, -2'147'483'647 - 1, 1e300, -0.5, std::nan(""), "",
        "test_nonsense", true, Value::list(), Value::record(), Value::list({ Value::list(), -7, {} }),
        Value::date(-1e18) };
    return all[chance() % std::size(all)];
}

// Somewhere in it, an entry goes missing or becomes something else.
Value spoil(const Value& data, std::mt19937& chance)
{
    // Empty data has no entry to pick and a plain value none to descend into, so both are replaced
    // whole. One in twelve of the others is too, which lets the damage land at any depth.
    if (data.isEmpty() || (!data.isList() && !data.isRecord()) || chance() % 12 == 0)
        return nonsense(chance);
    const Value key = data.entries()[chance() % static_cast<unsigned>(data.size())].key;
    // The entry changes in the data that was passed in, even through the const reference. The
    // returned value matters where the whole was replaced.
    if (chance() % 5 == 0)
        data.erase(key);
    else
        data.set(key, spoil(data[key], chance));
    return data;
}

bool isWithin(const Node* node, const Node& ancestor)
{
    // Ends at the ancestor or, past the root, at null. A node is thus within itself, and null is
    // within nothing.
    while (node && node != &ancestor)
        node = node->parent();
    return node;
}

bool isWayOut(const Node& node)
{
    const String texture = node.shownTexture();
    // Of the reader. Its settings are confirmed, or a full screen that hides its cross would stay.
    if (node.name == "close_btn" || node.name == "yes_btn")
        return true;
    if (texture.starts_with("ui_bg_close") || texture.starts_with("ui_bg_back")
        || texture.starts_with("ui_bg_return") || node.name == "home" || node.name == "close")
        return true;
    // The recursion passes through buttons alone: a child that is a plain container is judged by
    // its own name and texture.
    return node.typeName() == "button"
        && std::ranges::any_of(
            node.asContainer()->childrenView(), [](auto& part) { return isWayOut(*part); });
}

}

RandomPlayer::RandomPlayer(TestApp& app, Standin& server)
    : app(app)
    , server(server)
{
}

int RandomPlayer::setting(const char* name, int usual)
{
    const char* const text = std::getenv(name);
    return text ? std::atoi(text) : usual;
}

void RandomPlayer::seed(unsigned number)
{
    m_chance.seed(number);
    // The game draws from a generator of its own, so the number of its draws does not shift the
    // player's choices. The largest output is 4,294,967,295, which keeps the quotient below 1.
    setRandomSource([chance = std::mt19937(number)]() mutable { return chance() / 4'294'967'296.0; });
}

Point RandomPlayer::anywhere(const Rect& area)
{
    // The factor ends at 999, so the far edge is not reached: across a width of 640 from 0 the
    // largest x is 639.36.
    return { area.x + area.width * below(1000) / 1000, area.y + area.height * below(1000) / 1000 };
}

std::vector<RandomPlayer::Target> RandomPlayer::targets()
{
    std::vector<Target> found;
    const Ref<Stage> stage = Stage::current();
    const Rect screen { 0, 0, app.system.windowSize.x, app.system.windowSize.y };
    NativeLayer& native = NativeLayer::instance(); // The window is as large as the stage: their units agree.
    app.walk([&](Node& node) {
        const bool isNative = node.stage() == native.root().stage();
        const bool isOnRunningTree = stage && stage->isRunning() && node.stage() == stage.get();
        if (!node.visible() || (!isNative && !isOnRunningTree)
            || !node.listensTo(isNative ? PointerEvent::kPress : TouchEvent::kType))
            return;
        const Point point = anywhere(node.bounds(node.stage()));
        // A native node at the point takes the touch before the stage does, so the stage is asked
        // only where the native layer has nothing. The point is drawn anew in each call, and a
        // half covered node may be a target in one call and not in the next.
        const Node* const above = native.hit(point);
        if (screen.contains(point) && isWithin(isNative || above ? above : stage->hit(point), node))
            found.push_back({ &node, point });
    });
    return found;
}

void RandomPlayer::type()
{
    const auto fields = TextInput::shown();
    if (fields.empty())
        return;
    const TextInput& field = *fields[static_cast<size_t>(below(static_cast<int>(fields.size())))];
    app.tap({ field.x() + field.width() / 2, field.y() + field.height() / 2 });
    app.type(kTyped[below(std::size(kTyped))]);
    app.step();
}

void RandomPlayer::answerWebPages()
{
    for (const Ref<WebView>& page : WebView::live()) {
        // Half of the time the page hears nothing and stays as it is for a later action.
        const int what = below(10);
        if (what == 0)
            page->tellFailed();
        else if (what == 1)
            page->tellLocation(server.address("/pay/?return_game=1"));
        else if (what < 5)
            page->tellCompleted();
    }
}

void RandomPlayer::act()
{
    answerWebPages();
    const Rect screen { 0, 0, app.system.windowSize.x, app.system.windowSize.y };
    const auto all = targets();
    const Point point = all.empty() || below(8) == 0
        ? anywhere(screen)
        : all[static_cast<size_t>(below(static_cast<int>(all.size())))].point;
    // Of 100 actions about 72 are taps, 5 holds of 0.3 to 1.4 seconds, 13 drags, 6 typing and 4
    // waits of 1 to 3 seconds.
    const int what = below(100);
    if (what < 72) {
        app.tap(point);
    } else if (what < 77) {
        app.touch(0, TouchPhase::Began, point);
        app.run(0.3 + below(12) / 10.0);
        app.touch(0, TouchPhase::Ended, point);
    } else if (what < 90) {
        app.drag(point, anywhere(screen), 1 + below(6));
    } else if (what < 96) {
        type();
    } else {
        app.run(1 + below(3));
    }
    app.run(below(3) == 0 ? 0.55 : TestApp::kFrameSeconds * (1 + below(4)));
}

void RandomPlayer::troubleTheLine()
{
    // Three of seven troubles are delays. Nine delays in ten last from 200 to 3199 ms, the tenth
    // 25 seconds.
    constexpr Fault kFaults[] { Fault::Delay, Fault::Delay, Fault::Delay, Fault::Drop, Fault::Cut,
        Fault::Status, Fault::Garbage };
    server.http().expect({ .fault = kFaults[below(std::size(kFaults))],
        .delayMs = below(10) ? 200.0 + below(3000) : 25'000.0 });
}

void RandomPlayer::play(int actions)
{
    // Spoiled ids name what no content has.
    AssetManager::recordMissing(Files::folder(FileRoot::Storage) / "missing");
    // Seeded by a single draw, so that the number of replies does not change what the player does
    // next.
    server.changeReplies(
        [chance = std::mt19937(m_chance())](const String& method, const Value& data) mutable {
            const auto what = chance() % 100;
            if (what < 8)
                throw Refusal { kRefusals[chance() % std::size(kRefusals)], "不行" };
            // Without its tables there is no game to find a way through.
            if (what >= 35 || method == "sys.get_config" || method == "sys.get_update_config")
                return data;
            Value spoiled = data;
            for (auto places = 1 + chance() % 3; places > 0; --places)
                spoiled = spoil(spoiled, chance);
            return spoiled;
        });
    for (int calls = server.http().requestCount(), done = 0; done < actions; ++done) {
        if (std::exchange(calls, server.http().requestCount()) != calls && below(8) == 0)
            troubleTheLine();
        act();
    }
    server.changeReplies({});
    std::printf("played %d actions\n", actions);
    std::fflush(stdout);
}

void RandomPlayer::lookForWayOut()
{
    auto ways = targets();
    std::erase_if(ways, [](const Target& target) { return !isWayOut(*target.node); });
    // One time in four it acts by chance although a way out shows, or a closer that leads nowhere
    // would be tapped forever.
    if (ways.empty() || below(4) == 0) {
        act();
    } else {
        app.tap(ways.back().point);
        app.run(0.6);
    }
}

bool RandomPlay::findWayHome()
{
    // The right screen is not enough: a request under way or an open message could still change
    // it.
    const auto isThere = [this] {
        const auto game = findModel<ModelGame>();
        return game && game->waiting.empty() && ViewManager::instance().alerts().empty()
            && (isAtLogin() || isHome());
    };
    for (int taps = 0; taps < kMostTapsHome && !isThere(); ++taps)
        player.lookForWayOut();
    return isThere();
}
