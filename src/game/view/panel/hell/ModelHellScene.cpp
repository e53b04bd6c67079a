#include "game/view/panel/hell/ModelHellScene.h"

#include "game/data/ModelUser.h"
#include "game/manager/ModelManager.h"

void ModelHellScene::updateData(const Value& data, bool isUpdateSyn)
{
    ModelUser& user = *ModelManager::instance().getModel<ModelUser>();
    if (!user.hell.isRecord())
        user.hell = Value::record();
    if (data.has("events"))
        eventsArr = data["events"];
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
