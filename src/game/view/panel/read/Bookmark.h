#pragma once

#include "game/view/panel/read/ReadScroller.h"

class LayoutContainer;
class PanelRead;

// One row of the bookmarks; its data is [chapter id, title].
class BookmarkItem final : public ButtonBase {
public:
    BookmarkItem();

    void setData(const Value& pair) override;
    void setNumber(int number);

    Ref<NativeText> chapter_txt, bookmark_txt;
    Ref<NativeClip> delete_btn;
};

// The player's bookmarks. The server keeps them; the list here follows each request that succeeds.
class Bookmark final : public ReadScroller {
public:
    static constexpr int kMost = 5;

    Bookmark();
    ~Bookmark() override;

    static Value userBookMark(); // The player's own list of [chapter id, title].
    static bool isMarked(const String& id);

    void init();
    void addItem(const String& id, const String& chapter);
    void destroy() override;

    PanelRead* readPanel = nullptr;
    Ref<NativeText> no_bookmark_txt;

private:
    Ref<Node> makeRow();
    void rowsChanged(Event&);
    void rowTapped(Event& event);
    void deleteItem(const Value& pair);

    Ref<LayoutContainer> m_rows;
};
