#pragma once

#include "platform/display/Texture.h"
#include "platform/text/BitmapFontReader.h"

// Glyphs as they stand on a picture. Register it under its alias with Fonts::add.
class BitmapFont final : public Object {
public:
    BitmapFont(BitmapFontData data, Ref<Texture> picture);

    const BitmapFontData::Glyph* glyph(char32_t character) const;
    double size() const { return m_data.size; }
    const Texture& picture() const { return *m_picture; }
    uint32_t id() const { return m_id; }

private:
    BitmapFontData m_data;
    Ref<Texture> m_picture;
    uint32_t m_id;
};
