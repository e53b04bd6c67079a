/*
 * Builds the summon screen and keeps its cards in step with the model. init() registers the
 * command, creates the scroll area and back button, and then asks the command for the list, which
 * comes back through bindList(). After that a tick each second drives the countdowns, and the
 * command calls update() for the card of a finished draw. clear() undoes the registrations and the
 * hidden top bar, which outlive the panel's own children.
 */
#include "game/view/panel/openaward/PanelOpenAward.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/PanelRegistry.h"
#include "game/manager/TimeManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_ScrollContainer.h"
#include "game/view/control/PanelTopIcon.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/layer/guide/ModelGuide.h"
#include "game/view/panel/openaward/CommandOpenAward.h"
#include "game/view/panel/openaward/ItemOpenAward.h"
#include "game/view/panel/openaward/ModelOpenAward.h"
#include "game/view/panel/openaward/ServerOpenAward.h"
#include "game/view/panel/task/ModelTask.h"
#include "platform/display/Quad.h"

namespace {

// Runs at program start, so the panel can be opened by this name.
const bool isRegistered = registerPanel<PanelOpenAward>("PanelOpenAward");

constexpr std::string_view kTick = "openaward_timetick";
constexpr double kVeilAlpha = 0.7;
constexpr double kBarY = 6, kBarGap = 3;
constexpr double kBackY = 10, kLowBackY = 80;
constexpr double kScrollY = 80, kScrollMore = 20;
constexpr double kFirstY = 20, kStep = 310;
constexpr double kFewFirstPart = 100.0 / 960, kFewStep = 345; // For two cards at most.

void hideOtherBar(bool isHidden)
{
    announce(MainEvent::MASK_TOPICON, Value::record({ { "isDelete", isHidden } }));
}

}

PanelOpenAward::PanelOpenAward() = default;
PanelOpenAward::~PanelOpenAward() = default;

void PanelOpenAward::init()
{
    // Must come before showList(), which reaches the list through this command.
    CommandManager::instance().regsiter<CommandOpenAward, ServerOpenAward>(*this);
    _guideModel->nextGuide();
    initPop({ .w = _gameModel->stageWidth, .h = _gameModel->stageHeight, .bgType = -1, .isClose = false });
    // Put at index 0, so the veil lies behind everything else on the panel.
    addChildAt(make<Quad>(width(), height(), 0, kVeilAlpha), 0);

    const auto bar = make<PanelTopIcon>(PanelTopIcon::TOPICON_GOLD_COIN_WAGER, kBarGap);
    bar->setY(kBarY);
    addChild(bar);

    m_scroll = make<C_ScrollContainer>(width(), _gameModel->centerHeight + kScrollMore);
    m_scroll->setY(kScrollY);
    addChild(m_scroll);

    m_back = Place::button(*this, "", Config::UI_BG_BACK, {}, { this, &PanelOpenAward::goBack });
    m_back->name = "back";
    m_back->setPosition(width() - m_back->width(), kBackY);

    // Needs the scroll area and the back button in place, as bindList() adds cards to the one and
    // moves the other.
    showList();
    TimeManager::instance().registerTick(kTick, { this, &PanelOpenAward::tick });
    // After a payment the list is asked for again, and the cards are rebuilt if the number of
    // visible kinds has changed.
    m_listeners.add(MainEvent::PAY_UPDATE, { this, &PanelOpenAward::showList });
    m_listeners.add(MainEvent::UPDATE_VIEW_OPENCLOSE, { this, &PanelOpenAward::viewsChanged });
    hideOtherBar(true);
}

void PanelOpenAward::clear()
{
    PanelBase::clear();
    // Dropped before the tick is unregistered, so a late tick finds no card to touch.
    m_cards.clear();
    TimeManager::instance().unregister(kTick);
    m_listeners.clear();
    if (const auto quests = findModel<ModelTask>())
        quests->checkAllTag();
    hideOtherBar(false);
}

void PanelOpenAward::showList(const Value&) { command()->viewDispatch("show_list", {}); }

// A double tap on the button that closes a window must not buy what lies below it.
void PanelOpenAward::viewsChanged(const Value& data)
{
    const String closed = data["cl"].toText();
    if (closed.empty() || traitsOf(closed).hasNoMask) // Opened, or a tooltip, which covers nothing.
        return;
    for (const auto& card : m_cards)
        card->restOffers();
}

void PanelOpenAward::bindList(const Value& list)
{
    const int count = list.size();
    // New values in a row do not reach a card this way; update() is there for that.
    if (count == std::ssize(m_cards))
        return;
    for (const auto& card : std::exchange(m_cards, {}))
        Tools::clearDisplayObject(card);
    m_back->setY(count == 2 ? kLowBackY : kBackY);

    // Outside the tutorial the second and third kinds change places: slots 0, 1, 2, 3 show entries
    // 0, 2, 1, 3. A slot is therefore no index into the list, and slotOf() has to search by kind.
    const bool isSwapped = count > 2 && !_guideModel->isGuide();
    for (int slot = 0; slot < count; ++slot) {
        const auto card = make<ItemOpenAward>();
        m_scroll->addChild(card);
        card->setData(list[isSwapped && (slot == 1 || slot == 2) ? 3 - slot : slot]);
        // On a width of 640 a card of 570 gets x = 35 + 45 = 80. Its picture starts 45 further
        // left, at 35, and so is centred. Three or more cards start at y = 20, 330, 640; two on a
        // height of 960 start at 100 and 445.
        card->setPosition((width() - card->width()) / 2 + ItemOpenAward::kOverhang,
            count > 2 ? kFirstY + kStep * slot : kFewFirstPart * height() + kFewStep * slot);
        m_cards.push_back(card);
    }
}

int PanelOpenAward::slotOf(const String& kind) const
{
    const auto found = std::ranges::find(m_cards, kind, [](const auto& card) { return card->kind(); });
    return found == m_cards.end() ? -1 : static_cast<int>(found - m_cards.begin());
}

void PanelOpenAward::update(int slot, const Value& record)
{
    // Also catches the -1 that slotOf() gives for a kind without a card.
    if (slot < 0 || slot >= std::ssize(m_cards))
        return;
    ItemOpenAward& card = *m_cards[static_cast<size_t>(slot)];
    // The model writes into the rows in place, so the same record can hold new values and the card
    // has to be rebuilt from it.
    if (card.data().isSame(record))
        card.initUI();
    else
        card.setData(record);
}

void PanelOpenAward::show_award() { showPanel("panelGetReward"); }

void PanelOpenAward::tick(int)
{
    // Cards that are already free or have no offer of ten ignore the call.
    for (const auto& card : m_cards)
        card->timerBegin();
}

void PanelOpenAward::goBack()
{
    closePanel(className());
    model<ModelGuide>().nextGuide();
}
