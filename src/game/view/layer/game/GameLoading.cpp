/*
 * Builds the loading screen and runs the loading steps behind its bar. Libraries come first, then
 * the font and the filter words, then the skeleton packages, each step starting the next. The
 * asset queue runs alongside from the start; its progress is kept in m_assetsRatio and shown once
 * m_hasWords is set, and the packages wait until both are done. The bar ends its three stages at
 * 20, 70 and 100 percent, after which the configuration is asked for.
 */
#include "game/event/MainEvent.h"
#include "game/manager/DispatchManager.h"
#include "game/manager/SkeletonManager.h"
#include "game/utils/Config.h"
#include "game/utils/FilterManager.h"
#include "game/utils/LoaderLocalAssets.h"
#include "game/utils/LocalStore.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/C_TextField.h"
#include "game/view/layer/game/Game.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Application.h"
#include "platform/app/Log.h"
#include "platform/display/Image.h"
#include "platform/display/Quad.h"
#include "platform/display/Stage.h"
#include "platform/file/Assets.h"
#include "platform/file/Library.h"
#include "platform/native/NativeLayer.h"
#include "platform/skeleton/Skeleton.h"
#include "platform/text/Fonts.h"

namespace {

constexpr uint32_t kBackColor = 0x1A1A1A;
constexpr uint32_t kInk = 0x030205, kWhite = 0xFFFFFF, kPercentColor = 0x615C59;

constexpr Point kVersionSize { 100, 30 };
constexpr double kBarFromBottom = 100; // To the middle of the bar.
constexpr Point kTipSize { 600, 50 };
constexpr double kTipRise = 8;
constexpr int kTipFont = 22;
constexpr Point kPercentSize { 300, 100 };
constexpr double kPercentFromBottom = 260;

// Where each stage of the loading ends, in percent of the bar.
constexpr int kLibrariesEnd = 20, kAssetsEnd = 70;

}

// The scale is set before the position, which is worked out from the picture's size. A picture of
// 640 by 960 on a stage of 640 by 1136 is scaled by 1136 / 960, about 1.18; one narrower than the
// stage keeps its scale.
Ref<Image> Game::addBackground(const String& texture)
{
    const auto image = Tools::getImage(texture);
    if (image->width() >= m_game->stageWidth) // Pictures of the whole screen cover taller ones too.
        image->setScale(std::max(1.0, m_game->stageHeight / image->height()));
    image->setPosition(
        (m_game->stageWidth - image->width()) / 2, (m_game->stageHeight - image->height()) / 2);
    _loading->addChild(image);
    return image;
}

// Also runs at a logout, so an earlier loading sprite is disposed of first. The background, the
// logo and the version are put on in that order.
void Game::init_Bg()
{
    if (_loading)
        _loading->removeFromParent(Disposal::Dispose);
    _loading = make<Container>();
    addChild(_loading);
    m_background = addBackground(Config::UI_MAIN_INDEX);
    m_logoImage = addBackground(Config::UI_MAIN_LOGO);
    stage()->setColor(kBackColor);
    NativeLayer::instance().setBackground(kBackColor);

    m_version = make<C_TextField>(
        m_game->cfgLocalVersion, kVersionSize.x, kVersionSize.y, 25, kWhite, "center", "center");
    m_version->setPosition(m_game->stageWidth - kVersionSize.x, m_game->stageHeight - kVersionSize.y);
    m_version->shadowFilter(kInk);
    _loading->addChild(m_version);
}

// initGameSet calls this but a logout does not, so m_dim gets its touch listener once and the
// login screen after a logout comes without a bar.
void Game::init_Loading()
{
    const double middle = m_game->stageWidth / 2, bottom = m_game->stageHeight;

    m_barFrame = Tools::getImage("loading_frame", middle, bottom - kBarFromBottom, true);
    _loading->addChild(m_barFrame);

    const auto fill = make<Image>(Tools::getTexture("loading_fill"));
    _loadingW = std::trunc(fill->width());
    m_barFill = make<Container>();
    m_barFill->setPosition(
        middle - std::trunc(fill->width() / 2), bottom - kBarFromBottom - std::trunc(fill->height() / 2));
    m_barFill->setTouchable(false);
    m_barFill->addChild(fill);
    // Starts with no width; setProgress widens the clip and leaves the picture unscaled.
    m_barFill->setClip(make<ClipRect>(0, 0, 0, fill->height()));
    _loading->addChild(m_barFill);

    m_tipPlate = Tools::getImage("loading_tip");
    m_tipPlate->setPosition(
        middle - m_tipPlate->width() / 2, bottom - kBarFromBottom + m_barFrame->height() / 2);
    _loading->addChild(m_tipPlate);

    m_tip = make<C_TextField>(getLoadingTip(), kTipSize.x, kTipSize.y, kTipFont, kWhite, "center", "center");
    m_tip->setPosition(middle - kTipSize.x / 2, m_tipPlate->y() - kTipRise);
    m_tip->setFontName("Verdana");
    m_tip->setFontBold(true);
    m_tip->name = "tip";
    _loading->addChild(m_tip);
    m_tip->filterColor(kInk, 1, 4, 4, 10);

    m_percent = make<C_TextField>("0%", kPercentSize.x, kPercentSize.y, 30, kPercentColor, "center");
    m_percent->setPosition(middle - kPercentSize.x / 2, bottom - kPercentFromBottom);
    m_percent->setVisible(false);
    m_percent->name = "percent";
    _loading->addChild(m_percent);

    m_dim->on(TouchEvent::kType, this, &Game::maskTouched);
    addChild(m_dim);
    if (m_game->cfg_Client["review_ad"].toNumber(0) > 0)
        addReviewButton();
}

void Game::addReviewButton()
{
    m_review = Tools::getButton("", "review_ad", false);
    m_review->on("triggered", [address = m_game->cfg_Client["review_ad_url"].toText()](Event&) {
        Application::instance().openAddress(address);
    });
    _loading->addChild(m_review);
}

// Each start shows the tip after the last one.
String Game::getLoadingTip() const
{
    const auto& tips = m_game->loadingTips;
    if (tips.empty())
        return {};
    const String last = LocalStore::getString(LocalStore::LOADING_TIP, false);
    // A stored 3 gives 4. The floor of -1 keeps a negative number from wrapping round in the
    // unsigned index: a stored -5 gives 0. With five tips a stored 4 gives 5, which starts again
    // at 0.
    size_t index = last.empty() ? 0 : static_cast<size_t>(std::max(Value(last).toInt(), -1) + 1);
    if (index >= tips.size())
        index = 0;
    LocalStore::setString(LocalStore::LOADING_TIP, std::to_string(index), false);
    return tips[index];
}

// initGame and clearGame drop the bar and the percentage together, so one check covers both. At 45
// percent a bar 400 wide shows 45 / 100.0 * 400 = 180; an integer division would give 0.
void Game::setProgress(int percent)
{
    if (!m_barFill)
        return;
    m_barFill->clip()->width = percent / 100.0 * _loadingW;
    m_percent->setText(std::to_string(percent) + "%");
}

// The steps. Whatever is missing has been logged and does not stop the start.

void Game::loadLibraries()
{
    const String folder = m_game->embedConfig["loader"]["mods"].toText();
    auto files = folder.empty() ? std::vector<String>() : Tools::getAssetsArr(Tools::$assetsData, { folder });
    if (files.empty()) {
        logLine("loading", "there are no libraries");
        loadWords();
        return;
    }
    auto& loader = LoaderLocalAssets::getInstance();
    loader.mComplete = { this, [this](LoaderNetAssets::Request&) { libraryLoaded(); } };
    loader.mIO_ERROR = { this, &Game::skipLibrary };
    loader.loadArray(std::move(files));
}

// Two of four files done give 2 / 4 * 100 * 0.2 = 10 percent. mArrMax is not zero here, as
// loadLibraries goes straight to the words when the list is empty.
void Game::libraryLoaded()
{
    const auto& loader = LoaderLocalAssets::getInstance();
    setProgress(static_cast<int>(
        static_cast<double>(loader.mArrIndex) / loader.mArrMax * 100 * (kLibrariesEnd / 100.0)));
    if (loader.mArrIndex == loader.mArrMax)
        loadWords();
}

// Counts the failed file as done, so that the index can still reach mArrMax, then has the loader
// go on.
void Game::skipLibrary()
{
    auto& loader = LoaderLocalAssets::getInstance();
    logLine("loading", "cannot use " + loader.mArrGroup[static_cast<size_t>(loader.mArrIndex++)]);
    libraryLoaded();
    loader.loadLoop();
}

void Game::loadWords()
{
    // The font is looked up in ResourceLibrary, so this step has to wait for the libraries.
    const String fontName = m_game->embedConfig["loader"]["fontName"].toText();
    const Value font = ResourceLibrary::instance().font(fontName);
    if (!font.isBytes() || !Fonts::add(kAppFont, font.bytesRef()))
        logLine("loading", "there is no font \"" + fontName + "\"; the built-in one stands in");
    FilterManager::instance().load(
        m_game->embedConfig["filter"]["name"].toText(), { this, &Game::wordsLoaded });
}

// Begins with the libraries, as the workers have room for both; the bar shows one after the other.
void Game::loadAssets()
{
    m_game->loaders.clear();
    m_game->mTextureNoDispose.clear();
    for (const Value& item : m_game->embedConfig["loader"]["item"].items()) {
        if (item["type"].textView() != "texture")
            continue;
        m_game->loaders.push_back(item["src"].toText());
        m_game->mTextureNoDispose.push_back(item["src"].toText());
    }

    std::vector<String> folders;
    const String all = m_game->embedConfig["texture"]["t"].toText();
    // Splits at each $ and leaves out empty parts: a$$b gives a and b. Without a further $ the
    // rest of the text is the last folder.
    for (size_t start = 0; start < all.size();) {
        const size_t end = std::min(all.find('$', start), all.size());
        if (end > start)
            folders.push_back(all.substr(start, end - start));
        start = end + 1;
    }
    for (const String& file : Tools::getAssetsArr(Tools::$assetsData, folders))
        m_game->assetManager->enqueue(file);
    m_game->assetManager->loadQueue({ this, &Game::assetsLoading });
}

void Game::assetsLoading(double ratio)
{
    m_assetsRatio = ratio;
    if (m_hasWords)
        showAssets();
}

void Game::wordsLoaded()
{
    m_hasWords = true;
    showAssets();
}

// Half of the assets give 0.5 * 100 * 0.5 + 20 = 45 percent. Both assetsLoading and wordsLoaded
// come here, so whichever finishes last starts the packages.
void Game::showAssets()
{
    setProgress(
        static_cast<int>(m_assetsRatio * 100 * ((kAssetsEnd - kLibrariesEnd) / 100.0) + kLibrariesEnd));
    if (m_assetsRatio < 1)
        return;
    _count = 0;
    if (m_game->loaders.empty())
        loadingDone();
    else
        loadPackage();
}

void Game::loadPackage()
{
    const auto built = [this](Ref<Skeleton>) { packageLoaded(); };
    // When the call returns false the package counts as done at once; otherwise the callback goes
    // on.
    if (!SkeletonManager::instance().getArmature(m_game->loaders[_count], {}, { this, built }))
        packageLoaded();
}

// One of two packages gives 1 / 2 * 100 * 0.3 + 70 = 85 percent. A call after the last package is
// ignored, so it cannot run loadingDone again.
void Game::packageLoaded()
{
    const int all = static_cast<int>(m_game->loaders.size());
    if (_count >= all)
        return;
    ++_count;
    setProgress(static_cast<int>(static_cast<double>(_count) / all * 100 * ((100 - kAssetsEnd) / 100.0))
        + kAssetsEnd);
    if (_count < all)
        loadPackage();
    else
        loadingDone();
}

void Game::loadingDone()
{
    // Until here an EXIT_GAME message does not reach this root, so no logout cuts into the
    // loading.
    DispatchManager::instance().registerListener(MainEvent::EXIT_GAME, this, &Game::EXIT_GAME);
    send("getconfig");
    FilterManager::instance().decode();
}
