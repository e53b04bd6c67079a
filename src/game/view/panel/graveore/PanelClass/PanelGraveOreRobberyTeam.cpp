/*
 * Builds the dialog that lists the teams of a robbery target and starts an attack on them. init()
 * reads the target from ModelGraveOre, makes the window as tall as its teams need, stacks one
 * GraveOreOpTeamItem for each and puts the button below the last. A press runs rob(), which either
 * refuses with a toast or stores the team to fight in the model and opens the formation screen.
 * When the player returns from a fight that left the target beaten, init() closes the dialog
 * instead of filling it.
 */
#include "game/view/panel/graveore/PanelClass/PanelGraveOreRobberyTeam.h"

#include "game/base/Shorthand.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/view/panel/graveore/ToolsClass/GraveOreOpTeamItem.h"
#include "game/view/panel/graveore/ToolsClass/MineParts.h"

using namespace MineParts;

namespace {

constexpr const char* kName = "PanelGraveOreRobberyTeam";
const bool isRegistered = registerPanel<PanelGraveOreRobberyTeam>(kName);

constexpr int kFrontText = 21701, kBenchText = 21702, kBattleOverText = 22737, kAllBeatenText = 22739;

// The 250 around the teams are 128 above them, 90 down to the lower edge of the button and 32
// below it. Two teams give 250 + 2 * 180 = 610.
constexpr double kWidth = 600, kHeightAround = 250, kTeamStep = GraveOreOpTeamItem::kSize.y;
constexpr Rect kFront { 38, 88, 300, 32 }, kBench { 378, 88, 180, 32 };
constexpr Point kTeams { 18, 128 };
constexpr Rect kRob { 222.5, 20, 155, 70 }; // Below the teams.
constexpr double kLineGap = 8;
constexpr int kRobSize = 25;

void rob()
{
    ModelGraveOre& mines = model<ModelGraveOre>();
    if (mines.checkSearchTeamIsOver())
        return toast(kSearchOverText);
    if (mines.checkBattleTimeIsOver())
        return toast(kBattleOverText);
    if (mines.checkIsSuccess())
        return toast(kAllBeatenText);
    // Stored before the formation screen opens, so that the model already names the opposing team
    // by then.
    mines.teamIndex = mines.getCanBattleIndex();
    showFormation(1);
}

}

void PanelGraveOreRobberyTeam::init()
{
    const ModelGraveOre& mines = model<ModelGraveOre>();
    std::vector<Value> teams;
    // Teams without power get no row, and at most kMostTeams are kept. The window's height depends
    // on this count, so the filter has to run before initPop().
    for (const Value& team : ModelGraveOre::sortObject(mines.target()["team"]).items())
        if (team["p"].toNumber(0) != 0 && std::ssize(teams) < GraveOreOpTeamItem::kMostTeams)
            teams.push_back(team);
    initPop({ .w = kWidth, .h = kHeightAround + kTeamStep * static_cast<double>(teams.size()) });
    if (mines.checkIsSuccess() && mines.openPanelFrom == ModelGraveOre::FROM_FIGHT) {
        // Not while the panel manager is still bringing it back.
        setVisible(false);
        delayedCall(0, [] { closePanel(kName); }, { .owner = _bg.get() });
        return;
    }

    addTitleBar(*this, kWidth, mines.target()["name"].toText());
    addHeaders();
    double y = kTeams.y;
    for (const Value& team : teams) {
        const auto row = make<GraveOreOpTeamItem>(team);
        row->setPosition(kTeams.x, y);
        addChild(row);
        y += kTeamStep;
    }
    Place::picture(*this, Config::UI_BG_LINE, { kWidth / 2, y + kLineGap });
    const auto button = Place::button(
        *this, msg(kRobText), C_Button::NORMAL3, { kRob.x, y + kRob.y, kRob.width, kRob.height }, &rob);
    button->name = "rob_btn";
    button->setFontSize(kRobSize);
    button->setFontColor(kBrown);
    resetClose();
}

void PanelGraveOreRobberyTeam::addHeaders()
{
    Place::stretched(*this, "ui_bg_line_5_0001", kFront);
    Place::label(*this, msg(kFrontText), kFront, { .size = 20, .align = "center" });
    Place::stretched(*this, "ui_bg_line_5_0000", kBench);
    Place::label(*this, msg(kBenchText), kBench, { .size = 20, .align = "center" });
}
