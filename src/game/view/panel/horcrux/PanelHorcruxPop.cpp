/*
 * Builds the frame that the relic pop-ups share and pages it from one relic to another. A derived
 * init calls initFrame, which gathers the ids of the ring, places the fixed parts and ends with
 * the derived updateView. That method begins with beginView and fills m_view through the helpers
 * for stock, costs and buttons. turn replaces m_row, announces the new id and calls updateView
 * again, so whatever depends on the relic belongs in m_view and is rebuilt from row().
 */
#include "game/view/panel/horcrux/PanelHorcruxPop.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/horcrux/ModelHorcrux.h"
#include "game/view/panel/horcrux/RelicParts.h"

namespace {

constexpr double kStockY = 102, kPictureY = 190, kPictureScale = 1.2;
constexpr Rect kStatsPlate { 26, 260, 528, 178 };
// These count from the bottom.
constexpr double kCostY = -190, kButtonTop = -170, kSideStep = 130;
constexpr Point kButtonSize { 190, 65 };
constexpr Rect kTip { 26, -90, 528, 68 };
constexpr int kTipLineLength = 23;
constexpr uint32_t kTipColor = 0xD0B184;
constexpr double kIconScale = 0.8;

void addAmount(Container& parent, Point middle, const String& text, const String& currency, int size)
{
    // The line is centred last, when both text and icon are in it, so the pair as a whole has its
    // middle at the given point.
    PlacedLine(parent, middle)
        .text(text, { .size = size })
        .gap(5)
        .icon(Tools::getCostTypeRes(currency), kIconScale)
        .centre();
}

}

PanelHorcruxPop::PanelHorcruxPop(const Value& row)
    : m_row(row)
{
}

void PanelHorcruxPop::initFrame(
    double height, const Texts& texts, const std::function<bool(const Value&)>& isPagedTo)
{
    m_noOtherText = texts.noOther;
    // The ring is fixed here and keeps the order of getTitleArr. isPagedTo is not kept, so it may
    // refer to things that live only as long as this call.
    for (const Value& relic : model<ModelHorcrux>().getTitleArr().items())
        if (isPagedTo(relic))
            m_pagingIds.push(relic["id"]);

    initPop({ .title = msg(texts.title), .w = kWidth, .h = height, .bgType = 2, .addTitleWidth = -40 });
    // A negative offset counts from the bottom edge: at a height of 720 the tip begins at 630, at
    // 655 it begins at 565.
    const Rect tip { kTip.x, height + kTip.y, kTip.width, kTip.height };
    for (const Rect& box : { kStatsPlate, tip })
        Place::plate(*this, "ui_bg_0011", box)->setAlpha(0.45);
    Place::label(*this, Tools::formatLineMax(msg(texts.tip), kTipLineLength), tip,
        { .size = 20, .color = kTipColor, .align = "center" });
    // Made after the plates, so its contents are drawn over them, and before updateView, which
    // fills it. The arrows are children of the panel itself and so survive each beginView.
    m_view = Place::group(*this);
    relic::greyArrowsIfAlone(
        relic::addArrows(*this, kPictureY, { this, &PanelHorcruxPop::turn }), m_pagingIds);
    resetClose();
    updateView();
}

void PanelHorcruxPop::turn(int direction)
{
    // The first refusal ends the test, so the player gets one message at most, and nothing has
    // changed yet.
    if (relic::refuseWhileEffecting() || !mayTurn())
        return;
    const Value id = relic::neighbour(m_pagingIds, relicId(), direction);
    if (id.isNone()) {
        toast(m_noOtherText);
        return;
    }
    // The row is replaced before the event and the rebuild, so listeners and updateView both read
    // the new relic through row() and relicId().
    m_row = _gameModel->getHorcrux(id.toText());
    announce(MainEvent::HORCRUX_TURN_PAGE_EVENT, Value::record({ { "id", id } }));
    updateView();
}

void PanelHorcruxPop::beginView()
{
    // This disposes of everything the derived panel put in m_view, so references it keeps to those
    // parts are stale until its updateView makes them anew.
    m_view->removeChildren(Disposal::Dispose);
    Place::picture(*m_view, relic::pictureOf(m_row), { kMiddle, kPictureY }, kPictureScale);
}

String PanelHorcruxPop::statLine(const Value& stat) const
{
    const double value = ModelHorcrux::scaled(m_row["attrs"][stat].toInt(), ModelHorcrux::levelOf(relicId()));
    return relic::statLabel(stat) + "： " + numberToText(value);
}

void PanelHorcruxPop::addStock(Container& parent, const String& text, const String& currency)
{
    addAmount(parent, { kMiddle, kStockY }, text, currency, kTextSize);
}

void PanelHorcruxPop::addCost(Container& parent, Side side, const String& text, const String& currency) const
{
    // Side counts -1, 0 and 1, which puts the middle of the cost at 160, 290 or 420. In a panel
    // 720 high the line lies at 530, just above the buttons that begin at 550.
    addAmount(
        parent, { kMiddle + static_cast<int>(side) * kSideStep, height() + kCostY }, text, currency, 20);
}

Ref<C_Button> PanelHorcruxPop::addButton(Container& parent, Side side, int text, const char* skin,
    const char* name, Callback<void()> onPress) const
{
    // Half the button's width is taken off to get its left edge: the left button covers 65 to 255
    // and the right one 325 to 515.
    const double left = kMiddle + static_cast<int>(side) * kSideStep - kButtonSize.x / 2;
    const auto button = Place::button(parent, msg(text), skin,
        { left, height() + kButtonTop, kButtonSize.x, kButtonSize.y }, std::move(onPress));
    button->name = name;
    return button;
}
