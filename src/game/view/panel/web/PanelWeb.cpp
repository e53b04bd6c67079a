/*
 * Shows a web page in a pop-up whose title, frame and controls depend on the kind of page, which
 * is read from the address in the model. init settles the kind first, because the frame, the
 * notice lines and the space left for the page all follow from it. An agreement not yet accepted
 * hides the confirm button until the box is ticked. Confirming closes the panel, stores the
 * acceptance where there was one to give, and announces the end.
 */
#include "game/view/panel/web/PanelWeb.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_CheckBox.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/control/C_NativeWebView.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Application.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/display/Slices.h"

namespace {

const bool isRegistered = registerPanel<PanelWeb>("PanelWeb", { .regainsMask = true });

constexpr int kNoticeTitle = 20785, kAgreementTitle = 20231, kRulesTitle = 20699;
constexpr int kConfirmText = 20045, kAcceptText = 20328;

constexpr double kWidth = 600, kTallest = 900, kMargin = 40; // Of the stage, above and below.
constexpr Rect kGuideGrid { 52, 31, 50, 97 };
constexpr double kPageLeft = 32, kPageTop = 84;
constexpr double kControlsHeight = 100, kTickHeight = 45;
constexpr double kNoticeHeight = 86, kNoticeLine = 36;
constexpr Point kConfirmSize { 180, 66 };
constexpr uint32_t kInk = 0x5D2800;

const String kNoticeTexts[] = { "notice99000", "notice99001" };
constexpr int kNoticeColors[] = { 99010, 99016 }; // The first of four.

}

PanelWeb::PanelWeb() = default;
PanelWeb::~PanelWeb() = default;

PanelWeb::Page PanelWeb::pageOf(const String& address)
{
    // The order decides: an address with both words counts as a notice, and one with neither as
    // rules.
    if (address.find("notice") != String::npos)
        return Page::Notice;
    return address.find("agreement") != String::npos ? Page::Agreement : Page::Rules;
}

void PanelWeb::init()
{
    m_page = pageOf(_gameModel->webView);
    addFrame();
    double top = kPageTop;
    if (m_page == Page::Notice) {
        addNoticeLines();
        top += kNoticeHeight;
    }
    const bool isAccepted = m_page != Page::Agreement || _gameModel->getAgreement() == "agree";
    addControls(isAccepted);
    // The page gets what the controls leave. In a panel 880 high, an agreement still to be
    // accepted reaches from 84 to 880 - 100 - 45 = 735; once accepted, to 780.
    addPage(top, height() - kControlsHeight - (m_page == Page::Agreement && !isAccepted ? kTickHeight : 0));
}

void PanelWeb::addFrame()
{
    // The height follows the stage up to a limit: a stage of 960 gives 960 - 80 = 880, one of 1136
    // gives 900. Rules keep the default frame, the other two pages replace it.
    PopFrame frame { .title = msg(m_page == Page::Notice ? kNoticeTitle
                             : m_page == Page::Agreement ? kAgreementTitle
                                                         : kRulesTitle),
        .w = kWidth,
        .h = std::min(kTallest, _gameModel->stageHeight - 2 * kMargin),
        .isClose = false };
    if (m_page != Page::Rules) {
        frame.source = Config::UI_BG_GUIDE_POP;
        frame.rect = kGuideGrid;
    }
    initPop(frame);
}

void PanelWeb::addNoticeLines()
{
    const double w = kWidth - 2 * kPageLeft;
    const auto plate = Tools::getNineSliceImage("ui_bg_0002", Tools::kDefaultGrid, kPageLeft, kPageTop);
    plate->setWidth(w);
    plate->setHeight(kNoticeHeight - 6);
    addChild(plate);
    double y = kPageTop + 4;
    // Each line takes four colours with consecutive numbers, 99010 to 99013 for the first and
    // 99016 to 99019 for the second. A missing or unusable entry falls back to white.
    for (size_t line = 0; line < std::size(kNoticeTexts); ++line, y += kNoticeLine) {
        const Value colors = Value::list();
        for (int i = 0; i < 4; ++i)
            colors.push(_gameModel->cfg_Client["notice" + std::to_string(kNoticeColors[line] + i)].toNumber(
                0xFFFFFF));
        const String text = _gameModel->cfg_Client[kNoticeTexts[line]].toText();
        const auto label = make<C_HtmlText>(Tools::formatColor(text, colors, 25, 100), w, kNoticeLine, 25,
            0xFFFFFF, "center", "center", true);
        label->setPosition(kPageLeft, y);
        label->on("textLink", this, &PanelWeb::linkTapped);
        addChild(label);
    }
}

void PanelWeb::addControls(bool isAccepted)
{
    m_confirm = Tools::getButton(msg(kConfirmText), C_Button::NORMAL1);
    m_confirm->setWidth(kConfirmSize.x);
    m_confirm->setHeight(kConfirmSize.y);
    // Centred in the bottom strip and raised by 4: the button's top lies 83 + 4 = 87 above the
    // panel's lower edge.
    m_confirm->setPosition(
        (width() - kConfirmSize.x) / 2, height() - (kControlsHeight + kConfirmSize.y) / 2 - 4);
    m_confirm->setVisible(isAccepted);
    m_confirm->on("triggered", this, &PanelWeb::confirmed);
    addChild(m_confirm);
    // Without a tick box m_tick stays null. Only the box's own event leads to ticked, so nothing
    // there has to check it.
    if (isAccepted)
        return;
    m_tick = Tools::getCheckBox(msg(kAcceptText));
    m_tick->setFontColor(kInk);
    m_tick->on("triggered", this, &PanelWeb::ticked);
    addChild(m_tick);
    m_tick->setPosition((width() - m_tick->width()) / 2, height() - kControlsHeight - kTickHeight + 8);
}

void PanelWeb::addPage(double top, double bottom)
{
    // The view is not added as a child here; its rectangle is the panel's own area shifted by the
    // panel's origin. The callback takes "web" off the wait list.
    const Point origin = getOriginPoint();
    m_view = make<C_NativeWebView>(_gameModel->webView,
        Rect { origin.x + kPageLeft, origin.y + top, kWidth - 2 * kPageLeft, bottom - top },
        Callback<void()> { this, [game = _gameModel] { game->deleteWait("web"); } });
}

void PanelWeb::clear()
{
    // The member is emptied before the view is cleared, so a call that comes back here meanwhile,
    // or a second clear, finds nothing left to do.
    if (const auto view = std::exchange(m_view, nullptr))
        view->clear();
    PanelBase::clear();
}

void PanelWeb::ticked(Event&) { m_confirm->setVisible(m_tick->isSelect()); }

void PanelWeb::linkTapped(Event& event) { Application::instance().openAddress(event.data.toText()); }

void PanelWeb::confirmed(Event&)
{
    // Closing may drop the last other reference, yet m_page and the model are still needed below.
    // The acceptance is stored before the event, so that its listeners already find it.
    const Ref<PanelWeb> self(this);
    closePanel("PanelWeb");
    if (m_page == Page::Agreement)
        _gameModel->setAgreemengt("agree");
    announce(MainEvent::SHOW_WEB_CLOSE);
}
