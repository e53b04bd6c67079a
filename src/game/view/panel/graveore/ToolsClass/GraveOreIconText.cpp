/*
 * Lays out an icon and its amount on one line and keeps the resulting width. width() is 0 until
 * init() has run, so callers must add the component before they measure it.
 */
#include "game/view/panel/graveore/ToolsClass/GraveOreIconText.h"

#include "game/view/control/Place.h"

namespace {

constexpr double kIconScale = 0.8, kGap = 4;
constexpr int kSize = 23;

}

GraveOreIconText::GraveOreIconText(String type, String text, uint32_t color)
    : m_type(std::move(type))
    , m_text(std::move(text))
    , m_color(color)
{
}

void GraveOreIconText::init()
{
    PlacedLine line(*this, {});
    m_width = line.iconOf(m_type == "I4609" ? "hor_wash" : m_type, kIconScale)
                  .gap(kGap)
                  .text(m_text, { .size = kSize, .color = m_color })
                  .width();
}
