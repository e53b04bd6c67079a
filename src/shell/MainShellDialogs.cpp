/*
 * Builds the shell's dialogs from the configured texts and ties each button to the next step.
 * open() does the shared work, and the show_ methods differ in their texts and in what a press
 * leads to. A press runs its action before the dialog closes, so a following dialog is already on
 * the stage when the old one goes. m_progress and m_reinstall are kept because other code must
 * change or close them later.
 */
#include "shell/MainShell.h"

namespace {

constexpr double kLargestFont = 24.0 / 640; // In parts of its width: a line of the progress must fit in.

String withNumber(String text, const String& number)
{
    // Only the first "@0" is filled in, so "@0 MB" with 1.5 becomes "1.5 MB". A text without the
    // mark stays as it is.
    if (const size_t place = text.find("@0"); place != String::npos)
        text.replace(place, 2, number);
    return text;
}

}

Ref<TipUpdatePanel> MainShell::open(std::string_view title, const String& content, std::string_view button,
    Callback<void()> click, double gapY)
{
    // A window 500 pixels wide gives 18.75, cut to 18. The configured size applies where it is
    // smaller.
    const double largest = std::floor(kLargestFont * Application::instance().windowSize().x);
    return TipUpdatePanel::getTipUpdatePanel(nativeStage(),
        { .font = String(ConfigSys::FONT_SYS),
            .size = std::min<double>(ConfigSys::FONTSIZE, largest),
            .title = String(title),
            .content = content,
            .btn = String(button),
            .click = std::move(click),
            .gapY = gapY });
}

void MainShell::show_update()
{
    open(text("updateTitle"), withNumber(text("updateContent"), formateSize(m_totalKb / 1024)), text("btn"),
        { this, &MainShell::checkStartUpdateSpace });
}

void MainShell::show_spaceError()
{
    open(text("updateTitle"), withNumber(text("spaceError"), formateSize(m_totalKb / 1024)), text("btn"),
        { this, &MainShell::show_update });
}

void MainShell::show_updateProgress()
{
    // Without this the earlier dialog would stay on the stage with nothing left to close it, as it
    // has no button.
    if (m_progress)
        m_progress->closeSelf();
    m_progress = open(text("downloadTitle"), formateProgressData(0, 0, 0, 0), "", {}, 30);
}

void MainShell::show_updateEnd()
{
    // A game that already runs has to exit before the new files count. Otherwise the main module
    // is opened now.
    const bool mustRestart = m_isGameStarted;
    open(text("updateTitle"), text(mustRestart ? "downloadEndExit" : "downloadEnd"), text("btn"),
        { this, mustRestart ? &MainShell::exitApp : &MainShell::loadCodeModule });
}

void MainShell::show_updateError()
{
    open(text("netTitle"), text("downloadError"), text("downloadErrorBtn"),
        [] { LoaderNetAssets::getInstance().reLoad(); });
}

void MainShell::show_netError(const Value& texts)
{
    // Each text falls back to the configured one separately. The lambda keeps its own "fun", since
    // the caller's record may be gone by the time of the press.
    open(texts["title"].toText(text("netTitle")), texts["content"].toText(text("netContent")),
        text("downloadErrorBtn"), [fun = texts["fun"]] { fun.call(); });
}

void MainShell::show_updateFull(const String& page)
{
    if (m_reinstall) // Pressing it would open the page unasked.
        m_reinstall->closeSelf();
    TipUpdatePanel::clearQueue(nativeStage());
    m_reinstall = open(text("updateTitle"), text("updateContentFull"), text("btn"),
        { this, [this, page] { openPfDownLoadURL(page); } });
}

void MainShell::openPfDownLoadURL(const String& page)
{
    if (!page.empty())
        Application::instance().openAddress(page); // Web addresses only, and without a shell.
}
