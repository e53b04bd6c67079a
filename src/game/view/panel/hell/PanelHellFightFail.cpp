/*
 * Asks after a lost battle whether to leave the tower. Leaving closes this pop-up and then the
 * scene beneath it, while staying closes just the pop-up.
 */
#include "game/view/panel/hell/PanelHellFightFail.h"

#include "game/base/Shorthand.h"
#include "game/manager/PanelRegistry.h"
#include "game/view/control/C_Button.h"

namespace {

constexpr const char* kName = "PanelHellFightFail";
const bool isRegistered = registerPanel<PanelHellFightFail>(kName);

constexpr int kTitleText = 21024, kStayText = 21025, kLeaveText = 21026, kNoteText = 21027;
constexpr int kNoteLineMax = 20;

}

void PanelHellFightFail::init()
{
    initChoice(kTitleText, kNoteText, kNoteLineMax);
    // The callbacks capture nothing and close by name, so they do not depend on this panel while
    // it goes away.
    addChoice(Row::Upper, msg(kLeaveText), [] {
        closePanel(kName);
        closePanel("PanelHellScene");
    });
    addChoice(Row::Lower, msg(kStayText), [] { closePanel(kName); });
}
