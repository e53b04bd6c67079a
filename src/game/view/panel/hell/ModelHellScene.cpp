/*
 * Keeps the run's state and answers questions about the current room. Replies come in through
 * updateData, which merges a partial answer, or replaceRun, which swaps the player's whole record
 * first and then merges it. Both the fields here and the player's `hell` record are written, as
 * other code reads either one. The queries combine the current event string and the battle with
 * the cfg_Hell tables.
 */
#include "game/view/panel/hell/ModelHellScene.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/utils/RangeKeys.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Random.h"

namespace {

constexpr int kWrongAnswers = 3;

// Without a "#", find gives npos and substr returns the whole string: "battle" stays "battle", and
// "af#2#1" becomes "af".
String kindOf(const String& event) { return event.substr(0, event.find('#')); }

}

// A field that is missing from the reply leaves its old value alone, so a reply may carry just the
// part that changed.
void ModelHellScene::updateData(const Value& data, bool isUpdateSyn)
{
    if (!data.isRecord())
        return;
    ModelUser& user = userModel();
    if (!user.hell.isRecord())
        user.hell = Value::record();
    if (data.has("events"))
        eventsArr = data["events"];
    // Tested for presence and not for truth, since false is a real answer: it marks the new room's
    // event as still open.
    if (const Value isOver = data["event_over"]; !isOver.isNone()) {
        eventIsComplete = isOver.toBool();
        user.hell.set("event_over", isOver);
    }
    if (const Value stage = data["stage"]; stage.isList()) {
        currentFloor = stage[0].toInt();
        currentEventIndex = stage[1].toInt();
        currentMapStr = stage[2].toText();
        user.hell.set("stage", stage);
    }
    if (data.has("avatars"))
        avatars = data["avatars"];
    // Comes after "avatars" and so wins when a reply has both. Only this one is written to the
    // player's record.
    if (data.has("hell_avatars")) {
        avatars = data["hell_avatars"];
        user.hell.set("avatars", avatars);
    }
    if (data.has("battle")) {
        battle = data["battle"];
        user.hell.set("battle", battle);
    }
    if (isUpdateSyn && data["syn_data"])
        user.setData(data["syn_data"]);
}

void ModelHellScene::replaceRun(const Value& hell)
{
    if (!hell.isRecord())
        return;
    userModel().hell = hell;
    updateData(hell);
}

String ModelHellScene::currentEventType() const { return kindOf(currentEvent()); }

String ModelHellScene::nextEventType() const { return kindOf(eventsArr[currentEventIndex + 1LL].toText()); }

bool ModelHellScene::isPass() const
{
    // The floor alone is not enough: on floor 18 the run counts as cleared only once the event is
    // over and that event is the battle.
    return currentFloor == maxFloor && eventIsComplete && currentEventType() == "battle";
}

Value ModelHellScene::bossRow() const { return gameModel().cfg_Hell["hell_boss"][battle["uid"]]; }

Value ModelHellScene::bossData() const
{
    // The first unit with a positive "boss" is the one returned; later ones are not looked at.
    for (const Value& unit : battle["team"][0][1][0].items()) {
        if (unit["boss"].toNumber(0) <= 0)
            continue;
        const Value wounds = battle["extra"];
        // With no wounds recorded the boss is untouched and gets the full 1000. Otherwise its
        // carried values are found by unit id.
        if (wounds.isEmpty()) {
            unit.set("hpp", 1000);
            unit.set("mpp", -1);
        }
        for (const Value& carried : wounds.items()) {
            if (carried["id"] == unit["id"]) {
                unit.set("hpp", carried["hpp"]);
                unit.set("mpp", carried["mpp"]);
            }
        }
        unit.set("message", bossRow()["message"]);
        return unit;
    }
    return {};
}

Value ModelHellScene::spring() const { return gameModel().cfg_Hell["event_ids"][currentEvent()]; }

// The event is "af#group#index".
String ModelHellScene::quizHero() const
{
    const String event = currentEvent();
    // For "af#2#1" the second "#" is at 4, so the table key is "af#2" and the index is "1". With
    // fewer than two signs the search ends at npos, and there is no hero.
    const size_t cut = event.find('#', event.find('#') + 1);
    if (cut == String::npos)
        return {};
    return gameModel().cfg_Hell["event_ids"][event.substr(0, cut)][0][event.substr(cut + 1)].toText();
}

Value ModelHellScene::quizAnswers()
{
    const Value hero = quizHero();
    // A list that already holds this room's hero is returned as it is, so showing the room again
    // does not reshuffle the answers.
    if (afOptionArr.holds(hero))
        return afOptionArr;
    const Value candidates = Value::list();
    for (const auto& entry : gameModel().cfg_Hell["af_all"].entries())
        candidates.push(entry.value);
    afOptionArr = Value::list();
    // Each drawn candidate is erased, hero or not, so no entry is drawn twice and the loop ends
    // even when the table has fewer than three others.
    while (afOptionArr.size() < kWrongAnswers && !candidates.isEmpty()) {
        const int drawn = numberToInt(candidates.size() * randomUnit());
        if (candidates[drawn] != hero)
            afOptionArr.push(candidates[drawn]);
        candidates.erase(drawn);
    }
    afOptionArr.insert(numberToInt(kWrongAnswers * randomUnit()), hero);
    return afOptionArr;
}

int ModelHellScene::jumpFloor()
{
    const int floor = entryInRange(gameModel().cfg_Hell["stage_jump"], userModel().lv).toInt();
    // If the level allows floor 9 but the best run reached 5, the jump goes to 5.
    return std::min(floor, userModel().attrs["hell_max_stage"].toInt());
}
