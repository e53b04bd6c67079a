/*
 * Shows one numbered picture through a clip that starts one unit high and grows to the picture's
 * full height, then reports back.
 */
#include "game/view/panel/moive/ItemMoiveFont.h"

#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "platform/display/Image.h"
#include "platform/display/Tween.h"

ItemMoiveFont::ItemMoiveFont(int index, double wipeSeconds)
    : m_index(index)
    , m_wipeSeconds(wipeSeconds)
{
}

void ItemMoiveFont::init()
{
    const auto picture = Tools::getImage(numbered(Config::UI_BG_MOIVE_, m_index));
    addChild(picture);
    m_size = { picture->width(), picture->height() };
    setClip(make<ClipRect>(0, 0, m_size.x, 1));
}

void ItemMoiveFont::clear()
{
    // The tween runs on the clip, not on this component, so it has to be removed separately.
    // Without init there is no clip.
    if (clip())
        removeTweensOf(*clip());
    Component::clear();
}

void ItemMoiveFont::start(Callback<void()> onShown)
{
    Tween::to(*clip(), m_wipeSeconds, { { "height", m_size.y } }, { .onComplete = std::move(onShown) });
}
