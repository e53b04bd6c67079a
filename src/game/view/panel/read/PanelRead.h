#pragma once

#include "game/view/panel/read/ReadPanelBase.h"

class AutoSay;
class BookContent;
class Bookmark;
class Catalog;
class Component;
class ReadCommand;

// The book reader. It is no panel of the view manager: making one opens it on the native layer, which keeps
// it, and the game's tree stands still until destroy().
class PanelRead final : public ReadPanelBase {
public:
    PanelRead();
    ~PanelRead() override;
    void destroy() override;

    Ref<NativeClip> getRes(std::string_view symbol) const;
    ReadCommand& command() const { return *m_command; }
    PanelReadAlert& showAlert(std::string_view symbol); // It closes with the reader at the latest.
    void openChapter(int index); // And turns to the first tab.
    NativeClip& chapterLabel() const;
    const Matrix& backgroundMatrix() const { return m_backgroundMatrix; } // Within the frame.

    std::string_view typeName() const override { return "PanelRead"; }

    Ref<RadioButton> tab_btn1, tab_btn2, tab_btn3, close_btn;
    Ref<BookContent> content_1;
    Ref<Catalog> content_2;
    Ref<Bookmark> content_3;
    Ref<NativeClip> bg_mc;
    Ref<AutoSay> autoSay;

private:
    void declareFields();
    void libraryRead(std::optional<Bytes>& file);
    void takeSkin();
    void tabChanged(Event&);
    void close(Event&) { destroy(); }
    void gameLeft(const Value&) { destroy(); }

    const Ref<Component> m_viewOfRecord; // Never shown: commands belong to views of the tree.
    Ref<ReadCommand> m_command;
    const Ref<RadioButtonGroup> m_tabs;
    std::vector<Ref<PanelReadAlert>> m_alerts;
    Matrix m_backgroundMatrix;
    Scope m_scope;
    bool m_isClosing = false;
};
