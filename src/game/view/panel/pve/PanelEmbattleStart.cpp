/*
 * Decides whether the button may act and sends the line-up to where the mode needs it.
 * enter_Click() runs the checks in turn and stops at the first that fails. A defence is then saved
 * at once, while other modes may first ask about free seats. startFight() picks the event by mode,
 * and startCampaign() prepares the campaign's own form of the team.
 */
#include "game/base/Shorthand.h"
#include "game/data/AvatarData.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/hell/ModelHellScene.h"
#include "game/view/panel/pve/ModelPVE.h"
#include "game/view/panel/pve/PanelEmbattle.h"
#include "game/view/panel/pve/StageRules.h"

namespace {

constexpr int kFrontFirstText = 20945, kNoHeroText = 20213, kFreeSeatsText = 30160, kAllFallenText = 20911;
constexpr int kSearchOverText = 22736, kRobberyOverText = 22737;

// Returns false so that a check can show its message and fail in one expression.
bool refuse(int text)
{
    toast(text);
    return false;
}

}

void PanelEmbattle::enter_Click()
{
    if (!checkEnergyIsFill() || !StageRules::checkTries(m_pve.select) || !checkTeam() || !checkRobberyTime())
        return;
    if (isDefence())
        announce(MainEvent::SAVE_TEAM,
            Value::record({ { "type", ModelPVE::PVP }, { "team", userModel().getEmbattleId() } }));
    else if (couldSeatMore())
        showQuestion(msg(kFreeSeatsText, { m_seatCounts[kFront] + m_seatCounts[kBack] }),
            { this, &PanelEmbattle::startFight });
    else
        startFight();
}

bool PanelEmbattle::checkEnergyIsFill() const
{
    // Only the campaign and GRAVE ask for energy; other modes pass.
    return (!m_pve.isCampaign() && m_pve.type != ModelPVE::GRAVE) || StageRules::checkEnergy(m_pve.select);
}

bool PanelEmbattle::checkTeam(bool mayBeEmpty) const
{
    // With three front seats, two heroes in front and one behind are refused, but two in front and
    // none behind pass. mayBeEmpty does not lift this rule, only the next one.
    if (!_teamIds[kBack].isEmpty() && std::cmp_less(_teamIds[kFront].size(), m_seatCounts[kFront]))
        return refuse(kFrontFirstText);
    return mayBeEmpty || StageRules::countHeroes(_teamIds) > 0 || refuse(kNoHeroText);
}

bool PanelEmbattle::checkRobberyTime() const
{
    if (!isRobbery())
        return true;
    const ModelGraveOre& mines = model<ModelGraveOre>();
    // Tested first, so when both times are over only this message appears.
    if (mines.checkSearchTeamIsOver())
        return refuse(kSearchOverText);
    return !mines.checkBattleTimeIsOver() || refuse(kRobberyOverText);
}

bool PanelEmbattle::couldSeatMore() const
{
    if (m_pve.type == ModelPVE::GRAVEORE || !getEmptyIndex())
        return false;
    const auto heroes = eligibleHeroes();
    const auto isWaiting = [](const auto& hero) { return hero->select == 0 && hero->hp > 0; };
    // In HELL a free seat matters only if some hero has select 0 and hp left.
    if (m_pve.type == ModelPVE::HELL && std::ranges::none_of(heroes, isWaiting))
        return false;
    // Free seats alone are no reason to ask: three eligible heroes with three seated give false,
    // five with three give true.
    return std::ssize(heroes) > StageRules::countHeroes(_teamIds);
}

void PanelEmbattle::startFight()
{
    // The fight model gets the stored line-up, so setEmbattle() must have run after the last
    // change.
    const Value stored = userModel().getEmbattleId();
    model<ModelFight>().teams = stored;
    Tutorial::advanceAny();
    const ModelGraveOre& mines = model<ModelGraveOre>();
    if (m_pve.isCampaign()) {
        startCampaign();
    } else if (m_pve.type == ModelPVE::GRAVE) {
        announce(MainEvent::START_FIGHT,
            Value::record({ { "pid", m_pve.select["bigid"] }, { "index", m_pve.select["index"] },
                { "myteam", _teamIds.copyValues() } }));
    } else if (m_pve.type == ModelPVE::PVP) {
        m_pve.pvpFight.set("myteam", stored);
        announce(MainEvent::START_FIGHT_SERVER,
            Value::record({ { "rank", m_pve.pvpFight["rank"] }, { "ruid", m_pve.pvpFight["ruid"] },
                { "myteam", stored } }));
    } else if (isMineSetup()) {
        // Sends the whole of _graveTeams, not just the team on show.
        announce(MainEvent::SAVE_TEAM,
            Value::record({ { "type", ModelPVE::GRAVEORE }, { "tag", mines.currentId },
                { "team", _graveTeams.copyValues() } }));
    } else if (isRobbery()) {
        announce(MainEvent::START_FIGHT_SERVER,
            Value::record({ { "myteam", _teamIds.copyValues() }, { "target_team_index", mines.teamIndex } }));
    } else if (userModel().getAvatarsByLevelAndHp(1, true).empty()) {
        toast(kAllFallenText);
    } else {
        announce(MainEvent::START_FIGHT_SERVER,
            Value::record({ { "stage", model<ModelHellScene>().currentFloor }, { "myteam", stored } }));
    }
}

void PanelEmbattle::startCampaign()
{
    m_pve.m_preSelect = m_pve.select;
    // Keeps the seat order; only the list sent to the battle has its bench turned round.
    userModel().teamIds = _teamIds;
    const Value bench = Value::list(); // In the order in which the battle takes it.
    // Inserting at 0 reverses the row: back seats [a, b] become [b, a].
    for (const Value& id : _teamIds[kBack].items())
        bench.insert(0, id);
    announce(MainEvent::START_FIGHT,
        Value::record({ { "bid", m_pve.select["battleId"] }, { "index", m_pve.select["index"] },
            { "myteam", Value::list({ _teamIds[kFront].copyValues(), bench }) } }));
}
