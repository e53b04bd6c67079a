/*
 * Shows the artifacts of the hero selected in ModelRole and leads on to the hall. init reads the
 * records once, builds the frame, the banner and the cards, and scrolls to the artifact chosen
 * last. A change of card brings its record to showButtons, which offers star and recast for an
 * owned artifact and a summon for others. A button passes its tab to openHall, which stores the
 * choice in ModelGodMain for the hall to read.
 */
#include "game/view/panel/godweapon/PanelGodMain.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/godToolsClass/GodParts.h"
#include "game/view/panel/godweapon/godToolsClass/GodScrollSprite.h"
#include "game/view/panel/roleinfo/ModelRole.h"

using namespace GodParts;

namespace {

// Runs when the program starts, so that the panel can be opened by its name.
const bool isRegistered = registerPanel<PanelGodMain>("PanelGodMain");

constexpr Point kSize { 640, 580 };
constexpr int kFrame = 201;
constexpr Rect kPicture { 5, 10, 320, 560 };
constexpr Point kCards { (kSize.x - GodScrollSpriteRole::ALL_WIDTH) / 2, 20 };
// kSummon overlaps the other two: it sits in the middle of their span from 328 to 628. showButtons
// shows either the pair or the summon, so they never meet.
constexpr Rect kStar { 328, 494, 145, 70 }, kRecast { 483, 494, 145, 70 }, kSummon { 405, 494, 145, 70 };
constexpr Rect kNothing { 335, 0, 290, 580 };
constexpr double kBannerScale = 1.1, kBannerRoom = 55;
constexpr int kBannerSize = 22, kBannerLineMax = 30;
constexpr int kCountText = 35149, kFullText = 22001, kNothingText = 20855;

}

// Defined here because the header just declares GodScrollSpriteRole, whose full type is known in
// this file.
PanelGodMain::PanelGodMain() = default;

PanelGodMain::~PanelGodMain() = default;

void PanelGodMain::init()
{
    ModelGodMain& artifacts = model<ModelGodMain>();
    const Ref<AvatarData> hero = model<ModelRole>().select;
    artifacts.select_from = ModelGodMain::kFromHero;
    artifacts.select_id = hero ? hero->id : String();
    const Value records = artifacts.getUserGodsByAId(artifacts.select_id);

    initPop({ .w = kSize.x, .h = kSize.y, .bgType = kFrame });
    Place::stretched(*this, Config::UI_BM_GODLEFT, kPicture);
    addBanner(hero ? hero->getName() : String(), records);
    if (records.isEmpty()) {
        Place::label(*this, msg(kNothingText), kNothing, { .align = "center", .isOutlined = true });
    } else {
        m_cards = make<GodScrollSpriteRole>(
            records, GodScrollSprite::Selection(this, &PanelGodMain::showButtons));
        m_cards->setPosition(kCards.x, kCards.y);
        addChild(m_cards);
        // The page must be set before addButtons, which reads the selected card; an id that
        // belongs to another hero gives page 0.
        m_cards->scrollToPageIndex(ModelGodMain::pageOf(records, artifacts.godId_Select_Role));
        addButtons();
    }
    resetClose();
    if (const auto heroScreen = ViewManager::instance().checkExisit("PanelRoleInfo"))
        setY(heroScreen->y());
}

void PanelGodMain::addBanner(const String& heroName, const Value& records)
{
    int owned = 0;
    // god_own is 0 or 1, so the sum is the count.
    for (const Value& record : records.items())
        owned += record["god_own"].toInt();
    const auto banner = Tools::getThreeSliceImage(Config::UI_BG_GOD, 45, 20);
    addChild(banner);
    banner->setScale(kBannerScale);
    banner->setY(-banner->height());

    const String text = Tools::formatColor(msg(kCountText, { heroName, owned, records.size() }),
        Value::list({ kGold, kWhite }), kBannerSize, kBannerLineMax);
    PlacedLine line(*this, { 0, -banner->height() / 2 });
    line.text(text, kText).centre();
    banner->setWidth(line.width() + kBannerRoom);
    line.node()->setX(std::round(banner->bounds(this).width / 2));
}

void PanelGodMain::addButtons()
{
    const auto toTab = [this](int tab) { return Callback<void()>(this, [this, tab] { openHall(tab); }); };
    m_star = button(*this, kStarText, "god_to_star", kStar, toTab(ModelGodMain::kStarTab));
    m_recast = button(*this, kRecastText, "god_to_recast", kRecast, toTab(ModelGodMain::kRecastTab));
    m_summon = button(*this, kSummonText, "god_to_summon", kSummon, toTab(ModelGodMain::kSummonTab));
    showButtons(m_cards->getSelectGodData());
}

void PanelGodMain::showButtons(const Value& record)
{
    const bool isOwned = record["god_own"] == 1;
    m_star->setVisible(isOwned);
    m_recast->setVisible(isOwned);
    m_summon->setVisible(!isOwned);
}

void PanelGodMain::openHall(int tab)
{
    ModelGodMain& artifacts = model<ModelGodMain>();
    // Stored before the test below, so a refused recast keeps the choice too.
    artifacts.godId_Select_Func = artifacts.godId_Select_Role = m_cards->getSelectGodId();
    // A recast brings another artifact in place of the old one, so with all of them owned there is
    // none to give.
    if (tab == ModelGodMain::kRecastTab && !artifacts.checkCanGoCast()) {
        toast(kFullText);
        Tools::debug({ "玩家拥有的神器数量大于配置中限制的数量" });
        return;
    }
    artifacts.tabbar_selectIndex = tab;
    showPanel("PanelGodFunc");
}
