/*
 * Carries the scene's steps to the server and brings the results back into the models and the
 * scene. Steps arrive through viewDispatch, and the player's picks arrive as events that picked
 * turns into an ACTION_EVENT. Replies split three ways: a pick goes to acted, a paid jump to
 * jumped and every other step to stepped. Each of them updates the run model before it touches the
 * scene, and does so even when the scene has closed.
 */
#include "game/view/panel/hell/scene/CommandHellScene.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/layer/barrage/BarrageManager.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/hell/scene/PanelHellScene.h"
#include "game/view/panel/hell/scene/ServerHellScene.h"

namespace {

constexpr int kFloorNotice = 1;

void takeDelta(const Value& data)
{
    // Many steps change nothing the player owns; then the head display is not told to refresh
    // either.
    if (!data["syn_data"])
        return;
    userModel().setData(data["syn_data"]);
    announce(MainEvent::UPDATE_HEAD);
}

}

void CommandHellScene::init()
{
    // Both kinds of pick share one handler, which passes the event's value on unread as "extra".
    m_listeners.add(MainEvent::HELL_OPTION_SELECT, { this, &CommandHellScene::picked });
    m_listeners.add(MainEvent::HELL_OPTION_AF_SELECT, { this, &CommandHellScene::picked });
}

void CommandHellScene::viewMessage(const String& action, const Value& data)
{
    ServerHellScene& sender = *server<ServerHellScene>();
    // The two actions send the same request but keep their names, because stepped reads their
    // replies differently and serverFailed treats their failures differently.
    if (action == INIT_CHANG_STAGE || action == CHANG_STAGE)
        sender.send_ChangeStage(action, data);
    else if (action == CHANG_EVENT)
        sender.send_ChangeEvent(action, data);
    else if (action == JUMP_EVENT)
        sender.send_HellJump(action, data);
    else if (action == ACTION_EVENT)
        sender.send_HellActionEvent(action, data);
}

void CommandHellScene::picked(const Value& pick)
{
    // The index names the room that the pick belongs to, taken from the model at the moment of the
    // tap.
    viewDispatch(ACTION_EVENT,
        Value::record({ { "event_index", model<ModelHellScene>().currentEventIndex }, { "extra", pick } }));
}

void CommandHellScene::serverMessage(const String& action, const Value& reply)
{
    if (action == ACTION_EVENT)
        acted(reply["data"]);
    else if (action == JUMP_EVENT)
        jumped(reply["data"]);
    else
        stepped(action, reply);
}

// The room offers its choices again.
void CommandHellScene::serverFailed(const String& action, const Value&)
{
    const auto scene = view<PanelHellScene>();
    // After a failed opening step or jump the scene is left alone; for the other actions nextMap
    // shows the current room again.
    if (scene && action != INIT_CHANG_STAGE && action != JUMP_EVENT)
        scene->nextMap();
}

void CommandHellScene::stepped(const String& action, const Value& reply)
{
    const Value data = reply["data"];
    // A CHANG_STAGE reply nests the run under "hell", while the others carry its fields at the
    // top. Synchronising is switched off because takeDelta applies syn_data below, and it would
    // otherwise be applied twice.
    model<ModelHellScene>().updateData(action == CHANG_STAGE ? data["hell"] : data, /*isUpdateSyn*/ false);
    // Stored on the player because ModelHellScene::jumpFloor uses it as the upper limit of later
    // jumps.
    if (data.has("hell_max_stage"))
        userModel().attrs.set("hell_max_stage", data["hell_max_stage"]);
    if (const auto scene = view<PanelHellScene>()) {
        // The view must exist before nextMap can show a room in it, and both read the model
        // updated above.
        scene->initView();
        scene->nextMap();
    }
    takeDelta(data);
    if (action == CHANG_STAGE)
        BarrageManager::instance().checkNoticeBarrage(kFloorNotice, reply);
}

void CommandHellScene::jumped(const Value& data)
{
    // A jump brings a whole run, so the old record is replaced and not merged.
    model<ModelHellScene>().replaceRun(data["hell"]);
    if (const auto scene = view<PanelHellScene>())
        scene->jumpNextMap(userModel().getRewards(data["total_rewards"], /*isSyn*/ false));
    takeDelta(data);
}

void CommandHellScene::acted(const Value& data)
{
    model<ModelHellScene>().updateData(data, /*isUpdateSyn*/ false);
    // Worked out before takeDelta writes the same syn_data to the player, so that getRewards still
    // sees the holdings from before the pick. Without syn_data the scene gets an empty value and
    // still ends the event.
    const Value gains = data["syn_data"] ? userModel().getRewards(data["syn_data"]) : Value();
    takeDelta(data);
    if (const auto scene = view<PanelHellScene>())
        scene->showActionEventOver(gains);
}
