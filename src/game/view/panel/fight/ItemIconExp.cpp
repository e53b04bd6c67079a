/*
 * Shows a hero with an experience bar and, where the data has them, a line of text and a gain that
 * floats up. init() sets the bar to the share before or after the battle, and playUpLV() later
 * moves it to the share the hero has now. Both shares go through share(), so the bar gets values
 * from 0 to 1 apart from the extra lap of a level-up.
 */
#include "game/view/panel/fight/ItemIconExp.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Bar.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/Place.h"
#include "platform/display/Tween.h"

namespace {

constexpr int kExpText = 30116, kFullText = 20147, kGainText = 30144;

constexpr double kSize = ItemCell::kSize, kBarHeight = 15, kBarGap = 4;
constexpr double kBarEnd = 14, kBarMiddle = 202, kBarPictureHeight = 26; // Of its pictures.
constexpr Rect kText { (kSize - 120) / 2, kSize + kBarGap + kBarHeight, 120, 20 };
constexpr Rect kGain { (kSize - 160) / 2, 25, 160, 30 };
constexpr double kGainRise = 50, kGainSeconds = 3;
constexpr double kJustBegun = 1e-6; // A bar that ends on a whole lap stays full.

}

// A need of zero or less gives 0 and avoids the division; 150 of 100 gives 1.
double ItemIconExp::share(double exp, double need) { return need > 0 ? std::clamp(exp / need, 0.0, 1.0) : 0; }

ItemIconExp::ItemIconExp() = default;
ItemIconExp::~ItemIconExp() = default;

double ItemIconExp::width() const { return kSize; }
// May be asked before init() or after clear(), when there is no portrait.
double ItemIconExp::height() const { return m_portrait ? m_portrait->height() : 0; }

double ItemIconExp::shareNow() const
{
    const auto hero = data()["data"].as<AvatarData>();
    return share(hero->exp, hero->getExpMax());
}

double ItemIconExp::shareBefore() const
{
    return share(data()["preexp"].toNumber(0), data()["premaxexp"].toNumber(0));
}

void ItemIconExp::init()
{
    // shareNow() uses the hero without a test, so the data must hold one.
    assert(data()["data"].as<AvatarData>());
    setTouchable(false);
    m_portrait = make<ItemIcon>();
    addChild(m_portrait);
    m_portrait->setData(data()["data"]);
    m_portrait->showStarAndLv();

    const double scale = kBarHeight / kBarPictureHeight;
    // The width is divided by the scale because the whole bar is scaled afterwards: 15 / 26
    // shrinks it, and it ends up as wide as the cell.
    const Rect slices { kBarEnd, kBarMiddle, kSize / scale, 0 };
    m_bar = make<C_Bar>("ui_bg_bar_0000", "ui_bg_bar_0002", slices, slices, 1);
    addChild(m_bar);
    m_bar->setScale(scale);
    m_bar->percent(data()["isPve"] ? shareBefore() : shareNow());

    // An "exp" of 0 shows the text for a full hero, while a missing one shows no line at all;
    // m_text is then null, which isShow() allows for.
    if (const Value exp = data()["exp"]; !exp.isNone())
        m_text = Place::label(*this, exp == 0 ? msg(kFullText) : msg(kExpText, { exp }), kText,
            { .size = 15, .align = "center" });
}

void ItemIconExp::layout() { m_bar->setY(kSize + kBarGap); }

void ItemIconExp::clear()
{
    ItemBase::clear();
    m_portrait = nullptr;
    m_bar = nullptr;
    m_text = m_levelMark = nullptr;
}

void ItemIconExp::isShow(bool isShown)
{
    if (m_text)
        m_text->setVisible(isShown);
}

void ItemIconExp::isShowexpProgress(bool isShown) { m_bar->setVisible(isShown); }

void ItemIconExp::ShowHpMp() { m_portrait->showVrask(0, 0, /*isCheck*/ true); }

void ItemIconExp::playUpLV()
{
    if (data()["exp"].toInt() > 0 && data()["addExp"]) {
        const auto gain = Place::label(*this, msg(kGainText, { data()["addExp"] }), kGain,
            { .color = Config::COLOR_GREEN, .align = "center", .isOutlined = true });
        // The label fades while it rises from 25 to -25, and removes itself at the end.
        Tween::to(*gain, kGainSeconds, { { "alpha", 0 }, { "y", kGain.y - kGainRise } },
            { .easing = "easeOut",
                .onComplete = [gain = gain.get()] { gain->removeFromParent(Disposal::Dispose); } });
    }
    // Without this mark the bar already stands where it should, and only the gain is shown.
    if (!data()["isdelay"])
        return;
    if (data()["up"] == 1) {
        // A level-up adds a lap: a new share of 0.25 gives 1.25. A share of exactly 0 would give a
        // whole 1 and leave the bar full, so it is raised a little.
        m_bar->update(std::max(shareNow(), kJustBegun) + 1);
        // Removes the mark of an earlier call, so that two never lie on each other.
        Tools::clearDisplayObject(m_levelMark);
        // A bar that was full and still is gets set directly, with no movement.
        m_levelMark = Place::picture(*this, Config::UI_BG_LVUP_ICON, { kSize / 2, 0 });
    } else if (shareNow() == 1 && shareBefore() == 1) {
        m_bar->percent(1);
    } else {
        m_bar->update(shareNow());
    }
}
