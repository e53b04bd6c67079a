/*
 * Holds what the tabs of the artifact hall have in common: cards of the owned artifacts, a cost
 * line, delayed steps and refusals. A change of tab or card is announced on the bus rather than
 * called directly. clear cuts the listeners first, so that no event reaches a tab that is being
 * taken down.
 */
#include "game/view/panel/godweapon/godPanelClass/GodTab.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/utils/Tools.h"
#include "game/view/panel/godweapon/ModelGodMain.h"
#include "game/view/panel/godweapon/godToolsClass/GodImageContainer.h"
#include "game/view/panel/godweapon/godToolsClass/PanelGodFunc.h"

using namespace GodParts;

namespace {

constexpr int kLineMax = 25;
constexpr double kGap = 6;

}

void GodTab::goTo(int tab) { announce(MainEvent::GOD_CHANGE_TABBAR, Value::record({ { "index", tab } })); }

void GodTab::clear()
{
    m_listeners.clear();
    isBusy = false;
    Component::clear();
}

Ref<GodImageContainer> GodTab::addCards(Container& parent, std::string_view pageEvent)
{
    const ModelGodMain& artifacts = model<ModelGodMain>();
    // The callback keeps pageEvent as a view, so its text must outlive the cards.
    const auto cards = make<GodImageContainer>(artifacts.getOwnGodArr(),
        GodCarousel {
            .callback = [pageEvent](const Value& record) { announce(pageEvent, record); }, .showAvt = true },
        kCardScale);
    parent.addChild(cards);
    // Both lists come from getOwnGodArr, so the page index fits the cards.
    cards->scrollToPageIndex(artifacts.getPageIndexInit());
    return cards;
}

void GodTab::showCost(Container& line, const String& text, const String& paid, int amount)
{
    // Emptied first, so that a new cost replaces the old one.
    line.removeChildren(Disposal::Dispose);
    PlacedLine cost(line, {});
    cost.text(Tools::formatColor(text, Value::list({ kWhite, kGold }), kText.size, kLineMax), kText)
        .gap(kGap);
    cost.iconOf(paid).gap(kGap).text(numberToText(amount), kText).alignRight();
}

void GodTab::after(double seconds, Callback<void()> step)
{
    delayedCall(seconds, std::move(step), { .owner = this });
}

void GodTab::refuse(const String& reason)
{
    m_hall.playMc("a10");
    toast(reason);
}
