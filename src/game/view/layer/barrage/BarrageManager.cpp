/*
 * Sends comments and notices across the stage and shows short toasts. start() fills both queues
 * and registers tick(), which takes lines from them at the periods in the settings and announces
 * when comments have run out, so that ready() can bring the next batch. showBarrage() builds a
 * line, moves it and disposes of it at the end. The player's own comments and notices enter at the
 * front of the same queues, while toasts bypass them.
 */
#include "game/view/layer/barrage/BarrageManager.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/manager/TimeManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_HtmlText.h"
#include "game/view/layer/fight/ModelFight.h"
#include "game/view/layer/game/ModelGame.h"
#include "game/view/panel/bingo/ModelBingo.h"
#include "platform/app/Application.h"
#include "platform/app/Clock.h"
#include "platform/app/Random.h"
#include "platform/display/Tween.h"
#include "platform/text/Markup.h"

namespace {

constexpr std::string_view kTick = "barrage_timetick";
constexpr int kTooSoonText = 21661;
constexpr int kSilent = 8; // The display level without pop-up texts.
constexpr double kRepeatMs = 1500;
constexpr const char* kToastName = "center";
constexpr int kMostLanes = 30;
constexpr size_t kMostOwnNotices = 100; // They gather while the engine stands still.

constexpr double kTextSpace = 15; // Of the box, beyond the font's size.
constexpr double kPlateInset = 15, kPlateMargin = 45;
constexpr double kSecondsLess = 2.5, kSecondsPerUnit = 0.0025;

bool isSilent() { return ModelFight::SHOW_LV == kSilent; }

// A period of zero or less is never due. One of 3 is due at 0, 3, 6 and so on.
bool isDue(int seconds, double period) { return period > 0 && std::fmod(seconds, period) == 0; }

}

BarrageManager& BarrageManager::instance()
{
    static BarrageManager manager;
    return manager;
}

void BarrageManager::init(const Ref<Container>& stage)
{
    _stage = stage;
    m_settings = gameModel().cfg_barrage;
}

void BarrageManager::reset()
{
    // Comes first, since a fresh state alone would leave the tick registered.
    stop();
    *this = {};
}

void BarrageManager::start(
    Lines showArr, Lines readyArr, Lines noticeArr, int barrageNum, double barrageInitY, int barrageMaxNum)
{
    TimeManager::instance().registerTick(kTick, [this](int seconds) { tick(seconds); });
    // With zero lanes no comment finds a place, so comments wait and the end is not announced.
    BARRAGE_NUM = std::clamp(barrageNum, 0, kMostLanes);
    BARRAGE_HEIGHT = barrageInitY;
    BARRAGE_MAX_NUM = barrageMaxNum;
    std::ranges::move(readyArr, std::back_inserter(showArr));
    ready(std::move(showArr), std::move(noticeArr));
}

void BarrageManager::ready(Lines readyArr, Lines noticeArr)
{
    _barrageList = std::move(readyArr);
    _noticeList = std::move(noticeArr);
    // An empty text would use up a turn and a lane with nothing to see.
    for (Lines* lines : { &_barrageList, &_noticeList })
        std::erase_if(*lines, [](const Line& line) { return line.info.empty(); });
}

void BarrageManager::stop()
{
    // The notices keep waiting; only the comments are dropped.
    TimeManager::instance().unregister(kTick);
    _barrageList.clear();
    m_lane = 0;
}

void BarrageManager::wipe()
{
    // The tick stays registered, so the emptied queue soon leads to the end event again.
    ready({}, {});
    if (_stage)
        _stage->removeChildren(Disposal::Dispose);
}

void BarrageManager::tick(int seconds)
{
    // Counts down to 0 and stays there: 3 becomes 2, and 0 is first raised to 1. It stands before
    // the check for activity, so the pause also runs out while the application is inactive.
    barrage_my_send_time = std::max(barrage_my_send_time, 1) - 1;
    if (!Application::instance().isActive())
        return;
    // Counts only ticks with an empty queue. With an interval of 5, the sixth one announces the
    // end, and the count starts over so that the event repeats if no batch arrives.
    if (_barrageList.empty() && ++barrage_end_time > setting("barrage_interval_time")) {
        barrage_end_time = 0;
        announce(MainEvent::BARRAGE_END_EVENT, Value::record());
    }
    if (isDue(seconds, setting("barrage_notice_time")))
        checkNotice();
    if (!isDue(seconds, setting("barrage_time")))
        return;
    // Checked before it is spent: a budget of 2 serves two turns, and the third one stops the
    // engine. A turn without a waiting comment costs as much.
    if (BARRAGE_MAX_NUM <= 0 && BARRAGE_MAX_NUM != kEndless) {
        stop();
        return;
    }
    checkBarrage();
    if (BARRAGE_MAX_NUM > 0)
        --BARRAGE_MAX_NUM;
}

// Lines

void BarrageManager::checkNotice()
{
    if (_noticeList.empty())
        return;
    showBarrage(_noticeList.front(), /*isNotice*/ true);
    _noticeList.pop_front();
}

void BarrageManager::checkBarrage()
{
    if (_barrageList.empty())
        return;
    // Half of the lanes stay barred. With 5 lanes, a comment avoids the lanes of the last two.
    const size_t mostBusy = BARRAGE_NUM / 2;
    while (_busyIndexArr.size() > mostBusy) // The channel before may have had more lanes.
        _busyIndexArr.pop_front();
    std::vector<int> free;
    for (int lane = 1; lane <= BARRAGE_NUM; ++lane)
        if (std::ranges::count(_busyIndexArr, lane) == 0)
            free.push_back(lane);
    // Happens only without lanes, as otherwise at least half of them are free.
    if (free.empty())
        return;
    // Set before showBarrage(), which takes the height from it.
    m_lane = free[numberToInt(randomUnit() * free.size())];
    _busyIndexArr.push_back(m_lane);
    showBarrage(_barrageList.front());
    _barrageList.pop_front();
}

void BarrageManager::showBarrage(const Line& attrs, bool isNotice)
{
    if (!_stage)
        return;
    const int size = numberToInt(setting("barrage_font_size"));
    const auto text = make<C_HtmlText>(attrs.info, C_TextField::kEstimated, size + kTextSpace, size,
        attrs.color ? attrs.color : Config::COLOR_BLACK);
    text->filterColor();
    const auto line = make<Container>();
    _stage->addChild(line);
    line->addChild(text);
    if (attrs.bg) {
        // The plate follows the measured text, so the text has to be made first.
        attrs.bg->setWidth(text->textBounds().width + kPlateMargin);
        attrs.bg->setHeight(2 * size + 3);
        line->addChildAt(attrs.bg, 0);
        text->setPosition(kPlateInset, std::round((attrs.bg->height() - text->textBounds().height) / 2));
    }

    // Drawn anew for each line, so comments in one lane differ a little in height. With a step of
    // 45, lane 3 lies 135 below the notices.
    const double step
        = setting("barrage_line_baseHeight") + setting("barrage_line_floatHeight") * randomUnit();
    const double stageWidth = gameModel().stageWidth;
    line->setPosition(stageWidth, std::round(BARRAGE_HEIGHT + (isNotice ? 0 : m_lane * step)));
    // Longer ways take longer: a stage of 640 and a text of 160 add 2 seconds, so long comments
    // don't race.
    const double seconds = setting("barrage_base_time") - kSecondsLess
        + randomUnit() * setting("barrage_random_time")
        + kSecondsPerUnit * std::trunc(stageWidth + text->width());
    // The goal is the line's full width beyond the left edge. Without the disposal, finished lines
    // would pile up on the stage.
    Tween::to(*line, seconds, { { "x", -(attrs.bg ? attrs.bg->width() : text->width()) } },
        { .onComplete = { line.get(), [line = line.get()] { line->removeFromParent(Disposal::Dispose); } } });
}

void BarrageManager::addMyBarrage(Line attrs)
{
    if (isSilent())
        return;
    if (barrage_my_send_time > 0) {
        showText(msg(kTooSoonText));
        return;
    }
    // The pause starts with each accepted call, even for an empty text, and needs the running tick
    // to pass.
    barrage_my_send_time = numberToInt(setting("barrage_my_send_time"));
    if (!attrs.info.empty())
        _barrageList.push_front(std::move(attrs));
}

// Notices

void BarrageManager::checkNoticeBarrage(int type, const Value& data)
{
    const ModelUser& user = userModel();
    const auto text
        = [](const char* kind) { return gameModel().cfg_barrage["sys_msg"][kind][0]["msg"].toText(); };
    if (type == TYPE_WAGER)
        showNoticeBarrage(text("wager"), Value::list({ user.name, Tools::getName(data["id"].toText()) }));
    if (type != TYPE_UNIVERSE)
        return;
    const Value rewards = user.getRewards(data["data"]["syn_data"]);
    // Goes from last to first because each notice is put at the front; they then show in the order
    // of the rewards.
    for (int i = rewards.size(); i-- > 0;)
        if (const String id = rewards[i]["id"].toText(); ModelBingo::checkIsZB(id))
            showNoticeBarrage(
                text("universe"), Value::list({ user.name, rewards[i]["count"], Tools::getName(id) }));
}

void BarrageManager::showNoticeBarrage(const String& info, const Value& replaceArr)
{
    if (info.empty())
        return;
    // The newest shows next, and beyond the limit the one furthest back gives way.
    _noticeList.push_front(notice(info, replaceArr));
    if (_noticeList.size() > kMostOwnNotices)
        _noticeList.pop_back();
}

BarrageManager::Line BarrageManager::notice(const String& info, const Value& replaceArr)
{
    const Value settings = gameModel().cfg_barrage, arguments = Value::list();
    // Names may hold markup signs, which would otherwise be read as part of the notice's own
    // markup.
    for (const Value& argument : replaceArr.items())
        arguments.push(escapeMarkup(argument.toText()));
    return { Tools::subReplaceColorArr(info, arguments, settings["barrage_sys_colorArr"]),
        static_cast<uint32_t>(settings["barrage_sys_color"].toInt()) };
}

void BarrageManager::showText(const String& value, double x, double y, uint32_t color, bool isAddBg,
    Container* parent, const String& fontName, bool isIgnore)
{
    const double now = Clock::sinceStart();
    // A dropped repeat doesn't renew the time: after a toast at 0 ms, the same text is dropped at
    // 1000 and shows at 1600.
    if (isSilent() || (!isIgnore && value == _lastText && _lastTime >= 0 && now - _lastTime < kRepeatMs))
        return;
    _lastText = value;
    _lastTime = now;
    // The stage's parent is preferred, so that a toast isn't a child of the container that wipe()
    // empties.
    Container* const usual = _stage && _stage->parent() ? _stage->parent() : _stage.get();
    Container* const place = parent ? parent : usual;
    if (!place)
        return;
    // A new toast with a background replaces the earlier one in the usual place instead of
    // covering it.
    if (Node* const earlier = usual && isAddBg ? usual->childByName(kToastName) : nullptr)
        earlier->removeFromParent(Disposal::Dispose);
    const Ref<Container> toast = EffectManager::addToast(*place, value, x, y, color, isAddBg, fontName);
    if (isAddBg)
        toast->name = kToastName;
}
