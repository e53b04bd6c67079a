/*
 * Checks the cells that show heroes, items, rewards and player heads, and the reward window built
 * from such cells. A test puts a cell with a record on the stage, touches it and looks at what
 * comes of it: events on the bus, panels opened, or fields set in the models. The fixture listens
 * to a fixed set of events and joins their names in "heard", so one comparison covers which events
 * came and in what order. Many tests go through a table of cases and dispose of the cell after
 * each, because put() uses the same place every time.
 */
#include "game/data/AvatarData.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Bar.h"
#include "game/view/control/C_Star.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/ItemEquip.h"
#include "game/view/control/ItemHead.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/ItemReward.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/sign/ModelSign.h"
#include "platform/display/Image.h"
#include "platform/file/Assets.h"
#include "platform/ui/List.h"
#include "tests/game/PanelTest.h"

class CellsTest : public PanelTest {
protected:
    CellsTest()
    {
        model<ModelBag>();
        model<ModelGodMain>();
        model<ModelDragon>();
        model<ModelHorcrux>();
        model<ModelPVE>();
        model<ModelRole>();
        model<ModelSign>();
        game.assetManager = make<AssetManager>();
        addPicture("ui_bg_head_0000", 100, 100);
        addPicture("A001", 86, 86);
        addPicture("W001", 86, 86);
        addPicture("EQ11_2", 92, 92);
        plain("PanelDescription", PanelBase::PANEL_TOP);
        plain("PanelEquipInfo", PanelBase::PANEL_THREE);
        plain("PanelSignData", PanelBase::PANEL_THREE);
        // The dispatcher is a singleton that outlives the fixture, and the listeners capture
        // "this". The destructor therefore has to take each of them off again.
        for (const auto name : kHeard)
            DispatchManager::instance().registerListener(name, listener(name));
    }
    ~CellsTest() override
    {
        for (const auto& [name, listener] : m_listeners)
            DispatchManager::instance().unregisterListener(name, listener);
    }

    void addPicture(const String& name, double w, double h)
    {
        game.assetManager->addTexture(name, Texture::fromColor(0x808080, w, h));
    }
    // At 200, 300.
    template <class Cell> Ref<Cell> put(const Value& data)
    {
        // Cells start at (200, 300), so kInCell lies 40 inside on both axes. The cell is already
        // on the stage when its data arrives.
        const auto cell = make<Cell>();
        cell->setPosition(200, 300);
        root->addChild(cell);
        cell->setData(data);
        return cell;
    }
    template <class Cell, class Record> Ref<Cell> put(const Ref<Record>& record)
    {
        // The record is wrapped, not rebuilt, so a test can compare the pointer in an event's
        // payload with the record it passed in.
        return put<Cell>(Value::owning(record));
    }
    static Ref<AvatarData> hero(int star = 1, int lv = 1)
    {
        return make<AvatarData>(Value::record({ { "id", "A001" }, { "star", star }, { "lv", lv } }));
    }
    static Ref<EquipData> item(const char* id, int count, const char* tag = "")
    {
        const auto result = make<EquipData>(id, count);
        result->tag = tag;
        return result;
    }
    void swipe(Point from, Point to)
    {
        // There is no Moved phase: the touch simply ends elsewhere one frame later. A cell has to
        // judge the distance from the end point, and equal points make a tap.
        app.touch(0, TouchPhase::Began, from);
        app.step();
        app.touch(0, TouchPhase::Ended, to);
        app.step();
    }

    static constexpr Point kInCell { 240, 340 };
    String heard; // Names of the events.
    Value payload; // Of the last one.

private:
    static constexpr std::string_view kHeard[] { MainEvent::PVE_CHANGEEMBATTLE_TOTEAM,
        MainEvent::PVE_CHANGEEMBATTLE_TOAVATAR, MainEvent::BAG_SHOW_BAGINFO, MainEvent::EQUIP_DETAIL_SHOW,
        MainEvent::SHOW_TEAMINFO, MainEvent::CLOSE_REWARD, MainEvent::ROLE_UPDAELIST };
    BusListener listener(std::string_view name)
    {
        // The pair is kept because unregistering needs the same listener again. The captured name
        // is a view into the static kHeard table, so it stays valid as long as the listener does.
        return m_listeners
            .emplace_back(name, BusListener([this, name](const Value& data) {
                heard += (heard.empty() ? "" : " ") + String(name);
                payload = data;
            }))
            .second;
    }
    std::vector<std::pair<std::string_view, BusListener>> m_listeners;
};

// Portraits

TEST_F(CellsTest, aTapMovesAHeroInAndOutOfTheLineUp)
{
    const String in = "pve_changeembattle_toteam", out = "pve_changeembattle_toavatar";
    struct Case {
        const char* tag;
        int mode, select;
        double hp;
        const char* leader;
        double movedBy;
        String event;
    };
    // Rows one and two differ only in distance: 30 is still a tap, 31 is not. Rows four and five
    // differ only in the leader, who cannot be tapped into the team in NORMAL mode, though PVP
    // allows it. In HELL mode a hero with 0 hp stays silent and one with 5 can join. Without a tag
    // nothing is sent.
    for (const Case& each : {
             Case { "em_outteam", ModelPVE::PVP, 0, -1, "A001", 30, in },
             Case { "em_outteam", ModelPVE::PVP, 0, -1, "A001", 31, "" },
             Case { "em_outteam", ModelPVE::PVP, 1, -1, "A001", 0, out },
             Case { "em_outteam", ModelPVE::NORMAL, 0, -1, "A001", 0, "" },
             Case { "em_outteam", ModelPVE::NORMAL, 0, -1, "A002", 0, in },
             Case { "em_inteam", ModelPVE::ADVANCED, 1, -1, "A001", 0, "" },
             Case { "em_outteam", ModelPVE::HELL, 1, 0, "A002", 0, "" },
             Case { "em_outteam", ModelPVE::HELL, 0, 5, "A002", 0, in },
             Case { "", ModelPVE::PVP, 0, -1, "A002", 0, "" },
         }) {
        model<ModelPVE>().type = each.mode;
        user.leader = each.leader;
        const auto record = hero();
        record->tag = each.tag;
        record->select = each.select;
        record->hp = each.hp;
        heard.clear();
        const auto cell = put<ItemIcon>(record);
        swipe(kInCell, { kInCell.x, kInCell.y + each.movedBy });
        EXPECT_EQ(heard, each.event) << each.tag << " mode " << each.mode << " moved " << each.movedBy;
        if (each.event == in) {
            EXPECT_EQ(payload["data"].as<AvatarData>(), record.get());
            // The payload carries the cell's own x, as set by put().
            EXPECT_EQ(payload["x"], 200);
        }
        // A cell left here would lie under the next one and could take part in its touches.
        cell->removeFromParent(Disposal::Dispose);
    }
    // The mode is still PVP from the last row, in which a hero with this tag would send an event.
    // The silence is therefore due to the record being a WarriorData.
    const auto monster = make<WarriorData>(Value::record({ { "id", "W001" } }));
    monster->tag = "em_outteam";
    put<ItemIcon>(monster);
    heard.clear();
    app.tap(kInCell);
    EXPECT_EQ(heard, "");
}

TEST_F(CellsTest, showsFiveStarsAndRecoloursThoseBeyond)
{
    struct Case {
        int stars, shown, recoloured;
    };
    // With 7 stars, five nodes are shown and 7 - 5 = 2 of them are recoloured. There are never
    // more than five.
    for (const Case& each : { Case { 0, 0, 0 }, Case { 3, 3, 0 }, Case { 7, 5, 2 } }) {
        const auto cell = put<ItemIcon>(hero(each.stars, 0));
        cell->showStarAndLv();
        int shown = 0, recoloured = 0;
        bool isLowest = true;
        for (const auto& stars : app.findAll<C_Star>())
            for (const auto& star : stars->children()) {
                const bool isOther = star->shownTexture() == "ui_bg_star_0002";
                ++shown;
                recoloured += isOther;
                // The flag falls as soon as a plain star follows a recoloured one, so the
                // recoloured stars must come last among the children.
                isLowest &= isOther || !recoloured;
            }
        EXPECT_EQ(shown, each.shown);
        EXPECT_EQ(recoloured, each.recoloured);
        EXPECT_TRUE(isLowest);
        cell->removeFromParent(Disposal::Dispose);
    }
}

TEST_F(CellsTest, showsWhoHasFallen)
{
    const auto cell = put<ItemIcon>(hero());
    // The reference is held through all the calls below, so showVrask() has to change this node
    // and not replace it.
    const Node& portrait = *cell->childAt(0);
    cell->showVrask(1, 0);
    EXPECT_EQ(app.findAll<C_Bar>().size(), 2u);
    // A first value of 0 means fallen: both bars go and the portrait darkens.
    cell->showVrask(0, 0);
    EXPECT_EQ(app.findAll<C_Bar>().size(), 0u);
    EXPECT_EQ(portrait.blend(), "normal|0.4,0.4,0.4");
    // A negative second value leaves its bar out, whereas 0 in the first call kept it. The
    // portrait must also get its full colour back.
    cell->showVrask(0.5, -1);
    EXPECT_EQ(app.findAll<C_Bar>().size(), 1u);
    EXPECT_EQ(portrait.blend(), "normal|1,1,1");
}

TEST_F(CellsTest, describesItsRecordWhileItIsPressed)
{
    const auto opensWith = [this](const Value& record) {
        const Point outside { 100, 100 };
        app.touch(0, TouchPhase::Began, kInCell);
        app.step();
        EXPECT_TRUE(views.exisit("PanelDescription"));
        // The model must hold the very record of the cell, not an equal copy.
        EXPECT_TRUE(model<ModelBag>().description.isSame(record));
        EXPECT_EQ(model<ModelBag>().descPoint, kInCell);
        app.touch(0, TouchPhase::Moved, outside);
        app.step();
        EXPECT_FALSE(views.exisit("PanelDescription"));
        // Once the finger has left, the same touch cannot open the panel again. That takes a new
        // touch.
        app.touch(0, TouchPhase::Moved, kInCell);
        app.step();
        EXPECT_FALSE(views.exisit("PanelDescription")) << "It came back.";
        app.touch(0, TouchPhase::Ended, kInCell);
        app.step();
    };
    const Value record = Value::owning(item("EQ1103", 1, "show_description"));
    const auto cell = put<ItemEquip>(record);
    opensWith(record);

    app.touch(0, TouchPhase::Began, kInCell);
    app.step();
    // The finger is still down here. Losing its record must close the panel at once, as it would
    // otherwise go on describing something the cell no longer shows.
    cell->setData({}); // Its list was filled anew.
    EXPECT_FALSE(views.exisit("PanelDescription"));
    app.touch(0, TouchPhase::Ended, kInCell);
    app.step();
    cell->removeFromParent(Disposal::Dispose);

    const auto known = hero();
    known->tag = "show_description";
    const Value heroRecord = Value::owning(known);
    put<ItemIcon>(heroRecord);
    opensWith(heroRecord);
}

// Items

TEST_F(CellsTest, countsWhatIsMoreThanOne)
{
    struct Case {
        const char* id;
        int count;
        String shown;
    };
    // A count of 1 is hidden, 0 is not, and 1200 is written in full. "vip_lv" shows even its 1.
    for (const Case& each : { Case { "EQ1103", 1, "" }, Case { "EQ1103", 0, "0" }, Case { "gold", 1, "" },
             Case { "gold", 1200, "1200" }, Case { "vip_lv", 1, "1" } }) {
        const auto cell = put<ItemEquip>(item(each.id, each.count));
        String shown;
        // The texts of all visible labels are joined, so a stray label would spoil the comparison
        // as well.
        for (const auto& label : app.findAll<C_TextField>())
            if (label->visible())
                shown += label->text();
        EXPECT_EQ(shown, each.shown) << each.id;
        // A text set by hand appears even for a count of 1, where no label was visible before.
        cell->setCountText("3/5");
        EXPECT_TRUE(app.findText("3/5"));
        cell->removeFromParent(Disposal::Dispose);
    }
}

TEST_F(CellsTest, theTagOfAnItemTellsWhatATapDoes)
{
    struct Case {
        const char *tag, *event, *panel;
    };
    // "bag" and "detail" send an event, "role" and "show_sign_description" open a panel, and
    // "mail" does neither.
    for (const Case& each : { Case { "bag", "bag_show_baginfo", "" }, Case { "role", "", "PanelEquipInfo" },
             Case { "detail", "equip_show_from", "" }, Case { "show_sign_description", "", "PanelSignData" },
             Case { "mail", "", "" } }) {
        const auto record = item("EQ1103", 4, each.tag);
        const auto cell = put<ItemEquip>(record);
        cell->setIndex(3);
        heard.clear();
        // The touch ends outside the cell, which must neither send an event nor open a panel. Both
        // are checked in one string.
        swipe(kInCell, { 100, 100 });
        EXPECT_EQ(heard + views.getLastPanel(), "") << each.tag;
        app.tap(kInCell);
        EXPECT_EQ(heard, each.event);
        for (const char* panel : { "PanelEquipInfo", "PanelSignData" })
            EXPECT_EQ(views.exisit(panel), String(panel) == each.panel) << each.tag;
        // Each row starts with a tag, so these checks concern records whose tag is gone after the
        // tap.
        if (record->tag.isNone()) {
            EXPECT_EQ(model<ModelRole>().clickIndex, 3);
            EXPECT_EQ(model<ModelBag>().select, record);
        }
        views.closePanel(each.panel);
        cell->removeFromParent(Disposal::Dispose);
    }
    // This was left by the "show_sign_description" row and is the count of 4 given to its item.
    // Closing the panel does not clear it.
    EXPECT_EQ(model<ModelSign>().current_giftData["count"], 4);

    put<ItemEquip>(item("EQ1103", 4, "show_sign_description"));
    // 31 has to come first: once 30 has opened the panel it stays open, and the check for 31 would
    // fail.
    for (const int way : { 31, 30 }) {
        swipe(kInCell, { kInCell.x + way, kInCell.y });
        EXPECT_EQ(views.exisit("PanelSignData"), way == 30);
    }
}

TEST_F(CellsTest, aListThatScrollsTakesTheTouchFromItemsAlone)
{
    const auto outside = hero();
    outside->tag = "em_outteam";
    model<ModelPVE>().type = ModelPVE::PVP;
    struct Case {
        List::RowFactory row;
        Value data;
        const char* heard;
    };
    for (const Case& one : {
             Case { [] { return make<ItemEquip>(); }, Value::owning(item("EQ1103", 1, "bag")), "" },
             Case {
                 [] { return make<ItemEquip>(); }, Value::owning(item("EQ1103", 1, "show_description")), "" },
             Case { [] { return make<ItemIcon>(); }, Value::owning(outside), "pve_changeembattle_toteam" },
             Case { [] { return make<ItemHead>(); },
                 Value::record({ { "id", "A001" }, { "tag", "show_teaminfo" } }), "show_teaminfo" },
         }) {
        const auto list = make<List>(640, 300);
        root->addChild(list);
        list->setRows(
            one.row, make<Collection>(Value::list({ one.data, one.data, one.data, one.data, one.data })));
        heard.clear();
        // A drag of 20 is below the 30 that a cell still accepts as a tap. Items stay silent only
        // because the list takes their touch, while portraits and heads answer all the same.
        app.drag({ 40, 140 }, { 40, 120 });
        EXPECT_EQ(heard, one.heard);
        EXPECT_FALSE(views.exisit("PanelDescription"));
        list->removeFromParent(Disposal::Dispose);
    }
}

TEST_F(CellsTest, wipesTheOldPictureAway)
{
    const auto cell = put<ItemEquip>(item("EQ1103", 1, "role"));
    const int parts = cell->childCount();
    cell->showDress();
    app.run(0.6);
    // The second call starts the effect over. After 1.2 seconds in all the extra parts are still
    // there, because only 0.6 have passed since the restart; at 1.1 they are gone.
    cell->showDress(); // From the start again.
    app.run(0.6);
    EXPECT_GT(cell->childCount(), parts);
    // Taps are ignored while the effect runs and work again after it, as the end of the test
    // shows.
    app.tap(kInCell);
    EXPECT_FALSE(views.exisit("PanelEquipInfo"));
    app.run(0.5);
    EXPECT_EQ(cell->childCount(), parts);
    app.tap(kInCell);
    EXPECT_TRUE(views.exisit("PanelEquipInfo"));
}

// Rewards and heads

TEST_F(CellsTest, itemsAreSmallBesideACount)
{
    const auto shows = [this](std::initializer_list<Value::Field> fields, double scale, uint32_t color) {
        const auto cell = put<ItemReward>(Value::record(fields));
        // The order of the children is fixed: the item comes first and its label second. The cast
        // below relies on this without a check.
        EXPECT_EQ(cell->childAt(0)->scaleX(), scale);
        EXPECT_EQ(static_cast<C_TextField*>(cell->childAt(1))->fontColor(), color);
        cell->removeFromParent(Disposal::Dispose);
    };
    // A scale in the record wins over the default of 0.4. A color of 0 counts as not given and
    // yields the default colour, just like a missing one. The last record gets full size without
    // naming a scale.
    shows({ { "id", "EQ1103" }, { "count", 3 }, { "color", 0 } }, 0.4, 0x982E0A);
    shows({ { "id", "EQ1103" }, { "count", 3 }, { "scale", 1 }, { "color", 0xFF } }, 1, 0xFF);
    shows({ { "id", "EQ1103" }, { "count", 3 }, { "index", 6 } }, 0.4, 0x982E0A);
    shows({ { "id", "gold" }, { "count", 3 }, { "index", 0 } }, 1, 0x982E0A);
}

TEST_F(CellsTest, aTappedHeadShowsItsTeam)
{
    const Value player = Value::record({ { "id", "A001" }, { "border", "ui_bg_head_0000" },
        { "tag", "show_teaminfo" }, { "name", "阿烛" }, { "power", 900 } });
    const auto head = put<ItemHead>(player);
    EXPECT_EQ(head->width(), 100);
    // "heard" is not cleared between the two swipes, so the exact match below also shows that the
    // first one sent nothing.
    swipe(kInCell, { kInCell.x + 31, kInCell.y });
    EXPECT_EQ(heard, "");
    swipe(kInCell, { kInCell.x + 30, kInCell.y });
    EXPECT_EQ(heard, "show_teaminfo");
    EXPECT_EQ(payload["power"], 900);
    // The player's record has no "type", so it is added on the way to the event.
    EXPECT_EQ(payload["type"], "team_type_pvp");
}

// The reward window

TEST_F(CellsTest, placesRewardsInRowsOfFour)
{
    struct Case {
        int count;
        double height;
        std::vector<Point> places;
    };
    const double row = 142; // Cells are 92 wide, with a name of 50 below.
    // Cells stand 107 apart and a first row is centred on x 214: two cells at 160.5 and 267.5,
    // four from 53.5 to 374.5. A fifth starts the second row at the left, at y 10 + 142 = 152, and
    // the window grows from 330 to 440. A single cell sits at y 9 instead of 10.
    for (const Case& each : {
             Case { 1, 330, { { 214, 9 } } },
             Case { 2, 330, { { 160.5, 10 }, { 267.5, 10 } } },
             Case {
                 5, 440, { { 53.5, 10 }, { 160.5, 10 }, { 267.5, 10 }, { 374.5, 10 }, { 53.5, 10 + row } } },
         }) {
        // For a count of 5, six rewards are pushed and the second is erased. What stays is
        // "I4101", three times "EQ1103" and "gold", so the window also has to cope with a list
        // that was changed in between.
        for (int i = 0; i < each.count; ++i)
            game.rewards.push(Value::record({ { "id", i ? "EQ1103" : "I4101" }, { "count", 2 } }));
        if (each.count == 5)
            game.rewards.push(Value::record({ { "id", "gold" }, { "count", 2 } }));
        if (each.count == 5)
            game.rewards.erase(1);
        views.showPanel("PanelReward");
        app.run(0.5);
        const auto panel = views.checkExisit("PanelReward");
        ASSERT_TRUE(panel);
        EXPECT_EQ(panel->_bg->height(), each.height);
        std::vector<Point> places;
        std::vector<String> ids;
        for (const auto& cell : app.findAll<ItemReward>()) {
            places.push_back({ cell->x(), cell->y() });
            ids.push_back(cell->data()["id"].toText());
        }
        EXPECT_EQ(places, each.places) << each.count;
        // The cells come in the reverse order of the pushes: the first reward pushed stands last
        // and the newest stands first.
        EXPECT_EQ(ids.back(), "I4101");
        EXPECT_EQ(ids.front(), each.count == 5 ? "gold" : each.count == 1 ? "I4101" : "EQ1103");
        // Showing the window empties the list. The next case relies on this, since it pushes its
        // rewards without clearing first.
        EXPECT_TRUE(game.rewards.isEmpty());

        heard.clear();
        ASSERT_TRUE(app.tapText(Tools::getLanguageStr(20045)));
        EXPECT_EQ(heard, "close_reward role_updatelist");
        // The window takes a moment to close, so its absence is checked only after this wait.
        app.run(0.5);
        EXPECT_FALSE(views.exisit("PanelReward"));
    }
}
