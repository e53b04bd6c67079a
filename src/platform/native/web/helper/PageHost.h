/*
 * Holds a pile of web views in one offscreen window and stands between the game's messages and
 * WebKit's signals. The static methods are signal handlers that receive the host as their last
 * argument, so a host must stay at one address and outlive its views. Prompt state and view order
 * are shared by both directions and decide where input goes.
 */
#pragma once

#include "platform/native/web/WebChannel.h"
#include "platform/native/web/helper/PageCanvas.h"
#include "platform/native/web/helper/PageInput.h"
#include "platform/native/web/helper/PagePrompt.h"

#include <vector>
#include <webkit2/webkit2.h>

// The page and the windows it opens, one over the other; the game sees and touches the top one.
class PageHost final {
public:
    explicit PageHost(WebChannel& channel);

    void handle(const WebMessage& message, WebDescriptor attached);
    // Tells the outcome of the trial made in the constructor, as the context holds it.
    bool isSandboxed() const { return webkit_web_context_get_sandbox_enabled(m_context); }

private:
    WebKitWebView* addView(WebKitWebView* opener);
    void showTop();
    void setScale(double scale);
    void answerPing();
    void type(const std::string& text);

    static gboolean decidePolicy(
        WebKitWebView* view, WebKitPolicyDecision* decision, WebKitPolicyDecisionType type, PageHost* host);
    static GtkWidget* windowWanted(WebKitWebView* view, WebKitNavigationAction* action, PageHost* host);
    static void windowClosed(WebKitWebView* view, PageHost* host);
    static void addressChanged(WebKitWebView* view, GParamSpec* property, PageHost* host);
    static void loadChanged(WebKitWebView* view, WebKitLoadEvent event, PageHost* host);
    static gboolean loadFailed(
        WebKitWebView* view, WebKitLoadEvent event, const char* address, GError* error, PageHost* host);
    static gboolean certificateRefused(WebKitWebView* view, const char* address, GTlsCertificate* certificate,
        GTlsCertificateFlags errors, PageHost* host);
    static gboolean scriptAsks(WebKitWebView* view, WebKitScriptDialog* dialog, PageHost* host);
    static gboolean listOpens(
        WebKitWebView* view, WebKitOptionMenu* menu, GdkEvent* event, GdkRectangle* place, PageHost* host);

    WebChannel& m_channel;
    // Members are initialized in this order: m_prompt needs m_overlay, and m_input needs the
    // window of m_canvas, so those must stay ahead of them.
    PageCanvas m_canvas;
    GtkWidget* m_overlay;
    GtkWidget* m_stack;
    PagePrompt m_prompt;
    PageInput m_input;
    WebKitWebContext* m_context;
    WebKitSettings* m_settings;
    WebKitUserContentManager* m_content;
    // Never empty once constructed, as windowClosed() leaves the first one alone; front() and
    // back() depend on this.
    std::vector<WebKitWebView*> m_views;
    std::string m_address; // The one that the game knows.
    double m_scale = 1;
    bool m_hasPage = false; // Something was loaded; from then on a refused link just does nothing.
    bool m_hasFailed = false; // The load under way.
    // True from the opening of an alert or confirm until its choice is made; meanwhile pings are
    // answered without the page.
    bool m_isScriptAsking = false;
};
