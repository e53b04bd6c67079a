#include "game/manager/EffectManager.h"

#include "game/view/layer/fight/ModelFight.h"
#include "platform/app/Clock.h"
#include "platform/display/Tween.h"

namespace {
constexpr double kRepeatMs = 1500;
constexpr double kSeriesSeconds = 0.5;

bool isSilent() { return ModelFight::SHOW_LV == 8; }

}

EffectManager& EffectManager::instance()
{
    static const Ref<EffectManager> manager = make<EffectManager>();
    return *manager;
}

void EffectManager::addBarrage(const String& info, uint32_t color)
{
    if (!info.empty() && !isSilent())
        m_notices.push_back({ info, color });
}

void EffectManager::showText(
    const String& value, double, double, uint32_t, bool, Container*, const String&, bool isIgnore)
{
    if (isSilent())
        return;
    const double now = Clock::sinceStart();
    if (!isIgnore && value == m_lastText && m_lastTimeMs >= 0 && now - m_lastTimeMs < kRepeatMs)
        return;
    m_lastText = value;
    m_lastTimeMs = now;
}

void EffectManager::showTexts(const std::vector<String>& value, double x, double y, uint32_t color,
    bool isAddBg, Container* parent, const String& fontName, bool isIgnore)
{
    const Weak<Container> place(parent);
    for (size_t i = 0; i < value.size(); ++i) {
        const auto show = [this, text = value[i], x, y, color, isAddBg, place, fontName, isIgnore] {
            if (!place.expired())
                showText(text, x, y, color, isAddBg, place.get(), fontName, isIgnore);
        };
        if (i == 0)
            show();
        else
            delayedCall(static_cast<double>(i) * kSeriesSeconds, show);
    }
}
