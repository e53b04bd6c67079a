#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Value.h"

// The shop that is on show.
class ModelShop final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ShopModel";
    static constexpr std::string_view SHOP_NORMAL = "shop_normal";
    static constexpr std::string_view SHOP_PVP = "shop_pvp";
    static constexpr std::string_view SHOP_BUSINESSMEN = "shop_businessmen";
    static constexpr std::string_view SHOP_DOG = "shop_dog";
    static constexpr std::string_view SHOP_BOX = "shop_box";
    static constexpr std::string_view SHOP_HELL = "shop_hell";

    String type;
    Value config; // Its row of the shop table.
    double time = 0; // Seconds until its stock renews, up to a minute late.
    double renewsAt = 0; // When it really does, in ms by the server's clock.
    Value list = Value::list(); // Its goods: {id, count, type, cost, sale, geted, index}.

    void setStock(const Value& data); // Of a reply.
    void setBought(const Value& slots);
    bool isSoldOut() const;
};
