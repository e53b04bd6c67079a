#pragma once

#include "game/base/ModelBase.h"
#include "platform/value/Callback.h"
#include "platform/value/Value.h"

#include <map>

// Two merchants who are in the city for a while only: their arrival, which a notice tells, and their stay.
class ModelRandomShop final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelRandomShop";

    static constexpr std::string_view SHOP_DOG = "shop_dog";
    static constexpr std::string_view SHOP_BUSINESSMEN = "shop_businessmen";
    static constexpr int SHOP_FOREVRE = -99999; // The stay of one who never leaves.
    // Buildings of the city
    static constexpr int kDog = 101, kBusinessmen = 102, kDragon = 13;

    String curOpenshopType; // Nothing here reads it; ModelShop::type tells the open shop.
    bool isDogComeBattleBefore = false; // Was there when the last battle began.
    bool isBusinessComeBattleBefore = false;
    bool isShowRandomShop = false; // A merchant's notice has shown since the campaign last opened.
    std::map<String, int, std::less<>> durationSecDic; // Seconds left, by shop.
    std::map<String, Callback<void(int)>, std::less<>> timeUpdateCallbackDict; // Of the open shop, by shop.

    // What the notice shows
    int buildid = 0;
    String desc;
    String id; // Figure.

    void randomShopBattleBefore();
    void randomShopShow(); // Announces who is there now and was not then.
    void showShopAlert(int building, const String& text, const String& figure);
    void updateData(const Value& data); // Of a reply.

    void updateRandomShopState(); // Counts the stays anew.
    void startTimer(const String& type, int seconds);
    void endTimer(const String& type);
    void endStay(const String& type); // The building leaves the city.
    void clear() override;

private:
    void tick(const String& type, int seconds);
    void tickDog(int seconds) { tick(String(SHOP_DOG), seconds); }
    void tickBusinessmen(int seconds) { tick(String(SHOP_BUSINESSMEN), seconds); }
};
