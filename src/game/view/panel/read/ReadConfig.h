#pragma once

#include "game/view/panel/read/BookContent.h"
#include "game/view/panel/read/ReadPanelBase.h"

// The settings box. Each change shows at once on the chapter behind it; cancelling takes them all back.
class ReadConfig final : public ReadPanelBase {
public:
    explicit ReadConfig(PanelRead& reader);

    void init(ReadSettings& config); // Opens it.
    void destroy() override;

    Ref<ButtonBase> bookmark_btn, full_btn, mode_btn, yes_btn, cancel_btn;
    Ref<RadioButton> size_btn0, size_btn1, size_btn2;

private:
    void chooseSize(Event&);
    void toggle(bool& setting);
    void updateLabels();
    void cancel();
    void addBookmark();

    PanelRead& m_reader;
    const Ref<RadioButtonGroup> m_sizes;
    ReadSettings* m_config = nullptr; // The chapter view's.
    ReadSettings m_before;
};
