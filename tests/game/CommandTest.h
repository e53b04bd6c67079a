/*
 * Runs the game's root against a test server, so that tests can drive its central command without
 * real screens. The constructor registers plain panels, starts the stage and waits for the
 * configuration request before it lets the server answer. Tests then act through the command or
 * the event bus and look at the open panels and the requests received.
 */
#pragma once

#include "game/event/MainEvent.h"
#include "game/pf/PlatformFactory.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/game/Game.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/value/Json.h"
#include "tests/game/JsonText.h"
#include "tests/game/PanelTest.h"
#include "tests/game/ServerTest.h"

// The game's root with its central command, up to the login screen; enterCity() goes on. Screens of features
// are plain parts, and what the bus raises is written down.
class CommandTest : public ServerTest {
protected:
    // The settings, the stored login and the panels are in place before initGameSet(), so the
    // start already finds the test server and the plain parts.
    CommandTest()
    {
        game.setEmbedConfig(Value::record({ { "game",
            Value::record({ { "server_address", server.address() }, { "language", "cn" }, { "pf", "local" },
                { "on_line", 1 }, { "isresend", 20 } }) } }));
        LocalStore::setString(LocalStore::LOGIN_ID, "lin", false);
        LocalStore::setString(LocalStore::LOGIN_PWD, "lamp", false);
        for (const char* part : { "PanelTop", "PanelCenter", "PanelMask" })
            Parts::plain(part, {});
        // The bottom bar needs more than a plain panel: Menu implements BottomMenu and keeps track
        // of whether it is unfolded.
        PanelRegistry::instance().add("PanelBottom", [](const Value&) { return make<Parts::Menu>(); });
        for (const char* top :
            { "PanelWeb", "PanelFightEnd", "PanelRoleRankUp", "PanelRandomShopAlert", "PanelRoleLvUp",
                "PanelMoive", "PanelShowGifts", "PanelSign", "PanelActivity", "PanelReward" })
            Parts::plain(top, PanelBase::PANEL_TOP);
        for (const char* screen : { "PanelPVECombat", "PanelEmbattle", "PanelShop" })
            Parts::plain(screen, PanelBase::PANEL_TWO);
        Parts::plain("PanelPVE", PanelBase::PANEL_ONE);
        Parts::plain("PanelFight", {});
        game.setAgreemengt("agree");
        game.isAgree = false;
        game.isCheckSign = false;

        app.startStage([this] { return root; });
        app.step();
        root->initGameSet(nullptr);
        // Waits until the request has really arrived, so that answers() has something to deal
        // with.
        app.runUntil([this] { return !server.received("sys.get_config").empty(); });
        answers();
    }
    ~CommandTest() override
    {
        // The root goes first, while the views and the platform objects still exist. Both
        // singletons are then emptied, as they outlive the test.
        root->removeFromParent(Disposal::Dispose);
        views.clear();
        PlatformFactory::instance().clear();
    }

    void enterCity()
    {
        enter();
        press("login");
    }
    void press(const char* action)
    {
        // Gives the action straight to the command, so no button has to exist on a screen.
        root->command()->viewDispatch(action, {});
        answers();
    }
    void raise(std::string_view event, const Value& data = {})
    {
        DispatchManager::instance().dispatch(event, data);
        answers();
    }
    // As if the server had answered.
    void reply(const char* action, const Value& params, const Value& data)
    {
        // Bypasses the server and, unlike press() and raise(), doesn't call answers() afterwards.
        root->command()->serverDispatch(action, Value::record({ { "params", params }, { "data", data } }));
    }
    bool isOpen(std::string_view panel) const { return views.exisit(panel); }
    size_t calls(const char* method) const { return server.received(method).size(); }

private:
    // Only opens PanelTest's protected helpers to this class. No Parts object is made, so
    // PanelTest's own set-up never runs here.
    struct Parts : PanelTest {
        using PanelTest::Menu;
        using PanelTest::plain;
    };

protected:
    // Made before the constructor's body runs, which hands it to the stage.
    const Ref<Game> root = make<Game>();
    ViewManager& views = ViewManager::instance();
};
