/*
 * Plays the login screens as a player would, by tapping texts, typing and dragging, with a test
 * server behind them. The account tests follow what is sent, stored and shown when a login or
 * registration succeeds or fails. The zone tests use 25 made-up zones and check grouping, sorting
 * and the difference between a tap and a drag. The last two cover the busy indicator and the
 * agreement page. App time has to be run between a tap and its result, since panels, answers and
 * buttons need it.
 */
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_CheckBox.h"
#include "game/view/control/C_NativeText.h"
#include "game/view/layer/effect/SkeletonSprite.h"
#include "game/view/panel/login/PanelLogin.h"
#include "game/view/panel/servicelist/ItemServiceInfo.h"
#include "game/view/panel/servicelist/ItemServiceList.h"
#include "game/view/panel/servicelist/ModelServiceList.h"
#include "game/view/panel/servicelist/PanelServiceList.h"
#include "game/view/panel/wait/PanelWait.h"
#include "game/view/panel/web/PanelWeb.h"
#include "platform/app/Log.h"
#include "platform/file/Files.h"
#include "platform/native/WebView.h"
#include "platform/store/Store.h"
#include "tests/game/CommandTest.h"

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

namespace {

// At the login screen, with the texts of the sample world.
class AtLogin : public CommandTest {
protected:
    AtLogin()
    {
        registerPanel<PanelLogin>("PanelLogin"); // In the place of plain parts.
        registerPanel<PanelServiceList>("PanelServiceList");
        registerPanel<PanelWait>("PanelWait");
        registerPanel<PanelWeb>("PanelWeb");
    }
    String text(int id) const { return game.returnMsg[id].toText(); }
    String alert() const { return views.alerts().empty() ? "" : views.alerts().back().content; }
    // Panel must be the type registered under this name, because what the views hold is cast to
    // it. The time that passes lets the panel open before it is looked up.
    template <class Panel> Ref<Panel> open(const char* name)
    {
        views.showPanel(name);
        app.run(0.6);
        return refCast<Panel>(views.checkExisit(name));
    }
    // Looks the button up by its message number, so the tests do not depend on the wording; a
    // failure prints the text that was not found.
    void tapText(int id)
    {
        EXPECT_TRUE(app.tapText(text(id))) << text(id);
        app.run(0.6); // The button takes no other tap before.
    }
};

class AccountPanel : public AtLogin {
protected:
    // The local store outlives a single test, so a pair left there by an earlier one would fill
    // the fields and show the close button.
    AccountPanel()
    {
        for (const auto key : { LocalStore::LOGIN_ID, LocalStore::LOGIN_PWD })
            LocalStore::setString(key, "", false);
    }
    // Reads with the same false flag that the constructor writes with.
    static String stored(std::string_view key) { return LocalStore::getString(key, false); }
};

}

TEST_F(AccountPanel, storesThePairThatWasSent)
{
    const auto panel = open<PanelLogin>("PanelLogin");
    EXPECT_FALSE(panel->_close->visible()); // There is no way on without an account.
    // The capitals matter: the account is stored in lower case, as checked below.
    panel->set_Id("Lin@Example.com");
    panel->set_Pwd("secret1");
    LogCapture::begin();
    // The answer is held back so that the fields can change while the request is under way. What
    // gets stored must be the pair that was sent, not the "other" that stands in the fields when
    // the answer comes.
    server.http().expect({ .fault = Fault::HoldBack, .at = "user.llogin" });
    tapText(20017);
    panel->set_Id("other");
    panel->set_Pwd("other");
    server.http().releaseAnswers();
    app.run(1);
    // Copies the text out before the capture ends.
    const String log(LogCapture::text());
    LogCapture::end();
    EXPECT_THAT(log, Not(HasSubstr("secret1")));
    EXPECT_EQ(stored(LocalStore::LOGIN_ID), "lin@example.com");
    EXPECT_EQ(stored(LocalStore::LOGIN_PWD), "secret1");
    EXPECT_EQ(LocalStore::getListUID().size(), 1);
    EXPECT_EQ(LocalStore::getListPWDvalue("lin@example.com"), "secret1");
    EXPECT_FALSE(isOpen("PanelLogin"));
    EXPECT_EQ(alert(), text(20013));
    // The input fields must go away together with the panel.
    EXPECT_TRUE(TextInput::shown().empty());

    views.closeAlertAll();
    // With an account stored, the panel can be closed again and comes up with the password filled
    // in.
    const auto again = open<PanelLogin>("PanelLogin");
    EXPECT_TRUE(again->_close->visible());
    EXPECT_EQ(again->get_Pwd(), "secret1");
}

TEST_F(AccountPanel, tabLeadsFromTheAccountToThePassword)
{
    const auto panel = open<PanelLogin>("PanelLogin");
    // Tab must make the new typing replace this text; if it merely moved the focus, the result
    // could be "formersecret1".
    panel->set_Pwd("former");
    TextInput::shown()[0]->takeFocus();
    for (const char* const text : { "lin", "secret1" }) {
        app.type(text);
        app.pressKey(KeyCode::Tab);
    }
    EXPECT_EQ(panel->get_Id(), "lin");
    EXPECT_EQ(panel->get_Pwd(), "secret1");
}

TEST_F(AccountPanel, tellsWhenTheDiskIsTooFullToKeepTheAccount)
{
    game.strings = Value::record({ { "20014", "Make room" } }); // The server's table need not know it.
    open<PanelLogin>("PanelLogin");
    // Writes out what is pending before the path is blocked, so that the failure belongs to the
    // tap below.
    Store::instance().flush();
    const auto file = Files::privateFolder() / ".store.part"; // Where the next content is written first.
    // A folder under this name keeps the store from opening its file there, which stands in for a
    // full disk.
    std::filesystem::create_directory(file);
    tapText(20329);
    app.run(1);
    // Cleared before the check, so that a failing expectation does not leave the store blocked for
    // later tests.
    std::filesystem::remove(file);
    EXPECT_EQ(alert(), "Make room");
}

TEST_F(AccountPanel, checksWhatIsRegistered)
{
    const auto panel = open<PanelLogin>("PanelLogin");
    panel->set_Id("kept");
    // Switching to registration empties the account field.
    tapText(20018);
    EXPECT_EQ(panel->get_Id(), "");
    struct Case {
        const char *id, *password;
        int alert;
    };
    // A phone number needs 11 digits, so 10 and 12 are refused. A mail address needs a dot after
    // the @ and more than one letter behind it. Passwords fail with five characters, or with a
    // dot, a dollar sign or a space. The last row is valid and registers.
    for (const Case& one : { Case { "1380000123", "abc123", 20304 }, Case { "138000012345", "abc123", 20304 },
             Case { "a@b.c", "abc123", 20304 }, Case { "ab@c", "abc123", 20304 },
             Case { "13800001234", "abc12", 20305 }, Case { "13800001234", "abc.123", 20305 },
             Case { "13800001234", "abc$123", 20305 }, Case { "13800001234", "abc 123", 20305 },
             Case { "Ab@C.de", "abc123", 20012 } }) {
        panel->set_Id(one.id);
        panel->set_Pwd(one.password);
        tapText(20020);
        app.run(1);
        EXPECT_EQ(alert(), text(one.alert)) << one.id << " " << one.password;
        views.closeAlertAll();
        // Gives the closed alert and the button time before the next row taps the same button.
        app.run(0.6);
    }
    // One call for nine rows: the eight bad ones are stopped before anything is sent.
    EXPECT_EQ(calls("user.register"), 1U);
    EXPECT_EQ(stored(LocalStore::LOGIN_ID), "ab@c.de");
}

TEST_F(AccountPanel, offersTheAccountsOfThisComputer)
{
    game.isWIN = true;
    // "first" is entered a second time, as happens when a player returns to an earlier account.
    for (const char* id : { "first", "second", "first" }) {
        LocalStore::setListUID(id);
        LocalStore::setListPWD(id, String(id) + "1");
    }
    const auto panel = open<PanelLogin>("PanelLogin");
    EXPECT_TRUE(app.tapText("More"));
    for (const auto& field : TextInput::shown())
        EXPECT_FALSE(field->visible()); // They would cover the list.
    EXPECT_TRUE(app.tapText("first"));
    EXPECT_EQ(panel->get_Id(), "first");
    EXPECT_EQ(panel->get_Pwd(), "first1");
    // Picking an account brings both fields back.
    EXPECT_EQ(TextInput::shown().size(), 2U);
    for (const auto& field : TextInput::shown())
        EXPECT_TRUE(field->visible());
    game.isWIN = false;
}

TEST_F(AccountPanel, staysOpenUntilItHasSucceeded)
{
    const auto panel = open<PanelLogin>("PanelLogin");
    // With both fields empty, the tap ends in an alert.
    tapText(20017);
    EXPECT_EQ(alert(), text(10001));
    views.closeAlertAll();
    panel->set_Id("Kept");
    // Going to registration and back must keep the account, which returns in lower case.
    tapText(20018);
    tapText(20019);
    EXPECT_EQ(panel->get_Id(), "kept");

    panel->set_Pwd("wrong");
    // A refused login shows the server's own message, keeps the panel open and stores nothing.
    server.refuse("user.llogin", { 10000, "no" });
    tapText(20017);
    app.run(1);
    EXPECT_EQ(alert(), "no");
    EXPECT_TRUE(isOpen("PanelLogin"));
    EXPECT_EQ(stored(LocalStore::LOGIN_ID), "");

    // Here "data" is a text where a record would be needed. The account is stored from "params",
    // but the panel stays open because the login is not complete.
    panel->command()->serverDispatch(
        "register", json(R"({"params": {"session_key": "half", "sessionid": "half12"}, "data": "soon"})"));
    EXPECT_EQ(stored(LocalStore::LOGIN_ID), "half");
    EXPECT_TRUE(isOpen("PanelLogin"));
}

namespace {

class ZoneChooser : public AtLogin {
protected:
    ZoneChooser()
    {
        const Value zones = Value::record();
        // The number is padded to two digits, so the ids run from "1-01" to "1-25".
        for (int i = 1; i <= 25; ++i)
            zones.set("1-" + Tools::fillString(i, 2),
                Value::list({ "z" + std::to_string(i), Value::date(kNow), i % 2 }));
        game.cfg_Zone = zones;
    }
    template <class Row> std::vector<Ref<Row>> rows() const { return app.findAll<Row>(); }
    // Converts to global coordinates, which is what the simulated touches take.
    static Point middle(const Node& row) { return row.toGlobal({ row.width() / 2, row.height() / 2 }); }
    ModelServiceList& chooser() { return model<ModelServiceList>(); }
};

}

TEST_F(ZoneChooser, showsTheNewestGroupToANewPlayer)
{
    open<PanelServiceList>("PanelServiceList");
    std::vector<String> names;
    for (const auto& row : rows<ItemServiceList>())
        names.push_back(row->data()["name"].toText());
    const String unit = text(20792);
    // The first row is for the player's own roles. The groups of ten follow with the newest on
    // top, and the title says "21 - 30" although the zones end at 25.
    EXPECT_THAT(names, ElementsAre(text(20669), "21 - 30" + unit, "11 - 20" + unit, "1 - 10" + unit));
    std::vector<String> zones;
    for (const auto& row : rows<ItemServiceInfo>())
        zones.push_back(row->data()["id"].toText());
    EXPECT_THAT(zones, ElementsAre("1-25", "1-24", "1-23", "1-22", "1-21"));
    // Index 0 is the row of own roles, so 1 is the newest group.
    EXPECT_EQ(chooser().bigIndex, 1);
}

TEST_F(ZoneChooser, tellsATapFromADrag)
{
    open<PanelServiceList>("PanelServiceList");
    // Presses on the row "1 - 10" and lets go at the given offset, without a move in between.
    const auto tapGroup = [&](double dx, double dy) {
        const Point start = middle(*rows<ItemServiceList>()[3]);
        app.touch(0, TouchPhase::Began, start);
        app.step();
        app.touch(0, TouchPhase::Ended, { start.x + dx, start.y + dy });
        app.run(0.6);
    };
    // 31 points on one axis is too far for a tap. The next call moves 30 on both axes, about 42 in
    // a straight line, and still counts, so the limit of 30 applies to each axis by itself.
    tapGroup(0, -31);
    EXPECT_EQ(chooser().bigIndex, 1);
    tapGroup(30, -30);
    EXPECT_EQ(chooser().bigIndex, 3);

    const String before = user.zone;
    const Point zone = middle(*rows<ItemServiceInfo>()[1]);
    // Neither scrolling nor a finger that strays and returns may choose a zone, even though the
    // second one ends where it began.
    app.drag(zone, { zone.x, zone.y + 200 });
    app.touch(0, TouchPhase::Began, zone);
    app.step();
    app.touch(0, TouchPhase::Moved, { zone.x - 300, zone.y }); // Off the row and back.
    app.step();
    app.touch(0, TouchPhase::Moved, zone);
    app.step();
    app.touch(0, TouchPhase::Ended, zone);
    app.run(1);
    EXPECT_EQ(user.zone, before);
    EXPECT_TRUE(isOpen("PanelServiceList"));

    app.tap(middle(*rows<ItemServiceInfo>()[1]));
    // The group lists 10 first, so its second row is 09.
    EXPECT_EQ(user.zone, "1-09");
    EXPECT_FALSE(isOpen("PanelServiceList"));
    EXPECT_EQ(LocalStore::getString(LocalStore::ZONE, false), ""); // Only a login stores it.
}

TEST_F(ZoneChooser, showsTheRolesOfThePlayerTheLatestFirst)
{
    open<PanelServiceList>("PanelServiceList");
    // Zone and name are the same text, so the order of the rows can be read from either.
    const auto role = [](const char* zone, double login, int level) {
        return Value::record({ { "zone", zone }, { "name", zone }, { "level", level }, { "vip_lv", 0 },
            { "portrait", "A900" }, { "border", "ui_bg_head_0000" }, { "login_time", Value::date(login) } });
    };
    views.checkExisit("PanelServiceList")
        ->command()
        ->serverDispatch("getmylist",
            Value::record(
                { { "data", Value::list({ role("1-01", 5, 9), role("1-02", 7, 3), role("1-03", 7, 4) }) } }));
    app.run(1);
    std::vector<String> zones;
    for (const auto& row : rows<ItemServiceInfo>())
        zones.push_back(row->data()["zone"].toText());
    EXPECT_THAT(zones, ElementsAre("1-03", "1-02", "1-01"));
}

TEST_F(AtLogin, theBusyIndicatorEndsAMinuteAfterTheLastChange)
{
    game.addWait("one");
    EXPECT_TRUE(app.findText(text(20338)));
    EXPECT_FALSE(app.findAll<SkeletonSprite>().empty()) << "Also without the server's tables.";
    // One second short of the minute. Adding and removing "two" then starts the minute anew, so
    // the panel is still open after another 59 seconds.
    app.run(59);
    game.addWait("two");
    game.deleteWait("two");
    EXPECT_TRUE(isOpen("PanelWait"));
    app.run(59);
    game.deleteWait("none"); // Changes nothing.
    EXPECT_TRUE(isOpen("PanelWait"));
    EXPECT_EQ(root->hit({ 5, 5 })->stage(), root->stage());
    // Now 61 seconds have passed since the last change. The panel closes and drops "one" too,
    // though nobody removed it.
    app.run(2);
    EXPECT_FALSE(isOpen("PanelWait"));
    EXPECT_TRUE(game.waiting.empty());

    game.returnMsg.set(20338, "");
    game.addWait("one");
    EXPECT_TRUE(app.findText("loading"));
}

TEST_F(AtLogin, theAgreementAsksOnceForEachVersion)
{
    game.appVersion = "1.5.0";
    raise(MainEvent::SHOW_WEB, Value::record({ { "address", "help/agreement.html" } }));
    ASSERT_TRUE(isOpen("PanelWeb"));
    EXPECT_THAT(game.waiting, ElementsAre("web"));
    // Plays the part of a page that has finished loading, which is what ends the wait.
    WebView::live().back()->tellCompleted();
    EXPECT_TRUE(game.waiting.empty());
    // Finding the text is not enough: the button counts as usable only if it and each of its
    // parents are visible.
    const auto canConfirm = [this] {
        const auto button = app.findText(text(20045));
        for (const Node* node = button; node; node = node->parent())
            if (!node->visible())
                return false;
        return button != nullptr;
    };
    EXPECT_FALSE(canConfirm());
    // The taps tick, untick and tick the box again, and the button must follow each of them.
    for (const bool isTicked : { true, false, true }) {
        app.tap(app.findAll<C_CheckBox>().at(0)->toGlobal({ 15, 15 }));
        app.run(0.6);
        EXPECT_EQ(canConfirm(), isTicked);
    }
    tapText(20045);
    app.step();
    EXPECT_FALSE(isOpen("PanelWeb"));
    EXPECT_TRUE(WebView::live().empty());
    EXPECT_EQ(game.getAgreement(), "agree");

    raise(MainEvent::SHOW_WEB, Value::record({ { "address", "help/agreement.html" } }));
    // The agreement has been accepted, so the page can be confirmed at once, without the box.
    EXPECT_TRUE(canConfirm());
    EXPECT_FALSE(app.findText(text(20328)));
}
