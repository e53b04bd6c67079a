/*
 * Edits the chapter view's settings in place and can take the changes back. init() keeps a pointer
 * to the settings and a copy of their values; each button writes through the pointer and calls
 * updateConfig(), and cancel() restores the copy. init() has to come before any tap, since the
 * handlers use the pointer, and the settings must live as long as the box uses them.
 */
#include "game/view/panel/read/ReadConfig.h"

#include "game/view/panel/read/Bookmark.h"
#include "game/view/panel/read/PanelRead.h"
#include "platform/native/NativeClip.h"

ReadConfig::ReadConfig(PanelRead& reader)
    : m_reader(reader)
    , m_sizes(make<RadioButtonGroup>())
{
    declare("bookmark_btn", bookmark_btn);
    declare("full_btn", full_btn);
    declare("mode_btn", mode_btn);
    declare("yes_btn", yes_btn);
    declare("cancel_btn", cancel_btn);
    declare("size_btn0", size_btn0);
    declare("size_btn1", size_btn1);
    declare("size_btn2", size_btn2);
    setSkin(reader.getRes("ui.conifgMC"));

    for (const Ref<RadioButton>& size : { size_btn0, size_btn1, size_btn2 })
        m_sizes->addRadioButton(*size);
    m_sizes->addEventListener(RadioButtonGroup::CHANGE, { this, &ReadConfig::chooseSize });
    const auto onTap = [this](ButtonBase& button, auto action) {
        button.addEventListener(ComponentEvent::TRIGGERED, { this, [action](Event&) { action(); } });
    };
    onTap(*full_btn, [this] { toggle(m_config->full); });
    onTap(*mode_btn, [this] { toggle(m_config->mode); });
    onTap(*bookmark_btn, [this] { addBookmark(); });
    // Nothing is left to apply here, as each change has taken effect already.
    onTap(*yes_btn, [this] { removeFromParent(); });
    onTap(*cancel_btn, [this] { cancel(); });
}

void ReadConfig::init(ReadSettings& config)
{
    // Set before the selection below, because a change of selection leads to chooseSize(), which
    // writes through this pointer.
    m_config = &config;
    m_before = config;
    m_sizes->setSelection(m_sizes->getRadioButtonAt(config.sizeIndex));
    updateLabels();
    show();
}

void ReadConfig::destroy()
{
    m_sizes->destroy();
    ReadPanelBase::destroy();
}

void ReadConfig::chooseSize(Event&)
{
    // The index follows the order in which the constructor added the buttons: size_btn1 gives 1.
    m_config->sizeIndex = m_sizes->getRadioButtonIndex(m_sizes->selection());
    m_reader.content_1->updateConfig();
}

void ReadConfig::toggle(bool& setting)
{
    // The reference points into the chapter view's settings, so this is the change itself.
    setting = !setting;
    updateLabels();
    m_reader.content_1->updateConfig();
}

void ReadConfig::updateLabels()
{
    // The two labels count their frames in opposite ways: full shows frame 2 when on, mode shows
    // frame 1.
    full_btn->button()->part<NativeClip>("label_mc")->stopAt(m_config->full ? 2 : 1);
    mode_btn->button()->part<NativeClip>("label_mc")->stopAt(m_config->mode ? 1 : 2);
}

void ReadConfig::cancel()
{
    *m_config = m_before;
    removeFromParent();
    m_reader.content_1->updateConfig();
}

void ReadConfig::addBookmark()
{
    // Both are copied first, since cancel() and the turn of the tab below update the chapter view.
    const String id = m_reader.content_1->id(), title = m_reader.content_1->chapter_txt->text();
    if (id.empty() || title.empty())
        return;
    // The limit is tested before the duplicate: with five bookmarks, even a marked chapter gets
    // the tip that the list is full.
    if (Bookmark::userBookMark().size() >= Bookmark::kMost)
        return ReadPanelTips::showTips(ReadPanelTips::BookmarksFull);
    if (Bookmark::isMarked(id))
        return ReadPanelTips::showTips(ReadPanelTips::MarkedAlready);
    // Leaving for the bookmarks also undoes the setting changes made since the box opened.
    cancel();
    m_reader.tab_btn3->setSelected(true);
    m_reader.content_3->addItem(id, title);
}
