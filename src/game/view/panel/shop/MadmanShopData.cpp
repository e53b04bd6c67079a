/*
 * Unpacks one offer into fields; the artifact id must be read before its row, which supplies the
 * price.
 */
#include "game/view/panel/shop/MadmanShopData.h"

#include "game/base/Shorthand.h"
#include "game/view/layer/game/ModelGame.h"

void MadmanShopData::setGoods(int position, const Value& offer)
{
    index = position;
    roleid = offer[0].toText();
    itemid = offer[1].toText();
    isbuy = offer[2].toInt() == 1;
    itemData = gameModel().cfg_God[itemid];
    coin = itemData["coin"].toInt();
}
