/*
 * Draws one dungeon of the list and leads into its fight. What appears depends on the row: a
 * used-up dungeon shows a notice instead of the button, and a locked one gets a banner and opens
 * its info panel when tapped. Entering works through ModelPVE: the item announces its dungeon, the
 * PanelCombatChange inside it answers by setting the chosen stage, and the item then checks that
 * stage. Because cycleSel is shared by all items, each sets it before asking for times.
 */
#include "game/view/panel/grave/ItemGrave.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/Place.h"
#include "game/view/panel/grave/PanelCombatChange.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/StageParts.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"

using namespace StageParts;

namespace {

constexpr int kEnterText = 20009, kRunsText = 30266, kCoolDownText = 30210, kOpensAtText = 30169;
constexpr int kNoRunsText = 20813, kChooseText = 20798, kCoolingText = 20632;

constexpr Point kSize { 590, 200 };
constexpr int kNameSize = 32, kTextSize = 20, kBannerSize = 26;
constexpr Rect kName { 24, 12, 300, 46 }, kSubtitle { 24, 60, 330, 34 };
constexpr Point kSubtitleBand { 12, 60 }, kChooser { 40, 152 };
constexpr Rect kRuns { 200, 150, 210, 32 }, kCoolDown { 200, 120, 210, 32 };
constexpr Rect kEnter { 420, 132, 150, 54 }, kNoRuns { 330, 150, 240, 32 };
constexpr Rect kBanner { 4, 94, 582, 40 };
constexpr double kBannerAlpha = 0.7, kBandEnd = 8;

// Answers for the dungeon in cycleSel. Negative times become 0 and part seconds are dropped: 1999
// ms gives 1, 999 ms gives 0.
int coolDownSeconds() { return numberToInt(std::max(0.0, model<ModelPVE>().getCDTime()) / 1000); }

Ref<C_TextField> addLine(Container& parent, const String& text, const Rect& box, uint32_t color)
{
    const auto line
        = Place::label(parent, text, box, { .size = kTextSize, .color = color, .align = "right" });
    line->filterColor(Config::COLOR_BLACK);
    // The houses behind it have lit windows.
    const auto band = Place::stretched(
        *line, Config::UI_BG_HALF, { box.width + kBandEnd, 0, box.width + kBandEnd, box.height });
    // Mirrored, the band runs back from its x: in a box 210 wide it starts at 218 and ends at 0.
    band->setScaleX(-band->scaleX());
    // Moved to the back, or it would cover the text of its own line.
    line->setChildIndex(*band, 0);
    return line;
}

}

ItemGrave::ItemGrave() = default;
ItemGrave::~ItemGrave() = default;

bool ItemGrave::isLocked() const { return data()["unlock"] == 0 || userModel().lv < entryLevel(); }

void ItemGrave::init()
{
    ModelPVE& pve = model<ModelPVE>();
    pve.cycleArr.push(data());
    // Must come before addEntry, whose cooldown is read for the selected dungeon.
    pve.cycleSel = data();
    // The id serves as the name, and addEntry uses it to look up the runs already made.
    name = data()["id"].toText();
    addScene();
    addEntry();
    // A closed day is given as the reason before a level that is too low. No chooser is added, so
    // a locked dungeon never answers PVE_CYCLE_CHOOSE.
    if (isLocked()) {
        addLock(data()["unlock"] == 0 ? data()["opentime"].toText() : msg(kOpensAtText, { entryLevel() }));
        return;
    }
    const auto chooser = make<PanelCombatChange>(data());
    chooser->setPosition(kChooser.x, kChooser.y);
    addChild(chooser);
}

void ItemGrave::addScene()
{
    const auto scene = make<Container>();
    addChild(scene);
    scene->addChild(Tools::getImage(Config::UI_BM_CYCLEBG + data()["res"].toText()));
    scene->addChild(Tools::getImage(Config::UI_BG_HALF, kSubtitleBand.x, kSubtitleBand.y));
    Place::label(*scene, msg(data()["info"]), kSubtitle, { .size = kTextSize, .color = kCream });
    // Only the scene is filtered. The title is added to the item itself and gets its gray through
    // its colour.
    if (isLocked())
        Tools::setGrayColorMatrixFilter(*scene, true);
    const auto title = Place::label(*this, msg(data()["name"]), kName,
        { .size = kNameSize, .color = isLocked() ? Config::COLOR_GRAY : Config::COLOR_WHITE });
    title->setFontBold(true);
    title->filterColor(Config::COLOR_BLACK);
}

void ItemGrave::addEntry()
{
    // Null tells timeBegin that there is no cooldown line to update, as when the runs are used up.
    m_coolDown = nullptr;
    if (data()["usecount"] == 0) {
        addLine(*this, msg(kNoRunsText), kNoRuns, Config::COLOR_YELLOW);
        return;
    }
    const auto button
        = Place::button(*this, msg(kEnterText), C_Button::NORMAL1, kEnter, { this, &ItemGrave::enter });
    button->name = "enter " + name;
    button->setEnabled(!isLocked());
    // Runs left, not runs made: 3 allowed and 1 used shows 2.
    const double runs = data()["max_count"].toNumber(0) - userModel().getCycleCountById(name);
    addLine(*this, msg(kRunsText, { runs }), kRuns, Config::COLOR_WHITE)->setVisible(!isLocked());
    m_coolDown = addLine(*this, "", kCoolDown, Config::COLOR_YELLOW);
    m_coolDownSeconds = coolDownSeconds();
    showCoolDown();
}

void ItemGrave::addLock(const String& reason)
{
    const auto band = make<Quad>(kBanner.width, kBanner.height, Config::COLOR_BLACK, kBannerAlpha);
    band->setPosition(kBanner.x, kBanner.y);
    addChild(band);
    Place::label(
        *this, reason, kBanner, { .size = kBannerSize, .color = Config::COLOR_YELLOW, .align = "center" })
        ->setItalic(true);
    // Added last and as large as the item, so that a tap anywhere on a locked dungeon opens its
    // info.
    Place::tapArea(*this, { 0, 0, kSize.x, kSize.y }, { this, [this] { showInfo(); } });
}

void ItemGrave::timeBegin()
{
    // Stops at 0, so the shown time never turns negative.
    if (!m_coolDown || m_coolDownSeconds <= 0)
        return;
    --m_coolDownSeconds;
    showCoolDown();
}

void ItemGrave::showCoolDown()
{
    m_coolDown->setText(msg(kCoolDownText, { Tools::formatTime(m_coolDownSeconds) }));
    m_coolDown->setVisible(m_coolDownSeconds > 0);
}

void ItemGrave::showInfo() const
{
    model<ModelPVE>().cycleSel = data();
    showPanel("PanelCycleInfo");
}

void ItemGrave::enter()
{
    if (isLocked())
        return showInfo();
    ModelPVE& pve = model<ModelPVE>();
    // The chooser with the same id sets pve.select during this call. If bigid still differs
    // afterwards, no stage of this dungeon was chosen and the player is asked to choose.
    announce(MainEvent::PVE_CYCLE_CHOOSE, data());
    if (pve.select["bigid"] != data()["id"])
        return toast(kChooseText);
    // Set again because another item may have changed the selection since init(); the cooldown
    // check below depends on it.
    pve.cycleSel = data();
    pve.sex = data()["gender"].toInt();
    // Asks the model anew instead of trusting the displayed countdown. Cooldown is tested before
    // energy, so only one obstacle is reported at a time.
    if (coolDownSeconds() > 0)
        toast(kCoolingText);
    else if (userModel().getEnergy() < pve.select["energy"].toNumber(0))
        announce(MainEvent::BREAK_ENERGY);
    else
        showPanel("PanelGraveCombat",
            Value::record(
                { { "comefrom", pve.pveFrom }, { "select", pve.select }, { "cycleSel", pve.cycleSel } }));
}
