/*
 * Builds an info box with a title, a scrolling list of heroes and, along the bottom, an artifact's
 * name and description. init() makes the fixed parts once, and update() writes through those
 * members for each record, so init() must run first. heroRows() turns the record into plain rows
 * that already hold their text, state and height. update() then stacks one ItemGodAvt per row by
 * adding up those heights.
 */
#include "game/view/panel/godweapon/godToolsClass/GodInfoSprite.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/view/control/Place.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/godToolsClass/ItemGodAvt.h"
#include "platform/ui/ScrollContainer.h"
#include "platform/value/Sort.h"

namespace {

constexpr double kHeight = 445, kTop = -5;
constexpr Rect kTitle { 0, kTop + 18, GodInfoSprite::kWidth, 30 };
constexpr Point kList { 265, 230 }, kDescription { 250, 115 };
constexpr double kListLeft = 20, kNameHeight = 30;
constexpr double kRowHeight = 90, kHeroViewRowHeight = 75;
constexpr LabelStyle kHeading { .size = 23, .color = 0xE4C97C, .align = "center" };
constexpr int kTitleText = 22021, kLackedText = 22108, kBonusText = 60041;

// The result is also the sort key in heroRows(), so the order of the three numbers matters.
// Lacking wins over viewing: a hero whom the player lacks stays kLacked even when the hero's own
// view is open.
int standing(const String& hero)
{
    const ModelGodMain& artifacts = model<ModelGodMain>();
    if (!userModel().avatars[hero])
        return ItemGodAvt::kLacked;
    const bool isViewed = artifacts.select_from == ModelGodMain::kFromHero
        && hero == ModelGodMain::shownHero(artifacts.select_id);
    return isViewed ? ItemGodAvt::kViewed : ItemGodAvt::kOwned;
}

}

GodInfoSprite::GodInfoSprite(double scale)
    : m_scale(scale)
{
}

GodInfoSprite::~GodInfoSprite() = default;

void GodInfoSprite::init()
{
    const bool isTall = m_scale > 1;
    const double height = kHeight * m_scale;
    Place::plate(*this, "ui_bg_0010", { 0, kTop, kWidth, height });
    Place::label(*this, msg(kTitleText), kTitle, kHeading);

    m_heroes = make<ScrollContainer>(kList.x, kList.y * m_scale);
    m_heroes->setPosition(kListLeft, kTitle.y + kTitle.height + (isTall ? 15 : 10));
    m_heroes->setHorizontalPolicy(ScrollPolicy::Off);
    m_heroes->setElasticEdges(false);
    addChild(m_heroes);

    // The text hangs from the plate's lower edge and the name stands on it. At scale 1 the
    // description starts at -5 + 445 - 115 = 325 and the name at 295, just below the list, which
    // ends at 53 + 230 = 283.
    const double textHeight = std::trunc(kDescription.y * m_scale);
    const Rect text { (kWidth - kDescription.x) / 2, kTop + height - textHeight, kDescription.x, textHeight };
    m_description = Place::label(*this, "", text, { .size = 20, .vAlign = "top" });
    m_name = Place::label(
        *this, "", { text.x, text.y - kNameHeight - (isTall ? 10 : 0), text.width, kNameHeight }, kHeading);
}

Value GodInfoSprite::heroRows(const Value& record) const
{
    const String bonus = ModelGodMain::statName(record)
        + msg(kBonusText, { model<ModelGodMain>().bonusText(record, record["god_lv"].toInt()) });
    const Value rows = Value::list();
    for (const Value& id : record["config"]["avatar"].items()) {
        const String hero = ModelGodMain::shownHero(id.toText());
        const int own = standing(hero);
        rows.push(Value::record({ { "aid", hero }, { "lv", record["god_lv"] }, { "own", own },
            { "txt", own == ItemGodAvt::kLacked ? msg(kLackedText) : bonus },
            { "hei", m_scale == kHeroViewScale ? kHeroViewRowHeight : kRowHeight } }));
    }
    // Descending puts the viewed hero (2) first, then the owned (1), then the lacked (0).
    sortBy(rows, { { "own", SortAs::Number, SortOrder::Descending } });
    return rows;
}

void GodInfoSprite::update(const Value& record)
{
    m_description->setText(record["config"]["info"].toText());
    m_name->setText(record["config"]["name"].toText());
    m_heroes->content().removeChildren(Disposal::Dispose);
    double top = 0;
    for (const Value& row : heroRows(record).items()) {
        const auto item = make<ItemGodAvt>(row);
        item->setY(top);
        m_heroes->addChild(item);
        top += row["hei"].toNumber();
    }
    // The scroller outlives its rows, so without this a new artifact's list would open at the old
    // one's offset.
    m_heroes->setScrollY(0);
}
