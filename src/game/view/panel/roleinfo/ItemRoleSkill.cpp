/*
 * Builds one row of a skill list from its SkillData: icon and name, then either the rank text of a
 * locked skill, or the level with a raise button and its gold cost. A tap on the button passes
 * through a chain of checks that ends in a toast or an announced event, and the skill itself is
 * not changed here. A tap on the row announces the row's index. The gold listener and the cost
 * label are set up together, and clear() drops both.
 */
#include "game/view/panel/roleinfo/ItemRoleSkill.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/data/SkillData.h"
#include "game/event/MainEvent.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/ItemSkill.h"
#include "game/view/control/Place.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "platform/display/Image.h"
#include "platform/display/Touch.h"
#include "platform/ui/ScrollContainer.h"

using namespace role;

namespace {

constexpr int kLevelText = 30008, kUnlocksText = 20136, kClosedText = 30261, kAtHeroLevelText = 20768,
              kShownAtHeroLevelText = 10033;
constexpr int kSkillFunction = 100;

constexpr Rect kRow { 0, 0, 304, 106 };
constexpr Point kIcon { 7, 7 }, kPlus { 234, 36 }, kPlusReach { 15, 30 };
constexpr Rect kName { 106, 8, 190, 30 }, kLevel { 106, 37, 120, 28 }, kUnlock { 106, 52, 190, 34 };
constexpr Rect kCostPlate { 106, 67, 122, 30 }, kCostIcon { 110, 69, 26, 26 }, kCost { 140, 67, 86, 30 };

// The sign of the entry is ignored: -20 asks for level 20 just as 20 does.
int unlockLevel() { return numberToInt(std::abs(systemConstant("unlock")[kSkillFunction][0].toNumber(0))); }

}

ItemRoleSkill::ItemRoleSkill() = default;
ItemRoleSkill::~ItemRoleSkill() = default;

double ItemRoleSkill::width() const { return kRow.width; }
double ItemRoleSkill::height() const { return kRow.height; }
SkillData& ItemRoleSkill::skill() const { return *data().as<SkillData>(); }
bool ItemRoleSkill::checkSkillLevel() { return userModel().lv >= unlockLevel(); }

void ItemRoleSkill::init()
{
    const auto background = Place::plate(*this, "ui_bg_skill_0001", kRow);
    background->setTouchable(true);
    background->on(TouchEvent::kType, this, &ItemRoleSkill::bg_Touch);
    const auto icon = make<ItemSkill>();
    icon->name = "skill" + std::to_string(index());
    icon->setPosition(kIcon.x, kIcon.y);
    addChild(icon);
    icon->setData(data());
    Place::label(*this, skill().config ? skill().config->name : String(), kName,
        { .size = 22, .color = Config::COLOR_5D2800, .isBold = true });
    // A locked row ends with the rank text. It gets no level, button or gold listener, so m_cost
    // stays null.
    if (skill().isLock) {
        Tools::setGrayFilter(*icon);
        Place::label(*this, skill().getRankName() + msg(kUnlocksText), kUnlock,
            { .size = 20, .color = Config::COLOR_B31806 });
        return;
    }
    Place::label(*this, msg(kLevelText, { skill().getLvShow() }), kLevel,
        { .size = 20, .color = Config::COLOR_BLACK });
    if (checkSkillLevel())
        addPurchase();
}

void ItemRoleSkill::clear()
{
    // The listeners go before the label, because UPDATE_USER_GOLD() uses m_cost without a check.
    m_listeners.clear();
    m_cost = nullptr;
    ItemBase::clear();
}

void ItemRoleSkill::addPurchase()
{
    const auto plus = make<C_Button>("", "ui_bg_add_0000");
    plus->name = "raise" + std::to_string(index());
    plus->setPosition(kPlus.x, kPlus.y);
    addChild(plus);
    plus->addClickRect(plus->width() + kPlusReach.x, plus->height() + kPlusReach.y);
    plus->on("triggered", this, &ItemRoleSkill::enter_Click);
    // At the hero's level the button is only greyed and still takes the tap, so that enter_Click()
    // can give the reason. At the player's getLvMax() it takes no touch at all.
    if (skill().lv >= model<ModelRole>().select->lv) {
        plus->setOverShow(false);
        Tools::setGrayFilter(*plus);
    }
    plus->setTouchable(skill().lv < userModel().getLvMax());
    // A negative cost means that there is no price to show. A cost of 0 is still shown.
    if (skill().getUpCost() < 0)
        return;
    Place::stretched(*this, "ui_bg_bar_2_0000", kCostPlate);
    Place::stretched(*this, Tools::getCostTypeRes("gold"), kCostIcon);
    m_cost = Place::label(*this, std::to_string(skill().getUpCost()), kCost, { .size = 20 });
    // Colours the label at once, since the listener runs only when the gold changes later.
    UPDATE_USER_GOLD({});
    m_listeners.add(MainEvent::UPDATE_USER_GOLD, { this, &ItemRoleSkill::UPDATE_USER_GOLD });
}

void ItemRoleSkill::UPDATE_USER_GOLD(const Value&)
{
    // Having exactly the cost is enough: 500 gold for a cost of 500 stays yellow.
    m_cost->setFontColor(userModel().gold < skill().getUpCost() ? Config::COLOR_RED : Config::COLOR_YELLOW);
}

void ItemRoleSkill::enter_Click(Event&)
{
    const ModelUser& user = userModel();
    const AvatarData& hero = *model<ModelRole>().select;
    // The first check that fails decides the answer, from the general to the particular: function
    // and player level, hero level, gold, skill points, shown level. With no points left the
    // purchase of points is announced instead of the raise. The event counts skills from 0, so a
    // skill with index 1 is sent as 0.
    if (!user.getUnlock(kSkillFunction) || !checkSkillLevel())
        toast(msg(kClosedText, { unlockLevel() }));
    else if (skill().lv >= hero.lv)
        toast(kAtHeroLevelText);
    else if (!user.checkCurrency(skill().getUpCost(), "gold"))
        return;
    else if (user.getSkillPoints() <= 0)
        announce(MainEvent::ROLE_SKILLBUY, Value::record());
    else if (skill().getLvShow() >= hero.lv)
        toast(kShownAtHeroLevelText);
    else
        announce(
            MainEvent::ROLE_SKILLUSE, Value::record({ { "aid", hero.id }, { "index", skill().index - 1 } }));
}

void ItemRoleSkill::bg_Touch(Event& event)
{
    // Only the end of a touch counts, and not one that was broken off or that scrolled the list.
    const auto touch = static_cast<TouchEvent&>(event).touch(*this, TouchPhase::Ended);
    if (touch && !touch->isBrokenOff && !ScrollContainer::isScrollingAround(*this))
        announce(MainEvent::ROLE_SKILLCLICK, index());
}
