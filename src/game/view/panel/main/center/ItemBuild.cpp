/*
 * Puts one building of the city together from two sources: its own record gives the id, title and
 * touch area, and its row in the "build" constants gives the look and the timing. init adds the
 * title, body, effects, dot and touch box in that order. A building with a figure then runs two
 * independent loops, one of motions and one of speech, each timing its next turn. A tap on the
 * touch box leads to open, which checks the unlock and starts the feature.
 */
#include "game/view/panel/main/center/ItemBuild.h"

#include "game/base/Shorthand.h"
#include "game/data/EquipData.h"
#include "game/data/ItemBuildData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_TextPop.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/control/Place.h"
#include "game/view/control/Tap.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/main/center/ItemRole.h"
#include "game/view/panel/openaward/ModelOpenAward.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/shop/ModelRandomShop.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"

#include <ranges>

namespace {

constexpr int kTestBattle = 0, kSummoning = 2, kShop = 3, kArtifacts = 5, kDungeons = 24, kGoldExchange = 38;

// Columns of a building's row.
constexpr int kResource = 0, kScale = 1, kActSeconds = 2, kLine = 3, kSilentSeconds = 4, kSpeechSeconds = 5,
              kAura = 6, kTitle = 9, kIsEffect = 10, kIsWarm = 11;
constexpr int kNoTitle = -1, kUnit = -1;

constexpr Point kDotFromTitle { 65, -17 };
constexpr Point kDotOnBoard { -3, 11 }; // From the upper right corner of what the title's picture shows.
constexpr double kPictureFoot = 0.9;
constexpr double kGateY = -130, kGateScale = 1.8, kMistY = -40, kSparksY = -60;
constexpr double kBubbleWidth = 200, kArtifactsBubbleY = -200;

// "0,-247"; what is missing is 0.
std::array<double, 4> numbersOf(const String& text)
{
    std::array<double, 4> numbers {};
    size_t count = 0;
    for (const auto part : std::views::split(text, ',') | std::views::take(numbers.size()))
        numbers[count++] = Value(String(part.begin(), part.end())).toNumber(0);
    return numbers;
}

// Titles differ in width, and in the room above their board.
Point dotPlace(const Image& title)
{
    // The result counts from the title's position. A title 120 by 50 with 8 empty pixels stored
    // above its board gives x 60 - 3 = 57 and y 8 - 25 + 11 = -6.
    return { title.width() / 2 + kDotOnBoard.x,
        title.texture()->storedOffset().y - title.height() / 2 + kDotOnBoard.y };
}

// Tells the player when it is locked; else its hint has done its work.
bool enter(int id)
{
    // The hint stays when the building is locked, because setSceneGuide is reached only after the
    // check.
    if (!userModel().getUnlock(id, true))
        return false;
    gameModel().setSceneGuide(id);
    return true;
}

void showShop(std::string_view type) { announce(MainEvent::SHOW_SHOP, Value::record({ { "type", type } })); }

void openCampaign()
{
    auto& campaign = model<ModelPVE>();
    campaign.pveFrom = ModelPVE::FROM_PVE;
    // Reopens the campaign with the type that was chosen beforehand; the model and the panel's
    // data get the same value.
    campaign.type = campaign.m_pre_select_type;
    showPanel("PanelPVE",
        Value::record({ { "pve_select_from", ModelPVE::FROM_PVE }, { "pve_select_type", campaign.type } }));
}

void openArtifacts()
{
    model<ModelGodMain>().select_from = ModelGodMain::kFromCity;
    model<ModelGodMain>().initData();
    showPanel("PanelGodFunc");
}

void openDungeons()
{
    model<ModelPVE>().pveFrom = ModelPVE::FROM_CYCLE;
    showPanel("PanelGrave");
}

void openMerchant(int id)
{
    const auto type
        = id == ModelRandomShop::kDog ? ModelRandomShop::SHOP_DOG : ModelRandomShop::SHOP_BUSINESSMEN;
    // Merchants skip enter(): whether they stand in the city at all is decided in CommandCenter,
    // so a tap needs no unlock check.
    gameModel().setSceneGuide(id);
    model<ModelRandomShop>().curOpenshopType = type;
    showShop(type);
}

void open(int id)
{
    if (id == kArtifacts)
        gameModel().setSceneGuide(id); // Also while it is locked.

    // A locked building fails in its own branch and runs on down the chain, so the ids tested here
    // have to differ from each other.
    if (id == kTestBattle && gameModel().isTest)
        announce(MainEvent::START_FIGHT, Value::record());
    else if (id == ItemBuild::kGate && enter(id))
        openCampaign();
    else if (id == kSummoning && enter(id))
        showPanel("PanelOpenAward");
    else if (id == kShop && enter(id))
        showShop("shop_normal");
    else if (id == kArtifacts && enter(id))
        openArtifacts();
    else if (id == kDungeons && enter(id))
        openDungeons();
    else if (id == ModelRandomShop::kDog || id == ModelRandomShop::kBusinessmen)
        openMerchant(id);
}

// Only summoning and the dungeons can have a dot. init asks once, while the building is being put
// together.
bool hasDot(int id)
{
    return (id == kSummoning && model<ModelOpenAward>().checkAllTag())
        || (id == kDungeons && model<ModelPVE>().checkGraveTag());
}

// A leading minus means that the figure faces the other way: "-abc" is the resource "abc",
// mirrored.
bool isMirrored(const Value& row) { return row[kResource].toText().starts_with('-'); }

String resourceOf(const Value& row) { return row[kResource].toText().substr(isMirrored(row) ? 1 : 0); }

}

ItemBuild::ItemBuild() = default;
ItemBuild::~ItemBuild() = default;

// The data must be an ItemBuildData; the result is dereferenced without a fallback.
const ItemBuildData& ItemBuild::record() const { return *data().as<ItemBuildData>(); }

void ItemBuild::init()
{
    const int id = record().id;
    m_row = systemConstant("build")[id];
    const auto [x, y, w, h] = numbersOf(record().click);
    // Stands in for buildings without a title; addTitle replaces it with the title's own y.
    m_titleY = y;
    // A building without a row gets no body, and a title only if it is the gate. With a row, the
    // title is left out for the gold exchange and where the column holds -1.
    const bool hasTitle = m_row ? id != kGoldExchange && m_row[kTitle] != kNoTitle : id == kGate;
    // addTitle also puts the title on screen, so the title is added before the body. Without one
    // the fixed offset is used: a title position of 0,-247 puts the dot at 65,-264.
    const Point dot = hasTitle ? dotPlace(*addTitle()) : kDotFromTitle;
    if (m_row)
        addBody();
    addOwnEffects();
    if (hasDot(id)) {
        const auto title = numbersOf(record().title);
        Tools::setTag(this, false, title[0] + dot.x, title[1] + dot.y, std::to_string(id));
    }
    // Invisible, and added last so that it lies over the rest and receives the touches. Its size
    // comes from the record, not from the picture.
    m_touchBox = make<Quad>(w, h, 0, 0);
    m_touchBox->name = "building_" + std::to_string(id);
    m_touchBox->setPosition(x, y);
    m_touchBox->on(TouchEvent::kType, this, &ItemBuild::touched);
    addChild(m_touchBox);
}

void ItemBuild::clear()
{
    // act and speak need m_figure, so timed work has to be removed before the figure is dropped.
    removeTweensOf(*this);
    ItemBase::clear();
    m_figure = nullptr;
    m_touchBox = nullptr;
}

Ref<Image> ItemBuild::addTitle()
{
    const auto title = numbersOf(record().title);
    m_titleY = title[1];
    return Place::picture(*this, numbered(Config::UI_BG_BUILD_, record().index), { title[0], title[1] });
}

void ItemBuild::addBody()
{
    const String resource = resourceOf(m_row);
    const double scale = m_row[kScale].toNumber(1);
    const bool isExchange = record().id == kGoldExchange;
    // The exchange goes by the kind of its resource, a unit or a picture; the other buildings go
    // by the kIsEffect column.
    if (isExchange ? EquipData::getType(resource) == kUnit : !m_row[kIsEffect]) {
        addFigure();
    } else if (isExchange) {
        const auto picture = Tools::getImage(resource);
        // The pivot is at nine tenths of the height, so the picture stands with its foot near the
        // building's point instead of hanging from it.
        Tools::setPivotCenter(*picture, 0.5, kPictureFoot);
        picture->setScale(scale);
        addChild(picture);
    } else {
        Place::uiEffect(*this, resource, {}, Value::record({ { "sc", scale } }));
        if (record().id == kDungeons) {
            Place::effect(*this, Config::EFFECT_BUILDGRAVE, { 0, kMistY });
            Place::effect(*this, Config::EFFECT_BUILDGRAVE2, { 0, kSparksY });
        }
    }
}

void ItemBuild::addFigure()
{
    const double scale = m_row[kScale].toNumber(1);
    m_figure = Tools::getWarrior(resourceOf(m_row));
    // Only x changes sign; the height keeps its scale, so the figure is turned round and not
    // upside down.
    m_figure->setScaleX(isMirrored(m_row) ? -scale : scale);
    m_figure->setScaleY(scale);
    // Touches are meant for the touch box alone.
    m_figure->setTouch(false);
    if (m_row[kIsWarm] == 1)
        m_figure->setBlend("normal|1.8,1.6,1.3");
    addChild(m_figure);
    if (m_row[kAura] == 1)
        m_figure->showEffect();
    // Starts the two loops. They need m_figure, so buildings shown as a picture or an effect do
    // not start them.
    actLater();
    speakLater();
}

void ItemBuild::addOwnEffects()
{
    if (record().id == kGate) {
        Place::uiEffect(*this, "gate", { 0, kGateY },
            Value::record({ { "sc", kGateScale }, { "a", 0.5 }, { "rate", 1.2 } }));
        Place::uiEffect(*this, "gate", { 0, kGateY },
            Value::record({ { "sc", kGateScale }, { "rate", 1.6 }, { "m", "screen|1.1,1.5,1.1" } }));
    } else if (record().id == kSummoning) {
        m_figure ? Place::effect(*this, Config::EFFECT_MAIN_WAGER, {})
                 : Place::effectFrom(*this, Config::EFFECT_MAIN_WAGER);
    }
}

void ItemBuild::actLater()
{
    delayedCall(m_row[kActSeconds].toNumber(0), { this, &ItemBuild::act }, { .owner = this });
}

void ItemBuild::act()
{
    if (record().id != kArtifacts) {
        // The next wait begins when the motion reports its end, so the pause in the row is the
        // time between motions.
        m_figure->random({ this, &ItemBuild::actLater });
        return;
    }
    // The artifacts' figure just stands, with no end to wait for, so the next turn is timed at
    // once.
    m_figure->play("stand");
    actLater();
}

void ItemBuild::speakLater()
{
    delayedCall(m_row[kSilentSeconds].toNumber(0), { this, &ItemBuild::speak }, { .owner = this });
}

void ItemBuild::speak()
{
    // The next silence is counted from the callback of the bubble, so two bubbles do not overlap.
    // A mirrored figure has its bubble on the other side.
    m_figure->showPop(ItemRole::speech(m_row[kLine]), m_row[kSpeechSeconds].toInt(),
        isMirrored(m_row) ? C_TextPop::TEXTPOP_RIGHT : C_TextPop::TEXTPOP_LEFT,
        { this, &ItemBuild::speakLater }, kBubbleWidth, -1,
        record().id == kArtifacts ? kArtifactsBubbleY : 0);
}

void ItemBuild::touched(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*m_touchBox);
    if (!touch || touch->isBrokenOff)
        return;
    // Kept in global coordinates: if the city is dragged and the building moves along with the
    // finger, the way still counts, and the release is not taken for a tap.
    if (touch->phase == TouchPhase::Began)
        m_pressedAt = touch->global;
    else if (touch->phase == TouchPhase::Ended && isWithinTap(touch->global, m_pressedAt))
        open(record().id);
}
