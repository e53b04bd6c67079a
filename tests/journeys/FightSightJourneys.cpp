/*
 * Measures how much of each hero in a crowded line the player can see and touch. A Crowd gives a
 * stage and a team; begin puts the team into a copy of the stage, and the test looks at the
 * fighters in every tenth frame. coverBefore gathers what stands in front of a hero, and
 * shareInReach counts the points of its trunk that are uncovered and that the touch code assigns
 * to it. A battle passes if fewer than one look in twenty finds too little.
 */
#include "game/view/layer/fight/view/FightDrag.h"
#include "game/view/layer/fight/view/ProgressBar.h"
#include "game/view/layer/fight/view/WarriorBar.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "tests/journeys/Battlefield.h"

namespace {

struct Crowd {
    const char* name;
    const char* stage;
    std::vector<const char*> front, bench;
    int lv;
    int mode = ModelPVE::FIGHT; // In the arena the heroes meet their likes.
};

class FightSight : public Battlefield, public testing::WithParamInterface<Crowd> {
protected:
    static constexpr double kTrunk = 0.6; // Of the touch box's width; beside it are limbs and air.
    static constexpr int kColumns = 5, kRows = 10;
    static constexpr double kHead = 0.25; // Who shows less is lost in the crowd.

    static Value rows(const Crowd& crowd)
    {
        const Value both = Value::list({ Value::list(), Value::list() });
        for (const auto& [index, ids] : { std::pair(0, &crowd.front), std::pair(1, &crowd.bench) })
            for (const char* const id : *ids)
                both[index].push(Value::record(
                    { { "id", id }, { "lv", crowd.lv }, { "star", 2 }, { "rank", crowd.lv / 6 } }));
        return both;
    }
    void begin(const Crowd& crowd)
    {
        const Value row = gameModel().cfg_Combat[crowd.stage];
        const Value stage = (row ? row : gameModel().cfg_Guide["data"][crowd.stage]).copyValues();
        for (const Value& line : stage["line"].items()) {
            // In the arena index 1, the enemies, is replaced too. rows builds new records at each
            // call, so the two sides share none.
            if (crowd.mode == ModelPVE::PVP)
                line.set(1, rows(crowd));
            if (!line[2])
                line.set(2, rows(crowd));
        }
        Battlefield::begin(describe(stage, crowd.mode));
    }

    static Rect onScreen(const Node& part) { return part.bounds(screen().dragSpr.get()); }
    static Rect trunk(const WarriorSprite& figure)
    {
        const Rect box = onScreen(*figure.touchQuad);
        // A box at x 100 that is 50 wide loses 10 on either side, which leaves 110 to 140.
        return { box.x + box.width * (1 - kTrunk) / 2, box.y, box.width * kTrunk, box.height };
    }
    static std::vector<Rect> coverBefore(const Warrior& hero, const WarriorList& fighters)
    {
        std::vector<Rect> cover;
        for (const auto& other : fighters) {
            // A larger y means nearer to the viewer, so just those units can cover the hero. The
            // hero itself drops out because its y equals its own.
            if (other->line != hero.line || other->y <= hero.y)
                continue;
            const WarriorSprite& figure = *other->warriorSpr();
            const WarriorBar& bar = *figure.warriorBar;
            cover.push_back(trunk(figure));
            cover.push_back(onScreen(*bar.hpBar));
            cover.push_back(onScreen(*bar.jobIcon));
            if (bar.superShow)
                cover.push_back(onScreen(*bar.superShow));
        }
        return cover;
    }
    // The share of its body that the player sees, and where a touch means this hero.
    static double shareInReach(Warrior& hero, const WarriorList& fighters)
    {
        const std::vector<Rect> cover = coverBefore(hero, fighters);
        const Rect body = trunk(*hero.warriorSpr());
        int count = 0;
        for (int place = 0; place < kColumns * kRows; ++place) {
            // The points are the middles of a grid of 5 by 10 cells. Place 7 is column 2 of row 1,
            // at 0.5 of the width and 0.15 of the height.
            const Point point { body.x + body.width * (place % kColumns + 0.5) / kColumns,
                body.y + body.height * (place / kColumns + 0.5) / kRows };
            count += std::ranges::none_of(cover, [&](const Rect& part) { return part.contains(point); })
                && FightDrag::checkHitWarrior(point, fighters) == &hero;
        }
        return static_cast<double>(count) / (kColumns * kRows);
    }
};

}

TEST_P(FightSight, showsEachHeroToEyeAndFinger)
{
    constexpr int kLongest = 1500, kFramesALook = 10, kLooksAPicture = 12;
    begin(GetParam());
    int looks = 0, losses = 0;
    for (int frame = 0; frame < kLongest && fight().winner == 0; ++frame) {
        app.step();
        // Looks are skipped while no fight is on and outside scene type 0, so they count towards
        // neither total.
        if (frame % kFramesALook != 0 || !fight().isFight || fight().sceneType != 0)
            continue;
        const WarriorList fighters
            = fight().getLineList(CommandFight::kAll, CommandFight::kAll, CommandFight::kLiving);
        // The touch rectangles must match this frame before checkHitWarrior is asked about them.
        FightDrag::updateBodyRect(fighters);
        for (const auto& hero : fighters) {
            if (hero->team != 1 || hero->isInvincible() || hero->hasBuff(Buff::MOVE))
                continue;
            hero->addMp(hero->mpMax); // All ultimates are saved up, so that every mark shows.
            // Of the 50 points 13 are enough: 12 give 0.24 and count as a loss, 13 give 0.26.
            losses += shareInReach(*hero, fighters) < kHead;
            if (++looks % kLooksAPicture == 0)
                see("crowd");
        }
    }
    // Without a minimum of looks a battle that hardly ran would pass. With 200 looks, 9 losses are
    // still allowed and 10 are not.
    EXPECT_GT(looks, 100);
    EXPECT_LT(losses, looks * 0.05);
}

INSTANTIATE_TEST_SUITE_P(, FightSight,
    testing::Values(Crowd { "fencers", "C1008", { "A900", "A002", "A007" }, { "A019", "A001" }, 12 },
        Crowd { "fencersWithAGuest", "C1011", { "A900", "A019", "A022" }, { "A002", "A001" }, 14 },
        Crowd { "archers", "C1011", { "A910", "A001", "A005" }, { "A015", "A017" }, 14 },
        Crowd { "twoLines", "C0009", { "A900", "A002", "A019" }, { "A003", "A001" }, 12 },
        Crowd { "arena", "C1011", { "A910", "A007", "A019", "A008", "A021" }, {}, 20, ModelPVE::PVP },
        Crowd { "tutorial", "CGUIDE", {}, {}, 0 }),
    [](const auto& crowd) { return crowd.param.name; });
