#pragma once

#include "game/utils/LocalStore.h"
#include "platform/app/TestApp.h"
#include "shell/MainShell.h"
#include "standin/Standin.h"
#include "tests/platform/TestFolders.h"

#include <gmock/gmock.h>

constexpr int kEnterText = 20009, kConfirm = 20045; // Buttons, by their texts.

// The whole client, from the start of its program on, with a server of its own. It is moved by touches, keys
// and typed text, as players do it. With LANTERNWARD_CAPTURE each step leaves a picture in that folder.
class Journey : public testing::Test {
protected:
    static constexpr double kNow = 1'767'225'600'000; // 2026-01-01, 00:00 UTC. All zones are open.
    static constexpr const char *kAccount = "lin@example.com", *kPassword = "lamp21";

    static double usualHeight(); // 960, or what LANTERNWARD_HEIGHT says.
    explicit Journey(double height = usualHeight(), const World& world = World::unguided());
    ~Journey() override;

    struct Start {
        bool asksForUpdates = true;
    };
    void start(Start options);
    void start() { start({}); }
    void startToLogin(); // By a player who has accepted the agreement and logged in before.
    void startIntro(); // By one without a role.
    void startToCity(); // At level 1, but past the tutorial.
    // To the city, with nothing above it, as the stand-in's grown player.
    void startGrown(const std::function<void(Player& player)>& change = {});
    void beKnown(); // So far only to this computer.
    // To the account; without one the next login begins with the intro. By itself the client takes the newest
    // zone.
    void giveRole(const char* zone = "1-12");

    // Ends client and server, and starts both anew with what they have stored; the game is loading then.
    void restart();
    void restartServer(); // While the client stays.

    void changeSetting(std::string_view from, std::string_view to); // In config.xml, before the start.

    void loadPage(); // Waits until the game asks for a web page.
    bool isAtLogin() const; // With nothing above it.
    bool isInCity() const;
    String text(int id) const;
    bool waitFor(int textId) { return waitFor(text(textId)); }
    bool waitFor(const String& shown);
    void tap(int textId) { tap(text(textId)); }
    void tap(const String& shown); // And waits until the button takes the next one.
    void tap(Node& node);
    void tapName(std::string_view name);
    void open(std::string_view panel, const Value& args = {}); // By its class, without a touch.
    bool isOpen(std::string_view panel) const;
    // Waits for the battle that has been asked for, and fights it by auto-fight at the top speed, until its
    // result has been sent or, in a local battle, shows. Where an outcome is given, the other side drops
    // dead.
    enum class Outcome { AsItComes, Victory, Defeat };
    void fightToEnd(Outcome outcome = Outcome::AsItComes);
    bool waitForFight(); // Until its ticks run.
    void write(int field, const char* typed); // Into the native field of that number.
    void see(std::string_view step); // Takes the picture.
    // What the root carries from the bottom, panels by their class.
    String layers() const;

    TestApp app;
    TestFolders folders;
    Standin server;
    Ref<MainShell> shell;

private:
    void install();
    void endClient();

    const World& m_world;
    int m_pictures = 0;
};
