/*
 * Builds the story box of one tutorial step from its table record. After storing the record, show
 * calls addBox first, because it works out m_box and m_figureX, from which the text, arrow,
 * figures and name take their places. The name comes last so that its plate lies above the box.
 * The speaker count is not reset, so an object is meant to show one story.
 */
#include "game/view/layer/guide/GuideStory.h"

#include "game/base/Shorthand.h"
#include "game/data/WarriorData.h"
#include "game/manager/EffectManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/control/C_TextPop.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/GuideBattle.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "platform/display/Image.h"
#include "platform/display/Slices.h"
#include "platform/display/Tween.h"

namespace {

constexpr double kBoxHead = 55, kBoxStretch = 10, kBoxHeight = 175;
constexpr double kBoxLeft = 50, kBoxHighest = 200, kBoxFoot = 5;
constexpr double kTextWidth = 0.84, kTextHeight = 0.6; // Parts of the box.
constexpr int kTextSize = 25;
constexpr Point kArrowAt { 0.9, 0.7 };
constexpr double kArrowDelay = 3, kArrowSeconds = 0.6, kArrowWay = 10;
constexpr double kFigureFromEdge = 110, kFigureFromMiddle = 150, kFigureLower = 50;
constexpr double kFigureScale = 1.7, kFigureRise = 20, kFigureSeconds = 0.5;
constexpr double kBubbleDelay = 0.1, kBubbleOffset = -1, kChatWidth = 200, kGuideWidth = 220;
constexpr int kBubbleSize = 23, kBubbleLine = 7;
constexpr double kNameLower = 10;
constexpr int kNameSize = 23, kLongNameSize = 20, kShortName = 5;
constexpr int kSkillsStory = 40120, kSkillsFunction = 100; // That text names the level of the skills.

String colored(const String& text, int size, int lineMax)
{
    return Tools::formatColor(text, Value::list({ 0x5D2800, 0x615C59, 0xC75400, 0xD4000A }), size, lineMax);
}

// A missing, zero or negative size gives the usual one.
int sizeOr(const Value& size, int usual) { return size.toInt() > 0 ? size.toInt() : usual; }

void showBubble(ItemAvatar& figure, const Value& pop, std::string_view side)
{
    model<ModelGuide>().formatAttrs(pop);
    const int type = pop["type"].toInt();
    figure.showGuidePop(colored(msg(pop["id"]), sizeOr(pop["size"], kBubbleSize), kBubbleLine), type, 0, side,
        {}, type == ItemAvatar::kGuideBubble ? kGuideWidth : kChatWidth, pop["x"].toNumber(kBubbleOffset),
        pop["y"].toNumber(kBubbleOffset));
}

}

void GuideStory::show(const Value& story, Arrow arrow)
{
    m_story = story;
    setTouchable(false);
    addBox();
    addText();
    if (arrow == Arrow::Shown)
        addArrow();
    // The keys run sp, sp1, sp2 and so on, since addSpeaker raises m_speakers before the next key
    // is built. The first gap ends the row: with sp and sp2 only, sp2 is not shown.
    for (Value speaker = story["sp"]; speaker.isRecord(); speaker = story["sp" + std::to_string(m_speakers)])
        addSpeaker(speaker);
    addName();
}

void GuideStory::addBox()
{
    const auto box = Tools::getThreeSliceImage(Config::UI_BG_GUIDE1, kBoxHead, kBoxStretch, 0, 0, "vertical");
    const Value w = m_story["w"], h = m_story["h"], y = m_story["y"];
    m_box.width = w ? w.toNumber(0) : box->width();
    m_box.height = h ? h.toNumber(0) : kBoxHeight;
    // A box with its own width or height is placed from the left, others are centred. With w 300
    // and no x, the box spans 50 to 350 and the figures stand at 160, or at 240 on the right. A
    // centred box on a stage 640 wide puts them at 170 or 470.
    if (w || h) {
        m_box.x = kBoxLeft + m_story["x"].toNumber(0);
        m_figureX = isOnRight() ? m_box.right() - kFigureFromEdge : m_box.x + kFigureFromEdge;
    } else {
        m_box.x = (gameModel().stageWidth - m_box.width) / 2;
        m_figureX = gameModel().stageWidth / 2 + (isOnRight() ? kFigureFromMiddle : -kFigureFromMiddle);
    }
    const double lowest = gameModel().stageHeight - m_box.height - kBoxFoot;
    // Without y the box sits at the foot. On a stage 960 high with height 175, the lowest place is
    // 780, so a y of 100 becomes 200 and one of 900 becomes 780. The lower limit is applied last
    // and wins if the two cross.
    m_box.y = std::trunc(y ? std::min(std::max(y.toNumber(0), kBoxHighest), lowest) : lowest);
    box->setWidth(m_box.width);
    box->setHeight(m_box.height);
    box->setPosition(m_box.x, m_box.y);
    addChild(box);
}

void GuideStory::addText()
{
    const Value id = m_story["id"];
    const String text
        = id == kSkillsStory ? msg(id, { systemConstant("unlock")[kSkillsFunction][0] }) : msg(id);
    const int size = sizeOr(m_story["size"], kTextSize);
    const double w = m_box.width * kTextWidth, h = m_box.height * kTextHeight;
    // The line limit is the text width divided by the font size: a box 540 wide leaves 453.6,
    // which at size 25 makes 18. It is kept at 1 or more for a narrow box with large type.
    const auto label
        = Tools::getHtmlText(colored(text, size, std::max(1, numberToInt(w / size))), w, h, size);
    label->setPosition(std::trunc(m_box.x + (m_box.width - w) / 2), m_box.y + (m_box.height - h) / 2);
    addChild(label);
}

void GuideStory::addArrow()
{
    const auto arrow = Tools::getImage(Config::UI_BG_NEXT, std::trunc(m_box.x + m_box.width * kArrowAt.x),
        std::trunc(m_box.y + m_box.height * kArrowAt.y), true);
    arrow->setAlpha(0);
    addChild(arrow);
    // The arrow stays transparent for three seconds, then fades in while moving ten units down,
    // and both run back.
    Tween::to(*arrow, kArrowSeconds, { { "y", arrow->y() + kArrowWay }, { "alpha", 1 } },
        { .delay = kArrowDelay, .repeatCount = 0, .reverses = true });
}

void GuideStory::addSpeaker(const Value& speaker)
{
    const String id = Tools::formatWarriorId(speaker["id"].toText());
    // A speaker who also fights in the running battle moves there too, on whichever side.
    GuideBattle::animate(id, GuideBattle::kBothSides);
    if (!speaker["sc"])
        speaker.set("sc", kFigureScale);
    const double scale = speaker["sc"].toNumber(kFigureScale);
    // A figure looks towards the middle: left when it stands on the right. An fx of 1 turns it
    // round, so on the right it then looks right.
    const bool facesLeft = isOnRight() != (speaker["fx"] == 1);
    const auto figure = Tools::getWarrior(id, m_figureX + speaker["x"].toNumber(0),
        m_box.y + kFigureLower + speaker["y"].toNumber(0), speaker["turn"].toInt());
    figure->setScaleX(facesLeft ? -scale : scale);
    figure->setScaleY(speaker["fy"] == 1 ? -scale : scale);
    if (speaker["m"])
        figure->setBlend(speaker["m"].toText());
    // Indices from 0 put the figures beneath the box, which was added before them, and each later
    // speaker above the earlier ones.
    addChildAt(figure, m_speakers++);
    EffectManager::instance().tweenAppear(
        figure.get(), Value::record({ { "y", kFigureRise }, { "t", kFigureSeconds }, { "isg", 1 } }));
    if (speaker["act"])
        figure->play(speaker["act"].toText());

    const Value pop = speaker["pop"];
    if (!pop.isRecord())
        return;
    const auto side = facesLeft ? C_TextPop::TEXTPOP_RIGHT : C_TextPop::TEXTPOP_LEFT;
    // The callback holds a bare pointer to the figure, so the figure is also named as the owner of
    // the delayed call.
    delayedCall(pop["d"].toNumber(kBubbleDelay),
        [figure = figure.get(), pop, side] { showBubble(*figure, pop, side); }, { .owner = figure.get() });
}

void GuideStory::addName()
{
    const Value given = m_story["name"];
    const String speaker = Tools::formatWarriorId(m_story["sp"]["id"].toText());
    String text;
    // A name given in the story wins, and "del" suppresses it. Otherwise only speakers whose id
    // begins with A and who have a configuration are named.
    if (given)
        text = given == "del" ? String() : msg(given);
    else if (speaker.starts_with('A') && WarriorData::getConfig(speaker))
        text = Tools::getName(speaker);
    if (text.empty())
        return;
    const auto plate = Tools::getImage(Config::UI_BG_GOD, m_figureX, m_box.y + kNameLower, true);
    const auto label = make<C_TextField>(text, plate->width(), plate->height(),
        Value(text).size() > kShortName ? kLongNameSize : kNameSize, 0xFFFFFF, "center", "center");
    // The plate's position is its middle, so the label goes back by half the plate's size to cover
    // it.
    label->setPosition(
        std::trunc(plate->x() - plate->width() / 2), std::trunc(plate->y() - plate->height() / 2) + 1);
    addChild(plate);
    addChild(label);
}
