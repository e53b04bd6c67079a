/*
 * Draws one artifact card from its record: picture, name, stars, glows or lock, and the heroes if
 * wanted. updateUI draws it and clearUI takes it all away again, so a null m_base tells the other
 * methods that the card is empty. showState fills the layers that updateUI leaves empty, and can
 * run again without rebuilding the rest. setData brings in a new star and ownership whether or not
 * the card is drawn. A Shape holds what differs between the two kinds of card.
 */
#include "game/view/panel/godweapon/godToolsClass/GodImageSprite.h"

#include "game/base/Shorthand.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/godToolsClass/GodParts.h"
#include "game/view/panel/godweapon/godToolsClass/GodStarSprite.h"
#include "platform/display/Tween.h"
#include "platform/value/TextUnits.h"

using namespace GodParts;

namespace {

constexpr double kPlateRadius = 30, kPlateAlpha = 0.3;
constexpr Rect kName { 10, 20, 70, 240 }; // Ends above the left arrow.
constexpr int kNameSize = 45;
constexpr double kNameLeading = 1.08;
constexpr double kHeroScale = 0.7, kHeroGap = 3, kHeroesAbove = 50;
constexpr GodStarRow kStarRow { .gap = -2, .scale = 0.8 };
constexpr double kStarStep = 25, kStarHeight = 27;
constexpr double kRailEnd = 8, kRailAlpha = 0.45;
constexpr uint32_t kRailColor = 0xC8B0E0;
// The front glow's number is the star plus this: star 3 has 3 behind the picture and 13 in front.
constexpr int kFrontGlows = 10;
constexpr double kGlowSeconds = 0.8;

}

GodImageSprite::GodImageSprite(Value record, bool showAvt, double scale)
    : GodImageSprite(std::move(record), showAvt,
        Shape { .size = { kSize.x, kSize.y * scale },
            .picture = { 140, 235 },
            .starsAbove = 20,
            .hasPlate = true })
{
}

GodImageSpriteRole::GodImageSpriteRole(Value record, bool showAvt)
    : GodImageSprite(std::move(record), showAvt,
        Shape { .size = kSize, .picture = { 155, 230 }, .starsAbove = 45, .hasPlate = false })
{
}

GodImageSprite::GodImageSprite(Value record, bool showAvt, Shape shape)
    : m_record(std::move(record))
    , m_showsHeroes(showAvt)
    , m_shape(shape)
{
    name = m_record["god_id"].toText();
}

GodImageSprite::~GodImageSprite() = default;

void GodImageSprite::updateUI()
{
    clearUI();
    // clearUI has run already, so a missing record leaves the card empty and m_base null.
    if (!m_record.isRecord()) {
        Tools::debug({ "没有取到数据！" });
        return;
    }
    const Point size = m_shape.size;
    m_base = Place::group(*this);
    m_base->setClip(make<ClipRect>(0, 0, size.x, size.y));
    if (m_shape.hasPlate) {
        const auto plate = Tools::getRoundRect(size.x, size.y, kPlateRadius);
        plate->setAlpha(kPlateAlpha);
        m_base->addChild(plate);
    }
    // The layers go in from back to front. The two glows start empty to hold their places below
    // and above the picture, and the lock stays outside the clip.
    m_backGlow = Place::group(*m_base, m_shape.picture);
    effect(*Place::group(*m_base, m_shape.picture), m_record["god_id"].toText());
    addName();
    if (m_showsHeroes)
        addHeroes();
    addStars();
    m_frontGlow = Place::group(*m_base, m_shape.picture);
    m_lock = Place::group(*this, { size.x / 2, size.y / 2 });
    showState();
}

void GodImageSprite::clearUI()
{
    removeChildren(Disposal::Dispose);
    m_base = m_backGlow = m_frontGlow = m_lock = nullptr;
    m_stars = nullptr;
}

// In a column; a long name gets smaller letters.
void GodImageSprite::addName()
{
    const std::u32string letters = toCharacters(m_record["config"]["name"].toText());
    // A step is 48.6 at most, so four letters fit at size 45; six get 240 / 6 = 40 and size 37.
    // The minimum of 1 keeps an empty name from dividing by zero.
    const double step = std::min(
        kNameSize * kNameLeading, kName.height / static_cast<double>(std::max<size_t>(letters.size(), 1)));
    Rect box { kName.x, kName.y, kName.width, kName.width };
    // The box is 70 high and taller than a step, so it moves up by half the difference to centre
    // each letter on its step.
    box.y -= (box.height - step) / 2;
    for (const char32_t letter : letters) {
        Place::label(*m_base, fromCharacters({ &letter, 1 }), box,
            { .size = numberToInt(std::round(step / kNameLeading)), .align = "center" })
            ->setFontName(Config::FONT_BITMAP);
        box.y += step;
    }
}

void GodImageSprite::addHeroes()
{
    const Value heroes = m_record["config"]["avatar"];
    const double tile = ItemCell::kSize * kHeroScale;
    // The last hero has no gap after it, so one kHeroGap is given back before halving.
    Point corner { (m_shape.size.x - heroes.size() * (tile + kHeroGap) + kHeroGap) / 2,
        m_shape.size.y - kHeroesAbove - tile };
    for (const Value& hero : heroes.items()) {
        portrait(*m_base, ModelGodMain::shownHero(hero.toText()), corner, kHeroScale);
        corner.x += tile + kHeroGap;
    }
}

void GodImageSprite::addStars()
{
    const int total = model<ModelGodMain>().maxStar();
    m_stars = make<GodStarSprite>(m_record["god_lv"].toInt(), total, kStarRow);
    // The gap is -2, so five stars take 5 * 25 + 2 = 127, and the row is centred on that.
    m_stars->setPosition((m_shape.size.x - total * kStarStep + kStarRow.gap) / 2,
        m_shape.size.y - m_shape.starsAbove - kStarHeight);

    // Unlit stars are dark, and so is the card.
    const auto rail
        = Tools::getRoundRect(total * kStarStep + 2 * kRailEnd, kStarHeight, kStarHeight / 2, kRailColor);
    rail->setAlpha(kRailAlpha);
    rail->setPosition((m_shape.size.x - rail->width()) / 2, m_stars->y());
    m_base->addChild(rail);
    m_base->addChild(m_stars);
}

void GodImageSprite::showState()
{
    for (const auto& layer : { m_backGlow, m_frontGlow, m_lock })
        layer->removeChildren(Disposal::Dispose);
    const int star = m_record["god_lv"].toInt();
    // An owned artifact without a star gets neither lock nor glow.
    if (!enableOwn()) {
        if (const auto lock = effect(*m_lock, "godlock"); lock && !m_shape.hasPlate)
            lock->setHeight(m_shape.size.y);
    } else if (star > 0) {
        effect(*m_backGlow, Config::EFFECT_GODSHOW + numberToText(star));
        effect(*m_frontGlow, Config::EFFECT_GODSHOW + numberToText(star + double { kFrontGlows }));
    }
}

void GodImageSprite::setData(const Value& data)
{
    m_record.set("god_lv", data["god_lv"]);
    if (!m_base) {
        takeOwnership(data["god_own"]);
        return;
    }
    // The record has the new star already, so the showState that runs 0.8 s later draws the glow
    // for it.
    delayedCall(
        kGlowSeconds, [this, own = data["god_own"]] { takeOwnership(own); }, { .owner = m_base.get() });
    m_stars->update(data["god_lv"].toInt());
}

void GodImageSprite::takeOwnership(const Value& own)
{
    // Data without god_own leaves the ownership as it was, but the glows of a drawn card are still
    // redone for the new star.
    if (!own.isNone())
        m_record.set("god_own", own);
    if (m_base)
        showState();
}
