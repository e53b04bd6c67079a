/*
 * Shows a head and lets it speak in a bubble. The calls for the single occasions name a list,
 * say() draws a line from it at random, and show() passes the text to the bubble, which is made
 * for the first line and then used again. A touch on the head, or on the quad that stands for its
 * lower part, ends in headclick().
 */
#include "game/view/control/C_HeadSayPop.h"

#include "game/base/Shorthand.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextPop.h"
#include "platform/app/Random.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"

namespace {

constexpr int kLines = 3; // Of each list; later ones are never said.
constexpr uint32_t kTextColor = 0x030205;
constexpr int kTextSize = 20, kLetters = 9;
constexpr double kBubbleWidth = 230, kBubbleX = 150, kBubbleY = 40;
constexpr int kSeconds = 4;
constexpr double kAreaMargin = 20, kAreaHeight = 2.5 / 4; // The lower part of the head.

}

C_HeadSayPop::C_HeadSayPop(const String& id, int type, const Value& config, bool isAddMask)
    : m_id(id)
    , m_type(type)
    , m_config(config)
    , m_isAddMask(isAddMask)
{
}

void C_HeadSayPop::init()
{
    m_head = Tools::getImage(numbered(Config::UI_BG_ROLE_ICON_, m_type));
    addChild(m_head);
    Ref<Node> area = m_head;
    if (m_isAddMask) {
        // A head 120 by 160 gets an area of 100 by 100 that begins at y 60.
        const int width = static_cast<int>(m_head->width() - kAreaMargin);
        const int height = static_cast<int>(m_head->height() * kAreaHeight);
        area = Tools::getQuad(width, height, 0xFF0000, 0, m_head->height() - height, 0);
        addChild(area);
    }
    area->setTouchable(true);
    area->on("touch", this, &C_HeadSayPop::touched);
}

void C_HeadSayPop::touched(Event& event)
{
    const auto& touches = static_cast<TouchEvent&>(event);
    if (const Ref<Touch> touch = touches.touch(*this);
        touch && touch->phase == TouchPhase::Ended && !touch->isBrokenOff)
        headclick();
}

void C_HeadSayPop::comein()
{
    say(COMEIN);
    if (!m_id.empty())
        SoundManager::instance().playSound(m_id, 1, true, true);
}

void C_HeadSayPop::say(std::string_view list, bool isNow)
{
    const Value lines = m_config[list];
    const int count = std::min(lines.size(), kLines);
    if (!lines.isList() || count == 0)
        return;
    // Cutting off the fraction gives the index: with three lines, 0.7 makes 2.1 and so picks the
    // last one.
    const String line = msg(lines[static_cast<int>(randomUnit() * count)]);
    show(Tools::formatColor(line, Value::list({ kTextColor }), kTextSize, kLetters), isNow);
}

void C_HeadSayPop::show(const String& text, bool isNow)
{
    if (!m_bubble) {
        m_bubble = make<C_TextPop>(kBubbleWidth, C_TextPop::TEXTPOP_LEFT);
        addChild(m_bubble);
        // The bubble exists by now, so this call moves it. An offset given earlier counts for each
        // axis where it is above 0: 0, 60 puts the bubble at 150, 60.
        offsetText(static_cast<int>(m_offset.x > 0 ? m_offset.x : kBubbleX),
            static_cast<int>(m_offset.y > 0 ? m_offset.y : kBubbleY));
    } else if (isNow || !m_bubble->isPlaying()) {
        // A click on the head doesn't reset a bubble that is still playing; the other occasions
        // do.
        m_bubble->reset();
    }
    m_bubble->show(text, kSeconds);
}

void C_HeadSayPop::offsetText(int x, int y)
{
    if (m_bubble)
        m_bubble->setPosition(x, y);
    else
        m_offset = { static_cast<double>(x), static_cast<double>(y) };
}

double C_HeadSayPop::height() const { return m_head ? m_head->height() : 0; }

void C_HeadSayPop::clear()
{
    // The type and the lines go as well, so a cleared speaker can't be put to use again by another
    // init().
    Component::clear();
    m_head = nullptr;
    m_bubble = nullptr;
    m_config = {};
    m_type = 0;
    m_offset = {};
}
