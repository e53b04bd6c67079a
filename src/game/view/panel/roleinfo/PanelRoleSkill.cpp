#include "game/view/panel/roleinfo/PanelRoleSkill.h"

#include "game/data/ModelUser.h"
#include "game/data/SkillData.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/TimeManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/roleinfo/ItemRoleSkill.h"
#include "platform/display/Image.h"

using namespace role;

namespace {

const bool isRegistered = registerPanel<PanelRoleSkill>("PanelRoleSkill");

constexpr int kGoldText = 20677, kBuyText = 20098, kPointsText = 30034, kCountdownText = 30081,
              kNotEmptyText = 10037, kRaisedText = 20194;
constexpr std::string_view kCountdownTick = "panelroleskill_timetick",
                           kCheckTick = "panelroleskill_timetick_check";

constexpr Rect kGoldLabel { 2, 4, 76, 32 }, kGold { 106, 4, 180, 32 }, kGoldIcon { 70, 5, 30, 30 };
constexpr Rect kBuy { 0, 38, 90, 44 }, kPoints { 2, 42, 196, 36 };
constexpr double kPointsBesideBuy = 100;
constexpr Rect kList { -23, 85, 335, 315 };
constexpr double kRaisedX = 200; // From the list's left edge.
constexpr uint32_t kRaisedColor = 0xFFD200;

Value storedPoints() { return userModel().attrs["skill_point_add"]; }
int pointsCap() { return userModel().getVipPointsMax(userModel().vip_Lv); }

// One for each number of the description, which stands between two "@".
std::vector<String> raisedTexts(const SkillData& skill)
{
    std::vector<String> texts;
    for (const String& field : Tools::getStringMsgs(skill.config ? skill.config->desc : String()))
        if (const Value name = systemConstant("skill_const")[field.substr(0, field.find(':'))])
            texts.push_back(msg(name) + msg(kRaisedText));
    return texts;
}

}

PanelRoleSkill::PanelRoleSkill() = default;
PanelRoleSkill::~PanelRoleSkill() = default;

void PanelRoleSkill::init()
{
    initTab();
    Place::label(*this, msg(kGoldText), kGoldLabel, { .size = 22 });
    Place::stretched(*this, Tools::getCostTypeRes("gold"), kGoldIcon);
    m_gold = Place::label(*this, "", kGold, { .size = 22, .color = Config::COLOR_GOLD, .isBold = true });
    m_gold->name = "purse";
    m_buy
        = Place::button(*this, msg(kBuyText), C_Button::NORMAL1, kBuy, { this, &PanelRoleSkill::buy_Click });
    m_points = Place::label(*this, "", kPoints, { .size = 22 });
    updateGold();
    bind({});

    listen(MainEvent::ROLE_SKILLINFO_COMPLETE, { this, &PanelRoleSkill::ROLE_SKILLINFO_COMPLETE });
    listen(MainEvent::ROLE_UPDATESKILL, { this, &PanelRoleSkill::ROLE_UPDATESKILL });
    listen(MainEvent::ROLE_SKILLCLICK, { this, &PanelRoleSkill::ROLE_SKILLCLICK });
    for (const auto event :
        { MainEvent::UPDATE_USER_GOLD, MainEvent::ROLE_UPDATEDETAIL }) // A star costs some.
        listen(event, { this, [this](const Value&) { updateGold(); } });
    TimeManager::instance().registerTick(kCheckTick, { this, &PanelRoleSkill::check_Tick });
}

void PanelRoleSkill::clear()
{
    TimeManager::instance().unregister(kCountdownTick);
    TimeManager::instance().unregister(kCheckTick);
    PanelRoleTab::clear();
}

// The skills

void PanelRoleSkill::bind(const Value& data, bool isBind)
{
    const int selected = data["index"].toInt();
    if (isBind)
        fillList(
            selected, { .scrollToIndex = selected, .autoMove = false, .complete = Tutorial::advanceAny });
    else
        refreshRows(selected);
    if (data["up"] == 1)
        ROLESKILL_LVUP(selected);
    startCountdown();
}

void PanelRoleSkill::fillList(int selected, ListFill fill)
{
    m_skills = hero().getSkills("show_description");
    const Value rows = Value::list();
    for (const auto& skill : m_skills) {
        skill->select = rows.size() == selected;
        rows.push(Value::owning(skill));
    }
    setList(kList.x, kList.y, kList.width, kList.height);
    setTimeList<ItemRoleSkill>(rows, std::move(fill));
}

// After points have come. The list stays where it is, as the next tap goes to the same place, and so does a
// tutorial.
void PanelRoleSkill::bindAgain()
{
    if (_list->collection()->length() == 0) // The rows are on their way, and a tutorial may wait for them.
        return bind({});
    getPageIndex();
    fillList(0, { .keepsPage = true, .autoMove = false });
    startCountdown();
}

void PanelRoleSkill::refreshRows(int selected)
{
    const auto fresh = hero().getSkills();
    for (size_t row = 0; row < std::min(m_skills.size(), fresh.size()); ++row) {
        m_skills[row]->select = static_cast<int>(row) == selected;
        m_skills[row]->lv = fresh[row]->lv;
    }
    for (const auto& row : _list->rows())
        static_cast<ItemRoleSkill&>(*row).initUI();
}

void PanelRoleSkill::ROLESKILL_LVUP(int row)
{
    Tutorial::advanceAny();
    updateGold();
    const ListRow* const shown = _list->rowAt(row);
    if (!shown)
        return;
    const Point place = _list->toGlobal({ kRaisedX, 0 });
    EffectManager::instance().showTexts(raisedTexts(*m_skills[static_cast<size_t>(row)]), place.x,
        shown->toGlobal({ 0, shown->height() / 2 }).y, kRaisedColor, false, nullptr, {}, true);
}

void PanelRoleSkill::ROLE_SKILLINFO_COMPLETE(const Value& data)
{
    if (data.isNone()) // Points were bought.
        bindAgain();
    else
        bind(data, /*isBind*/ false);
}

void PanelRoleSkill::ROLE_UPDATESKILL(const Value&) { bind({}); }

void PanelRoleSkill::ROLE_SKILLCLICK(const Value& data) { bind(Value::record({ { "index", data } }), false); }

// The points

void PanelRoleSkill::startCountdown()
{
    TimeManager::instance().unregister(kCountdownTick);
    const double now = _gameModel->serverTime;
    const double period = systemConstant("skill_point")["add_interval"].toNumber(0) * 60;
    const double passed = (now - storedPoints()["t"].toNumber(now)) / 1000;
    const int points = userModel().getSkillPoints();
    // Points that have come back by themselves are not banked: the stored time goes on counting for them.
    m_secondsLeft = points == storedPoints()["n"].toInt() ? std::max(numberToInt(period - passed), 0) : 0;
    if (points < pointsCap() && m_secondsLeft > 0)
        TimeManager::instance().registerTick(kCountdownTick, { this, &PanelRoleSkill::time_Tick });
    updateCount();
}

void PanelRoleSkill::time_Tick(int)
{
    if (--m_secondsLeft > 0)
        return updateCount();
    // After a pause of the application more than one may have come back.
    const int points
        = std::max(numberToInt(storedPoints()["n"].toNumber(0) + 1), userModel().getSkillPoints());
    userModel().attrs.set(
        "skill_point_add", Value::record({ { "n", points }, { "t", Value::date(_gameModel->serverTime) } }));
    if (points < pointsCap())
        bindAgain();
    else
        startCountdown();
}

void PanelRoleSkill::check_Tick(int) { updateCount(); }

void PanelRoleSkill::updateCount()
{
    const int points = userModel().getSkillPoints();
    m_buy->setVisible(points <= 0);
    m_points->setX(points <= 0 ? kPointsBesideBuy : kPoints.x);
    m_points->setText(points <= 0 ? msg(kCountdownText, { Tools::formatTime(m_secondsLeft) })
                                  : msg(kPointsText, { points, pointsCap() }));
}

void PanelRoleSkill::updateGold() { m_gold->setText(std::to_string(userModel().gold)); }

void PanelRoleSkill::buy_Click()
{
    if (storedPoints()["n"].toInt() <= 0)
        announce(MainEvent::ROLE_SKILLBUY, Value::record());
    else
        showNotice(msg(kNotEmptyText));
}
