/*
 * Opens the book reader over the game, joins its three tabs and takes everything down again. The
 * constructor shows the panel and stops the game's tree, then reaches takeSkin() at once or after
 * loading the library; the tabs and their contents are set up only there. Selecting a tab raises
 * CHANGE, and tabChanged() shows the matching content. The close button, removal from the layer,
 * the end of the game and a missing library all lead to destroy(), which does its work once.
 */
#include "game/view/panel/read/PanelRead.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/CommandManager.h"
#include "game/manager/DispatchManager.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/read/AutoSay.h"
#include "game/view/panel/read/BookContent.h"
#include "game/view/panel/read/Bookmark.h"
#include "game/view/panel/read/Catalog.h"
#include "game/view/panel/read/ReadCommand.h"
#include "platform/app/Application.h"
#include "platform/app/Log.h"
#include "platform/display/Stage.h"
#include "platform/file/Files.h"
#include "platform/file/Library.h"
#include "platform/native/NativeClip.h"

namespace {

constexpr std::string_view kLibrary = "app:/assets/readPanel.lib";
constexpr std::string_view kFrameSymbol = "ui.PanelRead";
constexpr double kWidth = 630, kHeight = 743;

// The frame's symbol stands for the whole library, both before loading and as the test of whether
// loading worked.
bool hasLibrary() { return ResourceLibrary::instance().symbol(kFrameSymbol).isRecord(); }

void stopTree()
{
    if (Stage* const tree = Stage::current())
        tree->stop();
}

}

PanelRead::PanelRead()
    : m_viewOfRecord(make<Component>())
    , m_tabs(make<RadioButtonGroup>())
{
    declareFields();
    // There is no skin yet, but the dimmer already covers the game while the library loads.
    show();
    stopTree();
    // The tree has to be stopped again each time the application comes back, as long as the reader
    // is open.
    m_scope.listen(Application::instance(), Application::kActivated, [](Event&) { stopTree(); });
    // A game that starts again empties the native layer.
    addEventListener("removed", { this, &PanelRead::close });
    DispatchManager::instance().registerListener(MainEvent::EXIT_GAME, this, &PanelRead::gameLeft);

    m_command = CommandManager::instance().regsiter<ReadCommand, ServerBase>(*m_viewOfRecord);
    // The command's handlers and block() go through this pointer, so it is set before anything can
    // be sent.
    m_command->readPanel = this;
    if (hasLibrary())
        takeSkin();
    else
        m_scope.own(Files::loadBytes(kLibrary, { this, &PanelRead::libraryRead }));
}

PanelRead::~PanelRead() = default;

void PanelRead::declareFields()
{
    declare("tab_btn1", tab_btn1);
    declare("tab_btn2", tab_btn2);
    declare("tab_btn3", tab_btn3);
    declare("close_btn", close_btn);
    declare("content_1", content_1);
    declare("content_2", content_2);
    declare("content_3", content_3);
    declare("bg_mc", bg_mc);
    declare("autoSay", autoSay);
}

void PanelRead::libraryRead(std::optional<Bytes>& file)
{
    // A file that could not be read goes on as empty bytes, and the result of the load is ignored:
    // takeSkin() looks for the symbol itself, so all failures end in one place.
    m_scope.own(ResourceLibrary::instance().load(
        file ? std::move(*file) : Bytes(), { this, [this](bool) { takeSkin(); } }));
}

void PanelRead::takeSkin()
{
    if (!hasLibrary()) {
        logLine("read", "the reader's drawings cannot be loaded");
        return destroy();
    }
    setSkin(getRes(kFrameSymbol));
    show();
    // show() has just centred the skin by its measured size. This centres it by the fixed size of
    // the frame instead, so that parts reaching beyond the frame do not shift it.
    getSkin()->setPosition((gameModel().stageWidth - kWidth) / 2, (gameModel().stageHeight - kHeight) / 2);
    // Taken while the background still lies as drawn, since it may be made to fill the screen
    // later.
    m_backgroundMatrix = bg_mc->matrix();
    chapterLabel().stopAt(2);
    ReadPanelTips::init(getRes("ui.tips"));

    content_1->readPanel = content_2->readPanel = content_3->readPanel = this;
    content_1->init();
    content_2->init();
    content_3->init();
    content_2->addEventListener(
        Catalog::COMPLETE, { this, [this](Event&) { content_1->showDefaultContent(); } });
    close_btn->addEventListener(ComponentEvent::TRIGGERED, { this, &PanelRead::close });

    for (const Ref<RadioButton>& tab : { tab_btn1, tab_btn2, tab_btn3 })
        m_tabs->addRadioButton(*tab);
    m_tabs->addEventListener(RadioButtonGroup::CHANGE, { this, &PanelRead::tabChanged });
    // This comes last, when the contents are ready and the listener is in place, so that
    // tabChanged() can set what is visible at the start.
    tab_btn1->setSelected(true);
}

Ref<NativeClip> PanelRead::getRes(std::string_view symbol) const { return NativeClip::make(symbol); }

NativeClip& PanelRead::chapterLabel() const { return *tab_btn1->button()->part<NativeClip>("chapter_label"); }

PanelReadAlert& PanelRead::showAlert(std::string_view symbol)
{
    // Closed alerts are dropped only at the next call. The list holds a reference to each open
    // one, which keeps the returned alert alive for the caller.
    std::erase_if(m_alerts, [](const Ref<PanelReadAlert>& alert) { return alert->destroyed(); });
    return *m_alerts.emplace_back(make<PanelReadAlert>(getRes(symbol)));
}

void PanelRead::openChapter(int index)
{
    content_1->showContent(index);
    tab_btn1->setSelected(true);
}

void PanelRead::tabChanged(Event&)
{
    // Any change of tab, also one to the first, ends both settings before the contents are
    // switched.
    if (ReadSettings& config = content_1->config; config.mode || config.full) {
        config.mode = config.full = false;
        content_1->updateConfig();
    }
    content_1->setVisible(tab_btn1->selected());
    content_2->setVisible(tab_btn2->selected());
    content_3->setVisible(tab_btn3->selected());
}

void PanelRead::destroy()
{
    // Removing the panel raises "removed", whose listener calls destroy() again; the flag ends
    // that second call here.
    if (std::exchange(m_isClosing, true))
        return;
    // Keeps the object alive to the end of this method, even if the layer lets go of the last
    // other reference.
    const Ref<Object> self(this);
    CommandManager::instance().unregister(*m_viewOfRecord);
    m_tabs->destroy();
    // In the background the tree stays stopped until the application is back.
    if (Stage* const tree = Stage::current(); tree && Application::instance().isActive())
        tree->start();
    ReadPanelTips::clear();
    m_scope.cancelAll();
    DispatchManager::instance().unregisterListener(MainEvent::EXIT_GAME, this, &PanelRead::gameLeft);
    // The list is emptied before the alerts are destroyed, so nothing called from there can change
    // it during the loop.
    for (const Ref<PanelReadAlert>& alert : std::exchange(m_alerts, {}))
        alert->destroy();
    if (bg_mc)
        bg_mc->removeFromParent(); // It may be filling the screen.
    ReadPanelBase::destroy();
}
