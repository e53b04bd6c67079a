/*
 * Loads a chapter and shows it on a page that scrolls, either inside the reader's frame or over
 * the whole screen. showContent resets the page and takes the text from the cache or downloads it;
 * setContent puts it in and calls updateConfig, which applies font, colours and size. The loading
 * clip doubles as state: while it has a parent, isLoading() blocks scrolling and swipes. init has
 * to run before a chapter is shown, since it creates the clip and the settings box that these
 * methods use unchecked.
 */
#include "game/view/panel/read/BookContent.h"

#include "game/base/Shorthand.h"
#include "game/utils/LocalStore.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/read/Bookmark.h"
#include "game/view/panel/read/Catalog.h"
#include "game/view/panel/read/ChapterFiles.h"
#include "game/view/panel/read/PanelRead.h"
#include "game/view/panel/read/ReadConfig.h"
#include "game/view/panel/read/kit/KitUtils.h"
#include "platform/native/NativeClip.h"
#include "platform/native/NativeLayer.h"

namespace {

constexpr std::string_view kLastChapterKey = "read::BookContent";
// Frames up to 100 show progress; from 100 on the clip plays out, and hideLoading removes it at
// the last frame.
constexpr int kWaitingFrame = 23, kLoadedFrame = 100;
constexpr uint32_t kDayInk = 0x180C03, kNightInk = 0x6F6F6F;
constexpr double kLeading = 12;

constexpr double kFrameY = 105, kTextWidth = 577, kTextHeight = 545, kViewWidth = 601, kViewHeight = 610;
constexpr double kScreenY = 10, kBleed = 10;
constexpr Point kTextMargin { 60, 100 }, kViewMargin { 20, 50 }; // Of the whole screen.

constexpr double kSwipe = 100, kPull = 50, kNearEnd = 10;

}

BookContent::BookContent()
{
    declare("chapter_txt", chapter_txt);
    declare("content_txt", content_txt);
    declare("mark_mc", mark_mc);
}

BookContent::~BookContent() = default;

void BookContent::init()
{
    // Kept because fillScreen moves the page and fillFrame has to put it back.
    m_frameX = x();
    content_txt->setLeading(kLeading);
    chapter_txt->setBold(true);
    chapter_txt->setHAlign("center");
    updateMark();
    setViewport(kViewWidth, kViewHeight);

    m_loading = readPanel->getRes("ui.loadingMC");
    m_loading->setTouchable(false);
    m_loading->setFrameCallback(m_loading->lastFrame(), { this, &BookContent::hideLoading });
    showLoading(kWaitingFrame);

    m_settingsBox = make<ReadConfig>(*readPanel);
    addEventListener(ComponentEvent::TRIGGERED, { this, [this](Event&) { m_settingsBox->init(config); } });
}

void BookContent::destroy()
{
    // A reply must not call into a page being torn down.
    m_download.cancelAll();
    if (m_loading)
        hideLoading();
    ReleaseUtils::releaseObj(m_settingsBox.get());
    ReadScroller::destroy();
}

void BookContent::setVisible(bool isVisible)
{
    ReadScroller::setVisible(isVisible);
    // There is no clip, and so nothing more to do, until init has run.
    if (!m_loading)
        return;
    m_loading->setVisible(isVisible);
    if (isVisible)
        updateMark();
}

void BookContent::updateMark() { mark_mc->setVisible(Bookmark::isMarked(m_id)); }

// Loading

void BookContent::showLoading(int frame)
{
    m_loading->stopAt(frame);
    Util::centerStage(*m_loading);
    m_loading->setVisible(visible());
}

void BookContent::hideLoading()
{
    m_loading->stop();
    m_loading->removeFromParent();
}

bool BookContent::isLoading() const { return m_loading->parent(); }

void BookContent::showDefaultContent()
{
    const Catalog& catalog = *readPanel->content_2;
    const int index = catalog.getIndexById(LocalStore::getString(kLastChapterKey));
    // A stored id that the catalog lacks falls back to index 0.
    showContent(index >= 0 && index < catalog.count() ? index : 0);
}

void BookContent::showContent(int index)
{
    const Catalog& catalog = *readPanel->content_2;
    if (index < 0 || index >= catalog.count())
        return;
    // downloaded() saves under m_id, so a late reply for the previous chapter would be stored as
    // the new one.
    m_download.cancelAll();
    showLoading(1);
    content_txt->setText("");
    content_txt->setFit(TextFit::Fixed);
    setScrollPosition(0);
    m_id = catalog.getIdByIndex(index);
    chapter_txt->setText(catalog.getChapterByIndex(index));
    updateMark();
    // Has to come before the key is written below: frame 2 appears only while no chapter has been
    // stored.
    readPanel->chapterLabel().stopAt(LocalStore::getString(kLastChapterKey).empty() ? 2 : 1);
    LocalStore::setString(kLastChapterKey, m_id);

    // A refused id reaches neither the cache nor the network; the page stays empty on the waiting
    // frame.
    if (!ChapterFiles::isSafeId(m_id)) {
        showLoading(kWaitingFrame);
    } else if (const auto text = ChapterFiles::cached(m_id)) {
        setContent(*text);
        m_loading->playFrom(kLoadedFrame);
    } else {
        download();
    }
}

void BookContent::download()
{
    HttpRequest request = ChapterFiles::chapterRequest(m_id);
    request.progress = Callback<void(double, double)>(this, [this](double loaded, double total) {
        // Without a total there is no ratio and the clip stays put; 512 of 2048 gives frame 25.
        if (total > 0)
            m_loading->stopAt(std::clamp(numberToInt(loaded / total * kLoadedFrame), 1, kLoadedFrame));
    });
    m_download.own(httpSend(std::move(request), Callback<void(HttpReply&)>(this, &BookContent::downloaded)));
}

void BookContent::downloaded(HttpReply& reply)
{
    const auto text = ChapterFiles::received(reply);
    if (!text)
        return showLoading(kWaitingFrame);
    m_loading->playFrom(kLoadedFrame);
    if (!ChapterFiles::save(m_id, textOf(reply.body)))
        return updateConfig(); // Measures the empty page.
    setContent(*text);
    ChapterFiles::trim();
}

void BookContent::setContent(const String& text)
{
    content_txt->setText(text);
    content_txt->setFit(TextFit::Down);
    setScrollPosition(0);
    updateConfig();
}

// Settings

void BookContent::updateConfig()
{
    for (const Ref<NativeText>& field : { chapter_txt, content_txt }) {
        field->setFont(kAppFont);
        field->setSize(config.size[config.sizeIndex]);
        field->setColor(config.mode ? kNightInk : kDayInk);
    }
    readPanel->bg_mc->stopAt(config.mode ? 2 : 1);
    config.full ? fillScreen() : fillFrame();
    // fillScreen moves the page to the root layer, so the clip is added again to stay on top of
    // it.
    if (isLoading())
        NativeLayer::instance().root().addChild(m_loading);
    if (m_settingsBox->parent())
        m_settingsBox->show();
}

void BookContent::fillFrame()
{
    Container& frame = *readPanel->getSkin()->asContainer();
    frame.addChildAt(readPanel->bg_mc, 0);
    // Undoes the position and size that fillScreen gave the background.
    readPanel->bg_mc->setMatrix(readPanel->backgroundMatrix());
    frame.addChild(this);
    setScale(1);
    setPosition(m_frameX, kFrameY);
    layOut(kTextWidth, kTextHeight, kViewWidth, kViewHeight);
}

void BookContent::fillScreen()
{
    NativeLayer& layer = NativeLayer::instance();
    const Ref<NativeClip> background = readPanel->bg_mc;
    if (parent() != &layer.root()) { // Only once, or they would cover a question that has come since.
        layer.root().addChild(background);
        layer.root().addChild(this);
    }
    // Reaches 10 past each edge: on a layer 640 wide it runs from -10 to 650.
    background->setPosition(-kBleed, -kBleed);
    background->setWidth(layer.width() + 2 * kBleed);
    background->setHeight(layer.height() + 2 * kBleed);
    Util::placeOnStage(*this, { m_frameX, kScreenY });
    const double width = gameModel().stageWidth, height = gameModel().stageHeight;
    // A stage 640 wide leaves 580 for the text and 620 for the view.
    layOut(width - kTextMargin.x, height - kTextMargin.y, width - kViewMargin.x, height - kViewMargin.y);
}

void BookContent::layOut(double textWidth, double textHeight, double viewWidth, double viewHeight)
{
    content_txt->setWidth(textWidth);
    content_txt->setHeight(textHeight);
    setViewport(viewWidth, viewHeight);
}

// Swipes

void BookContent::pressed(PointerEvent& event)
{
    ReadScroller::pressed(event);
    // Taken at the press, so a drag that only now reaches the end does not bring up the tip.
    m_wasAtEnd = greatestPosition() - scrollPosition() < kNearEnd;
}

void BookContent::released(PointerEvent& event)
{
    ReadScroller::released(event);
    if (isLoading())
        return;
    const double left = pressPosition().x - event.position.x, up = pressPosition().y - event.position.y;
    // Sideways movement has to outweigh the vertical and pass 100: from x 400 to 250 with 30
    // upwards is 150 and opens the next chapter.
    if (std::abs(left) > std::abs(up) && std::abs(left) > kSwipe)
        turnPage(left > 0 ? 1 : -1);
    else if (m_wasAtEnd && up > kPull)
        ReadPanelTips::showTips(ReadPanelTips::EndOfChapter);
}

void BookContent::turnPage(int direction)
{
    const Catalog& catalog = *readPanel->content_2;
    // Counts by chapter number, not by list index: from 11 forward gives 12 and the id 112. The 64
    // bits keep the sum from overflowing.
    const int64_t target = int64_t { Catalog::numberOf(m_id) } + direction;
    if (target > catalog.count())
        ReadPanelTips::showTips(ReadPanelTips::NoLaterChapter);
    else if (target == 0)
        ReadPanelTips::showTips(ReadPanelTips::NoEarlierChapter);
    else
        showContent(catalog.getIndexById("1" + std::to_string(target)));
}
