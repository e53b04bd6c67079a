/*
 * Shows the player's bookmarks as numbered rows and keeps the list in the player's attributes in
 * step with the server. A container builds the rows from that list; its CHANGE event renumbers
 * them, and a tap on a row either opens the chapter or asks whether to delete. Adding and deleting
 * touch the list only in the reply to a request, so until then both list and rows stay as they
 * were.
 */
#include "game/view/panel/read/Bookmark.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/view/panel/read/Catalog.h"
#include "game/view/panel/read/PanelRead.h"
#include "game/view/panel/read/ReadCommand.h"
#include "game/view/panel/read/kit/KitUtils.h"
#include "game/view/panel/read/kit/LayoutContainer.h"
#include "platform/native/NativeClip.h"
#include "platform/value/TextUnits.h"

namespace {

constexpr double kViewWidth = 601, kViewHeight = 560;
constexpr double kDeleteFromX = 450; // In a row.

}

BookmarkItem::BookmarkItem()
{
    declare("chapter_txt", chapter_txt);
    declare("bookmark_txt", bookmark_txt);
    declare("delete_btn", delete_btn);
}

void BookmarkItem::setData(const Value& pair)
{
    ButtonBase::setData(pair);
    // One line: what a long title has beyond it would lie on the next row.
    chapter_txt->setText(pair[1].toText());
    // positionAt() at the right end of the first line tells how many units fit. One fewer is kept
    // to make room for the ellipsis: at 20, units 0 to 18 stay. The lower bound of 0 covers a
    // field too narrow for even one.
    if (chapter_txt->lineCount() > 1) {
        const int fitting = chapter_txt->positionAt({ chapter_txt->width(), 0 });
        chapter_txt->setText(cutUnits(chapter_txt->text(), 0, std::max(fitting - 1, 0)) + "…");
    }
}

void BookmarkItem::setNumber(int number) { bookmark_txt->setText(std::to_string(number) + ":"); }

Bookmark::Bookmark()
{
    declare("no_bookmark_txt", no_bookmark_txt);
    limitTime = 0; // Taps are the business of the rows.
}

Bookmark::~Bookmark() = default;

Value Bookmark::userBookMark()
{
    const Value attrs = userModel().attrs;
    // Anything but a list is replaced by an empty one, so callers can loop, count and push without
    // a check.
    if (!attrs["bookmark"].isList())
        attrs.set("bookmark", Value::list());
    return attrs["bookmark"];
}

bool Bookmark::isMarked(const String& id)
{
    // An empty id counts as unmarked, even if a stored pair has an empty id too.
    for (const Value& pair : userBookMark().items())
        if (!id.empty() && pair[0].toText() == id)
            return true;
    return false;
}

void Bookmark::init()
{
    setChildrenTakeInput(true);
    m_rows = makeSkinned<LayoutContainer>(getSkin());
    // The listener and the row factory are set before the data goes in, so that the first filling
    // can already use both.
    m_rows->addEventListener(LayoutContainer::CHANGE, { this, &Bookmark::rowsChanged });
    m_rows->setBreakLen(1);
    m_rows->setRenderItem([this] { return makeRow(); });
    m_rows->setItemData(userBookMark());
}

void Bookmark::destroy()
{
    ReleaseUtils::releaseObj(std::exchange(m_rows, nullptr).get());
    ReadScroller::destroy();
}

Ref<Node> Bookmark::makeRow()
{
    const auto row = make<BookmarkItem>();
    row->addEventListener(ComponentEvent::TRIGGERED, { this, &Bookmark::rowTapped });
    return row;
}

void Bookmark::rowsChanged(Event&)
{
    for (int index = 0; index < m_rows->length(); ++index)
        static_cast<BookmarkItem*>(m_rows->getRenderItemAt(index))->setNumber(index + 1);
    no_bookmark_txt->setVisible(m_rows->length() == 0);
    setViewport(kViewWidth, kViewHeight);
}

void Bookmark::rowTapped(Event& event)
{
    const auto& row = static_cast<BookmarkItem&>(*event.currentTarget);
    // The pair is taken out of the row here, because the alert is answered later, when the row may
    // be gone.
    const Value pair = row.data();
    // The position is measured within the row, so the limit holds wherever the row lies. At
    // exactly 450 the chapter still opens.
    if (static_cast<ComponentEvent&>(event).release->positionIn(row).x <= kDeleteFromX)
        return readPanel->openChapter(readPanel->content_2->getIndexById(pair[0].toText()));
    readPanel->showAlert("ui.delectBookmarkMC")
        .yes_btn->addEventListener(
            ComponentEvent::TRIGGERED, { this, [this, pair](Event&) { deleteItem(pair); } });
}

// The answers may come after the reader has closed: the player's list changes all the same.

void Bookmark::addItem(const String& id, const String& chapter)
{
    const auto added = [rows = Weak(m_rows.get()), pair = Value::list({ id, chapter })](const Value&) {
        userBookMark().push(pair);
        if (rows && !rows->destroyed())
            rows->addItem(pair);
    };
    readPanel->command().send(
        "user.add_bookmark", "useReadAdd", Value::record({ { "cid", id }, { "chapter", chapter } }), added);
}

void Bookmark::deleteItem(const Value& pair)
{
    const auto deleted = [rows = Weak(m_rows.get()), pair](const Value&) {
        // The place is looked up when the reply comes, since the list may have changed after the
        // request was sent.
        if (const int index = userBookMark().indexOf(pair); index >= 0)
            userBookMark().erase(index);
        if (rows && !rows->destroyed())
            rows->removeItem(pair);
    };
    // The server is told the row's position, counted from 0, and not the chapter: the row numbered
    // "3:" sends 2. A pair that has no row any more sends nothing.
    if (const int index = m_rows->getItemIndex(pair); index >= 0)
        readPanel->command().send(
            "user.del_bookmark", "useReadDelect", Value::record({ { "_index", index } }), deleted);
}
