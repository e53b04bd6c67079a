/*
 * Builds the corner button with its row and column of icons, and slides them in and out.
 * Everything turns on m_state: showEffect changes it, and the dim, the slides, the button's look,
 * the messages and the dot follow from it. Coordinates count from the top of the bottom strip, so
 * the screen above it has negative y and bottomHeight is the lower edge. CommandBottom, registered
 * in init, opens the features and sets the dots of the entries built here.
 */
#include "game/view/panel/main/bottom/PanelBottom.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/ViewManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/graveore/ModelGraveOre.h"
#include "game/view/panel/main/bottom/CommandBottom.h"
#include "game/view/panel/main/bottom/ItemMenu.h"
#include "platform/display/Quad.h"

namespace {

const bool isRegistered = registerPanel<PanelBottom>("PanelBottom");

constexpr double kDimAlpha = 0.65;
constexpr double kButtonScale = 0.88;
constexpr Point kDotInset { 23, 10 };
constexpr double kRowLeft = 9, kRowGap = 7, kRowHidden = 10;
constexpr double kMargin = 5; // From the screen's edges, and between the column's entries.
constexpr double kUnfoldSeconds = 0.5, kFoldSeconds = 0.3, kStagger = 0.05, kFoldedSeconds = 0.4;
constexpr const char *kFoldedLook = "ui_bg_menu_0000", *kUnfoldedLook = "ui_bg_menu_0001";
constexpr int kFirstOfRow = 10, kFirstOfColumn = 20, kMining = 25, kMiningPicture = 4, kChat = 50;

bool isSwitchedOn(const Value& id) { return systemConstant("unlock")[id][0].toInt() != 0; }

// Pictures are numbered from the first id of their list: 12 in the row gives 12 - 10 = 2.
int pictureOf(const Value& id, int first) { return numberToInt(id.toNumber(0) - first); }

}

PanelBottom::PanelBottom() = default;
PanelBottom::~PanelBottom() = default;

void PanelBottom::init()
{
    // Must come first, since command() is used further down in init and by the chat's button.
    CommandManager::instance().regsiter<CommandBottom>(*this);
    DispatchManager::instance().registerListener(MainEvent::UPDATE_BOTTOM_EX, this, &PanelBottom::unfolded);
    addDim();
    checkChat();
    addMenuButton();
    const Value lists = systemConstant("main_scene")["menu"];
    // The column is stacked upwards from the menu button, and the first fold touches the dim, the
    // button and the entries, so all of them have to exist by now.
    addRow(lists[0]);
    addColumn(lists[1]);
    showEffect(kFold);
    // While this flag is set, showEffect does not tell its state, so it is cleared only after the
    // first fold.
    _gameModel->isBottomFrist = false;
    // Sets the first dots, which needs the entries in place.
    command()->viewDispatch("init", {});
}

void PanelBottom::clear()
{
    DispatchManager::instance().unregisterListener(MainEvent::UPDATE_BOTTOM_EX, this, &PanelBottom::unfolded);
    removeTweensOf(*this);
    BottomMenu::clear();
}

void PanelBottom::addDim()
{
    m_dim = make<Quad>(_gameModel->stageWidth, _gameModel->stageHeight, 0, kDimAlpha);
    // With a stage 640 high and a bottomHeight of 100, the quad runs from -540 to 100 and so
    // covers the stage from top to bottom.
    m_dim->setY(_gameModel->bottomHeight - _gameModel->stageHeight);
    m_dim->setVisible(false);
    m_dim->on(TouchEvent::kType, this, &PanelBottom::dimTouched);
    addChild(m_dim);
}

void PanelBottom::checkChat()
{
    // Called from init and at each new level, so it has to put up with a chat that is still locked
    // and with a button that already exists.
    if (m_chat || !userModel().getUnlock(kChat))
        return;
    m_chat = Tools::getButton("", Config::UI_BG_CHATSMALL);
    m_chat->name = "chat";
    // Centres the button in the area above the strip: with a stage of 640, a strip of 100 and a
    // button 40 high, y is (100 - 640 - 40) / 2 = -290, and its middle is at -270.
    m_chat->setY((_gameModel->bottomHeight - _gameModel->stageHeight - m_chat->height()) / 2);
    m_chat->setVisible(CommandBottom::isChatShown());
    m_chat->on("triggered", { this, [this](Event&) { command()->viewDispatch(std::to_string(kChat), {}); } });
    addChild(m_chat);
}

void PanelBottom::setChatVisible(bool isVisible)
{
    if (m_chat)
        m_chat->setVisible(isVisible);
}

void PanelBottom::addMenuButton()
{
    m_menu = Tools::getButton("", kFoldedLook);
    m_menu->name = "menu";
    m_menu->setScale(kButtonScale);
    m_menu->setPosition(_gameModel->stageWidth - m_menu->width() * kButtonScale - kMargin,
        _gameModel->bottomHeight - m_menu->height() * kButtonScale - kMargin);
    m_menu->on("triggered", this, &PanelBottom::toggle);
    addChild(m_menu);
}

void PanelBottom::addRow(const Value& ids)
{
    // The strip starts at the lower edge of the screen, so folded entries lie just below it, out
    // of sight.
    const auto strip = Place::group(*this, { 0, _gameModel->bottomHeight });
    for (const Value& id : ids.items()) {
        // Inserting at the front turns the order round: the last id of the list stands next to the
        // button and slides first.
        if (isSwitchedOn(id))
            m_row.insert(m_row.begin(),
                make<ItemMenu>(ItemMenu::MENU_BOTTOM, id.toText(), pictureOf(id, kFirstOfRow)));
    }
    // With five ids, two of them switched off, and icons 80 wide, the three entries take slots 4,
    // 3 and 2, at x 357, 270 and 183. The gap is left at the far end.
    int slot = ids.size(); // The row ends at the button, however many are switched off.
    for (const auto& entry : m_row) {
        entry->setPosition(kRowLeft + --slot * (entry->width() + kRowGap), kRowHidden);
        strip->addChild(entry);
    }
}

void PanelBottom::addColumn(const Value& ids)
{
    // Starts at the right edge of the screen, so the folded column lies just outside it.
    const auto strip = Place::group(*this, { _gameModel->stageWidth, 0 });
    double y = m_menu->y();
    for (const Value& id : ids.items()) {
        if (!isSwitchedOn(id))
            continue;
        // Mining has a picture of its own: by the usual rule 25 would give 5, but it uses 4.
        const auto entry = make<ItemMenu>(
            ItemMenu::MENU_SIDE, id.toText(), id == kMining ? kMiningPicture : pictureOf(id, kFirstOfColumn));
        // Each entry goes above the one before. From a button at y 500, icons 80 high stand at 415
        // and 330.
        y -= entry->height() + kMargin;
        entry->setY(y);
        strip->addChild(entry);
        m_column.push_back(entry);
    }
}

// The panel keeps ownership of the entry; callers should use the pointer at once and not store it.
ItemMenu* PanelBottom::getMenu(std::string_view id) const
{
    for (const Entries* entries : { &m_row, &m_column }) {
        for (const auto& entry : *entries) {
            if (entry->id() == id)
                return entry.get();
        }
    }
    return nullptr;
}

void PanelBottom::showEffect(int type, bool isCode)
{
    // Whatever is not kUnfold counts as kFold, so m_state holds one of the two after the first
    // call.
    const int state = type == kUnfold ? kUnfold : kFold;
    if (std::exchange(m_state, state) == state)
        return;
    // The guide and the announcements below run other code, which may let go of the panel. This
    // reference keeps it alive to the end of the method.
    const Ref<Node> self(this);
    m_dim->setVisible(isShow() && ViewManager::instance().checkScene());
    if (isShow())
        _guideModel->nextGuide();
    slideEntries();
    m_menu->setSkin(Tools::getTexture(isShow() ? kUnfoldedLook : kFoldedLook));
    if (isShow())
        announce(MainEvent::UPDATE_BOTTOM_EX);
    if (!_gameModel->isBottomFrist) {
        // Unfolding is told at once, folding only after a delay, and not at all when isCode is
        // set.
        if (isShow())
            tellState();
        else if (!isCode)
            delayedCall(kFoldedSeconds, { this, &PanelBottom::tellState }, { .owner = this });
    }
    model<ModelGraveOre>().checkTag();
    updateEnterTag();
}

void PanelBottom::slideEntries()
{
    const auto slide = [this](ItemMenu& entry, size_t place, const char* axis, double size) {
        // A slide still under way is dropped, so a quick second tap turns the entries round from
        // where they are.
        removeTweensOf(entry);
        Tween::to(entry, isShow() ? kUnfoldSeconds : kFoldSeconds,
            { { axis, isShow() ? -size - kMargin : 0 } },
            { .delay = kStagger * static_cast<double>(place),
                .easing = isShow() ? "easeOutBack" : "easeIn" });
    };
    for (size_t i = 0; i < m_row.size(); ++i)
        slide(*m_row[i], i, "y", m_row[i]->height());
    for (size_t i = 0; i < m_column.size(); ++i)
        slide(*m_column[i], i, "x", m_column[i]->width());
}

void PanelBottom::tellState()
{
    // The state is read when the message goes out. If the menu is unfolded again within the 0.4
    // seconds after a fold, the delayed message says that it is open.
    announce(MainEvent::UPDATE_BOTTOM_CLICK, Value::record({ { "tag", isShow() } }));
}

void PanelBottom::updateEnterTag()
{
    // Worked out only while folded; an open menu keeps the last result, and isTag() reports that
    // one.
    if (!isShow())
        m_isTag = std::ranges::any_of(m_row, &ItemMenu::tag) || std::ranges::any_of(m_column, &ItemMenu::tag);
    const bool isLit = m_isTag && !isShow();
    const Rect button = m_menu->bounds(this);
    Tools::setTag(this, !isLit, button.right() - kDotInset.x, button.y + kDotInset.y);
    if (!isLit) {
        Tools::clearDisplayObject(std::exchange(m_glows, nullptr));
    } else if (!m_glows) {
        m_glows = make<Container>();
        m_glows->setPosition(button.x + button.width / 2, button.y + button.height / 2);
        // At index 0 they lie behind the button.
        addChildAt(m_glows, 0);
        Place::effectFrom(*m_glows, Config::EFFECT_MAINENTER1);
        Place::effectFrom(*m_glows, Config::EFFECT_MAINENTER2);
    }
}

void PanelBottom::toggle(Event&) { showEffect(isShow() ? kFold : kUnfold); }

void PanelBottom::dimTouched(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*m_dim, TouchPhase::Ended);
    // Only a finished touch above the strip folds the menu. With a stage of 640 and a strip of
    // 100, that is a global y below 540.
    if (touch && !touch->isBrokenOff && touch->global.y < _gameModel->stageHeight - _gameModel->bottomHeight)
        showEffect(kFold);
}

// Also hears the panel's own announcement from showEffect.
void PanelBottom::unfolded(const Value&) { _guideModel->menuUnfolded(); }
