#pragma once

#include "game/data/AvatarData.h"
#include "game/manager/ViewManager.h"
#include "game/view/control/ItemIcon.h"
#include "tests/journeys/Journey.h"

// What the journeys through the tower and the mines share.
class AssaultJourney : public Journey {
protected:
    void openFromMenu(std::string_view entry)
    {
        tapName("menu");
        app.run(0.3);
        tapName(entry);
        app.run(0.5);
    }
    Value lastSent(const String& method) { return server.received(method).back()["params"]; }

    // On the formation screen; those who have a seat keep it.
    void seat(std::initializer_list<const char*> heroes)
    {
        ASSERT_TRUE(isOpen("PanelEmbattle"));
        app.run(0.5);
        for (const String id : heroes) {
            if (app.findName("seat " + id))
                continue;
            const auto tiles = app.findAll<ItemIcon>();
            const auto tile = std::ranges::find_if(tiles, [&](const auto& icon) {
                const auto hero = icon->data().template as<AvatarData>();
                return hero && icon->owner() && hero->id == id;
            });
            ASSERT_NE(tile, tiles.end()) << id;
            tap(**tile);
        }
    }
    // From the formation screen to the closed result screen.
    void fight(Outcome outcome, const char* step)
    {
        tapName("enter");
        if (!ViewManager::instance().alerts().empty()) // Asks whether seats are to stay empty.
            tap(kConfirm);
        ASSERT_TRUE(waitForFight());
        app.run(1);
        fightToEnd(outcome);
        app.run(2.5);
        see(step);
        tapName("return");
        app.run(1);
    }
    void takeRewards(const char* step = nullptr)
    {
        ASSERT_TRUE(app.runUntil([&] { return isOpen("PanelReward"); }));
        app.run(0.5);
        if (step)
            see(step);
        tap(kConfirm);
    }
};
