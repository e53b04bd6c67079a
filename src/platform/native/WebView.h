#pragma once

#include "platform/native/NativeLayer.h"
#include "platform/native/web/WebEngine.h"

// A web page. It loads from the start and shows once its owner puts it on the native layer. Without an engine
// it shows a message with a button that opens the address in the system's browser, and its owner gets the
// same events. It may be disposed inside them.
class WebView final : public FocusNode {
public:
    static constexpr std::string_view kCompleted = "completed"; // After every load.
    static constexpr std::string_view kLocationChanged = "location_changed";
    static constexpr std::string_view kFailed = "failed"; // Also for an address that is not http(s).

    // The rectangle is in window pixels; each of the page's own lengths takes `scale` of them.
    explicit WebView(String address, Rect rect = {}, double scale = 1);
    ~WebView() override;

    const String& address() const { return m_address; } // The present one.
    bool showsMessage() const { return m_showsMessage; } // In place of the page.
    Rect rect() const { return { Node::x(), Node::y(), m_width, m_height }; }
    void setRect(Rect rect);

    void dispose() override; // Ends the page; no event comes afterwards.

    // In tests no page is loaded: the test says what happens, also to a view that isn't shown yet.
    static std::vector<Ref<WebView>> live();
    void tellCompleted();
    void tellLocation(String address);
    void tellFailed();
    void tellNoEngine(); // Shows the message.

    static void pollAll(); // Once a pass.

    Rect measure() const override { return { 0, 0, m_width, m_height }; }
    Node* hit(Point local) override;
    void draw(Painter& painter) override;
    std::string_view typeName() const override { return "web"; }

protected:
    bool hasBox() const override { return true; }
    void setBox(double width, double height) override;
    bool acceptsFocus() const override { return m_engine != nullptr; }
    void focusChanged(bool) override { }
    void pointed(TouchPhase phase, Point point) override;
    void key(KeyEvent& event) override;
    void typed(const String& text) override;
    void composing(const String&, int) override { }
    bool scrolled(Point point, double notchesRight, double notchesDown) override;
    std::optional<Rect> caret() const override;

private:
    void start();
    void poll();
    void takePicture();
    void failed(WebFailure failure);
    void layOutMessage();

    String m_address;
    double m_width, m_height;
    const double m_scale;
    bool m_isClosed = false;
    bool m_showsMessage = false;
    std::unique_ptr<WebEngine> m_engine;
    Ref<Texture> m_picture;
    uint64_t m_pictureCount = 0;
};
