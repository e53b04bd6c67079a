/*
 * Shows shapes, texts, inputs, alerts and a web view that live in the shared native layer and not
 * in the page's own container. Each builder first calls layerOf(), which ties the clearing of the
 * layer to the page's removal. A ground of full size goes in next, since whatever is added later
 * lies above it. The alerts open by themselves and are not added to the layer here.
 */
#include "gallery/Gallery.h"

#include "platform/display/Filter.h"
#include "platform/native/Alert.h"
#include "platform/native/TextInput.h"
#include "platform/native/WebView.h"

namespace {

constexpr uint32_t kParchment = 0xEAD9B0, kFrame = 0x5A2A20;

// The layer outlives the page, so the page takes back what it put there.
Container& layerOf(Container& page)
{
    // This empties the layer as a whole, whoever filled it, so two of these pages can't be shown
    // side by side.
    page.on("removed", [](Event&) { NativeLayer::instance().clear(); });
    return NativeLayer::instance().root();
}

// Hands the node back in its own type, so a caller can go on with setters that a plain node lacks,
// such as setOutline().
template <class T> Ref<T> add(Container& parent, Ref<T> node, double x, double y)
{
    node->setPosition(x, y);
    parent.addChild(node);
    return node;
}

void addShapes(Container& layer)
{
    add(layer, make<NativeShape>(640, 960, 0, kParchment), 0, 0);
    add(layer, make<NativeShape>(180, 90, 0, 0xC03020), 20, 20);
    add(layer, make<NativeShape>(180, 90, 24, 0x2C6E8C), 230, 20)->setOutline(4, 0x0C2E3C);
    // The radius of 100 is more than half of the height, which is 45, so this shape asks for
    // rounder corners than it has room for.
    add(layer, make<NativeShape>(180, 90, 100, 0xE0A030, 0.6), 440, 20)->setOutline(1, 0);
    const auto sheet = add(layer, make<NativeShape>(180, 90, 0, 0xFFFFFF, 0.95), 20, 130);
    sheet->setRadii({ 30, 0, 0, 60 });
    sheet->setOutline(2, 0x806040);
    // Half the side as radius makes a circle, and an alpha of 0 hides the filling, so just the
    // shaded outline shows.
    const auto ring = add(layer, make<NativeShape>(90, 90, 45, 0, 0), 275, 130);
    ring->setOutline(12);
    ring->setOutlineShade(0xF4D68E, 0x8A5822);
    const auto turned = add(layer, make<NativeShape>(150, 60, 16), 470, 130);
    turned->setFill(0xD8482F, 0x8C1B14);
    turned->setRotation(0.25);
    turned->setFilter(make<GlowFilter>(0xFFC040, 1, 10, 10, 2));
}

void addTexts(Container& layer)
{
    double y = 260;
    // The fixed text stands at 20, 260 and the shrinking one beside it at 340, 260. Then y grows
    // by 110, which puts the last one at 20, 370.
    for (const auto fit : { TextFit::Fixed, TextFit::Down, TextFit::Text }) {
        const auto text = make<NativeText>(
            250, 40, "夜幕降临，灯城的长街亮起万盏灯火。The heroes gather.", kAppFont, 22, 0x030205, fit);
        text->setHAlign(HAlign::Center);
        text->setBorder(true);
        if (fit == TextFit::Text)
            text->setText("灯城\nas large as its text");
        add(layer, text, fit == TextFit::Down ? 340 : 20, y);
        if (fit == TextFit::Down)
            y += 110;
    }
}

// Puts an input into a frame drawn as a separate shape: the frame is 400 by 50 at x 120, and the
// input is 380 by 40, set in by 10 and 5. The change runs last, when the input has its text and is
// on the layer, so it may also take the focus.
void addInput(Container& layer, double y, const char* text, const std::function<void(TextInput&)>& change)
{
    add(layer, make<NativeShape>(400, 50, 10, 0xFFF8E4), 120, y)->setOutline(2, kFrame);
    const auto input = make<TextInput>(380, 40, 25, 130, y + 5, 0x030205);
    input->setText(text);
    layer.addChild(input);
    change(*input);
}

const GalleryPage native("native", [](Container& page) {
    Container& layer = layerOf(page);
    addShapes(layer);
    addTexts(layer);
    addInput(layer, 460, "lantern@dengcheng", [](TextInput&) {});
    addInput(layer, 530, "secret", [](TextInput& input) { input.setMasked(true); });
    addInput(layer, 600, "灯火阑珊处", [](TextInput& input) { input.setAlign(HAlign::Center); });

    add(layer, make<NativeShape>(400, 200, 10, 0xFFF8E4), 120, 680)->setOutline(2, kFrame);
    const auto letter = make<TextInput>(380, 180, 22, 130, 690, 0x030205, TextInput::Lines::Several);
    layer.addChild(letter);
    letter->setText(
        "写给城主的信：\n夜幕降临，灯城的长街亮起万盏灯火，英雄们在老桥边集结，等待出征的号角。\nSee you!");
    // Focus and selection follow the text, because the range counts characters that must already
    // be there.
    letter->takeFocus();
    letter->select(4, 30);
});

// Shows text that is still being composed. The input takes the focus first, so that the
// composition has a field to go to, and the 10 is the length of the composed text with its space.
const GalleryPage composing("native-composing", [](Container& page) {
    Container& layer = layerOf(page);
    add(layer, make<NativeShape>(640, 960, 0, kParchment), 0, 0);
    addInput(layer, 200, "灯城很", [](TextInput& input) { input.takeFocus(); });
    Application::instance().compose("piao liang", 10);
});

// The buttons come with an empty second entry, so no code of this page answers them. The page also
// keeps no reference to the alert once it is open.
const GalleryPage alert("native-alert", [](Container& page) {
    Container& layer = layerOf(page);
    add(layer, make<NativeShape>(640, 960, 0, kParchment), 0, 0);
    make<Alert>("提示", "与灯城的连接已断开，请检查网络后再试一次。",
        std::vector<Alert::Button> { { "取消", {} }, { "重试", {} } })
        ->open();
});

// The same without a title and with a single button, on a dark ground.
const GalleryPage plainAlert("native-alert-plain", [](Container& page) {
    Container& layer = layerOf(page);
    add(layer, make<NativeShape>(640, 960, 0, 0x405060), 0, 0);
    make<Alert>("", "确定要离开灯城吗？", std::vector<Alert::Button> { { "确定", {} } })->open();
});

const GalleryPage web("native-web", [](Container& page) {
    Container& layer = layerOf(page);
    add(layer, make<NativeShape>(640, 960, 0, kParchment), 0, 0);
    const auto view = make<WebView>("https://example.org/", Rect { 40, 120, 560, 640 });
    // Called before the view joins the layer, so the view is in this state from the start.
    view->tellNoEngine();
    layer.addChild(view);
});

}
