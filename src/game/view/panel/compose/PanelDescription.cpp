/*
 * Builds a small card that explains whatever lies in the bag model's description: a unit, an item,
 * a skill, or one of several kinds named by an id. One shared panel serves all of them, so init()
 * first clears what the last showing left, then build() picks the method for the kind. That method
 * lays out its texts and calls frame() with the size they need, directly or through addBand(). The
 * energy card alone changes while open, rewritten by a tick that clear() stops. A touch that ends
 * on the card closes it.
 */
#include "game/view/panel/compose/PanelDescription.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarConfig.h"
#include "game/data/AvatarData.h"
#include "game/data/EquipConfig.h"
#include "game/data/EquipData.h"
#include "game/data/ModelUser.h"
#include "game/data/SkillConfig.h"
#include "game/data/SkillData.h"
#include "game/data/WarriorConfig.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/TimeManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/dragon/ModelDragon.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "platform/display/Image.h"
#include "platform/display/Touch.h"

#include <numbers>

namespace {

// The registry is given the shared panel rather than a new one for each showing, and the payload
// passed here is ignored: build() reads the bag model.
const bool isRegistered = [] {
    PanelRegistry::instance().add(
        "PanelDescription", [](const Value&) -> Ref<PanelBase> { return PanelDescription::instance(); });
    PanelRegistry::instance().setTraits("PanelDescription", { .hasNoMask = true });
    return true;
}();

constexpr std::string_view kTick = "paneldescription_timetick";

constexpr int kLevelText = 30008, kBossText = 20340, kRelicMaterialText = 20815, kPictureText = 20800;
constexpr int kValueText = 20532, kHighHpText = 30238, kLowHpText = 30239, kRelicsText = 22538;
constexpr int kClockText = 20882, kBoughtText = 20883, kFullText = 20884;
constexpr int kNextPointText = 20885, kAllPointsText = 20886, kPeriodText = 20887;

constexpr int kGlass = 102, kLacquer = 2; // Backgrounds
constexpr double kShadeAlpha = 0.7;
constexpr uint32_t kYellow = Config::COLOR_YELLOW;
constexpr ColorSet kBandColors { kYellow, kYellow, Config::COLOR_WHITE };
constexpr uint32_t kTypeColors[] { 0xF6995A, 0xEC3737, 0xA4EC28, 0x35C4FF };

// A card: an icon, a name beside it, and a band of text below them.
constexpr Point kCard { 400, 200 }, kIcon { 16, 8 }, kFirstLine { 16, 14 };
constexpr double kNameX = 122, kNameY = 18, kSecondLineY = 56, kLineHeight = 30;
constexpr double kBandTop = 100, kBandMargin = 6, kBandPadding = 10, kBandTextWidth = 370;
constexpr int kBandWrap = 18;
constexpr double kPictureLineHeight = 35;

constexpr double kSkillMargins = 25, kSkillTextWidth = 350, kSkillGap = 10;
constexpr int kSkillSize = 22, kSkillInfoWrap = 14, kSkillLevelWrap = 15;
constexpr double kDragonWidth = 450, kDragonMargins = 60;
constexpr int kDragonDescWrap = 17;
constexpr Point kEnergyFull { 350, 120 }, kEnergyFilling { 350, 193 };
constexpr Rect kEnergyLine { 22, 10, 310, 32 };
constexpr double kEnergyGap = 2;
constexpr Point kHeroType { 350, 130 }, kPointer { 30, 20 };
constexpr double kRelicsWidth = 445, kRelicsTop = 80, kRelicsBottom = 15, kRelicsTitleY = 40;
constexpr double kRelicColumns[] { 20, 260 };

// Counts the breaks after wrapping, plus one: two breaks are three lines. An empty text thus
// counts as one line.
int lineCount(const String& text, int wrap)
{
    return Tools::searchString(Tools::formatLineMax(text, wrap), { "\n" }) + 1;
}

// The hero table has no index by fragment, so it is searched for the first hero whose starNeed is
// this id. With no such hero the answer is 0.
int fragmentsToRecruit(const String& fragmentId)
{
    for (const String& id : gameModel().cfg_Avatar.keys()) {
        const auto config = refCast<AvatarConfig>(WarriorData::getConfig(id));
        if (config && config->starNeed == fragmentId)
            return make<AvatarData>(Value::record({ { "id", id } }))->getAvatarFragmentMax(/*isAdd*/ true);
    }
    return 0;
}

String itemText(const EquipData& item)
{
    // Asked before the config, since things of this type are described by their id alone.
    if (item.type() == EquipConfig::UNDEFINE)
        return Tools::getCostTypeInfo(item.id);
    if (!item.config)
        return {};
    const EquipConfig& config = *item.config;
    if (item.type() == EquipConfig::EQUIP_FRAGMENT)
        return config.desc;
    // The number needed is filled into the text's placeholder.
    if (item.type() == EquipConfig::AVATAR_FRAGMENT)
        return Tools::replaceString(config.info, Value::list({ fragmentsToRecruit(item.id) }));
    const String stats = config.getAttrsBag();
    // Stats say more than the general text, which is shown only when there are none.
    const String text = stats.empty() ? config.info : stats;
    return config.effect[0] == "hor_up" ? text + "\n[" + msg(kRelicMaterialText) + "]" : text;
}

}

Ref<PanelDescription> PanelDescription::instance()
{
    // It is empty whenever nobody holds it, and must not outlive the models of its game.
    static Weak<PanelDescription> shared;
    // The panel lives as long as some caller holds the returned reference. Holding just a weak one
    // here lets the next call make a fresh panel once the last is gone.
    Ref<PanelDescription> tooltip = shared.lock();
    if (!tooltip)
        shared = tooltip = make<PanelDescription>();
    return tooltip;
}

PanelDescription::PanelDescription() = default;
PanelDescription::~PanelDescription() = default;

void PanelDescription::init()
{
    // The panel may still carry the content and listener of an earlier showing; without this they
    // would pile up.
    clear();
    // Whoever opens the panel has to set the description first.
    build(model<ModelBag>().description);
    on(TouchEvent::kType, this, &PanelDescription::touched);
}

void PanelDescription::clear()
{
    TimeManager::instance().unregister(kTick);
    off(TouchEvent::kType, this, &PanelDescription::touched);
    // These labels are also children of the panel, so the references go before the children are
    // disposed of.
    m_energyLines.clear();
    PanelBase::clear();
    removeChildren(Disposal::Dispose);
}

void PanelDescription::REMOVED_FROM_STAGE(Event& event)
{
    PanelBase::REMOVED_FROM_STAGE(event);
    registerListener(); // For the next showing.
}

void PanelDescription::touched(Event& event)
{
    if (static_cast<TouchEvent&>(event).touch(*this, TouchPhase::Ended))
        closePanel(className());
}

void PanelDescription::build(const Value& payload)
{
    // The typed payloads are tried first, and the id only decides among plain records. A skill
    // without a config matches no kind here and ends in the empty panel at the bottom.
    const String id = payload["id"].toText();
    if (const auto unit = payload.as<WarriorData>())
        showUnit(*unit);
    else if (const auto item = payload.as<EquipData>())
        showItem(*item);
    else if (const auto skill = payload.as<SkillData>(); skill && skill->config)
        showSkill(*skill);
    else if (id == DRAGON)
        showDragonSkill(payload);
    else if (id == BOX || id == WAGER)
        showPicture(payload, id == BOX ? 25 : 20);
    else if (id == ENERGY)
        showEnergy();
    else if (const auto hero = payload["avatar"].as<WarriorData>(); hero && id == AVATAR_TYPE)
        showHeroType(*hero);
    else if (id == HORCRUX)
        showRelics();
    else
        initNode(0, 0, -1);
}

// Parts

void PanelDescription::frame(Point size, int bgType)
{
    initPop({ .w = size.x, .h = size.y, .bgType = bgType, .isClose = false });
    // Moved to the back, so a method may frame the card after adding its texts, when the height is
    // known.
    setChildIndex(*_bg, 0);
    if (bgType != kGlass)
        return;
    const auto shade = Place::plate(*this, "ui_bg_0011", { 0, 0, size.x, size.y }); // Screens are busy.
    shade->setAlpha(kShadeAlpha);
    // Goes in below the background, which moves up to index 1.
    setChildIndex(*shade, 0);
}

void PanelDescription::addName(const String& markup, double y)
{
    Place::label(
        *this, markup, { kNameX, y, kCard.x - kNameX, kLineHeight }, { .size = 20, .isMarkup = true });
}

// Frames the card too, which grows for a text that does not fit.
void PanelDescription::addBand(const String& text, int size, double lineHeight)
{
    // The band has 100 of the card's 200 to itself. At size 20 and 30 a line, two lines need 70
    // and fit; four need 130, and the card grows to 230.
    const double room = kCard.y - kBandTop;
    // Characters to a line: 370 / 20 gives 18, and size 25 gives 14. Smaller type does not go
    // beyond 18.
    const int wrap = std::min(kBandWrap, static_cast<int>(kBandTextWidth / size));
    const double bandHeight = lineCount(text, wrap) * lineHeight + kBandPadding;
    frame({ kCard.x, kCard.y + std::max(bandHeight - room, 0.0) }, kGlass);
    // Returns only after framing, as the card is needed for the icon and name even without a text.
    if (text.empty())
        return;
    // A band that leaves room is centred in it: one of 70 starts at 115. A taller one starts at
    // 100.
    const double top = kBandTop + std::max(room - bandHeight, 0.0) / 2;
    Place::stretched(
        *this, Config::UI_BG_OPENLINE, { kBandMargin, top, kCard.x - 2 * kBandMargin, bandHeight });
    Place::label(*this, Tools::formatColor(text, kBandColors, size, wrap),
        { kIcon.x, top, kCard.x - kIcon.x, bandHeight }, { .size = size, .isMarkup = true });
}

// Kinds

void PanelDescription::showUnit(const WarriorData& unit)
{
    // A unit without a config still gets its card, just without the band.
    addBand(unit.config() ? unit.config()->info : String(), 20, kLineHeight);
    const auto portrait = make<ItemIcon>();
    addChild(portrait);
    const Ref<WarriorData> copy = unit.clone(); // Without the tag, which tells a cell how to look.
    copy->tag = {};
    portrait->setData(Value::owning(copy));
    portrait->showStarAndLv();
    portrait->setTouchable(false);
    portrait->setPosition(kIcon.x, kIcon.y);

    addName(unit.getName(/*isAdd*/ true, 20), kNameY);
    // Level 1 is not mentioned. The gap at the end keeps the level apart from the boss mark that
    // may follow.
    const String level = unit.lv > 1 ? msg(kLevelText, { unit.lv }) + "  " : String();
    addName(
        unit.boss == 1 ? level + Tools::formatFontColor(msg(kBossText), kYellow, 20) : level, kSecondLineY);
}

void PanelDescription::showItem(const EquipData& item)
{
    addBand(itemText(item), 20, kLineHeight);
    Place::emblem(*this, item.id, kIcon);
    addName(Tools::getName(item.id), kNameY);
    // Things meant for selling show their price, lined up at the right edge.
    if (item.config && item.config->effect[0] == "sell")
        PlacedLine(*this, { kCard.x - kIcon.x, kSecondLineY + kLineHeight / 2 })
            .text(std::to_string(item.config->gold), { .size = 20 })
            .gap(5)
            .icon(Tools::getCostTypeRes("gold"), 0.8)
            .alignRight();
}

void PanelDescription::showSkill(const SkillData& skill)
{
    // build() lets only skills with a config through to here.
    const String& info = skill.config->info;
    const String level = skill.getLvShow() > 0 ? skill.getDesc() : String();
    // The height is worked out from line counts before any label exists: three lines of info and
    // two of level make 25 + 5 * 30 = 175. Without a level its part adds nothing.
    const int lines
        = lineCount(info, kSkillInfoWrap) + (level.empty() ? 0 : lineCount(level, kSkillLevelWrap));
    frame({ kCard.x, kSkillMargins + kLineHeight * lines }, kGlass);

    Rect box { (kCard.x - kSkillTextWidth) / 2, kSkillMargins / 2, kSkillTextWidth, kLineHeight };
    LabelStyle style { .size = kSkillSize, .vAlign = "top", .isMarkup = true };
    // The second text starts below the measured height of the first, not below an estimate from
    // its lines.
    box.y += Place::label(*this, info, box, style)->textBounds().height + kSkillGap;
    style.color = kYellow;
    Place::label(*this, level, box, style);
}

void PanelDescription::showDragonSkill(const Value& slot)
{
    const String desc = Tools::formatLineMax(msg(slot["desc"]), kDragonDescWrap);
    Rect box { kFirstLine.x, kFirstLine.y, kDragonWidth - kFirstLine.x, kLineHeight };
    Place::label(*this, desc, box, { .vAlign = "top" });
    const int breaks = Tools::searchString(desc, { "\n" });
    // Now on the description's last line. Each entry moves down one line before it is placed, so
    // the first comes right below.
    box.y += kLineHeight * breaks;

    const Value groups = model<ModelDragon>().getDesc(slot);
    int entries = 0;
    // Each entry is the group's condition, the effect and its value on a line of its own. Box and
    // count are shared by the three groups, so they follow one another without gaps, and an empty
    // group takes no room.
    const auto addGroup = [&](const char* group, const String& condition, uint32_t color) {
        for (const Value& line : groups[group].items()) {
            box.y += kLineHeight;
            Place::label(*this, condition + line["msg"].toText() + msg(kValueText, { line["num"] }), box,
                { .color = color });
            ++entries;
        }
    };
    addGroup("normal", {}, kYellow);
    addGroup("hhp", msg(kHighHpText, { "70%" }), Config::COLOR_GREEN);
    addGroup("lhp", msg(kLowHpText, { "30%" }), Config::COLOR_RED);
    // With one break and three entries the height is 60 + 4 * 30 = 180, and the last line ends at
    // 14 + 5 * 30 = 164.
    frame({ kDragonWidth, kDragonMargins + kLineHeight * (breaks + entries) }, kGlass);
}

void PanelDescription::showPicture(const Value& payload, int size)
{
    addBand(payload["info"].toText(), size, kPictureLineHeight);
    // The picture is placed by its centre, so half a cell is added to put it where the icons of
    // the other cards are.
    const double half = ItemCell::kSize / 2;
    Place::picture(*this, payload["res"].toText(), { kIcon.x + half, kIcon.y + half });
    addName(msg(kPictureText), kNameY);
}

void PanelDescription::showEnergy()
{
    const bool isFull = userModel().getEnergy() >= userModel().getEnergyMax();
    // The state at opening fixes the size of the card and the number of labels; the tick changes
    // only the texts.
    frame(isFull ? kEnergyFull : kEnergyFilling, kLacquer);
    Rect box = kEnergyLine;
    // Three labels for full energy and five otherwise, as many as writeEnergy() has texts in each
    // case. Five of them end at 180, inside the height of 193.
    for (int line = 0; line < (isFull ? 3 : 5); ++line, box.y += box.height + kEnergyGap)
        m_energyLines.push_back(Place::label(*this, {}, box, { .size = 22, .isMarkup = true }));
    // Written once now, so the card is not blank until the first tick.
    writeEnergy();
    TimeManager::instance().registerTick(kTick, { this, [this](int) { writeEnergy(); } });
}

void PanelDescription::writeEnergy()
{
    const ModelUser& user = userModel();
    std::vector<String> texts { msg(kClockText, { Tools::formatTimeNow() }),
        msg(kBoughtText, { user.attrs["energy_buy"].toInt(), user.getEnergyBuyMax() }) };
    if (user.getEnergy() >= user.getEnergyMax()) {
        texts.push_back(msg(kFullText));
    } else {
        String period = Tools::formatTime(user.getEnergyDisTime());
        // Cuts out the first ":00": "06:00" becomes "06". A text without it stays as it is.
        if (const size_t zeros = period.find(":00"); zeros != String::npos)
            period.erase(zeros, 3);
        texts.push_back(msg(kNextPointText, { Tools::formatTime(user.getEnergyRegain()) }));
        texts.push_back(msg(kAllPointsText, { Tools::formatTime(user.getEnergyRegain(/*toMax*/ true)) }));
        texts.push_back(msg(kPeriodText, { period }));
    }
    // Energy may fill up or be spent while the card is open. Three texts for five labels are
    // padded with empty ones, which wipes the old countdowns, and five for three are cut, so the
    // loop stays inside both lists.
    texts.resize(m_energyLines.size());
    for (size_t line = 0; line < texts.size(); ++line)
        m_energyLines[line]->setText(texts[line]);
}

void PanelDescription::showHeroType(const WarriorData& hero)
{
    frame(kHeroType, kLacquer);
    // As an unsigned number a negative type becomes a huge one, so the single test below catches
    // it too. A type outside the table takes the first colour.
    const auto type = static_cast<size_t>(hero.getType());
    Rect box { kEnergyLine.x, kFirstLine.y, kEnergyLine.width, kLineHeight };
    Place::label(*this, hero.getTypeName(), box,
        { .color = kTypeColors[type < std::size(kTypeColors) ? type : 0], .isBold = true });
    box.y += kLineHeight + 4;
    Place::label(*this, hero.getFearString(), box, { .size = 20, .vAlign = "top", .isMarkup = true });
    // Its y is 130 + 20, below the lower edge of the card, and a quarter turn makes it upright.
    const auto pointer = Tools::getImage(Config::UI_BG_CURSOR, kPointer.x, kHeroType.y + kPointer.y);
    pointer->setRotation(-std::numbers::pi / 2);
    addChild(pointer);
}

void PanelDescription::showRelics()
{
    const auto lines = Attributes(model<ModelHorcrux>().getTotalAttributes()).getHorcruxTexts();
    // Rows count from 0 below the title, so the top of the row after the last is also where the
    // list ends.
    const auto topOf = [](size_t row) { return kRelicsTop + kLineHeight * static_cast<double>(row); };
    // Two texts share a row and an odd one gets its own: five make three rows, and the height is
    // 80 + 90 + 15 = 185.
    frame({ kRelicsWidth, topOf((lines.size() + 1) / 2) + kRelicsBottom }, kLacquer);
    _title = getTitle(msg(kRelicsText), 7, 0, kYellow, /*isCenter*/ true);
    addChild(_title);
    // Shrinks a title wider than the 413 between the margins, one of 826 to half, and leaves a
    // shorter one at its size.
    _title->setScale(std::min(1.0, (kRelicsWidth - 2 * kIcon.x) / _title->width()));
    _title->setPosition(kRelicsWidth / 2, kRelicsTitleY);
    // Fills row by row: text 0 on the left, 1 on the right, 2 on the left of the next row.
    for (size_t i = 0; i < lines.size(); ++i)
        Place::label(*this, lines[i], { kRelicColumns[i % 2], topOf(i / 2), kRelicsWidth / 2, kLineHeight },
            { .size = 22, .isMarkup = true });
}
