/*
 * Shows the controls of a room: the arrows to the ways out, the option dialog, the battle dialog
 * and the card with a look at the enemy. It leaves the run as it is and passes each choice on as
 * an announced event, of which PanelHellScene takes the ways out and HELL_PASS. The arrows are
 * built once and then shown or hidden, while dialogs and cards are replaced each time they are
 * needed. hideAll clears the view between rooms, and destroy lets go of everything when the panel
 * closes.
 */
#include "game/view/panel/hell/scene/PanelHellSceneOperate.h"

#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/SoundManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_EffButton.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/control/Place.h"
#include "game/view/control/TouchArea.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/hell/scene/HellBoard.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pvp/PanelTeamInfo.h"

namespace {

constexpr int kTowerEndText = 21009, kFightText = 21028, kLevelText = 21029;
// The layer starts 230 above the bottom of the stage, so what lies further up has a negative y,
// such as the card at -400.
constexpr double kAboveBottom = 230, kPerMille = 1000;
constexpr uint32_t kGold = 0xF8C611;

struct Arrow {
    const char* effect;
    Point place, size; // On the board.
    double mirror;
};
// In the order of the corners 1 to 4, which addArrows and showArrow both count on. The two at the
// right are the left ones mirrored.
constexpr Arrow kArrows[] {
    { "upleft", { 147, 357 }, { 108, 140 }, 1 },
    { "upleft", { 500, 357 }, { 108, 140 }, -1 },
    { "downleft", { 539, 710 }, { 121, 161 }, -1 },
    { "downleft", { 104, 710 }, { 121, 161 }, 1 },
};

// Dialogs. The rows go by the number of options.
constexpr int kMostOptions = 4;
constexpr Rect kDialog { 57, 0, 525, 200 }, kDialogTitle { 20, 20, 485, 44 };
constexpr double kButtonMiddles[][kMostOptions] { { 265 }, { 165, 365 }, { 65, 265, 465 },
    { 75, 200, 325, 450 } };
constexpr double kButtonWidths[] { 280, 180, 116, 116 };
constexpr double kTileMiddles[][kMostOptions] { { 265 }, { 165, 365 }, { 65, 265, 465 },
    { 112, 222, 332, 442 } };
constexpr double kButtonY = 94, kButtonHeight = 66, kTileY = 78;

// The look at the enemy
constexpr double kLookY = -400;
constexpr Rect kCard { 40, 0, 560, 304 };
constexpr Point kCardTitle { 280, 40 }, kBossBadge { 86, 40 }, kBossTile { 40, 88 };
constexpr Rect kBossName { 130, 18, 300, 44 }, kBossDescription { 160, 84, 370, 120 };
constexpr Rect kCardClose { 504, -24, 72, 72 }, kCardFight { 185, 214, 190, 70 };
constexpr int kDescriptionLineMax = 16;
constexpr double kTeamCardHeight = 370;

// The count must be 1 to 4. The second of two buttons is 180 wide around 365, so it starts at 275.
Rect buttonBox(int index, int count)
{
    const double width = kButtonWidths[count - 1];
    return { kButtonMiddles[count - 1][index] - width / 2, kButtonY, width, kButtonHeight };
}

// A part is null until it is first shown, and hideAll may come before that.
void hide(const Ref<Container>& part)
{
    if (part)
        part->setVisible(false);
}

// Per mille; below 0 there is no bar.
double bossEnergy(const Value& boss)
{
    // An mpp of -1 means that the boss's own data does not tell, so its combat row is asked. If
    // that has none either, the result is -1, which addBossCard divides to -0.001, still below 0.
    if (boss["mpp"] != -1)
        return boss["mpp"].toNumber(0);
    const Value combat = gameModel().cfg_Combat[model<ModelHellScene>().bossRow()["cid"]];
    return combat["extra2"]["add"]["mpp"].toNumber(-1);
}

}

PanelHellSceneOperate::PanelHellSceneOperate() { setY(gameModel().stageHeight - kAboveBottom); }

void PanelHellSceneOperate::advanceTutorial() { Tutorial::advance("HELL"); }

void PanelHellSceneOperate::hideAll()
{
    hideArrows();
    for (const auto& part : { m_options, m_battle, m_look })
        hide(part);
}

void PanelHellSceneOperate::destroy()
{
    // The handles go before the children are cleared, so none is left pointing at a disposed part.
    m_arrows.clear();
    m_options = m_battle = m_look = nullptr;
    Tools::clearChildren(this);
}

// Arrows

void PanelHellSceneOperate::addArrows()
{
    for (const auto& [effect, place, size, mirror] : kArrows) {
        // The list grows by one with each turn, so its size is the index of the arrow being made,
        // and the first arrow gets the first event.
        const std::string_view event = kWaysOut[m_arrows.size()];
        const auto arrow = make<C_EffButton>(
            Value::record({ { "id", effect }, { "rid", "ui" }, { "loop", -1 }, { "isg", 1 } }), size.x,
            size.y);
        arrow->name = event;
        // From board to layer: the board's offset is added and the layer's own y taken off. On a
        // stage 960 high y() is 730, so with an offset of 0 the place 357 becomes -373.
        arrow->setPosition(place.x, place.y + HellBoard::offset() - y());
        arrow->setScaleX(mirror);
        addChild(arrow);
        arrow->on("triggered", { this, [this, event](Event&) {
                                    // All arrows go before the event is announced, so a second tap
                                    // cannot choose another way.
                                    hideArrows();
                                    announce(event, event);
                                } });
        m_arrows.push_back(arrow);
    }
}

void PanelHellSceneOperate::hideArrows()
{
    for (const auto& arrow : m_arrows)
        arrow->setVisible(false);
}

void PanelHellSceneOperate::showArrow(const std::vector<int>& showArrowArr)
{
    if (m_arrows.empty())
        addArrows();
    // Counts the corners along with the arrows: a list of 2 and 4 shows the second and fourth and
    // hides the others.
    for (int corner = 1; const auto& arrow : m_arrows)
        arrow->setVisible(std::ranges::count(showArrowArr, corner++) > 0);
    // No corner to go to means the end of the tower. The notice's callback announces HELL_PASS, on
    // which the panel leaves.
    if (showArrowArr.empty())
        showNotice(msg(kTowerEndText), [] { announce(MainEvent::HELL_PASS, Value::record()); });
}

// Dialogs

Ref<Container> PanelHellSceneOperate::addDialog(const String& title)
{
    const auto dialog = Place::group(*this, { kDialog.x, kDialog.y });
    Place::plate(*dialog, "ui_bg_0002", { 0, 0, kDialog.width, kDialog.height });
    Place::label(
        *dialog, title, kDialogTitle, { .size = 28, .color = kGold, .align = "center", .isBold = true });
    return dialog;
}

void PanelHellSceneOperate::showOptionDialog(
    const String& type, const String& titleStr, const Value& btnLabelArr)
{
    Tools::clearDisplayObject(m_options);
    m_options = addDialog(titleStr);
    // The tables have rows for one to four options, so a fifth would be left out. With none the
    // loop does not run, and row -1 is never read.
    const int count = std::min(btnLabelArr.size(), kMostOptions);
    for (int i = 0; i < count; ++i) {
        const String entry = btnLabelArr[i].toText();
        // In a quiz the entries are hero ids and the answer is the id itself. Otherwise they are
        // labels and the answer is the index, from 0.
        if (type == EVENT_AF)
            addHeroTile(entry, kTileMiddles[count - 1][i]);
        else
            Place::button(*m_options, entry, C_Button::NORMAL1, buttonBox(i, count),
                { this, [this, i] { pick(MainEvent::HELL_OPTION_SELECT, i); } });
    }
}

void PanelHellSceneOperate::addHeroTile(const String& heroId, double middle)
{
    // One box, centred on the given middle, places both the emblem and its touch area, so that
    // they stay in line.
    const Rect box { middle - ItemCell::kSize / 2, kTileY, ItemCell::kSize, ItemCell::kSize };
    Place::emblem(*m_options, heroId, { box.x, box.y });
    const auto answer = [this, heroId] {
        SoundManager::instance().clickSound();
        pick(MainEvent::HELL_OPTION_AF_SELECT, heroId);
    };
    placeTouchArea(*m_options, box, { this, answer })->name = "answer " + heroId;
}

void PanelHellSceneOperate::pick(std::string_view event, const Value& answer)
{
    // Hidden first, so that one question gets one answer and a dialog opened by a handler of the
    // event is not hidden again.
    hideOptionDialog();
    announce(event, answer);
}

void PanelHellSceneOperate::hideOptionDialog() { hide(m_options); }

// Built anew each time: a boss may follow a rival.
void PanelHellSceneOperate::showBossDialog(const String& titleStr, const std::array<String, 2>& btnLabelArr)
{
    Tools::clearDisplayObject(m_battle);
    m_battle = addDialog(titleStr);
    Place::button(
        *m_battle, btnLabelArr[0], C_Button::NORMAL1, buttonBox(0, 2), { this, &PanelHellSceneOperate::look })
        ->name
        = "hell_look";
    Place::button(*m_battle, btnLabelArr[1], C_Button::NORMAL1, buttonBox(1, 2), &fight)->name = "hell_fight";
}

// The enemy

void PanelHellSceneOperate::look()
{
    // Only hidden, as closeLook brings this same dialog back. The card itself is built anew for
    // the enemy at hand.
    hide(m_battle);
    Tools::clearDisplayObject(m_look);
    m_look = Place::group(*this, { 0, kLookY });
    if (model<ModelHellScene>().battleType() == "boss")
        addBossCard();
    else
        addTeamCard();
    advanceTutorial();
}

void PanelHellSceneOperate::addBossCard()
{
    const auto card = Place::group(*m_look, { kCard.x, kCard.y });
    Place::plate(*card, "ui_bg_0002", { 0, 0, kCard.width, kCard.height });
    Place::picture(*card, "ui_bg_title_3", kCardTitle);
    Place::picture(*card, Config::UI_BG_HELL_BOSS, kBossBadge);
    Place::button(*card, "", "ui_bg_close_0000", kCardClose, { this, &PanelHellSceneOperate::closeLook })
        ->name
        = "hell_look_close";
    Place::button(*card, msg(kFightText), C_Button::NORMAL3, kCardFight, &fight)->name = "hell_look_fight";

    const Value boss = model<ModelHellScene>().bossData();
    // The buttons are already in place, so without boss data the card can still be closed or the
    // fight begun.
    if (!boss)
        return;
    const auto tile = placeCell<ItemIcon>(*card, Value::owning(make<WarriorData>(boss)));
    tile->setPosition(kBossTile.x, kBossTile.y);
    tile->setTouchable(false);
    // Per mille becomes a share: 750 gives 0.75. A boss without hpp counts as 1000 and has a full
    // bar.
    tile->showVrask(boss["hpp"].toNumber(kPerMille) / kPerMille, bossEnergy(boss) / kPerMille);
    if (const Value texts = boss["message"]) {
        Place::label(*card, msg(texts["name"]), kBossName, { .align = "center", .isBold = true });
        Place::label(*card, Tools::formatLineMax(msg(texts["desc"]), kDescriptionLineMax), kBossDescription,
            { .size = 20 });
    }
}

// The arena's pop-up, but held here and not by the panel manager.
void PanelHellSceneOperate::addTeamCard()
{
    const Value battle = model<ModelHellScene>().battle;
    const auto card = refCast<PanelTeamInfo>(PanelRegistry::instance().create("PanelTeamInfo",
        Value::record(
            { { "type", PanelTeamInfo::TEAM_TYPE_HELL }, { "name", battle["name"] }, { "data", battle } })));
    m_look->addChild(card);
    card->setBgHeight(kTeamCardHeight);
    // The height has to be set before it is read here. If it reads 370, the card moves up by 33,
    // (304 - 370) / 2, which centres it on the place of the boss card.
    card->setY(card->pivotY() + (kCard.height - card->getBgHeight()) / 2);
    card->_close->name = "hell_look_close";
    // As the panel manager does not hold this card, its close button is tied to closeLook here.
    card->_close->on("triggered", { this, [this](Event&) { closeLook(); } });
    card->getBtn()->name = "hell_look_fight";
    card->getBtn()->on("triggered", [](Event&) { fight(); });
}

void PanelHellSceneOperate::closeLook()
{
    hide(m_look);
    m_battle->setVisible(true);
}

// With no avatar that meets the least level, a notice with that level is all that happens.
// Otherwise the line-up is announced with the team last kept for this combat, and the battle type
// goes along as the tag.
void PanelHellSceneOperate::fight()
{
    const ModelHellScene& run = model<ModelHellScene>();
    const int level = gameModel().cfg_Hell["avatar_min_lv"].toInt();
    if (userModel().getAvatarsByLevelAndHp(level).empty())
        return showNotice(msg(kLevelText, { level }));
    // A rival's battle brings its own combat id; without one it comes from the row of the boss.
    const Value combat = run.battle["cid"] ? run.battle["cid"] : run.bossRow()["cid"];
    announce(MainEvent::SHOW_EMBATTLE,
        Value::record(
            { { "type", ModelPVE::HELL }, { "team", userModel().getCombatById(combat.toText())["team_line"] },
                { "tag", run.battleType() } }));
}
