/*
 * Offers the two ways to begin a run and announces the one chosen. init reads the floor that can
 * be jumped to and its price, and builds both buttons from them. Either choice ends in choose,
 * which closes the pop-up and sends an event that CommandHell turns into opening the scene.
 */
#include "game/view/panel/hell/PanelHellClean.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Tools.h"
#include "game/view/control/Place.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/hell/ModelHellScene.h"

namespace {

const bool isRegistered = registerPanel<PanelHellClean>("PanelHellClean");

constexpr int kTitleText = 21018, kWalkText = 21019, kJumpText = 21020, kPriceText = 21021, kNoteText = 21022;

constexpr int kNoteLineMax = 17;
constexpr double kRaised = 80, kJumpTextShift = -55, kIconGap = 4;
constexpr Point kPrice { 288, 207 };

}

void PanelHellClean::init()
{
    const int floor = ModelHellScene::jumpFloor();
    // Kept in a member so that the price checked on the tap is the one shown.
    m_price = _gameModel->cfg_Hell["stage"][floor]["jump_coin"].toInt();
    initChoice(kTitleText, kNoteText, kNoteLineMax);
    setY(y() - kRaised);

    addChoice(Row::Upper, msg(kWalkText, { floor }), { this, [this] { choose(MainEvent::HELL_CLEAN_GO); } })
        ->name
        = "hell_walk";
    const auto paid = addChoice(Row::Lower,
        Tools::formatColor(msg(kJumpText, { floor }), Value::list({ 0xFFFFFF, 0xF8C611 })),
        { this, &PanelHellClean::jump });
    paid->name = "hell_jump";
    // Moves the label left to leave room for the coin and price placed on the same button.
    paid->textOffset(kJumpTextShift, 0);
    PlacedLine(*this, kPrice).iconOf("coin").gap(kIconGap).text(msg(kPriceText, { m_price }));
}

void PanelHellClean::jump()
{
    // When the check fails nothing is announced and the pop-up stays open, so walking in can still
    // be chosen.
    if (userModel().checkCurrency(m_price, "coin"))
        choose(MainEvent::HELL_CLEAN_COST);
}

void PanelHellClean::choose(std::string_view event)
{
    closePanel(className());
    announce(event, Value::record());
}
