/*
 * Puts the list, pager, slider, tab bar and picker controls on one page, with skins drawn in code
 * instead of loaded. Small helpers draw plates and labels, and two row classes turn a collection's
 * items into what a list shows. The page then lays out the controls from back to front, so the
 * order of the add calls decides what covers what.
 */
#include "gallery/Gallery.h"

#include "platform/display/Canvas.h"
#include "platform/display/Quad.h"
#include "platform/display/Slices.h"
#include "platform/ui/List.h"
#include "platform/ui/Pager.h"
#include "platform/ui/Picker.h"
#include "platform/ui/Slider.h"
#include "platform/ui/TabBar.h"

namespace {

constexpr uint32_t kInk = 0x030205, kParchment = 0xEAD9B0, kLacquer = 0x4A1F1A, kBrass = 0xC9A24B,
                   kDusk = 0x2B2145;
constexpr uint32_t kJobColors[] { 0xB5452C, 0x3F6E8C, 0x5E7F3A, 0x8A5A9E, 0xC98A2B };

// A brass edge around a filling.
Ref<NineSlice> plate(uint32_t filling, double width, double height, double radius = 12, double edge = 3)
{
    const auto canvas = make<Canvas>(60, 60);
    canvas->fillRoundedRect({ 0, 0, 60, 60 }, radius, radius, { kBrass });
    // The inner radius is smaller by the edge, which gives both curves the same centre and the
    // brass an even width. With radius 12 and edge 3, the filling is 54 by 54 with a radius of 9.
    canvas->fillRoundedRect(
        { edge, edge, 60 - 2 * edge, 60 - 2 * edge }, radius - edge, radius - edge, { filling });
    // The middle 20 by 20 stretches, so a corner radius of up to 20 keeps its shape. The hero's
    // face asks for 29, which works because it is shown at the canvas's own size of 60 by 60.
    const auto slice = make<NineSlice>(make<NineSliceTextures>(canvas->texture(), Rect { 20, 20, 20, 20 }));
    slice->setWidth(width);
    slice->setHeight(height);
    return slice;
}

Ref<TextField> label(
    Rect box, std::string_view text, double size, uint32_t color, HAlign align = HAlign::Left)
{
    const auto field = make<TextField>(box.width, box.height, text, kAppFont, size, color);
    field->setPosition(box.x, box.y);
    field->setHAlign(align);
    field->setVAlign(VAlign::Center);
    return field;
}

// A row for a record with a name and a job. It is built anew at each commit, and the plate's
// colour depends on whether the row is selected.
class HeroRow final : public ListRow {
protected:
    void commitData() override
    {
        // Children from an earlier commit go first, or the new ones would pile up on them. A row
        // without data then stays empty.
        removeChildren(Disposal::Dispose);
        if (_data.isNone())
            return;
        // The job is used as an index into kJobColors without a check, so it must be 0 to 4. The
        // items made in heroes() keep to that by taking it modulo 5.
        const int job = _data["job"].toInt();
        addChild(plate(mIsSelected ? 0xF8E7B4 : 0xF3E6C8, 330, 84));
        const auto face = plate(kJobColors[job], 60, 60, 29);
        face->setPosition(12, 12);
        addChild(face);
        // Three bytes are one Chinese character in UTF-8, so 云中鹤 puts 云 on the face. A name that
        // begins with characters of another length would be cut at the wrong place.
        addChild(
            label({ 12, 12, 60, 60 }, _data["name"].toText().substr(0, 3), 26, 0xFFFFFF, HAlign::Center));
        addChild(label({ 86, 10, 180, 34 }, _data["name"].toText(), 25, kInk));
        // The level comes from the row's index and not from the record: index 0 shows 99 and index
        // 59 shows 40.
        addChild(label({ 86, 42, 180, 30 }, "Lv." + std::to_string(99 - mIndex), 20, 0x7A5A2C));
    }
};

// A tile whose data is just the number to show, with a colour chosen by its index.
class TileRow final : public ListRow {
protected:
    void commitData() override
    {
        removeChildren(Disposal::Dispose);
        if (_data.isNone())
            return;
        // The step of 7 modulo 5 walks through the colours as 0, 2, 4, 1, 3, so two tiles in
        // sequence differ and the index stays within the table.
        addChild(plate(kJobColors[mIndex * 7 % 5], 78, 78, 14));
        addChild(label({ 0, 50, 72, 24 }, "x" + _data.toText(), 18, 0xFFFFFF, HAlign::Right));
    }
};

// The strip is cut into thirds of 10 along its height, so the ends with their radius of 4 lie in
// the outer parts and keep their shape when the thumb grows.
Ref<Node> thumb()
{
    const auto canvas = make<Canvas>(8, 30);
    canvas->fillRoundedRect({ 0, 0, 8, 30 }, 4, 4, { kLacquer, 0.7 });
    return make<ThreeSlice>(make<ThreeSliceTextures>(canvas->texture(), 10, 10, SliceAxis::Vertical));
}

Ref<TabBar> tabs()
{
    const auto bar = make<TabBar>(TabBarStyle { .tabWidth = 142, .tabHeight = 56, .gap = 6 }, [](int) {
        const auto tab = make<ToggleButton>(142, 56);
        tab->setLook(ToggleButton::Look::Normal, plate(kLacquer, 142, 56));
        tab->setLook(ToggleButton::Look::Selected, plate(0xB5452C, 142, 56));
        tab->setLook(ToggleButton::Look::Disabled, plate(0x6E6660, 142, 56));
        return tab;
    });
    bar->setLabels(Value::list({ "英雄", "装备", "灯阵", "图鉴" }));
    bar->tabAt(2)->setLooksDisabled(true);
    return bar;
}

Ref<List> heroes()
{
    const Value names = Value::list({ "云中鹤", "燕小乙", "沈青灯", "白无霜", "顾长河" });
    const auto items = make<Collection>();
    // Name and job use the same formula, so a name keeps its colour wherever it comes up. The
    // order is 0, 3, 1, 4, 2 and then repeats.
    for (int index = 0; index < 60; ++index)
        items->add(Value::record({ { "name", names.at(index * 3 % 5) }, { "job", index * 3 % 5 } }));
    const auto list = make<List>(350, 560);
    list->setLayout(ListLayout::vertical(6));
    list->setRowFactory([] { return make<HeroRow>(); });
    list->slidesRowsIn = true;
    list->setSelectable(true);
    list->setCollection(items);
    list->setScrollThumb(thumb());
    return list;
}

Ref<List> bag()
{
    const auto items = make<Collection>();
    // The product is reduced before 1 is added, so the numbers lie between 1 and 99. The first
    // four are 1, 38, 75 and 13.
    for (int index = 0; index < 40; ++index)
        items->add(1 + index * 37 % 99);
    const auto list = make<List>(180, 260);
    list->setLayout(ListLayout::tiledRows(8, 8, RowAlign::Center));
    list->setRowFactory([] { return make<TileRow>(); });
    list->setCollection(items);
    list->setScrollY(130);
    return list;
}

const GalleryPage page(
    "lists",
    [](Container& root) {
        const auto add = [&root](const Ref<Node>& node, double x, double y) {
            node->setPosition(x, y);
            root.addChild(node);
        };
        add(make<Quad>(640, 960, kDusk), 0, 0);
        add(tabs(), 24, 40);
        add(plate(kParchment, 600, 600, 18, 4), 20, 106);
        add(heroes(), 36, 126);
        add(bag(), 420, 126);

        const auto pager = make<Pager>(180, 120);
        for (const uint32_t color : kJobColors)
            pager->addChild(plate(color, 180, 120));
        // Page 1 is set at once, and the move to page 2 starts when the pager is added. That move
        // takes 0.6 seconds and the picture is captured at 0.4.
        pager->jumpTo(1);
        pager->on("added", [&pager = *pager](Event&) { pager.moveTo(2, 0.6); }); // Caught on its way.
        add(pager, 420, 406);

        const auto slider = make<Slider>(180, 40, plate(kLacquer, 180, 14, 7, 2), plate(0xF8E7B4, 28, 36, 10),
            SliderRange { .least = 0.5, .greatest = 2, .step = 0.05 });
        slider->setMargin(14);
        // This value is 18 steps of 0.05 above the least one, so it falls on a step, at 60 percent
        // of the range.
        slider->setValue(1.4);
        add(slider, 420, 546);

        const auto button = make<ToggleButton>(260, 50);
        button->setLook(ToggleButton::Look::Normal, plate(kLacquer, 260, 50));
        button->setLabel(label({}, "选择账号", 22, 0xFFFFFF, HAlign::Center));
        const auto picker = make<Picker>(button);
        picker->setItems(Value::list({ "lantern_keeper", "青灯夜行", "moonlit" }));
        // The handler has to be in place before add() below, which is what puts the picker on the
        // page.
        picker->on("added", [&picker = *picker](Event&) { picker.open(); });
        add(picker, 24, 740);
    },
    0.4);

}
