#include "game/view/layer/barrage/BarrageManager.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/utils/Tools.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/bingo/ModelBingo.h"

BarrageManager& BarrageManager::instance()
{
    static BarrageManager manager;
    return manager;
}

void BarrageManager::checkNoticeBarrage(int type, const Value& data)
{
    const ModelUser& user = userModel();
    const auto text
        = [](const char* kind) { return gameModel().cfg_barrage["sys_msg"][kind][0]["msg"].toText(); };
    if (type == TYPE_WAGER)
        showNoticeBarrage(text("wager"), Value::list({ user.name, Tools::getName(data["id"].toText()) }));
    if (type != TYPE_UNIVERSE)
        return;
    const Value rewards = user.getRewards(data["data"]["syn_data"]);
    for (int i = rewards.size(); i-- > 0;)
        if (const String id = rewards[i]["id"].toText(); ModelBingo::checkIsZB(id))
            showNoticeBarrage(
                text("universe"), Value::list({ user.name, rewards[i]["count"], Tools::getName(id) }));
}

void BarrageManager::showNoticeBarrage(const String& info, const Value& replaceArr)
{
    if (!info.empty())
        _noticeList.push_front(Tools::subReplaceColorArr(info, replaceArr));
}
