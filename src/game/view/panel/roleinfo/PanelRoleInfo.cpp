/*
 * Runs the hero screen: a fixed part with name, level, power, figure and stars, and an area in
 * which one tab panel at a time is built. init() first settles which hero is selected, then builds
 * the fixed part, and only then the tab. ModelRole carries the selection between screen and tabs,
 * so step() changes it there before it announces the events that make the open tab redraw. The
 * remaining methods play the effects for gained power, new levels and a new star.
 */
#include "game/view/panel/roleinfo/PanelRoleInfo.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Numbered.h"
#include "game/utils/Tools.h"
#include "game/view/control/Buttons.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_Number.h"
#include "game/view/control/ItemAvatar.h"
#include "game/view/control/Place.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/bag/ModelBag.h"
#include "game/view/panel/main/bottom/ItemMenu.h"
#include "game/view/panel/roleinfo/CommandRoleInfo.h"
#include "game/view/panel/roleinfo/ModelRole.h"
#include "game/view/panel/roleinfo/RoleStarBar.h"
#include "game/view/panel/roleinfo/ServerRoleInfo.h"
#include "platform/display/Image.h"
#include "platform/display/Touch.h"
#include "platform/text/Markup.h"

using namespace role;

namespace {

const bool isRegistered
    = registerPanel<PanelRoleInfo>("PanelRoleInfo", { .outlivesBattle = true, .isScreenLike = true });

constexpr int kLevelText = 35123, kFirstHintText = 20929;
constexpr int kArtifactFunction = 5, kLevelFunction = 16;

struct Tab {
    std::string_view type; // As ModelRole names it.
    int label;
    const char *panel, *background;
    Point corner;
};
// m_tab indexes this table, and showHint() adds the same index to kFirstHintText, so rows and hint
// texts must keep the same order: tab 2 takes text 20931. The last row has no type and cannot be
// asked for by name.
constexpr Tab kTabs[] {
    { "equip", 20056, "PanelRoleEquip", Config::UI_BM_ROLE1, { 284, 65 } },
    { "detail", 20054, "PanelRoleDetail", Config::UI_BM_ROLE2, { 280, 55 } },
    { "skill", 20055, "PanelRoleSkill", Config::UI_BM_ROLE2, { 288, 60 } },
    { {}, 20190, "PanelRoleLevelUp", Config::UI_BM_ROLE2, { 263, 60 } },
};

constexpr Rect kFrame { 0, 0, 600, 500 };
constexpr Point kCloseShift { 5, 45 }, kLift { 0, -45 };
constexpr Point kPowerLabel { 48, -24 }, kPower { 90, -42 };
constexpr double kCountMs = 500, kGainSeconds = 0.5, kGainRise = 100, kGainGap = 6;
constexpr Point kJob { 44, 32 };
constexpr double kJobScale = 0.8, kJobPlateScale = 0.8;
constexpr Rect kName { 78, 12, 190, 40 }, kLevel { 46, 60, 110, 32 };
constexpr int kLongName = 5, kNameSize = 23, kLongNameSize = 18;
constexpr double kTabY = 474, kTabHeight = 60, kTabGap = 10, kNarrowTab = 130, kWideTab = 155;
constexpr int kTabTextSize = 28;
constexpr Point kFigure { 112, 358 };
constexpr double kFigureScale = 0.8;
constexpr Point kArtifact { 188, 272 }, kArtifactTitle { 44, 42 };
constexpr double kArtifactScale = 0.8;
constexpr Point kStars { 40, 378 };
constexpr double kArrowY = 44, kArrowInset = -30, kArrowScale = 1.4;
constexpr int kHintSeconds = 5, kHintSize = 20, kHintLine = 7;
constexpr double kHintWidth = 190;
constexpr double kMarkDrop = 100, kMarkRise = 100;
constexpr double kGatherHeight = 80, kGatherSeconds = 0.5, kBurstSeconds = 0.8, kNewStarSeconds = 1.5;

ModelRole& heroes() { return model<ModelRole>(); }
AvatarData& hero() { return *heroes().select; }

// The screen also comes back by itself after others, which may have changed the hero or the selection.
bool selectOwnedHero()
{
    ModelRole& all = heroes();
    // Reads the hero anew by its id, which gives null if the player no longer has it.
    if (all.select)
        all.select = userModel().getAvatarById(all.select->id);
    // A list that still contains the hero is kept, with the order in which it was left. Otherwise
    // it is filled afresh, and the first hero is taken only if the selected one is not in the new
    // list either.
    if (!all.select || all.getIndex(all.select->id) < 0) {
        all.initRoleList();
        if (all.list.empty())
            return false;
        if (!all.select || all.getIndex(all.select->id) < 0)
            all.select = all.list.front();
    }
    // Set after the selection is final, because step() counts on from this index.
    all.index = all.getIndex(all.select->id);
    all.dropPreview();
    return true;
}

}

PanelRoleInfo::PanelRoleInfo() = default;
PanelRoleInfo::~PanelRoleInfo() = default;

// Building

void PanelRoleInfo::init()
{
    initPop({ .w = kFrame.width, .h = kFrame.height, .bgType = -1, .closeType = 1 });
    if (!selectOwnedHero()) {
        // Without a hero the panel closes through a delayed call, not in the middle of its own
        // init().
        delayedCall(0, [] { closePanel("PanelRoleInfo"); }, { .owner = this });
        return;
    }
    CommandManager::instance().regsiter<CommandRoleInfo, ServerRoleInfo>(*this);
    _close->setPosition(_close->x() + kCloseShift.x, _close->y() + kCloseShift.y);
    _close->name = "back";
    m_background = Place::stretched(*this, kTabs[kEquipTab].background, kFrame);
    showNode("PanelRoleSkin", "bottom", false, kLift);
    // Taken after selectOwnedHero(), which may have filled the list anew; step() walks through
    // this one.
    m_heroes = heroes().list;

    m_content = Place::group(*this);
    addHeader();
    addTabButtons();
    addFigure();
    addArrows();
    resetClose();

    // The request is emptied as it is read, so it applies to one opening. An empty or unknown name
    // leaves m_tab as it is.
    const String wanted = std::exchange(heroes().type, {});
    if (const auto tab = std::ranges::find(kTabs, wanted, &Tab::type);
        !wanted.empty() && tab != std::end(kTabs))
        m_tab = static_cast<int>(tab - kTabs);
    markTab();
    update();
    updateSkillTag();
    buildTab();
    Tutorial::advanceAny();
}

void PanelRoleInfo::clear()
{
    // Looks the model up and accepts that there may be none.
    if (const auto all = findModel<ModelRole>())
        all->clear(); // Animations that were due.
    PanelBase::clear();
}

void PanelRoleInfo::addHeader()
{
    Place::picture(*this, Config::UI_BG_POWER, kPowerLabel);
    m_power = make<C_Number>(C_Number::NUMBER_2);
    m_power->name = "power";
    m_power->setPosition(kPower.x, kPower.y);
    addChild(m_power);

    Place::picture(*this, Config::UI_BG_ROLETYPEBG, kJob, kJobPlateScale);
    m_job = Place::picture(*this, numbered(Config::UI_BG_ROLETYPE_, hero().getType()), kJob, kJobScale);
    m_job->name = "job";
    m_job->setTouchable(true);
    m_job->on(TouchEvent::kType, this, &PanelRoleInfo::jobTouched);
    m_name = Place::label(*this, "", kName, { .size = kNameSize, .isBold = true });
    m_level = Place::label(
        *this, "", kLevel, { .size = 24, .color = Config::COLOR_GOLD, .isBold = true, .isOutlined = true });
}

void PanelRoleInfo::addTabButtons()
{
    const int count = userModel().getUnlock(kLevelFunction) ? kLevelTab + 1 : kLevelTab;
    const double width = count > kLevelTab ? kNarrowTab : kWideTab;
    // Centres the row; the last gap does not count. Four tabs of 130 take 550 and start at 25,
    // three of 155 take 485 and start at 57.5.
    const double left = (kFrame.width - count * (width + kTabGap) + kTabGap) / 2;
    for (int tab = 0; tab < count; ++tab) {
        const auto button = Place::button(*this, msg(kTabs[tab].label), C_Button::NORMAL1,
            { left + tab * (width + kTabGap), kTabY, width, kTabHeight },
            { this, [this, tab] { showTab(tab); } });
        button->name = std::to_string(tab);
        button->setFontSize(kTabTextSize);
        button->setFontBold(true);
        button->setOverShow(false);
        m_tabButtons.push_back(button);
    }
    m_skillDot = Tools::setTag(m_tabButtons[kSkillTab].get(), false, width - 6, 6);
}

void PanelRoleInfo::addFigure()
{
    // update() compares against this id and changes the figure's skin only for another hero.
    m_figureId = hero().id;
    m_figure = Tools::getWarrior(m_figureId, kFigure.x, kFigure.y);
    m_figure->setScale(kFigureScale);
    m_figure->isRandom = m_figure->isSound = true;
    addChild(m_figure);

    m_artifact = Place::group(*this, kArtifact);
    m_artifact->setScale(kArtifactScale);
    m_artifact->addChild(make<ItemMenu>(ItemMenu::MENU_GOD, kArtifactMenu));
    Place::uiEffect(*m_artifact, Config::EFFECT_GODNAME, kArtifactTitle, looping(kForEver));

    m_stars = make<RoleStarBar>(Callback<void()>(this, &PanelRoleInfo::starBarTapped));
    m_stars->setPosition(kStars.x, kStars.y);
    addChild(m_stars);
    // The level marks have a group of their own, so that clearLvUpTween() can remove them without
    // touching the rest.
    m_levelMarks = Place::group(*this);
}

void PanelRoleInfo::addArrows()
{
    placePagingArrows(*this,
        { .left = kArrowInset, .right = kFrame.width - kArrowInset, .y = kArrowY, .scale = kArrowScale },
        { this, &PanelRoleInfo::step });
}

// What stands outside the tabs

void PanelRoleInfo::update()
{
    m_stars->show(hero());
    const String heroName = hero().getName();
    m_name->setText(heroName);
    // A name of size 5 still gets the large font, one of size 6 the small.
    m_name->setFontSize(Value(heroName).size() <= kLongName ? kNameSize : kLongNameSize);
    m_job->setTexture(Tools::getTexture(numbered(Config::UI_BG_ROLETYPE_, hero().getType())));
    // The exchange stores the new id and hands back the old one for the comparison, so m_figureId
    // is already the new hero's in the next line.
    if (std::exchange(m_figureId, hero().id) != hero().id)
        m_figure->setSkin(m_figureId);
    showHint();
    updatePower();
    updateLv();
    checkGod();
}

void PanelRoleInfo::updateLv() { m_level->setText(msg(kLevelText, { hero().lv })); }

void PanelRoleInfo::updateSkillTag() { m_skillDot->setVisible(heroes().checkSkillTag(hero().id)); }

void PanelRoleInfo::checkGod() { m_artifact->setVisible(userModel().getUnlock(kArtifactFunction)); }

void PanelRoleInfo::updatePower(bool effect)
{
    const int power = hero().power();
    const auto before = effect ? heroes().selectOld : nullptr;
    // Without a request for the effect, or without an old hero, the result is -1 and the number is
    // simply replaced. A real loss takes the same way: 1350 to 1200 gives -150. From 1200 to 1350
    // a "+150" appears and the number counts up. The 64-bit difference cannot overflow.
    const int64_t gained = before ? int64_t { power } - before->power() : -1;
    if (gained == 0)
        return;
    m_power->over();
    if (gained < 0) {
        m_power->setText(power);
        // The next gain will stand 6 to the right of the number. The place is noted while the
        // number is at rest, because its width may change while it counts.
        m_gainX = m_power->x() + m_power->width() + kGainGap;
        return;
    }
    const auto gain = make<C_Number>(C_Number::NUMBER_2);
    gain->setPosition(m_gainX, kPower.y);
    addChild(gain);
    gain->setStaticText("+" + std::to_string(gained), Config::COLOR_A4EC28);
    // If the number already shows the target there is nothing to count, and the gain label rises
    // at once.
    if (m_power->shownText() == std::to_string(power))
        powerCounted(*gain);
    else
        m_power->effect(
            power, kCountMs, { gain.get(), [this, label = gain.get()] { powerCounted(*label); } });
}

void PanelRoleInfo::powerCounted(Node& gain)
{
    m_gainX = m_power->x() + m_power->width() + kGainGap;
    // The label rises by 100 while it fades, then removes and disposes of itself, so no reference
    // to it has to be kept.
    Tween::to(gain, kGainSeconds, { { "y", gain.y() - kGainRise }, { "alpha", 0 } },
        { .onComplete = { &gain, [&gain] { gain.removeFromParent(Disposal::Dispose); } } });
}

void PanelRoleInfo::jobTouched(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*m_job);
    if (!touch || touch->phase == TouchPhase::Hover)
        return;
    // The description lasts as long as the press: the beginning opens it, and the end or a
    // position outside the bounds closes it. Its content and place are put into the model before
    // the panel is shown.
    if (touch->phase == TouchPhase::Began) {
        ModelBag& bag = model<ModelBag>();
        bag.description
            = Value::record({ { "avatar", Value::owning(heroes().select) }, { "id", "avatar_type" } });
        bag.descPoint = touch->global;
        showPanel("PanelDescription");
    } else if (touch->phase == TouchPhase::Ended || !bounds(nullptr).contains(touch->position(*this))) {
        closePanel("PanelDescription");
    }
}

void PanelRoleInfo::starBarTapped()
{
    const String fragment = fragmentOf(hero());
    // Exactly the required number is enough: 50 of 50 asks for the star-up, 49 opens the details
    // of the fragment instead.
    if (userModel().getItemCountById(fragment) >= hero().getAvatarFragmentMax()) {
        command()->viewDispatch("star_up", {});
        return;
    }
    model<ModelBag>().framentId = fragment;
    ViewManager::instance().showPanel("PanelEquipDetail", { .isIgore = String(PANEL_THREE) });
}

// Tabs

void PanelRoleInfo::showTab(int tab)
{
    // A tap on the current tab changes nothing, so its panel keeps its state and is not built
    // again.
    if (std::exchange(m_tab, tab) == tab)
        return;
    markTab();
    showHint();
    // Disposes of the old tab, so the power and the level are read again only after it.
    buildTab();
    updatePower(); // The level-up tab takes its preview along.
    updateLv();
}

void PanelRoleInfo::markTab()
{
    for (int tab = 0; const auto& button : m_tabButtons) {
        const bool isCurrent = tab++ == m_tab;
        button->skinNineSlice(isCurrent ? "ui_bg_roletab_0001" : "ui_bg_roletab_0000");
        button->setFontColor(isCurrent ? Config::COLOR_BLACK : Config::COLOR_B59F94);
    }
}

void PanelRoleInfo::buildTab()
{
    const Tab& tab = kTabs[m_tab];
    m_content->removeChildren(Disposal::Dispose);
    // The background keeps the size of the frame, whatever the size of the new texture.
    m_background->setTexture(Tools::getTexture(tab.background), ImageSize::Kept);
    const auto content = PanelRegistry::instance().create(tab.panel);
    m_content->addChild(content);
    // The corners in kTabs are upper left ones, so the pivot must be at 0 before the position is
    // set.
    content->setPivot(0, 0);
    content->setPosition(tab.corner.x, tab.corner.y);
}

void PanelRoleInfo::showHint()
{
    // No hint is shown during a tutorial.
    if (_guideModel->isGuide())
        return;
    const String hint = Tools::formatColor(
        msg(kFirstHintText + m_tab), Value::list({ Config::COLOR_BLACK }), kHintSize, kHintLine);
    m_figure->showPop(hint, kHintSeconds, "textpop_top", {}, kHintWidth);
}

// Other heroes

void PanelRoleInfo::step(int direction)
{
    ModelRole& all = heroes();
    if (all.isSkinComplete)
        return;
    // Those that wait to be recruited are passed over.
    const int count = static_cast<int>(m_heroes.size());
    int index = all.index;
    Ref<AvatarData> next;
    // Tries each other place at most once and never comes back to the current one, so with a
    // single hero nothing happens. Adding count keeps the remainder from going negative: from 0
    // one step back among 5 is (0 - 1 + 5) % 5 = 4.
    for (int tried = 1; tried < count && !next; ++tried) {
        index = (index + direction + count) % count;
        next = userModel().getAvatarById(m_heroes[static_cast<size_t>(index)]->id);
    }
    if (!next)
        return;
    // The selection changes before update() and the events, as those who redraw read it from the
    // model. The unconfirmed experience and the pending put-on animations belonged to the previous
    // hero and are dropped.
    all.select = next;
    all.index = index;
    all.addExp = 0;
    all.dressId.clear();
    update();
    // The open tab takes up the event it listens for, as PanelRoleEquip does with ROLE_UPDATEEQUIP
    // and PanelRoleDetail with ROLE_UPDATEDETAIL.
    for (const auto event : { MainEvent::ROLE_UPDATEEQUIP, MainEvent::ROLE_UPDATESKIN,
             MainEvent::ROLE_UPDATEDETAIL, MainEvent::ROLE_UPDATESKILL, MainEvent::ROLE_UPDATELEVELUP })
        announce(event);
    updateSkillTag();
    clearLvUpTween();
}

// Effects

void PanelRoleInfo::showLvUpEffect(int num)
{
    // The marks start 100 below the top of the figure: with a figure 200 high that is 358 - 200 +
    // 100 = 258.
    addLevelMarks(*m_levelMarks, num, { kFigure.x, kFigure.y - m_figure->height() + kMarkDrop }, kMarkRise);
}

void PanelRoleInfo::clearLvUpTween() { m_levelMarks->removeChildren(Disposal::Dispose); }

void PanelRoleInfo::effectStarUp(Callback<void()> callback)
{
    const auto after = [this](double seconds, Callback<void()> action) {
        delayedCall(seconds, std::move(action), { .owner = this });
    };
    // A weak reference, because this light loops without end and must be taken away by the next
    // step, but may be gone before that.
    const Weak<Node> gathering = Place::effect(
        *this, Config::EFFECT_ROLESTARUP1, { kFigure.x, kFigure.y - kGatherHeight }, looping(kForEver));
    after(kGatherSeconds, [this, gathering] {
        Tools::clearDisplayObject(gathering.lock());
        Place::effect(*this, Config::EFFECT_ROLESTARUP2, kFigure, looping(kOnce));
    });
    // The gathering light lasts until 0.5 seconds, the burst has until 1.3, then the new star
    // lights up, and the callback runs at 2.8. The hero is read when the star lights up, not when
    // the effect begins.
    after(kGatherSeconds + kBurstSeconds, [this] { m_stars->lightUp(hero()); });
    after(kGatherSeconds + kBurstSeconds + kNewStarSeconds, std::move(callback));
}
