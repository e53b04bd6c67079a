/*
 * Holds the client's shared state and keeps parts of it in step with the local store, the wait
 * panel and the texture cache. Changes to the wait list run through checkWait, which opens,
 * updates or closes the panel to match. The hints in sceneGuide are written back to the store
 * after each change made here. The thief's data moves in a circle: getLocalSneak takes it from
 * localThief, checkSneak refreshes it from the player's attributes, and setLocalSneak saves or
 * wipes it and resets the fields.
 */
#include "game/view/layer/game/ModelGame.h"

#include "game/base/PanelAccess.h"
#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/LocalStore.h"
#include "platform/file/Assets.h"

namespace {

constexpr std::string_view kWaitPanel = "PanelWait";

}

ModelGame::ModelGame() = default;
ModelGame::~ModelGame() = default;

void ModelGame::setEmbedConfig(const Value& config)
{
    embedConfig = config;
    const Value game = config["game"];
    serverAddress = game["server_address"].toText();
    language = game["language"].toText();
    pf = game["pf"].toText();
    isTest = game["is_test"].toInt() != 0;
    isSave = game["is_save"].toInt() != 0;
    isLost = game["islost"].toInt() != 0;
    isResend = game["isresend"].toInt();
    onLine = game["on_line"].toInt() != 0;
    // Only 1 counts here, while the flags above take any number but 0: a 2 sets isTest yet not
    // isEnglish.
    isEnglish = game["is_english"].toInt() == 1;
}

void ModelGame::clear()
{
    // Assigning a fresh GameSession to that base part resets its fields alone; the thief, the wait
    // list and the configuration tables stay.
    static_cast<GameSession&>(*this) = {};
    zoneList = Value::list(); // The next configuration brings the zones.
}

void ModelGame::addWait(const String& method)
{
    // A method is listed once however often it is added, so a single deleteWait ends its wait.
    if (std::find(waiting.begin(), waiting.end(), method) != waiting.end())
        return;
    waiting.push_back(method);
    checkWait();
}

void ModelGame::deleteWait(const String& method)
{
    std::erase(waiting, method);
    checkWait();
}

void ModelGame::checkWait()
{
    const auto panels = PanelAccess::current;
    if (!panels)
        return;
    if (waiting.empty())
        panels->closePanel(kWaitPanel);
    else if (panels->isPanelOpen(kWaitPanel))
        announce(MainEvent::UPDATE_WAIT);
    else
        panels->openPanel(kWaitPanel);
}

void ModelGame::clearWait()
{
    waiting.clear();
    checkWait();
}

void ModelGame::checkSceneGuide(bool isCheck)
{
    const auto user = findModel<ModelUser>();
    const int lv = user ? user->lv : 0;
    if (isCheck) {
        for (const Value& hint : sceneGuide.items()) {
            if (hint["lv"].toInt() <= lv)
                hint.set("tag", true);
        }
    } else {
        // For a player of level 10, an unlock at 12 is added with its tag false; a call with
        // isCheck true tags it once the player has reached 12.
        for (const auto& [id, row] : cfg_SystemSimple["unlock"].entries()) {
            if (row[3] == 1 && row[0].toInt() > lv)
                sceneGuide.push(
                    Value::record({ { "id", id }, { "lv", row[0] }, { "tag", false }, { "name", row[2] } }));
        }
    }
    LocalStore::setObject(LocalStore::SCENE_GUIDE, sceneGuide);
}

void ModelGame::setSceneGuide(const Value& id)
{
    if (const Value hint = getSceneGuide(id); !hint.isNone())
        sceneGuide.erase(sceneGuide.indexOf(hint));
    LocalStore::setObject(LocalStore::SCENE_GUIDE, sceneGuide);
}

Value ModelGame::getSceneGuides() const { return LocalStore::getObject(LocalStore::SCENE_GUIDE); }

Value ModelGame::getSceneGuide(const Value& id) const
{
    for (const Value& hint : sceneGuide.items()) {
        if (hint["id"] == id)
            return hint;
    }
    return {};
}

String ModelGame::getAgreement() const
{
    // The version is part of the key, so an answer given under one version is not found under
    // another.
    return LocalStore::getString(appVersion + "|" + String(LocalStore::AGREE), false);
}

void ModelGame::setAgreemengt(const String& value)
{
    LocalStore::setString(appVersion + "|" + String(LocalStore::AGREE), value, false);
}

void ModelGame::checkSneak()
{
    const auto user = findModel<ModelUser>();
    const Value thief = user ? user->attrs["thief"] : Value();
    if (thief.isNone())
        return;
    const Value rules = cfg_SystemSimple["thief"];
    if (thief["num"].toInt() >= rules["num"].toInt() || thief["t"].isNone()) {
        sneakTime = -1;
        return;
    }
    // With the clock at 5000 and t at 8000 this gives -3000, the time still to run as a negative
    // number; once t has passed it gives 0.
    sneakTime = std::min(serverTime - thief["t"].toNumber(0), 0.0);
    sneakPower = rules["power"].toInt();
}

void ModelGame::setLocalSneak(bool isClear)
{
    if (isClear) {
        LocalStore::setObject(LocalStore::THIEF, {});
    } else if (isKnown) {
        const Value point
            = sneakPoint ? Value::record({ { "x", sneakPoint->x }, { "y", sneakPoint->y } }) : Value();
        LocalStore::setObject(LocalStore::THIEF,
            Value::record({ { "reward", sneakReward }, { "time", sneakTime }, { "point", point },
                { "power", sneakPower } }));
    }
    // This resets isKnown too, so nothing more is saved until getLocalSneak has run again.
    static_cast<CityThief&>(*this) = {};
}

void ModelGame::getLocalSneak()
{
    isKnown = true;
    if (localThief.isNone())
        return;
    sneakReward = localThief["reward"].toBool();
    sneakTime = localThief["time"].toNumber(-1);
    sneakPower = localThief["power"].toInt();
    if (const Value point = localThief["point"]; !point.isNone())
        sneakPoint = Point { point["x"].toNumber(0), point["y"].toNumber(0) };
    // Emptied once taken, so a second call cannot put the stored values over newer ones.
    localThief = {};
}

void ModelGame::checkBitmapIndex(const String& _id)
{
    const auto place = std::find(bitmaps.begin(), bitmaps.end(), _id);
    // With a, b, c in the list, asking for c gives c, a, b; an unknown id changes nothing.
    if (place != bitmaps.end())
        std::rotate(bitmaps.begin(), place, place + 1);
}

void ModelGame::clearBitmap(bool _all)
{
    if (!assetManager)
        return;
    // Drops from the back, where the least recently used stand. At three over the limit, all three
    // go when _all is true, otherwise one per call.
    while (bitmaps.size() > Config::SYS_TEXURE_NUM) {
        assetManager->removeTexture(bitmaps.back());
        bitmaps.pop_back();
        if (!_all)
            return;
    }
}
