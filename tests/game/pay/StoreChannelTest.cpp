/*
 * Runs the channel adapters, which join the game to a store's login and payment, against a host
 * service that does what the test says. A test calls addService() and then use(), which builds the
 * adapter from a written channel.xml; play() turns a short text into a report, an answer or an act
 * of the player, and outcome() gives back as one text what followed. Service calls and the
 * fixture's own notes go into the same recorded list, so that text keeps their order. The scripts
 * are played for each channel, and further tests look at signing, failed logins and the
 * transactions of one store.
 */
#include "game/pf/EX_IOS.h"
#include "platform/app/Clock.h"
#include "platform/app/Log.h"
#include "platform/file/Files.h"
#include "platform/value/Encoding.h"
#include "tests/game/CommandTest.h"
#include "tests/game/pay/ChannelScripts.h"

namespace {

// Each setting gets its own name behind a $ as value. Expected calls thus show which setting went
// where, and a $ in the log betrays that a value was written there, which the destructor checks.
constexpr const char* kSettings[] { "app_id", "app_key", "app_secret", "client_id", "cp_id", "game_id",
    "game_key", "init_key", "logo_address", "merchant_id", "merchant_key", "packet_id", "pay_key",
    "private_key", "public_key", "sign_key" };
constexpr const char* kConstants[] { "FUN_INIT", "FUN_LOGIN", "FUN_LOGINOUT", "FUN_PAY", "FUN_GAMECENTER",
    "FUN_FLOAT", "FUN_KVD_INIT", "FUN_KVD_LOGIN", "FUN_KVD_PAY", "FUN_KVD_LOGINOUT", "SWITCH_ACCOUNT",
    "LOGOUT_OK", "LOGOUT_BY_THIRD_EXIT_DIALOG", "CALLBACKTYE_InitSDK", "CALLBACKTYE_Login", "CALLBACKTYE_Pay",
    "CALLBACKTYE_Logout", "CALLBACKTYE_ExitSDK", "SUCCESS", "FAIL", "LOGIN_EXITE", "PAY_USER_EXIT",
    "SDK_EXIT" };
// Calls that only fetch something; the scripts leave them out.
constexpr const char* kQuestions[] { "createInitInfo", "createPayInfo", "createCollectInfo", "getSid",
    "getOpenid", "getToken" };

// The search goes on behind the inserted text, so a replacement that contains the sought text is
// not replaced again. An empty "from" leaves the text as it is; outcome() relies on this, as
// m_orderId is empty until something is ordered.
String replaced(String text, std::string_view from, std::string_view to)
{
    for (size_t at = text.find(from); !from.empty() && at != String::npos;
         at = text.find(from, at + to.size()))
        text.replace(at, from.size(), to);
    return text;
}

// A player in the city, and a channel whose service does what the test says.
class Channel : public CommandTest {
protected:
    Channel()
    {
        enterCity();
        LogCapture::begin();
        user.uid = "1001";
        user.lv = 9;
        user.vip_Lv = 2;
        user.coin = 70;
        user.add_Time = 1500;
        game.name = "GAME";
        game.pf_info = json(R"({"id": 77})");
        for (const char* name : kSettings)
            settings.set(name, "$" + String(name));
        settings.set("pay_service", "payments");
        settings.set("order_address", server.address("/order"));
        // The reply is looked up at each request, so a test can change orderReply between two
        // purchases.
        server.http().serve("/order", [this](const ServerRequest& request) {
            orderForm = textOf(request.body);
            return ServerReply::text(orderReply);
        });
        DispatchManager::instance().registerListener(MainEvent::EXIT_GAME, m_onExit);
    }
    ~Channel() override
    {
        DispatchManager::instance().unregisterListener(MainEvent::EXIT_GAME, m_onExit);
        EXPECT_THAT(String(LogCapture::text()), testing::Not(testing::ContainsRegex("[$]|a handler failed")));
        LogCapture::end();
    }

    void addService(const char* id)
    {
        const Value constants = json(R"({"LOGLEVEL_DEBUG": "LOGLEVEL_DEBUG",
            "ORIENTATION_PORTRAIT": "ORIENTATION_PORTRAIT", "LOGINFACE_WIDGET": "LOGINFACE_WIDGET"})");
        // The size grows with each entry, which makes the numbers distinct: three constants are
        // there already, so FUN_INIT becomes 5003 and FUN_LOGIN 5004.
        for (const char* name : kConstants)
            constants.set(name, 5000 + constants.size());
        service = make<HostService>(id, constants);
        const auto gives = [](HostService& giver, const char* operation, const Value& value) {
            giver.setOperation(
                operation, [value](const Value&, const HostService::Result&) { return value; });
        };
        for (const char* maker : { "createInitInfo", "createPayInfo", "createCollectInfo" })
            gives(*service, maker, Value::owning(make<HostService>("info")));
        gives(*service, "getSid", "t");
        gives(*m_loginInfo, "getOpenid", "u");
        gives(*m_loginInfo, "getToken", "t");
        for (const char* operation : { "initSdk", "login", "pay", "logout" })
            service->setOperation(
                operation, [this, operation](const Value&, const HostService::Result& result) {
                    // Nothing is answered yet. The latest result of each operation is kept, so
                    // that a later step such as "login>SUCCESS" can answer it.
                    m_results[operation] = result;
                    return Value();
                });
        HostService::add(service);
        HostService::add(payments);
    }

    // Builds the adapter as a build for this channel would. The settings go into channel.xml in
    // the storage folder, and the application folder points there just while the factory reads it.
    // The factory is cleared first, so that nothing from an earlier use() is taken. Values are
    // written unescaped and must not contain quotes, < or &. The last two lines take the present
    // state as the starting point, so the first step shows only its own effects.
    void use(const char* id)
    {
        String xml = "<channel";
        for (const auto& [name, value] : settings.entries())
            xml += " " + name.toText() + "='" + value.toText() + "'";
        const auto program = Files::folder(FileRoot::Application), build = Files::folder(FileRoot::Storage);
        ASSERT_TRUE(Files::writeText("app-storage:/channel.xml", xml + "/>"));
        Files::setFolder(FileRoot::Application, build);
        PlatformFactory::instance().clear();
        game.pf = id;
        adapter = PlatformFactory::instance().getExtension();
        Files::setFolder(FileRoot::Application, program);
        ASSERT_TRUE(adapter);
        m_pair = pair();
        outcome();
    }

    // Four forms: "code|level" is a status report, "operation>code" answers a kept call,
    // "type:code" is a callback report, and anything else is an act. The bar is looked for first
    // because a level may be JSON with colons in it; its single quotes become double ones.
    String play(const String& happening)
    {
        if (const size_t at = happening.find('|'); at != String::npos)
            report(happening.substr(0, at), replaced(happening.substr(at + 1), "'", "\""));
        else if (const size_t at = happening.find('>'); at != String::npos)
            HostService::answer(m_results[happening.substr(0, at)],
                Value::record(
                    { { "code", codeOf(happening.substr(at + 1)) }, { "loginInfo", m_loginInfo } }));
        else if (const size_t at = happening.find(':'); at != String::npos)
            service->report("callback",
                Value::record({ { "type", codeOf(happening.substr(0, at)) },
                    { "code", codeOf(happening.substr(at + 1)) } }));
        else
            act(happening);
        return outcome();
    }
    void report(const String& code, const Value& level)
    {
        service->report("status", Value::record({ { "code", codeOf(code).toText() }, { "level", level } }));
    }
    void order()
    {
        // The order number ends in the time, so it is worked out right before the dispatch. If the
        // clock moved in between, outcome() would not recognise the number and could not put ORDER
        // in its place.
        m_orderId = "1001_1-01_p1_" + numberToText(Clock::now());
        DispatchManager::instance().dispatch(
            MainEvent::PAY, json(R"({"pid": "p1", "data": {"data": [6.5, 0, 1, 1, 0, 0, 0, "12"]}})"));
    }
    EX_LOCAL::PayCall noteResult()
    {
        return [this](const String& result, const Value&) { note(result); };
    }

    // All since the last time.
    String outcome()
    {
        // Two frames, so that work put off to the next frame, and what that puts off in turn, is
        // still counted.
        app.step();
        app.step();
        if (!std::exchange(app.recorded.alerts, {}).empty())
            note("dialog");
        // Called even without an event, because note() also looks for a changed login or stored
        // pair.
        note(Application::instance().isQuitting() ? "quit" : "");
        String text;
        for (const auto& call : std::exchange(app.recorded.serviceCalls, {})) {
            const String name = call.operation, list = writeJson(call.arguments);
            // An empty service name marks an entry made by note(). Real calls get their argument
            // list without its outer brackets, so ["a",1] comes out as name('a',1).
            if (call.service.empty())
                text += " " + name;
            else if (std::ranges::find(kQuestions, name) == std::end(kQuestions))
                text += " " + name + "(" + list.substr(1, list.size() - 2) + ")";
        }
        text
            = replaced(replaced(replaced(text, "\"", "'"), m_orderId, "ORDER"), game.serverAddress, "SERVER");
        return text.empty() ? text : text.substr(1);
    }

    const Value settings = Value::record();
    Ref<HostService> service;
    const Ref<HostService> payments = make<HostService>("payments");
    // Not owned here: use() clears the factory and fetches another one.
    EX_LOCAL* adapter = nullptr;
    String orderForm, orderReply = R"({"respCode": "200", "orderNumber": "n", "accessKey": "k"})";

private:
    void act(const String& happening)
    {
        const auto callback = [this] { note("callback"); };
        // An unknown word makes at() throw, so a misspelt step fails its test. The callback
        // captures only this, since an adapter may keep it longer than act() runs.
        const std::map<String, std::function<void()>> acts {
            { "login", [&] { adapter->login(callback); } },
            { "buy", [&] { buyAlone(); } },
            { "start", [&] { adapter->start(); } },
            { "stop", [&] { adapter->stop(); } },
            { "exit", [&] { adapter->exit(); } },
            { "back", [&] { adapter->exitFun(json(R"({"content": "?"})")); } },
            { "centre", [&] { adapter->callUserCenter(); } },
            { "change", [&] { adapter->callChangeId(callback); } },
            { "wait", [&] { app.run(2.1); } },
        };
        // The last character is the number, so "role 1" passes 1; only a single digit works.
        if (happening.starts_with("role"))
            adapter->setData(Value::list({ happening.back() - '0', "1", "初灯", "1-01", "灯\"", 9, "1001" }));
        else
            acts.at(happening)();
    }
    // The game goes after the order, so that it answers nothing that follows.
    void buyAlone()
    {
        order();
        answers();
        adapter->payCall = noteResult();
        root->removeFromParent(Disposal::Dispose);
        // Set after the answers, so that later calls carry these fixed values whatever the reply
        // did to the player.
        user.name = "阿灯";
        user.lv = 9;
    }
    // A name without a constant stands for itself, so scripts can mix names and plain codes. Needs
    // a service, so reports cannot be played before addService().
    Value codeOf(const String& name) const
    {
        const Value constant = service->constant(name);
        return constant.isNone() ? Value(name) : constant;
    }
    static String pair()
    {
        return "[" + LocalStore::getString(LocalStore::LOGIN_ID, false) + "/"
            + LocalStore::getString(LocalStore::LOGIN_PWD, false) + "]";
    }
    void note(const String& event)
    {
        const auto add = [this](const String& text) {
            app.recorded.serviceCalls.push_back({ "", text, {} });
        };
        // Changes of the stored pair and of the login are written before the event itself. The
        // exchange makes the new state the one to compare with, so each change is told once.
        if (std::exchange(m_pair, pair()) != pair())
            add(m_pair);
        if (adapter && std::exchange(m_isLogin, adapter->isLogin) != adapter->isLogin)
            add(m_isLogin ? "in" : "out");
        if (!event.empty())
            add(event);
    }

    const Ref<HostService> m_loginInfo = make<HostService>("login info");
    std::map<String, HostService::Result> m_results;
    const BusListener m_onExit = [this](const Value&) { note("exit_game"); };
    String m_pair, m_orderId;
    bool m_isLogin = true;
};

class EachChannel : public Channel, public testing::WithParamInterface<ChannelScript> {
protected:
    // Before a report that would log in, others of its code that cannot be read.
    void expectNoLoginFromGarbage(const String& happening)
    {
        const size_t at = happening.find('|');
        if (happening.find_first_of("};") == String::npos)
            return; // There any text is a token.
        // Values of the wrong kind for any report. A report whose level is an object also gets
        // broken JSON, JSON that is no object, bytes that are not UTF-8, and objects whose fields
        // have the wrong types.
        std::vector<Value> levels { {}, true, json("[1]"), json(R"({"a": 1})"), "" };
        if (happening.ends_with('}'))
            levels.insert(
                levels.end(), { "{", "[]", "null", "\xFF{", R"({"code": 0, "resultCode": 0, "type": 0,
                "eventCode": 1, "success": true, "msg": [], "userInfo": "x", "user": "{}", "data": 1, "result": 2})" });
        for (const Value& level : levels)
            report(happening.substr(0, at), level);
        // A stored pair would show as a bracket, so this rules out a login, a callback, a payment
        // result and an exit, but allows the adapter to call its service again.
        EXPECT_THAT(outcome(), testing::Not(testing::ContainsRegex("\\[|callback|LOCAL_|exit_game|quit")));
    }
};

TEST_P(EachChannel, followsItsScriptAndPassesOverGarbage)
{
    addService(GetParam().id);
    use(GetParam().id);
    EXPECT_EQ(PlatformFactory::instance().getConfig()["pf"], GetParam().id);
    for (const auto& [happening, expected] : GetParam().steps) {
        // Four events with four kinds of data make sixteen reports before each step, and none may
        // leave a trace.
        for (const char* event : { "status", "callback", "purchaseSucceeded", "transactionFinished" })
            for (const char* data : { "null", "[7]", R"({"code": {}, "type": [], "transactions": [1, {}]})",
                     R"({"code": "unheard of", "level": "{", "type": 1})" })
                service->report(event, json(data));
        EXPECT_EQ(outcome(), "") << "garbage before " << happening;
        if (String(happening).find('|') != String::npos && String(expected).find('[') != String::npos)
            expectNoLoginFromGarbage(happening);
        EXPECT_EQ(play(happening), expected) << happening;
    }
}

TEST_P(EachChannel, aPurchaseEndsWithWhatWasPaidFor)
{
    const auto& steps = GetParam().steps;
    const auto success = std::ranges::find(steps, String("LOCAL_SUCCESS"), &Step::outcome);
    if (success == steps.end())
        return; // Of a web page, or of the store whose receipts have a test of their own.
    addService(GetParam().id);
    use(GetParam().id);
    // Replays what comes before the purchase, so that the adapter is logged in the way its script
    // does it. The loop has no end of its own: a script with LOCAL_SUCCESS must contain "buy".
    for (auto step = steps.begin(); String(step->happening) != "buy"; ++step)
        play(step->happening);
    // In place of the step "buy", which would remove the game; here the game has to stay and
    // handle the result.
    order();
    server.withPlayer([](Player& player) { player.notes.set("paid", Value::list({ "p1" })); });
    const int coins = user.coin;
    play(success->happening);
    answers();
    EXPECT_TRUE(isOpen("PanelReward"));
    EXPECT_THAT(game.waiting, testing::IsEmpty());
    server.withPlayer([&](Player& player) { EXPECT_EQ(user.coin, player.count("coin")); });
    EXPECT_NE(user.coin, coins);
}

// The id becomes part of the test's name, so ids must be unique and consist of letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(
    , EachChannel, testing::ValuesIn(kChannelScripts), [](const auto& info) { return info.param.id; });

TEST_F(Channel, aBuildWithoutItsServiceCallsAndAnswersNothing)
{
    for (const ChannelScript& script : kChannelScripts) {
        if (String(script.id) == "local")
            continue;
        // Without addService() there is no service to report through, so the words played below
        // are acts only. A bracket in the text would be a service call.
        use(script.id);
        adapter->login();
        adapter->buy(Value::list(), noteResult(), {});
        String all;
        for (const char* happening : { "start", "stop", "role 1", "centre", "exit" })
            all += play(happening);
        EXPECT_THAT(all, testing::Not(testing::ContainsRegex("[(]|LOCAL_"))) << script.id;
    }
}

TEST_F(Channel, whoLeftTheStoresLoginFindsItAgainBehindTheButton)
{
    addService("qzvelta");
    use("qzvelta");
    play("login");
    play("FUN_INIT|");
    const size_t logins = calls("user.login");
    press("login");
    EXPECT_EQ(outcome(), "login()");
    EXPECT_EQ(calls("user.login"), logins);
}

TEST_F(Channel, loginsThatFailForEverCostOneAttemptAFrame)
{
    addService("qzmv");
    int attempts = 0;
    // Fails while the call is still running. If the adapter tried again at once, the calls would
    // nest without end; one attempt a frame gives 1 + 1000 = 1001. It is set after addService(),
    // which installs a login of its own.
    service->setOperation("login", [&](const Value&, const HostService::Result&) {
        ++attempts;
        report("login", R"({"code": 1})");
        return Value();
    });
    use("qzmv");
    adapter->login();
    for (int frame = 0; frame < 1000; ++frame)
        app.step();
    EXPECT_EQ(attempts, 1001);
}

TEST_F(Channel, signsAnOrder)
{
    settings.set("app_id", "0123456789abcdef0123456789abcdef");
    settings.set("merchant_id", "12345678901234567890");
    settings.set("merchant_key", "fedcba9876543210fedcba9876543210");
    addService("qzzolve");
    use("qzzolve");
    play("login");
    game.serverAddress = "http://127.0.0.1:8080";
    const auto buy = [&](const char* reply) {
        server.withPlayer([&](Player&) { orderReply = reply; });
        // Fixed for each purchase, as the expected signature depends on unchanging input.
        Clock::setNow(1'400'000'000'001);
        adapter->buy(
            Value::list({ "10001087_1-02_p1_1400000000000", "宝石", "60宝石", "600" }), noteResult(), {});
        return outcome();
    };
    for (const char* refusal : { R"({"respCode": 400})", "{}", "<html>" })
        EXPECT_EQ(buy(refusal), "LOCAL_CANCEL");
    EXPECT_THAT(buy(R"({"respCode": 200})"), testing::StartsWith("pay("));
    server.withPlayer([&](Player&) {
        const Value form = decodeForm(orderForm);
        EXPECT_EQ(form["signature"], "09520acdddc2e5209e0dc5f5490bead6");
        // Still percent-encoded after the form was decoded, so the description is encoded once on
        // its own and once more with the form.
        EXPECT_EQ(form["orderDesc"], "60%E5%AE%9D%E7%9F%B3");
        EXPECT_EQ(form.size(), 12);
    });

    // Four reports give three results, so one of them passes without any.
    for (const char* level : { R"({"res_code": "9000"})", R"({"res_code": "6001"})", "{}", "?" })
        payments->report("status", Value::record({ { "code", "ANEPay" }, { "level", level } }));
    EXPECT_EQ(outcome(), "LOCAL_SUCCESS LOCAL_CANCEL LOCAL_CANCEL");
}

TEST_F(Channel, theStoreOfIosHasEveryPaidTransactionCreditedOnce)
{
    addService("qzios");
    String finished;
    service->setOperation("finishTransaction", [&](const Value& arguments, const HostService::Result&) {
        finished += arguments[0].toText();
        service->report(EX_IOS::kFinished);
        return Value();
    });
    use("qzios");
    // One letter is one transaction: "bccd" delivers four, with c twice.
    const auto deliver = [&](std::string_view identifiers) {
        const Value transactions = Value::list();
        for (const char id : identifiers)
            transactions.push(Value::record(
                { { "identifier", String(1, id) }, { "receipt", "$" }, { "productId", "p2" } }));
        service->report(EX_IOS::kPurchased, Value::record({ { "transactions", transactions } }));
        app.run(1);
    };
    const auto logIn = [&] {
        adapter->login();
        press("login");
        app.run(1);
    };
    // The login button is not pressed yet, so there is no player to credit, and the transaction
    // has to stay unfinished until logIn().
    adapter->login();
    deliver("a"); // Paid in an earlier run.
    EXPECT_EQ(finished, "");
    logIn();
    EXPECT_EQ(finished, "a");

    order();
    service->report(EX_IOS::kCancelled);
    answers();
    EXPECT_THAT(game.waiting, testing::IsEmpty());

    order();
    // The refusal hits b, which therefore stays unfinished while c, though delivered twice, and d
    // go through: "acd". The next login brings b again.
    server.refuse("user.appstore_pay", { 10000 });
    deliver("bccd");
    EXPECT_EQ(finished, "acd");
    EXPECT_EQ(game.payReward[game.payReward.size() - 2]["count"], 330); // Both wait for their notice.
    while (app.pressAlert()) { }
    EXPECT_TRUE(game.payReward.isEmpty());
    EXPECT_THAT(game.waiting, testing::IsEmpty());
    logIn();
    EXPECT_EQ(finished, "acdb");

    server.refuse("user.appstore_pay", { 10000 });
    deliver("e");
    raise(MainEvent::ENTER_GAME); // As after the creation of a role.
    app.run(1);
    EXPECT_EQ(finished, "acdbe");
    // Five transactions, a to e, at 30 each. Crediting c twice would make 180.
    EXPECT_EQ(user.vip_Exp, 5 * 30);
}

TEST_F(Channel, theStoreOfIosCallsBackWithEachReportOfDetails)
{
    addService("qzios");
    use("qzios");
    play("login");
    int reports = 0;
    static_cast<EX_IOS*>(adapter)->showList(Value::list({ "p1", "p2" }), [&] { ++reports; });
    // Three events give two calls, so the callback is kept after its first use and has to stay
    // callable once showList() has returned.
    for (const std::string_view event :
        { EX_IOS::kDetailsFailed, EX_IOS::kDetailsReceived, EX_IOS::kDetailsReceived })
        service->report(event);
    EXPECT_EQ(outcome(), "requestProductsDetails(['p1','p2'])");
    EXPECT_EQ(reports, 2);
}

}
