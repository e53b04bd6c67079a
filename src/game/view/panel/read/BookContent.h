#pragma once

#include "game/view/panel/read/ReadScroller.h"

struct HttpReply;
class PanelRead;
class ReadConfig;

// They last as long as the reader is open.
struct ReadSettings {
    std::array<int, 3> size { 23, 27, 31 };
    int sizeIndex = 1;
    bool full = false; // Over the whole screen.
    bool mode = false; // Night colours.
};

// Shows one chapter. A drag scrolls it, a swipe turns to its neighbour, a quick tap opens the settings.
class BookContent final : public ReadScroller {
public:
    BookContent();
    ~BookContent() override;

    void init();
    void showContent(int index); // Of the list of chapters.
    void showDefaultContent(); // The one read last, else the newest.
    void updateConfig();
    const String& id() const { return m_id; }

    void setVisible(bool isVisible) override;
    void destroy() override;

    PanelRead* readPanel = nullptr;
    ReadSettings config;
    Ref<NativeText> chapter_txt, content_txt;
    Ref<NativeClip> mark_mc;

private:
    void download();
    void downloaded(HttpReply& reply);
    void setContent(const String& text);
    void updateMark();
    void showLoading(int frame);
    void hideLoading();
    bool isLoading() const;
    void fillFrame();
    void fillScreen();
    void layOut(double textWidth, double textHeight, double viewWidth, double viewHeight);

    void pressed(PointerEvent& event) override;
    void released(PointerEvent& event) override;
    bool canScroll() const override { return !isLoading(); }
    void turnPage(int direction);

    String m_id;
    Ref<NativeClip> m_loading;
    Ref<ReadConfig> m_settingsBox;
    Scope m_download;
    double m_frameX = 0; // Where it stands in the reader's frame.
    bool m_wasAtEnd = false; // At the press.
};
