/*
 * Shows short-lived visuals: notices that cross the registered layer, toasts, and the pulsing or
 * flickering of a node handed in. Notices wait in a queue from which a repeating timer takes one
 * at a time; a single toast appears at once, and a series is spread out by delayed calls. Toasts
 * without a parent of their own need the layer too. The tweens dispose of what was created here
 * when they end, whereas nodes handed in get their place and pivot back.
 */
#include "game/manager/EffectManager.h"

#include "game/base/Shorthand.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/effect/EffectLayer.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Clock.h"
#include "platform/app/Loop.h"
#include "platform/app/Random.h"
#include "platform/display/Slices.h"
#include "platform/display/Tween.h"

namespace {

constexpr int kFontSize = 25;
constexpr int kSilent = 8; // Of the developers' display levels: no toast, no notice.

// Notices
constexpr double kFirstRow = 0.15, kRowHeight = 0.06; // Parts of the stage's height.
constexpr double kSecondsPerUnit = 0.005;
// A way of 1000 units takes 5 seconds at the base rate and up to 6 with the full addition.
constexpr double kSlowest = 0.2; // So much longer than that.

// Toasts
const char* const kToastSkin = "ui_bg_effect_0000";
constexpr double kToastCap = 55, kToastMiddle = 150;
constexpr double kToastMargin = 100, kToastTextY = 15, kToastEdge = 15;
constexpr std::string_view kToastName = "center";
constexpr double kRepeatMs = 1500;
constexpr double kSeriesSeconds = 0.5;
constexpr double kOpenSeconds = 0.3, kStandSeconds = 1, kFadeSeconds = 1;
constexpr double kRise = 300, kRiseSeconds = 1.4;

constexpr double kPulse = 1.5, kPulseSeconds = 0.15;
constexpr double kFlickerMs = 200;

bool isSilent() { return ModelFight::SHOW_LV == kSilent; }

// Something pivoted at its top left corner stays where it is.
void pivotInMiddle(Node& node)
{
    const double x = node.width() / 2, y = node.height() / 2;
    // Moving the pivot alone would shift the picture, so the position moves by the same amount: an
    // unscaled node 100 wide at x 20 gets pivot 50 and x 70, and its left edge stays at 20. A
    // pivot already in the middle is left alone, which makes a second call harmless.
    if (node.pivotX() != x) {
        node.setPivotX(x);
        node.setX(node.x() + x);
    }
    if (node.pivotY() != y) {
        node.setPivotY(y);
        node.setY(node.y() + y);
    }
}

// A place between 0 and 1 is a part of the stage.
double placeOn(double size, double place) { return place > 0 && place < 1 ? size * place : place; }

}

EffectManager& EffectManager::instance()
{
    static const Ref<EffectManager> manager = make<EffectManager>();
    return *manager;
}

// The layer

void EffectManager::registerLayer(EffectLayer* stage)
{
    if (!stage)
        return;
    const double seconds
        = findModel<ModelGame>() ? findModel<ModelGame>()->cfg_SystemSimple["barrage"][0].toNumber(0) : 0;
    // A live ticker is kept with its queue and row when another layer registers; a new one starts
    // with both reset. Without a positive interval no ticker starts, but the layer is still set
    // for toasts.
    if (seconds > 0 && (!m_ticker || !m_ticker->isLive())) {
        m_notices.clear();
        m_row = 0;
        m_ticker = delayedCall(seconds, { this, &EffectManager::checkBarrage }, { .repeatCount = 0 });
    }
    _stage = stage;
}

void EffectManager::unregister()
{
    _stage = nullptr;
    if (const auto ticker = std::exchange(m_ticker, nullptr))
        ticker->cancel();
}

// Notices

void EffectManager::addBarrage(const String& info, uint32_t color)
{
    if (!info.empty() && !isSilent())
        m_notices.push_back({ info, color });
}

void EffectManager::checkBarrage()
{
    if (m_notices.empty())
        return;
    const Notice notice = std::move(m_notices.front());
    m_notices.pop_front();
    showBarrage(notice);
    m_row = (m_row + 1) % BARRAGE_NUM;
}

void EffectManager::showBarrage(const Notice& attrs)
{
    if (!_stage || !findModel<ModelGame>())
        return;
    const auto text = make<C_TextField>(
        attrs.info, C_TextField::kEstimated, C_TextField::kEstimated, kFontSize, attrs.color);
    text->filterColor();
    // Starts at the right edge. On a stage 1000 high, m_row 1 gives 1000 * (0.15 + 0.06) = 210.
    text->setPosition(findModel<ModelGame>()->stageWidth,
        findModel<ModelGame>()->stageHeight * (kFirstRow + m_row * kRowHeight));
    _stage->addChild(text);
    // The way includes the text's own width, since the notice ends at -width, wholly off the left
    // edge, before it is disposed.
    const double distance = std::trunc(findModel<ModelGame>()->stageWidth + text->width());
    Tween::to(*text, (1 + randomUnit() * kSlowest) * distance * kSecondsPerUnit, { { "x", -text->width() } },
        { .onComplete = { text.get(), [text = text.get()] { Tools::clearEffect(text); } } });
}

// Toasts

void EffectManager::showText(const String& value, double x, double y, uint32_t color, bool isAddBg,
    Container* parent, const String& fontName, bool isIgnore)
{
    if (isSilent())
        return;
    const double now = Clock::sinceStart();
    // A dropped repeat does not renew the time: one text raised every 1000 ms shows at 0, 2000 and
    // 4000. Just the last text is remembered, so A, B, A in quick succession all show.
    if (!isIgnore && value == m_lastText && m_lastTimeMs >= 0 && now - m_lastTimeMs < kRepeatMs)
        return;
    m_lastText = value;
    m_lastTimeMs = now;
    const Ref<Container> place(parent ? parent : static_cast<Container*>(_stage.get()));
    if (!place || !findModel<ModelGame>())
        return;
    const Ref<Container> toast = addToast(*place, value, x, y, color, isAddBg, fontName);
    if (!isAddBg)
        return;
    // Only one stands on the layer; the tweens of the earlier one dispose it later.
    if (Node* const earlier = _stage ? _stage->childByName(kToastName) : nullptr)
        earlier->removeFromParent();
    // Named only after the lookup, which could otherwise find the new toast and remove it.
    toast->name = kToastName;
}

Ref<Container> EffectManager::addToast(Container& place, const String& value, double x, double y,
    uint32_t color, bool isAddBg, const String& fontName)
{
    const auto toast = make<Container>();
    toast->setTouchable(false);
    place.addChild(toast);
    const auto text
        = make<C_TextField>(value, C_TextField::kEstimated, C_TextField::kEstimated, kFontSize, color);
    if (!fontName.empty())
        text->setFontName(fontName);
    text->filterColor();
    toast->addChild(text);
    const Rect bounds = text->textBounds();
    const double middle = bounds.x + bounds.width / 2;
    // Long ones shrink, so that their ends stay on the screen.
    const double widest = findModel<ModelGame>()->stageWidth - 2 * kToastEdge;
    // On a stage 1000 wide the limit is 970: a text 1940 wide gets scale 0.5, and shorter ones
    // keep 1.
    const double fit = bounds.width > widest ? widest / bounds.width : 1;
    text->setScale(fit);
    if (isAddBg) {
        const auto skin = Tools::getThreeSliceImage(kToastSkin, kToastCap, kToastMiddle);
        skin->setWidth(bounds.width * fit + kToastMargin);
        skin->setPivotX(skin->width() / 2);
        toast->addChildAt(skin, 0);
        text->setPivotX(middle);
        // Lowers a shrunken text to the vertical middle it would have at full size: with height 40
        // and scale 0.5, by 10.
        text->setY(kToastTextY + (1 - fit) * bounds.height / 2);
    } else {
        text->setPivot(middle, bounds.y + bounds.height / 2);
    }
    // On a stage 1000 wide, x 0.5 becomes 500, while 1 means one unit and not the full width.
    toast->setPosition(
        placeOn(findModel<ModelGame>()->stageWidth, x), placeOn(findModel<ModelGame>()->stageHeight, y));
    toast->setScale(0.8);
    toast->setAlpha(0.5);
    Tween::to(
        *toast, kOpenSeconds, { { "scaleX", 1 }, { "scaleY", 1 }, { "alpha", 1 } }, { .easing = "easeOut" });
    const Callback<void()> end { toast.get(),
        [toast = toast.get()] { Tools::clearDisplayObject(static_cast<Node*>(toast)); } };
    // With a skin the toast opens, stands and fades, and is gone after 0.3 + 1 + 1 = 2.3 seconds.
    // Without one it rises while fading and is gone after 1.7.
    if (isAddBg)
        Tween::to(*toast, kFadeSeconds, { { "alpha", 0 } },
            { .delay = kOpenSeconds + kStandSeconds, .onComplete = end });
    else
        Tween::to(*toast, kRiseSeconds, { { "y", toast->y() - kRise }, { "alpha", 0 } },
            { .delay = kOpenSeconds, .onComplete = end });
    return toast;
}

void EffectManager::showTexts(const std::vector<String>& value, double x, double y, uint32_t color,
    bool isAddBg, Container* parent, const String& fontName, bool isIgnore)
{
    // The calls run later, so the parent is held weakly and the rest is copied. The third text
    // comes after 1 second. Equal neighbours in the list meet the repeat check of showText unless
    // isIgnore is set.
    const Weak<Container> place(parent);
    for (size_t i = 0; i < value.size(); ++i) {
        const auto show = [this, text = value[i], x, y, color, isAddBg, place, fontName, isIgnore] {
            if (!place.expired())
                showText(text, x, y, color, isAddBg, place.get(), fontName, isIgnore);
        };
        // The first waits too, or a toast that its caller raises next would take its place unseen.
        delayedCall(static_cast<double>(i) * kSeriesSeconds, show);
    }
}

// Attention

void EffectManager::showEffect(Node& value, const Callback<void()>& fun)
{
    const Point place { value.x(), value.y() }, pivot { value.pivotX(), value.pivotY() };
    pivotInMiddle(value);
    const Callback<void()> end { &value, [node = &value, place, pivot, fun] {
                                    node->setPivot(pivot.x, pivot.y);
                                    node->setPosition(place.x, place.y);
                                    fun();
                                } };
    // Four tweens end to end, starting at 0, 0.15, 0.3 and 0.45 seconds: up to 1.5, back to 1, and
    // the same again. The last one carries the restoring callback. The scale ends at 1, so the
    // node should start there.
    for (int step = 0; step < 4; ++step) {
        const double scale = step % 2 == 0 ? kPulse : 1;
        Tween::to(value, kPulseSeconds, { { "scaleX", scale }, { "scaleY", scale } },
            { .delay = step * kPulseSeconds, .onComplete = step == 3 ? end : nullptr });
    }
}

void EffectManager::Flicker(Node& value, double scale, int count)
{
    // A second start during a flicker could take the enlarged scale for the original one.
    if (const auto running = m_flickers.find(&value);
        running != m_flickers.end() && running->second->isLive())
        return;
    struct Before {
        Point place, pivot, scale;
    };
    const Before before { { value.x(), value.y() }, { value.pivotX(), value.pivotY() },
        { value.scaleX(), value.scaleY() } };
    pivotInMiddle(value);
    // Two ticks make one flash. With count 3 the node is large at 6, 4 and 2 and normal at 5, 3
    // and 1; the seventh tick finds 0 and ends it.
    const auto left = std::make_shared<int>(2 * count);
    const auto tick = [this, key = &value, node = Weak<Node>(&value), before, scale, left] {
        const Ref<Node> shown = node.lock();
        if (!shown || *left <= 0) {
            // The local reference keeps the timer alive for cancel once the map has dropped it.
            // The key serves as a map key alone, as its node may be gone.
            const Ref<Timer> timer = m_flickers[key];
            m_flickers.erase(key);
            timer->cancel();
            if (shown) {
                shown->setPivot(before.pivot.x, before.pivot.y);
                shown->setPosition(before.place.x, before.place.y);
            }
        }
        if (!shown)
            return;
        const bool isLarge = *left > 0 && *left % 2 == 0;
        shown->setScaleX(isLarge ? scale : before.scale.x);
        shown->setScaleY(isLarge ? scale : before.scale.y);
        --*left;
    };
    m_flickers[&value] = Timer::repeating(kFlickerMs, tick);
}

Node& EffectManager::toCenter(Node& _do)
{
    // Takes the scale back out of the measured size: 200 wide at scale 2 gives pivot 50. A scale
    // of 0 gives 0 instead of a division by zero.
    const auto half = [](double size, double scale) { return scale ? size / std::abs(scale) / 2 : 0; };
    _do.setPivot(half(_do.width(), _do.scaleX()), half(_do.height(), _do.scaleY()));
    _do.setPosition(_do.x() + _do.pivotX(), _do.y() + _do.pivotY());
    return _do;
}
