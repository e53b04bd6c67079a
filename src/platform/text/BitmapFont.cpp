#include "platform/text/BitmapFont.h"

BitmapFont::BitmapFont(BitmapFontData data, Ref<Texture> picture)
    : m_data(std::move(data))
    , m_picture(std::move(picture))
{
    static uint32_t lastId = 0;
    m_id = ++lastId;
    // Outlines are made from the pixels when they are first needed.
    m_picture->page().keepsBitmap = true;
}

const BitmapFontData::Glyph* BitmapFont::glyph(char32_t character) const
{
    const auto found = m_data.glyphs.find(character);
    return found == m_data.glyphs.end() ? nullptr : &found->second;
}
