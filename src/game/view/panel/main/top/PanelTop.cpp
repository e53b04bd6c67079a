/*
 * Builds the city's upper bar and keeps its player data and icons up to date. addPlayer has to run
 * before addBook, which takes its place from the portrait and the name plate. The check methods do
 * not touch the icons: they announce a tag by function id. CommandTop is registered at the start
 * of init because it is what answers the UPDATE_MENU_TAG announced at its end.
 */
#include "game/view/panel/main/top/PanelTop.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/TimeManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/ItemHead.h"
#include "game/view/control/PanelTopIcon.h"
#include "game/view/control/Place.h"
#include "game/view/control/Shrink.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/activity/ModelActivity.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/main/bottom/ItemMenu.h"
#include "game/view/panel/main/top/CommandTop.h"
#include "game/view/panel/sign/ModelSign.h"
#include "game/view/panel/task/ModelTask.h"
#include "platform/display/Image.h"
#include "platform/display/Slices.h"

namespace {

// The registration happens as a side effect of initialising this constant, before the panel is
// asked for by name.
const bool isRegistered = registerPanel<PanelTop>("PanelTop");

constexpr Point kHeadAt { 8, 6 }, kCurrenciesAt { 136, 8 }, kLevelAt { 120, 64 };
constexpr double kLevelWidth = 100, kLevelEnd = 30, kNameWidth = 220, kNameEnd = 40, kNameX = 4,
                 kNameOverlap = 15;
constexpr int kLevelSize = 20, kNameSize = 25, kLongNameSize = 20, kLongName = 6;
constexpr double kVipGap = 4;
constexpr double kIconY = 80, kIconStep = 75, kIconMargin = 20, kBookGap = 10;
constexpr std::string_view kTick = "paneltop_time_tick";
constexpr const char* kMeals[] = { "lunch", "supper", "midnight_food" };

Ref<C_TextField> addLabel(Container& parent, const Node& plate, int size)
{
    return Place::label(parent, {}, { plate.x(), plate.y(), plate.width(), plate.height() },
        { .size = size, .align = "center", .isOutlined = true });
}

Value headData()
{
    return Value::record({ { "res", userModel().getLeaderRes() }, { "border", userModel().getBorder() } });
}

}

PanelTop::PanelTop() = default;
PanelTop::~PanelTop() = default;

void PanelTop::init()
{
    CommandManager::instance().regsiter<CommandTop>(*this);
    addPlayer();
    const auto currencies = make<PanelTopIcon>();
    currencies->setPosition(kCurrenciesAt.x, kCurrenciesAt.y);
    addChild(currencies);
    addDailyIcons();
    TimeManager::instance().registerTick(kTick, { this, &PanelTop::tick });
    checkMailIcon();
    checkSignIcon();
    model<ModelGraveOre>().checkTag();
    addBook();
    announce(MainEvent::UPDATE_BAG);
    announce(MainEvent::UPDATE_MENU_TAG); // Also asks for the activities' dot.
}

void PanelTop::clear()
{
    // The tick's callback points to this panel, so it must be gone before the panel is taken down.
    TimeManager::instance().unregister(kTick);
    PanelBase::clear();
}

void PanelTop::addPlayer()
{
    m_head = make<ItemHead>();
    m_head->name = "portrait";
    m_head->setData(headData());
    m_head->setPosition(kHeadAt.x, kHeadAt.y);
    addChild(Tools::getImage(
        Config::UI_BG_HEADSHADOW, kHeadAt.x + m_head->width() / 2, kHeadAt.y + m_head->height() / 2, true));

    // The middle slice is what the two ends leave: 100 - 2 * 30 = 40. For the name plate below it
    // is 220 - 2 * 40 = 140.
    const auto levelPlate = Tools::getThreeSliceImage(
        Config::UI_BG_LEVEL, kLevelEnd, kLevelWidth - 2 * kLevelEnd, kLevelAt.x, kLevelAt.y);
    levelPlate->setWidth(kLevelWidth);
    addChild(levelPlate);
    m_level = addLabel(*this, *levelPlate, kLevelSize);
    // Added after the shadow and the level plate so that the portrait lies over both.
    addChild(m_head);
    on(TouchEvent::kType, this, &PanelTop::headTouched);

    m_namePlate = Tools::getThreeSliceImage(Config::UI_BG_NAME, kNameEnd, kNameWidth - 2 * kNameEnd, kNameX,
        kHeadAt.y + m_head->height() - kNameOverlap);
    m_namePlate->setWidth(kNameWidth);
    // The plate overlaps the foot of the portrait by 15, and taps there must still reach the
    // portrait.
    m_namePlate->setTouchable(false);
    addChild(m_namePlate);
    m_name = addLabel(*this, *m_namePlate, kNameSize);
    // updateName runs while m_vip is still null, which centreName allows for; updateVip then
    // centres the name again with the mark.
    updateLv();
    updateName();
    updateVip();
}

void PanelTop::addDailyIcons()
{
    const Value ids = systemConstant("main_scene")["menu"][2];
    if (!ids.isList())
        return;
    for (const Value& id : ids.items()) {
        // The activities icon is left out once all of them are over. The last argument counts from
        // kSign: 30 gives 0, 31 gives 1, 33 gives 3.
        if (id != kActivities || !model<ModelActivity>().checkIsAllOver())
            m_icons.push_back(
                make<ItemMenu>(ItemMenu::MENU_SIGN, id.toInt(), numberToInt(id.toNumber(0) - kSign)));
    }
    if (_gameModel->checkIsBookdown())
        m_icons.push_back(make<ItemMenu>(ItemMenu::MENU_BOOKDOWN, 0));
    double x = _gameModel->stageWidth - kIconMargin;
    // Icons run from right to left: on a stage 960 wide the first visible one stands at 865, the
    // next at 790. A hidden icon takes no step and leaves no gap, but stays in the list, where
    // getTopMenu can still find it.
    for (const auto& icon : m_icons) {
        icon->setVisible(userModel().getUnlock(icon->data()["id"].toInt()));
        if (icon->visible())
            x -= kIconStep;
        icon->setPosition(x, kIconY);
        addChild(icon);
    }
}

void PanelTop::addBook()
{
    // A positive level shows the book even before it is unlocked; otherwise it has to be unlocked.
    // It is not put in m_icons, so getTopMenu and update do not reach it.
    if (systemConstant("unlock")[kBook][0].toInt() <= 0 && !userModel().getUnlock(kBook))
        return;
    const auto book = make<ItemMenu>(ItemMenu::MENU_BOOK, kBook);
    book->setPosition(m_head->x() + (m_head->width() - book->width()) / 2,
        m_namePlate->y() + m_namePlate->height() + kBookGap);
    addChild(book);
}

void PanelTop::updateName()
{
    // Size and text are set before centreName, which measures the result.
    m_name->setFontSize(Value(userModel().name).size() >= kLongName ? kLongNameSize : kNameSize);
    m_name->setText(userModel().name);
    centreName();
}

void PanelTop::centreName()
{
    // Name and mark are centred as a pair. A mark 36 wide counts as 40 with its gap, which leaves
    // 220 - 40 - 8 = 172 for the name and moves the label 20 to the left. The name must be shrunk
    // before textBounds is read, or the mark would be placed by the old width.
    const double vipWidth = m_vip ? m_vip->width() + kVipGap : 0;
    shrinkTo(*m_name, m_namePlate->width() - vipWidth - 2 * kVipGap);
    m_name->setX(m_namePlate->x() - std::round(vipWidth / 2));
    if (m_vip)
        m_vip->setPosition(m_name->x() + m_name->textBounds().right() + kVipGap,
            m_namePlate->y() + (m_namePlate->height() - m_vip->height()) / 2);
}

void PanelTop::updateLv() { m_level->setText(std::to_string(userModel().lv)); }

void PanelTop::updateHead()
{
    const Value data = headData();
    // The head is set anew only if its picture or border differs.
    if (data["res"] != m_head->data()["res"] || data["border"] != m_head->data()["border"])
        m_head->setData(data);
}

void PanelTop::updateVip()
{
    // The old mark goes first, whatever follows. centreName at the end runs without a mark too, so
    // the name returns to the middle.
    Tools::clearDisplayObject(std::exchange(m_vip, nullptr));
    if (_gameModel->getIsVip() && userModel().vip_Lv > 0)
        m_vip = Tools::getVipIcon(userModel().vip_Lv);
    if (m_vip)
        addChild(m_vip);
    centreName();
}

ItemMenu* PanelTop::getTopMenu(std::string_view id) const
{
    // The pointer is only lent; m_icons keeps the icon.
    const auto place = std::ranges::find(m_icons, id, &ItemMenu::id);
    return place == m_icons.end() ? nullptr : place->get();
}

void PanelTop::update()
{
    // Each icon gets the tag it already has, so the dots stay as they are while setTag runs again.
    for (const auto& icon : m_icons)
        icon->setTag(icon->tag());
}

void PanelTop::checkMailIcon() { announceTag(kMail, userModel().new_Num > 0); }

void PanelTop::checkSignIcon() { announceTag(kSign, model<ModelSign>().checkAllTag()); }

void PanelTop::checkActivityIcon() { announceTag(kActivities, model<ModelActivity>().checkAllTag()); }

void PanelTop::tick(int)
{
    const ModelTask& quests = model<ModelTask>();
    const bool isServed = std::ranges::any_of(
        kMeals, [&quests](const char* meal) { return quests.getEverydayTaskIsComplete(meal); });
    // Only true is announced here, on every tick while a meal is ready. The change back to false
    // is left to checkAllTag.
    if (isServed)
        announceTag(ModelTask::TAG_EVERYDAYTASK, true);
    // Runs on changes only: for false, true, true, false it is called at the second and the fourth
    // tick.
    if (isServed != std::exchange(m_isMealServed, isServed))
        quests.checkAllTag();
    checkActivityIcon();
    model<ModelActivity>().checkChessTag();
}

void PanelTop::headTouched(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*m_head, TouchPhase::Ended);
    // A finger that has slid off the bar before it lifts opens nothing.
    if (touch && !touch->isBrokenOff && bounds(nullptr).contains(touch->position(*this)))
        showPanel("PanelSetting");
}
