/*
 * Shows the rewards that wait in the game model and takes them out of it while the window is
 * built. init() picks a low or a high window by their number, then places the glow, title, button
 * and list by the background's size. placeRewards() sorts the entries and fills the list.
 * confirm() closes the window, announces it and moves the guide on if its step waited for this.
 */
#include "game/view/control/PanelReward.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/SoundManager.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_TextField.h"
#include "game/view/control/Cells.h"
#include "game/view/control/ItemReward.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "platform/ui/ScrollContainer.h"

namespace {

const bool isRegistered = registerPanel<PanelReward>("PanelReward");

constexpr double kWidth = 570, kHeight = 440;
constexpr Rect kPlateGrid { 65, 55, 20, 20 };
constexpr int kColumns = 4;
constexpr double kOneRowHeight = 150, kRowsHeight = 280, kLowPlateHeight = 330;
constexpr double kListX = 25, kListY = 60, kRowY = 10, kGap = 15;
constexpr double kTitleY = 40;
constexpr double kButtonWidth = 135, kButtonMargin = 18;
constexpr int kButtonSize = 23;
constexpr int kTitle = 20104, kConfirm = 20045; // Texts

// Tutorials that wait for this window.
bool isGuideStep(const Guide& guide)
{
    return guide.id == 9 || guide.id == 12 || guide.group == "UNIVERSE" || guide.group == "GODWEAPON2"
        || guide.group == "ACTIVITY";
}

}

void PanelReward::init()
{
    initPop({ .w = kWidth, .h = kHeight, .source = Config::UI_BG_GUIDE1, .rect = kPlateGrid });
    // Hidden so that the player leaves by the button, whose confirm() does the announcing.
    _close->setVisible(false);
    SoundManager::instance().playEffectSound(Config::SOUND_REWARD);
    // Read before placeRewards() empties the list. Four rewards still make one row, five make two.
    const bool isOneRow = _gameModel->rewards.size() <= kColumns;
    // Must precede the button and the list, which are placed by the background's height.
    if (isOneRow)
        _bg->setHeight(kLowPlateHeight);

    const auto glow = make<Container>();
    addChildAt(glow, 0);
    const Value light = EffectManager::instance().getAttrs("reward");
    if (light.isRecord()) {
        light.set("par", glow);
        EffectManager::instance().addEffectOne(light);
    }
    // Centred after the effect is added, because the glow's width depends on what it holds.
    glow->setX((kWidth - glow->width()) / 2);

    const String& given = _gameModel->title;
    const auto title = Tools::getTextField(given.empty() ? msg(kTitle) : given, -1, -1, 25, true);
    title->setPosition(kWidth / 2, kTitleY);
    addChild(title);

    const auto button = Tools::getButton(msg(kConfirm), C_Button::NORMAL1);
    addChild(button);
    button->setFontSize(kButtonSize);
    button->setWidth(kButtonWidth);
    button->setPosition(_bg->x() + (_bg->width() - kButtonWidth) / 2,
        _bg->y() + _bg->height() - button->height() - kButtonMargin);
    button->on("triggered", { this, [this](Event&) { confirm(); } });

    const auto list
        = make<ScrollContainer>(_bg->width() - 2 * kListX, (isOneRow ? kOneRowHeight : kRowsHeight) + kRowY);
    list->setHorizontalPolicy(ScrollPolicy::Off);
    list->setElasticEdges(false);
    list->setPosition(_bg->x() + kListX, _bg->y() + kListY);
    addChild(list);
    placeRewards(*list);
}

void PanelReward::placeRewards(ScrollContainer& list)
{
    std::vector<Value> entries;
    for (const Value& entry : _gameModel->rewards.items()) {
        // Both fields are written before the cells are made: the index gives the order below, and
        // the style makes ItemReward put the name under the icon.
        entry.set("index", Tools::getCostIndex(entry["id"].toText()));
        entry.set("style", ItemReward::kNameBelow);
        entries.push_back(entry);
    }
    // The rewards count as taken once they are shown, not when the button is pressed, so opening
    // the window again does not list them twice.
    _gameModel->rewards = Value::list();
    // Stable, so entries with the same index stay in the order given.
    std::ranges::stable_sort(entries, {}, [](const Value& entry) { return entry["index"].toInt(); });

    const int count = static_cast<int>(entries.size()), columns = std::min(count, kColumns);
    for (int i = 0; i < count; ++i) {
        const auto cell = placeCell<ItemReward>(list, entries[static_cast<size_t>(i)]);
        const double w = cell->width(), h = cell->height();
        // Centres the row. In a list 520 wide, four cells of 100 start at (520 - 400 - 45) / 2 =
        // 37.5 and two at 152.5. More than four keep the start of a full row.
        const double left = (list.width() - columns * w - (columns - 1) * kGap) / 2;
        // The sixth entry, i = 5, lands in column 1 of row 1, one cell height below the first row.
        // A single reward is centred in height as well.
        cell->setPosition(left + i % kColumns * (w + kGap),
            count == 1 ? (list.height() - h) / 2 : kRowY + i / kColumns * h);
    }
}

void PanelReward::clear()
{
    PanelBase::clear();
    Tools::clearChildren(this);
}

void PanelReward::confirm()
{
    // Holds the panel until the end, since closing may drop the last other reference and its
    // members are read afterwards.
    const Ref<Node> self(this);
    ViewManager::instance().closePanel(className());
    announce(MainEvent::CLOSE_REWARD, Value::record());
    announce(MainEvent::ROLE_UPDAELIST);
    _gameModel->clearWait();
    if (_guideModel && _guideModel->guide && isGuideStep(*_guideModel->guide))
        _guideModel->nextGuide();
}
