#include "game/view/panel/dragon/ModelDragon.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"

namespace {

constexpr int kPlayerLevelsPerLevel = 10;
constexpr int kMostLevelsAtOnce = 1000; // Whatever levels and experience a server claims.

int heldToInt(double amount) { return numberToInt(std::clamp<double>(amount, 0, INT32_MAX)); }

}

int ModelDragon::levelCap() { return userModel().lv / kPlayerLevelsPerLevel; }

void ModelDragon::clear()
{
    addLv = extreExp = pay = stuffNum = 0;
    allExp = addAllExp = 0;
}

void ModelDragon::beginPreview()
{
    clear();
    allExp = getLvExp(SkillInfoObject["lv"].toInt());
    addAllExp = SkillInfoObject["exp"].toNumber(0);
    expBarFull = addAllExp == allExp;
}

bool ModelDragon::isPreviewAtCap() const { return SkillInfoObject["lv"].toInt() >= levelCap() - addLv; }

bool ModelDragon::canTakeFood() const { return !isPreviewAtCap() || (addAllExp >= 0 && addAllExp < allExp); }

void ModelDragon::addFood(int exp) { stepPreview(1, exp); }

void ModelDragon::removeFood(int exp) { stepPreview(-1, exp); }

// Walks up from the slot's own state each time, so that units can be taken back in any order.
void ModelDragon::stepPreview(int units, int exp)
{
    const int lv = SkillInfoObject["lv"].toInt(), levelsBefore = addLv;
    stuffNum += units;
    pay = heldToInt(pay + static_cast<double>(units) * exp);
    addLv = 0;
    allExp = getLvExp(lv);
    addAllExp = SkillInfoObject["exp"].toNumber(0) + pay;
    // Without food a full bar stays at its own level.
    while (stuffNum > 0 && addAllExp >= allExp && !isPreviewAtCap() && addLv < kMostLevelsAtOnce) {
        addAllExp -= allExp;
        allExp = getLvExp(lv + ++addLv);
    }
    extreExp = std::min(pay, heldToInt(addAllExp - allExp));
    addAllExp = std::min(addAllExp, allExp);
    _rate = addLv - levelsBefore;
    _add = units;
}

int ModelDragon::getPayMoney() const
{
    return heldToInt((pay - extreExp) * SkillInfoObject["exp_gold"].toNumber(0));
}
