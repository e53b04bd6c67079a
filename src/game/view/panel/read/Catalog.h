#pragma once

#include "game/view/panel/read/kit/Buttons.h"

struct HttpReply;
class PanelRead;

// The list of chapters. The newest stands first, chapter k at index k. Event: "complete", once it has loaded.
class Catalog final : public ComponentBase {
public:
    static constexpr std::string_view COMPLETE = "complete";

    Catalog();
    void init();
    void destroy() override;

    static Value parse(std::string_view file); // Its lines, in the order shown.
    static int numberOf(const String& id);
    void setData(const Value& lines) override;
    int count() const { return data().size(); }
    String getChapterByIndex(int index) const;
    String getIdByIndex(int index) const;
    int getIndexById(const String& id) const;

    PanelRead* readPanel = nullptr;
    Ref<NativeClip> new_icon_mc;
    Ref<ButtonBase> thumb, touch_content;

private:
    void loaded(HttpReply& reply);
    NativeText* rowText(int row) const;
    void updateContent();
    void pressed(Event& event);
    void moved(PointerEvent& event);
    void released(PointerEvent& event);
    void wheeled(Event& event);
    void scrollBy(int rows);

    Scope m_download;
    PointerTrack m_track;
    bool m_dragsThumb = false;
    double m_lastY = 0; // Of the pointer, in window pixels.
    double m_wheeledRows = 0; // Less than a whole one.
    int m_firstRow = 0;
};
