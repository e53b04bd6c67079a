/*
 * Runs a WebKitGTK page, and the windows it opens, inside the canvas's offscreen window. The
 * game's messages enter through handle() and go to the canvas, the input, the prompt or a web
 * view; WebKit's signals come back through the static callbacks, which report address, completion
 * and failure over the channel. Script dialogs and option lists are shown in a prompt laid over
 * the page, and while it is open the page gets no input. The first of m_views is the page itself,
 * the last is the one on top.
 */
#include "platform/native/web/helper/PageHost.h"

#include <algorithm>
#include <cstring>
#include <filesystem>
#include <memory>
#include <unistd.h>

namespace {

// The page itself counts, so it can have seven further windows open at once.
constexpr std::size_t kMaxWindows = 8;
constexpr const char* kOk = "确定";
constexpr const char* kCancel = "取消";

// A dragged link or picture would leave the page's picture and hold the desktop's own pointer.
constexpr const char* kNoDragging = "addEventListener('dragstart', event => event.preventDefault(), true);";

// TRUE tells WebKit that the signal has been dealt with, so its own menu, dialog or notification
// does not appear.
gboolean refuse() { return TRUE; }

void cancelDownload(WebKitWebContext*, WebKitDownload* download) { webkit_download_cancel(download); }

// The request is answered at once rather than just dropped, so the page learns that no file was
// chosen.
gboolean cancelFileChoice(WebKitWebView*, WebKitFileChooserRequest* request)
{
    webkit_file_chooser_request_cancel(request);
    return TRUE;
}

gboolean cancelLogin(WebKitWebView*, WebKitAuthenticationRequest* request)
{
    webkit_authentication_request_cancel(request);
    return TRUE;
}

gboolean denyPermission(WebKitWebView*, WebKitPermissionRequest* request)
{
    webkit_permission_request_deny(request);
    return TRUE;
}

// Hints would open as windows on the player's desktop.
gboolean hideHint(GtkWidget* view)
{
    // Stopping the emission here keeps the view's own handler, which runs after connected ones,
    // from supplying a text.
    g_signal_stop_emission_by_name(view, "query-tooltip");
    return FALSE;
}

// Some systems forbid it, and the engine would then not start at all.
bool canSandbox()
{
    // A trial run: bwrap sets up its namespaces and mounts, then runs "true". An exit status of
    // zero shows that this system permits it.
    const char* arguments[] = { "bwrap", "--die-with-parent", "--unshare-pid", "--unshare-uts", "--ro-bind",
        "/", "/", "--proc", "/proc", "--dev", "/dev", "true", nullptr };
    gint status = -1;
    // A missing bwrap makes the spawn itself fail, which also counts as no. The call blocks until
    // the trial has ended.
    return g_spawn_sync(nullptr, const_cast<char**>(arguments), nullptr,
               GSpawnFlags(G_SPAWN_SEARCH_PATH | G_SPAWN_STDOUT_TO_DEV_NULL | G_SPAWN_STDERR_TO_DEV_NULL),
               nullptr, nullptr, nullptr, nullptr, &status, nullptr)
        && g_spawn_check_wait_status(status, nullptr);
}

// The sandbox notes each process in a folder that it would clear at an orderly end, and ours are always
// killed. Once the process runs, nobody reads the note.
void clearSandboxNotes()
{
    // The closing dash matters: without it process 12 would also match the folders of process 123.
    const std::string ours = "webkit-" + std::to_string(::getpid()) + '-';
    std::error_code error;
    // If the folder does not exist, the iterator starts at its end and nothing happens.
    for (std::filesystem::directory_iterator each(
             std::filesystem::path(g_get_user_runtime_dir()) / ".flatpak", error);
         !error && each != std::filesystem::directory_iterator(); each.increment(error)) {
        // Kept apart from the loop's own error, so that one entry that cannot be removed does not
        // stop the others from being cleared.
        std::error_code ignored;
        if (each->path().filename().string().starts_with(ours))
            std::filesystem::remove_all(each->path(), ignored);
    }
}

// Connected for each view, so losing the web process behind an opened window ends the whole host
// too. _exit() skips destructors and exit handlers, which is why the notes are cleared by hand
// before it.
void endWithPage()
{
    clearSandboxNotes();
    ::_exit(1); // The game notices, and ends what is left of this group.
}

// Frames and new windows may also hold documents that the page itself writes.
bool isWrittenByPage(std::string_view address)
{
    // These are prefixes: "blob:http" covers blobs of both http and https pages, and "about:blank"
    // also matches with a fragment behind it.
    for (const std::string_view start : { "about:blank", "about:srcdoc", "data:", "blob:http" }) {
        if (address.starts_with(start))
            return true;
    }
    return address.empty();
}

// Only the first ten letters are compared, without regard to case, so "Attachment; filename=a.zip"
// counts. A response without HTTP headers is no attachment.
bool isAttachment(WebKitURIResponse* response)
{
    SoupMessageHeaders* headers = webkit_uri_response_get_http_headers(response);
    const char* disposition
        = headers ? soup_message_headers_get_one(headers, "Content-Disposition") : nullptr;
    return disposition && g_ascii_strncasecmp(disposition, "attachment", std::strlen("attachment")) == 0;
}

}

PageHost::PageHost(WebChannel& channel)
    : m_channel(channel)
    , m_canvas(channel)
    , m_overlay(gtk_overlay_new())
    , m_stack(gtk_stack_new())
    , m_prompt(GTK_OVERLAY(m_overlay))
    , m_input(m_canvas.window())
    , m_context(webkit_web_context_new_ephemeral()) // Cookies and storage die with this process.
    , m_settings(webkit_settings_new())
    , m_content(webkit_user_content_manager_new())
{
    webkit_website_data_manager_set_tls_errors_policy(
        webkit_web_context_get_website_data_manager(m_context), WEBKIT_TLS_ERRORS_POLICY_FAIL);
    // This has to be settled before the first view is created, as WebKit does not allow the
    // sandbox to be switched once a web process has started.
    webkit_web_context_set_sandbox_enabled(m_context, canSandbox());
    const char* const languages[] = { "zh-CN", "en", nullptr };
    webkit_web_context_set_preferred_languages(m_context, languages);
    g_signal_connect(m_context, "download-started", G_CALLBACK(cancelDownload), nullptr);

    webkit_settings_set_hardware_acceleration_policy(m_settings, WEBKIT_HARDWARE_ACCELERATION_POLICY_NEVER);
    webkit_settings_set_enable_fullscreen(m_settings, FALSE);
    webkit_settings_set_enable_media_stream(m_settings, FALSE);

    // The script has a world of its own, so the page's scripts do not see its globals. It listens
    // in the capture phase from the start of each document, frames included.
    WebKitUserScript* noDragging
        = webkit_user_script_new_for_world(kNoDragging, WEBKIT_USER_CONTENT_INJECT_ALL_FRAMES,
            WEBKIT_USER_SCRIPT_INJECT_AT_DOCUMENT_START, "lanternward", nullptr, nullptr);
    webkit_user_content_manager_add_script(m_content, noDragging);
    webkit_user_script_unref(noDragging);

    gtk_container_add(GTK_CONTAINER(m_overlay), m_stack);
    gtk_container_add(GTK_CONTAINER(m_canvas.window()), m_overlay);
    addView(nullptr);
    // Showing the window realizes the view inside it. showTop() relies on that, since
    // PageInput::setPage() takes the view's GdkWindow.
    gtk_widget_show_all(m_canvas.window());
    showTop();
}

// A view with an opener is created as related to it, which WebKit demands of a view returned from
// "create"; it takes its context from the opener. The new view becomes the last of m_views, but it
// is on show only after showTop().
WebKitWebView* PageHost::addView(WebKitWebView* opener)
{
    auto* view
        = WEBKIT_WEB_VIEW(opener ? g_object_new(WEBKIT_TYPE_WEB_VIEW, "related-view", opener, "settings",
                              m_settings, "user-content-manager", m_content, nullptr)
                                 : g_object_new(WEBKIT_TYPE_WEB_VIEW, "web-context", m_context, "settings",
                                     m_settings, "user-content-manager", m_content, nullptr));

    const auto connect
        = [&](const char* signal, GCallback callback) { g_signal_connect(view, signal, callback, this); };
    connect("decide-policy", G_CALLBACK(decidePolicy));
    connect("create", G_CALLBACK(windowWanted));
    connect("close", G_CALLBACK(windowClosed));
    connect("notify::uri", G_CALLBACK(addressChanged));
    connect("load-changed", G_CALLBACK(loadChanged));
    connect("load-failed", G_CALLBACK(loadFailed));
    connect("load-failed-with-tls-errors", G_CALLBACK(certificateRefused));
    connect("script-dialog", G_CALLBACK(scriptAsks));
    connect("show-option-menu", G_CALLBACK(listOpens));
    connect("web-process-terminated", G_CALLBACK(endWithPage));
    connect("query-tooltip", G_CALLBACK(hideHint));
    connect("run-file-chooser", G_CALLBACK(cancelFileChoice));
    connect("authenticate", G_CALLBACK(cancelLogin));
    connect("permission-request", G_CALLBACK(denyPermission));
    for (const char* signal : { "context-menu", "print", "run-color-chooser", "show-notification" })
        connect(signal, G_CALLBACK(refuse));

    m_views.push_back(view);
    gtk_container_add(GTK_CONTAINER(m_stack), GTK_WIDGET(view));
    gtk_widget_show(GTK_WIDGET(view));
    // setScale() reaches only views that exist at the time, so a later one picks up the present
    // zoom here.
    webkit_web_view_set_zoom_level(view, m_scale);
    return view;
}

// Focus and pointer input move along with the picture, so this must follow each change of the last
// view.
void PageHost::showTop()
{
    GtkWidget* top = GTK_WIDGET(m_views.back());
    gtk_stack_set_visible_child(GTK_STACK(m_stack), top);
    m_input.setPage(top);
}

void PageHost::handle(const WebMessage& message, WebDescriptor attached)
{
    const auto& numbers = message.numbers;
    const double x = numbers[0], y = numbers[1];
    switch (message.kind) {
    case WebMessageKind::Open:
        // Noted before loading, so that addressChanged() does not report to the game the very
        // address it asked for.
        m_address = message.text;
        if (isWebAddress(m_address))
            webkit_web_view_load_uri(m_views.front(), m_address.c_str());
        return;
    case WebMessageKind::Resize:
        // The scale arrives in thousandths: 1500 is a zoom of 1.5.
        setScale(numbers[3] / 1000.0);
        return m_canvas.resize(numbers[0], numbers[1], numbers[2], std::move(attached));
    case WebMessageKind::Taken:
        return m_canvas.taken();
    case WebMessageKind::Ping:
        return answerPing();
    case WebMessageKind::Press:
        // While a prompt is open, presses, moves, keys and text are dropped; releases and
        // scrolling go to the prompt instead.
        return m_prompt.isOpen() ? void() : m_input.press(x, y);
    case WebMessageKind::Move:
        return m_prompt.isOpen() ? void() : m_input.move(x, y);
    case WebMessageKind::Release:
        return m_prompt.isOpen() ? m_prompt.release(x, y) : m_input.release(x, y);
    case WebMessageKind::Scroll:
        // Scroll amounts arrive in hundredths, so 150 is 1.5. The prompt uses the vertical one
        // only.
        return m_prompt.isOpen() ? m_prompt.scroll(numbers[3] / 100.0)
                                 : m_input.scroll(x, y, numbers[2] / 100.0, numbers[3] / 100.0);
    case WebMessageKind::Key:
        return m_prompt.isOpen() ? void() : m_input.key(guint(numbers[0]), numbers[1], numbers[2]);
    case WebMessageKind::Text:
        return m_prompt.isOpen() ? void() : type(message.text);
    default:
        return;
    }
}

void PageHost::setScale(double scale)
{
    // A scale of 0 ends up as 0.25 and one of 20 as 8.
    m_scale = std::clamp(scale, 0.25, 8.0);
    m_prompt.setScale(m_scale);
    for (WebKitWebView* view : m_views)
        webkit_web_view_set_zoom_level(view, m_scale);
}

// The script runs in the page's own process: a page stuck in a loop does not answer.
void PageHost::answerPing()
{
    if (m_isScriptAsking)
        return m_channel.send({ WebMessageKind::Pong }); // The page rightly stands still.
    const auto answered = [](GObject*, GAsyncResult*, gpointer host) {
        static_cast<PageHost*>(host)->m_channel.send({ WebMessageKind::Pong });
    };
    // Only the arrival of an answer counts, so the callback does not look at the result. The top
    // view is the one asked.
    webkit_web_view_evaluate_javascript(
        m_views.back(), "0", -1, "lanternward", nullptr, nullptr, answered, this);
}

void PageHost::type(const std::string& text)
{
    // The check also fails on a zero byte inside the text, at which c_str() would otherwise cut it
    // short. Text that fails is dropped whole.
    if (g_utf8_validate_len(text.data(), text.size(), nullptr))
        webkit_web_view_execute_editing_command_with_argument(m_views.back(), "InsertText", text.c_str());
}

gboolean PageHost::decidePolicy(
    WebKitWebView*, WebKitPolicyDecision* decision, WebKitPolicyDecisionType type, PageHost*)
{
    bool isAllowed = false;
    // A response is shown only if WebKit can display its type and the server does not offer it as
    // a download.
    if (type == WEBKIT_POLICY_DECISION_TYPE_RESPONSE) {
        auto* response = WEBKIT_RESPONSE_POLICY_DECISION(decision);
        isAllowed = webkit_response_policy_decision_is_mime_type_supported(response)
            && !isAttachment(webkit_response_policy_decision_get_response(response));
    } else {
        WebKitNavigationAction* action = webkit_navigation_policy_decision_get_navigation_action(
            WEBKIT_NAVIGATION_POLICY_DECISION(decision));
        const char* address = webkit_uri_request_get_uri(webkit_navigation_action_get_request(action));
        // Navigations and new windows both come here. A mailto: link, for one, is ignored, and the
        // page stays as it was.
        isAllowed = !address || isWebAddress(address) || isWrittenByPage(address);
    }
    if (isAllowed)
        webkit_policy_decision_use(decision);
    else
        webkit_policy_decision_ignore(decision);
    return TRUE;
}

GtkWidget* PageHost::windowWanted(WebKitWebView* view, WebKitNavigationAction*, PageHost* host)
{
    // Returning null refuses the window; the page that asked for it carries on.
    if (host->m_views.size() >= kMaxWindows)
        return nullptr;
    WebKitWebView* opened = host->addView(view);
    host->showTop();
    return GTK_WIDGET(opened);
}

void PageHost::windowClosed(WebKitWebView* view, PageHost* host)
{
    if (view == host->m_views.front())
        return; // The page itself goes when the player closes it.
    // The order matters: the view leaves m_views first, so that showTop() finds the one below, and
    // it is destroyed last, when the stack already shows another.
    std::erase(host->m_views, view);
    host->showTop();
    // The uncovered view's address has not changed, so no signal would tell the game about it.
    addressChanged(host->m_views.back(), nullptr, host);
    gtk_widget_destroy(GTK_WIDGET(view));
}

void PageHost::addressChanged(WebKitWebView* view, GParamSpec*, PageHost* host)
{
    const char* address = webkit_web_view_get_uri(view);
    // Addresses that are not for the web, such as about:blank, and ones the game already knows are
    // not reported.
    if (!address || !isWebAddress(address) || host->m_address == address)
        return;
    host->m_address = address;
    host->m_channel.send({ WebMessageKind::Location, {}, host->m_address });
}

void PageHost::loadChanged(WebKitWebView* view, WebKitLoadEvent event, PageHost* host)
{
    const char* address = webkit_web_view_get_uri(view);
    const bool isPage = address && isWebAddress(address);
    if (event == WEBKIT_LOAD_STARTED) {
        host->m_hasFailed = false;
        // decidePolicy() lets data: and blob: addresses pass for the sake of frames. A load of the
        // whole view from one is stopped here, while about:blank may go on as the start of a new
        // window.
        if (!isPage && address && !g_str_has_prefix(address, "about:blank"))
            webkit_web_view_stop_loading(view);
    }
    if (event == WEBKIT_LOAD_COMMITTED) {
        host->m_hasPage = true;
        clearSandboxNotes();
    }
    // WebKit reports a load as finished even after it failed; m_hasFailed keeps Completed from
    // following Failed.
    if (event == WEBKIT_LOAD_FINISHED && isPage && !host->m_hasFailed)
        host->m_channel.send({ WebMessageKind::Completed });
}

gboolean PageHost::loadFailed(WebKitWebView*, WebKitLoadEvent, const char*, GError* error, PageHost* host)
{
    // Set for harmless failures too, so a cancelled load brings neither Failed nor Completed.
    host->m_hasFailed = true;
    // The page itself went elsewhere, or a link was refused: what is on show stays.
    const bool isHarmless = g_error_matches(error, WEBKIT_NETWORK_ERROR, WEBKIT_NETWORK_ERROR_CANCELLED)
        || (error->domain == WEBKIT_POLICY_ERROR && host->m_hasPage);
    if (!isHarmless)
        host->m_channel.send({ WebMessageKind::Failed });
    // TRUE keeps WebKit from putting its own error page in place of what is on show.
    return TRUE;
}

gboolean PageHost::certificateRefused(
    WebKitWebView*, const char*, GTlsCertificate*, GTlsCertificateFlags, PageHost* host)
{
    // Unlike in loadFailed(), this is reported even when a page is already on show. Returning TRUE
    // keeps WebKit from emitting "load-failed" for it as well, which could send a second Failed.
    host->m_hasFailed = true;
    host->m_channel.send({ WebMessageKind::Failed });
    return TRUE;
}

gboolean PageHost::scriptAsks(WebKitWebView*, WebKitScriptDialog* dialog, PageHost* host)
{
    const WebKitScriptDialogType type = webkit_script_dialog_get_dialog_type(dialog);
    // Leaving a page is agreed to without asking the player, so the page cannot hold itself open.
    if (type == WEBKIT_SCRIPT_DIALOG_BEFORE_UNLOAD_CONFIRM)
        webkit_script_dialog_confirm_set_confirmed(dialog, TRUE);
    if (type != WEBKIT_SCRIPT_DIALOG_ALERT && type != WEBKIT_SCRIPT_DIALOG_CONFIRM)
        return TRUE;

    std::vector<PagePrompt::Choice> choices { { kOk } };
    if (type == WEBKIT_SCRIPT_DIALOG_CONFIRM)
        choices.push_back({ kCancel });
    // The reference keeps the dialog, and the script waiting on it, open after this handler
    // returns. The callback below must close it and drop the reference.
    webkit_script_dialog_ref(dialog);
    host->m_isScriptAsking = true;
    host->m_channel.send({ WebMessageKind::Pong }); // For a ping that the page can no longer answer itself.
    host->m_prompt.open(
        webkit_script_dialog_get_message(dialog), choices, false, [host, dialog, type](int choice) {
            // Choice 0 is kOk; whatever else comes back counts as a refusal.
            if (type == WEBKIT_SCRIPT_DIALOG_CONFIRM)
                webkit_script_dialog_confirm_set_confirmed(dialog, choice == 0);
            host->m_isScriptAsking = false;
            webkit_script_dialog_close(dialog);
            webkit_script_dialog_unref(dialog);
        });
    return TRUE;
}

gboolean PageHost::listOpens(WebKitWebView*, WebKitOptionMenu* menu, GdkEvent*, GdkRectangle*, PageHost* host)
{
    std::vector<PagePrompt::Choice> choices;
    // Group labels and disabled items stay in the list as choices that cannot be picked, so
    // positions match the menu's own: with a label at 0, the first item under it is choice 1 and
    // is activated as item 1.
    for (guint i = 0; i < webkit_option_menu_get_n_items(menu); ++i) {
        WebKitOptionMenuItem* item = webkit_option_menu_get_item(menu, i);
        choices.push_back({ webkit_option_menu_item_get_label(item),
            webkit_option_menu_item_is_enabled(item) && !webkit_option_menu_item_is_group_label(item) });
    }
    // The page may take its list back, as when it moves on.
    g_signal_connect(menu, "close",
        G_CALLBACK(+[](WebKitOptionMenu*, PageHost* owner) { owner->m_prompt.close(); }), host);
    // The callback outlives this handler and must keep the menu alive. std::function needs
    // something it can copy, hence a shared pointer that gives up the one reference at the end.
    const std::shared_ptr<WebKitOptionMenu> held(WEBKIT_OPTION_MENU(g_object_ref(menu)), g_object_unref);
    host->m_prompt.open("", choices, true, [menu = held.get(), held](int choice) {
        if (choice != PagePrompt::kNone)
            webkit_option_menu_activate_item(menu, guint(choice));
        // This emits "close", so the handler connected above calls the prompt's close() from
        // within this callback.
        webkit_option_menu_close(menu);
    });
    return TRUE;
}
