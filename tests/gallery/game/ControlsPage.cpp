/*
 * Shows the game's own controls on two pages, one for buttons and one for texts, stars, numbers,
 * bars, speech bubbles and scrolling boxes. Nearly everything goes through one helper that places
 * a node, adds it and returns it, so settings often follow in the same statement. Each page lays
 * its ground first, because later nodes lie above earlier ones.
 */
#include "gallery/game/GamePage.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Bar.h"
#include "game/view/control/C_CheckBox.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/control/C_IconButton.h"
#include "game/view/control/C_IconText.h"
#include "game/view/control/C_Number.h"
#include "game/view/control/C_ScrollContainer.h"
#include "game/view/control/C_ScrollText.h"
#include "game/view/control/C_Star.h"
#include "game/view/control/C_TextPop.h"
#include "game/view/control/PanelTopIcon.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/ui/ScrollContainer.h"

namespace {

// Keeps the node's own type in the result, which is what allows calls such as setWidth() or
// percent() right after placing it.
template <class T> Ref<T> put(Container& page, double x, double y, Ref<T> node)
{
    node->setPosition(x, y);
    page.addChild(node);
    return node;
}

// Draws a table with one skin per row and one state per column. Eight rows 66 apart put the last
// at y 532, which leaves room for the single controls that the page adds from y 620 on.
void putButtons(Container& page)
{
    struct Sample {
        const char *skin, *text;
        double width;
    };
    // The widths stay below the column step of 157, so neighbours don't touch.
    const Sample samples[] { { C_Button::NORMAL1, "出征", 150 }, { C_Button::NORMAL2, "培养", 150 },
        { C_Button::NORMAL, "详情", 150 }, { C_Button::NORMAL4, "商店", 150 },
        { C_Button::SMALL, "前往", 110 }, { C_Button::SMALL1, "领取", 110 },
        { C_Button::SMALL2, "改名", 110 }, { C_Button::HELL_CLEAN, "扫荡", 150 } };
    double y = 70;
    for (const Sample& sample : samples) {
        for (int state = 0; state < 4; ++state) {
            const auto button = put(page, 10 + state * 157, y, Tools::getButton(sample.text, sample.skin));
            button->setWidth(sample.width);
            // State 0 stays as it was made, 1 is hovered, and 2 and 3 are both disabled and differ
            // in the second argument of setEnabled().
            if (state == 1)
                button->setHover(true);
            else if (state >= 2)
                button->setEnabled(false, state == 3);
        }
        y += 66;
    }
}

const GamePage buttons("buttons", [](Container& page) {
    put(page, 0, 0, Tools::getQuad(640, 960, 0x6B4A34));
    put(page, 72, 8, make<PanelTopIcon>());
    putButtons(page);
    put(page, 20, 620, Tools::getButton("", C_Button::CIRCLE));
    // The helper returns the button, so its width is set after it has been placed.
    put(page, 120, 625, make<C_IconButton>("ui_bg_icon_0001", "招募 280", C_Button::NORMAL1))->setWidth(208);
    const auto glowing = put(page, 380, 625, Tools::getButton("领奖", C_Button::NORMAL1));
    glowing->setWidth(200);
    glowing->showGlow();
    put(page, 20, 740, make<C_CheckBox>("我已阅读并同意协议"));
    put(page, 20, 800, make<PanelTopIcon>(PanelTopIcon::TOPICON_GOLD_COIN, 3));
});

// Puts plain, filtered, slanted and coloured texts on the page, followed by two pairs of icon and
// text. The last pair is made with a scale of 0.8 and kIconFirst, to compare it with the default.
void putTexts(Container& page)
{
    put(page, 20, 20, Tools::getTextField("灯城的长街亮起万盏灯火"));
    put(page, 20, 60, Tools::getTextField("夜市开张", -1, -1, 30, false, 0xFFCC5E))->filterColor();
    put(page, 200, 60, Tools::getTextField("影子", -1, -1, 30, false, 0xFFFFFF))->shadowFilter(0x030205);
    put(page, 320, 60, Tools::getTextField("Slanted 斜体"))->setItalic(true);
    // The round and square brackets are input for formatColor(), and its result needs a field that
    // reads HTML, so a plain text field would not do here.
    put(page, 20, 105, Tools::getHtmlText(Tools::formatColor("获得(金币)与[经验]，再接再厉")));
    put(page, 20, 150, make<C_IconText>("ui_bg_icon_0000", "12,800"));
    put(page, 220, 150, make<C_IconText>("ui_bg_icon_0001", "350", 0.8, C_IconText::kIconFirst));
}

const GamePage controls(
    "controls",
    [](Container& page) {
        put(page, 0, 0, Tools::getQuad(640, 960, 0xE6D3A8));
        putTexts(page);
        // Both rows of stars use the same two pictures. The second is also given 300 as a last
        // argument, which the first leaves at its default.
        put(page, 20, 205, make<C_Star>(3, 5, -1, "ui_bg_star_0001", "ui_bg_star_0002"));
        put(page, 320, 205, make<C_Star>(4, 6, -1, "ui_bg_star_0001", "ui_bg_star_0002", 300));
        put(page, 20, 260, make<C_Number>(C_Number::NUMBER_1))->setText(1234567890);
        put(page, 380, 260, make<C_Number>(C_Number::NUMBER_2))->effect(98760, 3000);
        const auto bar = put(page, 20, 330, make<C_Bar>("barBg", "bar1"));
        bar->percent(0.65);
        // Both rectangles name three of their members, and the one left out takes its default.
        const auto wide = put(page, 320, 330,
            make<C_Bar>("ui_bg_bar_0000", "ui_bg_bar_0002", Rect { 20, 20, 290 }, Rect { 20, 20, 290 }));
        // The share is a fraction of 1, so 0.4 matches the 400 of 1000 written on the bar.
        wide->percent(0.4);
        wide->setText(Tools::formatColor("400 / 1000", {}, 15));

        // One bubble for each side the tail can be asked for here: the default, left, top and
        // right. The last also takes another skin and is a little wider.
        put(page, 20, 380, make<C_TextPop>(260))->show("今晚的灯会，\n你也来吗？", 0);
        put(page, 330, 380, make<C_TextPop>(260, C_TextPop::TEXTPOP_LEFT))->show("当然！", 0);
        put(page, 20, 520, make<C_TextPop>(260, C_TextPop::TEXTPOP_TOP))->show("城门已经打开", 0);
        put(page, 330, 520, make<C_TextPop>(280, C_TextPop::TEXTPOP_RIGHT, C_TextPop::TEXTPOP_2))
            ->show("点击这里，\n编排你的队伍", 0);

        // The quad has the place and size of the scrolling box and goes in first, so it serves as
        // the box's ground.
        put(page, 20, 680, Tools::getQuad(280, 250, 0xF4E8CC));
        const auto box = put(page, 20, 680, make<C_ScrollContainer>(280, 250));
        // Rows go into the box's content and not into the box itself, or they would not scroll.
        // Twelve rows 40 apart reach beyond 440, well over the height of 250.
        for (int row = 0; row < 12; ++row)
            put(box->scroll().content(), 10, row * 40,
                Tools::getTextField("第" + std::to_string(row + 1) + "盏灯"));
        // Set after the rows are in, as an empty box has nothing to scroll. An offset of 60 is one
        // and a half rows, so the top edge cuts through the second.
        box->scroll().setScrollY(60);
        put(page, 340, 680, Tools::getQuad(280, 250, 0xF4E8CC));
        // The sentence is repeated twelve times without a line break, so the lines come from
        // wrapping at the width of the box.
        String story;
        for (int line = 0; line < 12; ++line)
            story += "老桥边的英雄们在等待出征的号角。";
        put(page, 340, 680, make<C_ScrollText>(280, 250))->text(story, 700);
    },
    2);

}
