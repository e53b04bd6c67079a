/*
 * Turns the rewards of a reply into a flat list of cards and tells what a card becomes for this
 * player.
 */
#include "game/view/panel/openaward/Drawn.h"

#include "game/base/Shorthand.h"
#include "game/data/DuplicateHero.h"
#include "game/data/EquipConfig.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"

namespace {

constexpr size_t kMostCards = 20; // What a server sends beyond is credited unseen.

}

bool Drawn::isHero() const { return EquipData::getType(id) == EquipConfig::AVATAR; }

Drawn Drawn::asReceived() const
{
    // Looks at the heroes owned at the moment of the call, so ask before the draw is credited;
    // afterwards even a first copy would come as fragments.
    if (!isHero() || !userModel().avatars[id])
        return *this;
    const HeroFragments fragments = fragmentsForDuplicate(id);
    return { fragments.id, fragments.count };
}

std::vector<Drawn> drawnOf(const Value& rewards)
{
    std::vector<Drawn> cards;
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
