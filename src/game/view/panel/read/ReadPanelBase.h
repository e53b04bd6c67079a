#pragma once

#include "game/view/panel/read/kit/Buttons.h"

// A layer of the reader: its skin in the middle of a dimmed window that takes every press.
class ReadPanelBase : public ComponentBase {
public:
    void show(); // On top of the native layer.

private:
    Ref<Node> m_dimmer;
};

// A question of the reader. Either button closes it, and so does a request that the server refuses.
class PanelReadAlert final : public ReadPanelBase {
public:
    explicit PanelReadAlert(Ref<Node> skin);
    void destroy() override;

    Ref<ButtonBase> yes_btn, cancel_btn; // A skin may lack them.

private:
    void closeIfAnswered(Event&);

    bool m_isAnswered = false;
    Scope m_scope;
};

// The short note in the middle of the screen.
class ReadPanelTips final {
public:
    ReadPanelTips() = delete;

    enum Tip { NoLaterChapter = 1, NoEarlierChapter, BookmarksFull, MarkedAlready, EndOfChapter };

    static void init(Ref<NativeClip> clip);
    static void showTips(Tip index);
    static void clear();
};
