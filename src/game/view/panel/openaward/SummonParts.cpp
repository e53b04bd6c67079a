/*
 * Shared helpers for draws: they turn a server's rewards into cards, exchange heroes already owned
 * for fragments, and show what a draw costs.
 */
#include "game/view/panel/openaward/SummonParts.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipConfig.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_IconText.h"
#include "game/view/layer/game/ModelGame.h"

namespace {

constexpr size_t kMostCards = 20; // What a server sends beyond is credited unseen.
constexpr int kDuplicate = 2; // In a row of "star_fragment".
constexpr double kTokenScale = 0.45;

}

bool Drawn::isHero() const { return EquipData::getType(id) == EquipConfig::AVATAR; }

Drawn Drawn::asReceived() const
{
    // Asks what the user owns at this moment, so call it before the hero is credited; afterwards a
    // new hero would look like a duplicate.
    if (!isHero() || !userModel().avatars[id])
        return *this;
    const Value row = gameModel().cfg_Avatar[id];
    return { row["starNeed"].toText(),
        systemConstant("star_fragment")[row["starMin"].toInt()][kDuplicate].toInt() };
}

std::vector<Drawn> drawnOf(const Value& rewards)
{
    std::vector<Drawn> cards;
    // A lone record is treated as a list of one. { coin: 5, gold: 2 } gives two cards, and entries
    // that are no records are skipped.
    const Value maps = rewards.isList() ? rewards : Value::list({ rewards });
    for (const Value& map : maps.items()) {
        if (!map.isRecord())
            continue;
        for (const auto& [id, count] : map.entries())
            if (cards.size() < kMostCards)
                cards.push_back({ id.toText(), count.toInt() });
    }
    return cards;
}

Ref<C_IconText> addDrawPrice(Container& parent, const Value& kind, int times)
{
    // The price list has two entries: the first for a single draw, the second for any other
    // number.
    const String currency = kind["pay_type"].toText(), amount = kind["price"][times == 1 ? 0 : 1].toText();
    const auto price = currency == "I4201" ? make<C_IconText>("ui_bg_wager", amount + " ", kTokenScale)
                                           : make<C_IconText>(Tools::getCostTypeRes(currency), amount);
    price->setFontColor(0xFFFFFF);
    parent.addChild(price);
    price->shadowFilter();
    return price;
}
