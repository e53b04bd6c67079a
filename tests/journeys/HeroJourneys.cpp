#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "platform/ui/List.h"
#include "tests/journeys/Journey.h"

namespace {

constexpr int kConfirm = 20045, kEquipTab = 20056, kDetailTab = 20054, kSkillTab = 20055, kLevelTab = 20190,
              kMakeAndWear = 20191, kBuy = 20098, kTapToClose = 21536;

class HeroJourney : public Journey {
protected:
    static Value leader() { return userModel().avatars["A900"]; }
    Point middleOf(const char* name) const
    {
        const Rect box = app.findName(name)->bounds(app.findName(name)->stage());
        return { box.x + box.width / 2, box.y + box.height / 2 };
    }
    void closeResult()
    {
        app.tap(Point { 320, usualHeight() / 2 });
        app.run(0.5);
    }
};

TEST_F(HeroJourney, growsOneHeroInEveryWay)
{
    startGrown([](Player& player) { player.attrs()["skill_point_add"].set("n", 1); });
    const Value before = leader().copyValues();
    open("PanelRoleList");
    tapName("heroA900");
    see("equipment");

    tapName("slot2");
    see("slot");
    tap(kMakeAndWear);
    see("worn");
    EXPECT_EQ(leader()["s_rank"].toText(), "5,5,6,5,5,5,5,5");
    app.run(0.6);
    tapName("slot2");
    see("complete-slot");
    tap(kConfirm);
    tapName("equipAll");
    app.run(1.2);
    see("all-worn");

    tapName("equipAll");
    see("rank-question");
    tap(kConfirm);
    see("rank-lights");
    app.run(1.1);
    see("rank-wipe");
    ASSERT_TRUE(waitFor(kTapToClose));
    app.run(0.6);
    see("rank-result");
    closeResult();
    EXPECT_EQ(leader()["rank"], before["rank"].toInt() + 1);

    tapName("starBar");
    see("star-question");
    tap(kConfirm);
    app.run(0.2);
    see("star-burst");
    ASSERT_TRUE(waitFor(kTapToClose));
    app.run(0.6);
    see("star-result");
    closeResult();
    EXPECT_EQ(leader()["star"], before["star"].toInt() + 1);

    tap(kDetailTab);
    see("detail");
    tap(kSkillTab);
    see("skills");
    tapName("raise1");
    see("skill-raised");
    EXPECT_EQ(leader()["skills"][1], before["skills"][1].toInt() + 1);
    tap(kBuy);
    see("buy-points");
    tap(kConfirm);
    app.run(0.5);
    EXPECT_EQ(userModel().getSkillPoints(), 10);

    tap(kLevelTab);
    tapName("useI4001");
    EXPECT_EQ(leader()["exp"], 60);
    const Point use = middleOf("useI4003");
    app.touch(0, TouchPhase::Began, use);
    app.run(1.3);
    see("holding");
    const auto preview = model<ModelRole>().select;
    app.touch(0, TouchPhase::Ended, use);
    app.run(1);
    EXPECT_GT(leader()["lv"].toInt(), before["lv"].toInt());
    EXPECT_EQ(leader()["lv"], preview->lv);
    EXPECT_EQ(leader()["exp"], preview->exp);

    tap(kEquipTab);
    tapName("next");
    app.run(0.6);
    see("next-hero");
    tapName("slot5");
    see("lacking");
}

TEST_F(HeroJourney, recruitsAHeroFromItsFragments)
{
    startGrown();
    open("PanelRoleList");
    see("list");
    const auto list = app.findAll<List>().back();
    list->setScrollY(list->maxScrollY());
    app.run(0.5);
    see("missing");
    list->setScrollY(0);
    tapName("heroA015");
    see("question");
    tap(kConfirm);
    EXPECT_TRUE(app.runUntil([] { return userModel().avatars.has("A015"); }));
}

}
