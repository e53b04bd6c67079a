/*
 * Keeps the recent messages of each channel and does the text work for their rows. PanelChat adds
 * each message through addData and reads the history when a tab is filled. ItemChat calls the
 * static helpers: getRealText breaks a message into lines with one shared, hidden text field as
 * ruler, and getUserNameAndVip builds the name plate.
 */
#include "game/view/panel/chat/ModelChat.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/value/TextUnits.h"

namespace {

constexpr double kPlateCap = 20, kNameInset = 15, kBadgeGap = 5, kBadgeScale = 0.52;
constexpr double kPlateRoom = 35, kPlateRoomWithBadge = 65;

}

ModelChat::ModelChat() = default;

ModelChat::~ModelChat() = default;

void ModelChat::init() { m_histories = {}; }

void ModelChat::addData(int channel, Ref<ChatVo> message)
{
    if (!message || channel == TYPE_GANG)
        return;
    History& history = m_histories.at(channel);
    // Room is made before the new message goes in, so a channel holds at most kKept.
    while (history.size() >= kKept)
        history.pop_front();
    history.push_back(std::move(message));
}

int ModelChat::channelOf(std::string_view method)
{
    const auto place = std::ranges::find(kMethods, method);
    // The slot of TYPE_GANG in kMethods is empty, so an empty method would match it; it is turned
    // away here and gives -1.
    return method.empty() || place == kMethods.end() ? -1 : static_cast<int>(place - kMethods.begin());
}

double ModelChat::measure(const String& text, int fontSize)
{
    if (!m_ruler) {
        m_ruler = make<TextField>(1, 1);
        m_ruler->setWraps(false);
    }
    m_ruler->setSize(fontSize);
    m_ruler->setText(text);
    return m_ruler->textBounds().width;
}

// A line is measured only once it holds more characters than surely fit.
ModelChat::Wrapped ModelChat::getRealText(const String& text, int fontSize, double width)
{
    ModelChat& chat = model<ModelChat>();
    // No character is taken to be wider than the font size: 375 / 22 lets 17 characters pass
    // unmeasured.
    const int surelyFit = numberToInt(width / fontSize);
    Wrapped wrapped;
    String line;
    int count = 0, slack = 0;
    for (size_t position = 0; position < text.size();) {
        appendCharacter(line, nextCharacter(text, position));
        if (++count <= surelyFit + slack)
            continue;
        const double lineWidth = chat.measure(line, fontSize);
        wrapped.maxWidth = std::max(wrapped.maxWidth, lineWidth);
        // A line breaks once less than one character's room is left, above 353 for width 375 and
        // size 22. At the end of the text no break is added, so no empty line follows.
        if (lineWidth > width - fontSize && position < text.size()) {
            wrapped.msg += std::exchange(line, {}) + "\n";
            ++wrapped.lineNum;
            count = slack = 0;
        } else {
            // The room left tells how many more characters may pass unmeasured: with 221 of 375
            // used at size 22, (375 - 221) / 22 - 1 = 6. The widest line so far is used, which can
            // only make this smaller.
            slack = numberToInt((width - wrapped.maxWidth) / fontSize - 1);
        }
    }
    wrapped.msg += line;
    // The last characters of a single line may not have been measured yet. With several lines, a
    // broken one has already set a width near the limit.
    if (wrapped.lineNum == 1)
        wrapped.maxWidth = chat.measure(line, fontSize);
    return wrapped;
}

Ref<Container> ModelChat::getUserNameAndVip(
    const String& name, Container& parent, int vip, uint32_t color, int size, double offsetX)
{
    const auto group = Place::group(parent);
    const auto plate = Tools::getThreeSliceImage(Config::UI_BG_NAME, kPlateCap);
    group->addChild(plate);
    PlacedLine line(*group, { kNameInset + offsetX, plate->height() / 2 });
    line.text(name, { .size = size, .color = color, .isMarkup = true });
    const auto badge = gameModel().getIsVip() && vip > 0 ? Tools::getVipIcon(vip) : nullptr;
    plate->setWidth(
        std::max(2 * kPlateCap, line.width() + (badge ? kPlateRoomWithBadge : kPlateRoom) + offsetX));
    if (badge)
        line.gap(kBadgeGap).icon(badge->shownTexture(), kBadgeScale);
    return group;
}
