/*
 * Chooses the comment channel that fits the present screen and carries comments between server and
 * engine. Panel changes reach onUpdateViewHandler(), and the decisions behind it end in open() or
 * close(), which also note the screen in _lastPanel. fetch() and save() ask the server under the
 * name from channelOf(), and replies must match the open channel before checkBarrage() hands them
 * to BarrageManager. m_awaitsFirstBatch links the two halves: it tells whether a batch starts the
 * stream or only refills it.
 */
#include "game/view/layer/barrage/CommandBarrage.h"

#include "game/base/PanelLayers.h"
#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/C_Button.h"
#include "game/view/layer/barrage/BarrageLayer.h"
#include "game/view/layer/barrage/BarrageManager.h"
#include "game/view/layer/barrage/ServerBarrage.h"
#include "game/view/layer/fight/FightData.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "platform/app/Random.h"
#include "platform/display/Tween.h"
#include "platform/text/Markup.h"
#include "platform/value/TextUnits.h"

namespace {

constexpr const char *kLogin = "login", *kFight = "fight", *kStage = "pve";
constexpr int kAnyColor = 10, kLongestComment = 100;
constexpr double kTallStage = 960 + 100; // Above it there is one lane more.

// Big stages and the weekday dungeons.
bool battleHasComments()
{
    const ModelPVE& pve = model<ModelPVE>();
    return pve.type == ModelPVE::GRAVE
        || (pve.type == ModelPVE::NORMAL && ModelPVE::isCombat_B(pve.combatId));
}

// Empty where there is none.
String channelOf(const String& type)
{
    // Other types are already the server's channel name. The two battle types need the battle's
    // id.
    if (type != kFight && type != kStage)
        return type;
    const ModelPVE& pve = model<ModelPVE>();
    const Ref<FightData> battle = model<ModelFight>().fightData;
    // A battle under way counts before the selected one. Id 1005 gives "pve_1005" in a normal
    // stage and "cycle_1005" in a grave; other battles have no channel.
    const String id = battle ? battle->id : pve.select["id"].toText(pve.combatId);
    return pve.type == ModelPVE::NORMAL ? "pve_" + id : pve.type == ModelPVE::GRAVE ? "cycle_" + id : "";
}

String lastScreen() { return ViewManager::instance().getLastPanel(/*isAll*/ false, /*isCheckFight*/ true); }

String openedPanel(const Value& data)
{
    // Words such as "init" carry no panel and give an empty name.
    const auto panel = data["p"].as<PanelBase>();
    return panel ? panel->className() : String();
}

BarrageManager::Line lineOf(const Value& comment, const Value& colors)
{
    int color = comment["c_index"].toInt();
    // Both 0 and 10 stand for no choice, so a colour is drawn from the list.
    if (color == 0 || color == kAnyColor)
        color = numberToInt(colors.size() * randomUnit());
    // The settings can only raise the limit: 40 still allows 100, and 120 allows 120.
    const int longest = std::max(kLongestComment, gameModel().cfg_barrage["barrage_max_word"].toInt());
    // A comment may be a record or a bare text.
    String text = cutUnits((comment.isRecord() ? comment["s"] : comment).toText(), 0, longest);
    // A comment moves as a single row, so line breaks become spaces.
    std::ranges::replace(text, '\n', ' ');
    // Escaped after the cut, which could otherwise split an escape sequence and leave broken
    // markup.
    return { escapeMarkup(text), static_cast<uint32_t>(colors[color].toInt()) };
}

}

void CommandBarrage::init()
{
    if (!BarrageLayer::isOffered())
        return;
    for (const Value& screen : gameModel().cfg_barrage["barrage_ui"].items()) {
        const String name = screen["ui"].toText(); // The server may name the class with its folders.
        // Keeps what follows the last separator, so "view.PanelMain" becomes "PanelMain". Without
        // a separator, npos + 1 is 0 and the whole name stays.
        openUiDic.set(name.substr(name.find_last_of(":./") + 1), screen["channel"]);
    }
    m_listeners.add(MainEvent::UPDATE_VIEW_OPENCLOSE, { this, &CommandBarrage::onUpdateViewHandler });
    m_listeners.add(MainEvent::BARRAGE_END_EVENT, { this, &CommandBarrage::barrageEndHandler });
}

void CommandBarrage::viewMessage(const String& action, const Value& data)
{
    if (action == CHECK_BARRAGE_SHOW)
        onUpdateViewHandler("init");
    else if (action == GET_BARRAGE_MSG || action == GET_BARRAGE_NEXT_MSG)
        fetch(action, data["type"].toText());
    else if (action == SAVE_BARRAGE_MSG)
        save(data);
}

// The channel

void CommandBarrage::onUpdateViewHandler(const Value& data)
{
    // The methods below use both without a check, so nothing is decided until they exist.
    const auto layer = view<BarrageLayer>();
    if (!layer || !findModel<ModelPVE>())
        return;
    if (data.isNone())
        decideAtHome();
    else
        decide(data);
    if (data["p"].as<RootLayer>()) // Play begins, and the player is known.
        layer->readChoices();
}

void CommandBarrage::decide(const Value& data)
{
    const String screen = lastScreen(), channel = openUiDic[screen].toText();
    // The plain words are handled before the screens, since the last screen may well have a
    // channel of its own while a battle begins.
    if (data == "Fight") {
        if (battleHasComments())
            open(kFight, model<ModelPVE>().type == ModelPVE::GRAVE ? "fight_grave" : "fight_pev");
        else
            close(kFight, Button::Hidden);
    } else if (data == "init") {
        open(kLogin, kLogin);
    } else if (openedPanel(data) == "PanelWeb") {
        close("PanelWeb", Button::Hidden);
    } else if (!channel.empty()) {
        // The result screen counts as the last one from the start of its battle on.
        if (_lastPanel == screen || (model<ModelFight>().isFight && openedPanel(data) != screen))
            return;
        // A stage screen has comments only if its battle does; other channels open at once.
        if (channel != kStage || battleHasComments())
            open(channel, screen);
        else
            close(screen);
    } else if (ViewManager::instance().isLoginMain()) {
        decideAtLogin(data);
    } else {
        close("main");
    }
}

// Or in a battle that began there.
void CommandBarrage::decideAtLogin(const Value& data)
{
    const String panel = openedPanel(data);
    // The web page was closed and no other panel is left, so the login screen shows again.
    const bool hasLeftPage = !data["p"] && data["cl"] == "PanelWeb" && lastScreen().empty();
    if (model<ModelFight>().isFight)
        close(_lastPanel);
    else if (panel == "PanelMoive" || panel == "PanelSelectName" || panel == "PanelSelectNameInput")
        close(panel);
    else if (panel == "PanelLogin" || hasLeftPage)
        open(kLogin, kLogin);
}

// The way back has been emptied.
void CommandBarrage::decideAtHome()
{
    if (ViewManager::instance().isLoginMain())
        BarrageManager::instance().wipe(); // The player has left.
    const String screen = lastScreen(), channel = openUiDic[screen].toText();
    if (!channel.empty()) {
        // Opening the same screen twice would start its channel anew.
        if (_lastPanel != screen)
            open(channel, screen);
    } else if (!ViewManager::instance().isLoginMain()) {
        // The empty label matches no named screen, so the next one with a channel counts as new.
        close("");
    } else if (_lastPanel == "PanelSelectName") {
        close(_lastPanel);
    } else if (_lastPanel != kLogin) {
        open(kLogin, kLogin);
    }
}

void CommandBarrage::open(const String& type, const String& label)
{
    // The label is what later changes are compared with; the type is what the layer opens.
    _lastPanel = label;
    view<BarrageLayer>()->openEnterBtn(type);
}

void CommandBarrage::close(const String& label, Button button)
{
    _lastPanel = label;
    const auto layer = view<BarrageLayer>();
    layer->closeEnterBtn();
    // In a battle the button always goes; elsewhere the caller decides.
    if (button == Button::Hidden || model<ModelFight>().isFight)
        layer->_barrageBtn->setVisible(false);
}

// Batches

void CommandBarrage::barrageEndHandler(const Value&)
{
    // Without an open channel the type is empty, and fetch() returns without a call.
    if (const auto layer = view<BarrageLayer>())
        fetch(GET_BARRAGE_NEXT_MSG, layer->_type);
}

void CommandBarrage::fetch(const String& action, const String& type)
{
    const String channel = channelOf(type);
    if (channel.empty() || !gameModel().onLine)
        return;
    // Once set, it stays through later requests until a fitting batch arrives, so a request for
    // the next batch can't turn a start into a refill.
    m_awaitsFirstBatch = m_awaitsFirstBatch || action == GET_BARRAGE_MSG;
    const Value params = Value::record({ { "channel", channel } });
    if (type == kLogin)
        server<ServerBarrage>()->get_login_barrage_msg(action, params);
    else
        server<ServerBarrage>()->get_barrage_msg(action, params);
}

void CommandBarrage::save(const Value& data)
{
    const String channel = channelOf(data["type"].toText());
    if (channel.empty() || !gameModel().onLine)
        return;
    const Value params
        = Value::record({ { "channel", channel }, { "s", data["msg"] }, { "c_index", data["color"] } });
    if (data["type"] == kLogin)
        server<ServerBarrage>()->save_login_barrage_msg(SAVE_BARRAGE_MSG, params);
    else
        server<ServerBarrage>()->save_barrage_msg(SAVE_BARRAGE_MSG, params);
}

// A method has one call under way at most, so a call for a channel that has been left may have kept the open
// one's from going out. That one follows, once the old one is over.
bool CommandBarrage::isOfOpenChannel(const Value& params)
{
    const auto layer = view<BarrageLayer>();
    if (!layer || !layer->isStreaming())
        return false;
    // Worked out anew for each reply: a change from "pve_1" to "pve_2" makes the old reply foreign
    // though the type is the same.
    if (params["channel"].toText() == channelOf(layer->_type))
        return true;
    // The delay lets the handling of this reply end before the layer asks again. If no first batch
    // is awaited, the foreign reply is just dropped.
    if (m_awaitsFirstBatch)
        delayedCall(0, { layer.get(), &BarrageLayer::checkShow }, { .owner = layer.get() });
    return false;
}

void CommandBarrage::serverMessage(const String& action, const Value& reply)
{
    // The mark is cleared only for a reply that fits, so a foreign one leaves the start pending.
    if (action != SAVE_BARRAGE_MSG && isOfOpenChannel(reply["params"]))
        checkBarrage(
            reply["data"]["sys_msg"], reply["data"]["user_msg"], std::exchange(m_awaitsFirstBatch, false));
}

void CommandBarrage::serverFailed(const String& action, const Value& params)
{
    // The result doesn't matter here. A failed call is over as well, and the open channel's
    // request may have waited for it.
    if (action != SAVE_BARRAGE_MSG)
        isOfOpenChannel(params);
}

void CommandBarrage::checkBarrage(const Value& sys_msgArr, const Value& user_msgArr, bool isStart)
{
    const Value settings = gameModel().cfg_barrage, colors = settings["barrage_user_color"];
    BarrageManager::Lines comments, notices;
    for (const Value& comment : user_msgArr.items())
        comments.push_back(lineOf(comment, colors));
    // Each entry is a pair of the text and the arguments to put into it.
    for (const Value& line : sys_msgArr.items())
        notices.push_back(BarrageManager::notice(line[0].toText(), line[1]));

    BarrageManager& engine = BarrageManager::instance();
    // Holds lanes, height and budget. With [5, 200, -1], a stage 1136 high gets 6 lanes and one
    // 960 high gets 5, both without end. A missing or shorter list leaves the defaults of start().
    const Value lanes = settings[view<BarrageLayer>()->_type + "_len"];
    // A refill swaps only the waiting lines; lanes, height and the remaining budget go on as they
    // are.
    if (!isStart)
        engine.ready(std::move(comments), std::move(notices));
    else if (lanes.isList() && lanes.size() >= 3)
        engine.start(std::move(comments), {}, std::move(notices),
            numberToInt(lanes[0].toNumber(0) + (gameModel().stageHeight > kTallStage)), lanes[1].toNumber(0),
            lanes[2].toInt());
    else
        engine.start(std::move(comments), {}, std::move(notices));
}
