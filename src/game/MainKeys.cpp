/*
 * Answers key presses: the back key on Android, and a set of test keys elsewhere. keyPressed()
 * first drops what is meant for the system, a web page or a text field, then tries developerKey(),
 * and only what that turns down goes on to the Alt keys or to leaving the game. The actions work
 * on the model, the stage's viewport and the monitor, which are shared with the rest of Main.
 */
#include "game/Main.h"

#include "game/base/Shorthand.h"
#include "game/data/ModelUser.h"
#include "game/event/MainEvent.h"
#include "game/manager/EffectManager.h"
#include "game/pf/PlatformFactory.h"
#include "game/utils/LocalStore.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_NativeWebView.h"
#include "game/view/layer/game/ModelGame.h"
#include "platform/app/Application.h"
#include "platform/app/Clock.h"
#include "platform/display/Stage.h"
#include "platform/native/TextInput.h"
#include "platform/native/WebView.h"
#include "shell/ConfigSys.h"

#include <fstream>

namespace {

// Ids for msg(), which gives the question and the words on its two buttons.
constexpr int kQuitQuestion = 65030, kYes = 20045, kNo = 20060;
constexpr double kScaleStep = 0.1;
constexpr int kMostPatience = 10; // Seconds.
constexpr int kDigit8 = '8';

bool isPageOpen()
{
    // Only a page that is on a stage counts; one that lives without being shown holds no keys
    // back.
    return std::ranges::any_of(WebView::live(), [](const Ref<WebView>& page) { return page->stage(); });
}

String shown(bool flag) { return flag ? "true" : "false"; }

// Pictures a second and memory, in the corner of the window.
class Monitor final : public NativeSprite {
public:
    Monitor()
    {
        m_text = make<NativeText>(220, 0, "", kAppFont, 20, 0x7CFF9E, TextFit::Down);
        m_text->setGlow({ .color = 0, .blurX = 3, .blurY = 3, .strength = 6 });
        addChild(m_text);
        setTouchable(false);
        on("frame", this, &Monitor::count);
    }

private:
    void count(Event&)
    {
        ++m_frames;
        const double now = Clock::sinceStart(), passed = now - m_since;
        if (passed < 1000)
            return;
        // Divided by the time that really passed, as a slow frame can stretch the second: 45
        // frames in 1500 ms make 30 fps.
        m_text->setText(std::to_string(static_cast<int>(std::lround(m_frames * 1000 / passed))) + " fps  "
            + std::to_string(usedMegabytes()) + " MB");
        m_frames = 0;
        m_since = now;
    }
    static long usedMegabytes()
    {
        // The second number in statm is the resident memory in pages: 25600 pages of 4 KB make 100
        // MB. Where the file cannot be read, both numbers stay 0.
        constexpr long kPageKb = 4;
        long all = 0, resident = 0;
        std::ifstream("/proc/self/statm") >> all >> resident;
        return resident * kPageKb / 1024;
    }

    Ref<NativeText> m_text;
    int m_frames = 0;
    double m_since = Clock::sinceStart();
};

}

void Main::keyPressed(Event& event)
{
    const auto& key = static_cast<const KeyEvent&>(event);
    // Android uses no key but Back, and without a stage even that is not cancelled here.
    if (m_game->isAND) {
        if (key.code == KeyCode::Back && m_stage) {
            event.cancel(); // The game stays in front.
            askToLeave();
        }
        return;
    }
    if (key.control) // Ctrl+Space switches the input method.
        return;
    if (!key.alt && isPageOpen()) // They are meant for the page, even if it has not been clicked yet.
        return;
    // Of the keys used here without Alt, just these two also type a character.
    const bool writes = !key.alt && (key.code == KeyCode::Space || key.code == KeyCode::Backquote);
    // They are meant for the text field, even if a tap has taken its focus. The console has fields, too, and
    // closes by the key that opened it.
    if (writes && !TextInput::shown().empty() && !EffectManager::instance().getTest())
        return;
    // Comes before the test for Alt, so these keys do the same with Alt held, and Alt also gets
    // them past the checks for pages and fields.
    if (developerKey(key.code))
        return;
    if (key.alt)
        developerKeyWithAlt(key.code);
    else if (key.code == KeyCode::Backquote)
        announce(MainEvent::EXIT_GAME);
}

void Main::askToLeave()
{
    const String question = msg(kQuitQuestion);
    EX_LOCAL* const channel = PlatformFactory::instance().getExtension();
    // Without a text or a channel nobody can be asked, so the shell gets the exit event with error
    // 1.
    if (question.empty() || !channel)
        m_nativeStage->raise(ConfigSys::NATIVE_STATUS_EXIT, Value::record({ { "error", 1 } }));
    else
        channel->exitFun(Value::record({ { "error", 0 }, { "title", "" }, { "content", question },
            { "okStr", msg(kYes) }, { "noStr", msg(kNo) } }));
}

// True means that the key is used up, even if there was no stage or no test mode to act on, so
// keyPressed() goes no further.
bool Main::developerKey(int code)
{
    switch (code) {
    case KeyCode::Home:
        if (m_stage) // None between two games.
            m_stage->setShowsRate(!m_stage->showsRate());
        return true;
    case KeyCode::Space:
    case KeyCode::F1:
        if (!m_stage || m_stage->isRunning()) // Under the book its boxes would swallow touches.
            EffectManager::instance().showTest();
        return true;
    case KeyCode::End:
        if (m_game->isTest)
            toggleMonitor();
        return true;
    // The codes of the function keys follow each other, so this is F2, and the cases below are F4
    // and F5.
    case KeyCode::F1 + 1:
        if (m_stage)
            m_stage->isRunning() ? m_stage->stop() : m_stage->start();
        return true;
    case KeyCode::F1 + 3: {
        const String uid = userModel().uid;
        Application::instance().setClipboard(uid);
        toast("已复制uid： " + uid);
        return true;
    }
    case KeyCode::F1 + 4:
        Tools::gc();
        Application::instance().releaseMemory();
        toast("已强制gc");
        return true;
    default:
        return false;
    }
}

void Main::developerKeyWithAlt(int code)
{
    switch (code) {
    case KeyCode::Equals:
        changeDisplayScale(kScaleStep);
        break;
    case KeyCode::Minus:
        changeDisplayScale(-kScaleStep);
        break;
    case KeyCode::Backquote:
        LocalStore::setObject(LocalStore::TEAM1, {});
        LocalStore::setObject(LocalStore::TEAM2, {});
        toast("清理布阵： true");
        break;
    case kDigit8:
        // While this is on, NetConnect::succeed() throws away about seven in ten successful
        // replies and sends their calls again.
        m_game->isLost = !m_game->isLost;
        toast("丢包测试：70% " + shown(m_game->isLost));
        break;
    case KeyCode::NumpadMinus:
    case KeyCode::NumpadPlus: {
        // NetConnect::tick() compares each call's waited ticks with this number, so a change also
        // reaches calls that are under way.
        int& patience = m_game->isResend;
        if (code == KeyCode::NumpadMinus)
            patience = patience > 0 ? patience - 1 : 1;
        else if (patience < kMostPatience) // The usual setting is beyond it.
            ++patience;
        toast("重发时间：" + std::to_string(patience) + "秒");
        break;
    }
    case 'T':
        // This flag decides whether the End key may switch the monitor; m_isTest, which comes from
        // the shell, is a separate one.
        m_game->isTest = !m_game->isTest;
        toast("开启测试：" + shown(m_game->isTest));
        break;
    case 'A': {
        const CalendarTime time = Clock::calendar(m_game->serverTime);
        // Minutes since midnight: 14:30 gives 870.
        toast("服务器时间(分):" + std::to_string(time.hour * 60 + time.minute));
        break;
    }
    default:
        break;
    }
}

// From as large as the window allows down to a tenth.
void Main::changeDisplayScale(double step)
{
    if (!m_stage)
        return;
    // The present scale is read back from the viewport: 960 for a stage of 640 is 1.5, and one
    // step up asks for 1.6.
    const double width = m_stage->stageWidth(), wanted = m_stage->viewport().width / width + step;
    // Rounding to whole tenths keeps errors from adding up and brings an odd scale into line: from
    // 1.125 a step down asks for 1.025 and gets 1.0.
    const double scale = std::round(wanted / kScaleStep) * kScaleStep;
    if (scale < kScaleStep)
        return;
    // From full size on, the shell's viewport returns with its own offset; a smaller picture sits
    // at the window's origin.
    const bool isWhole = scale * width >= m_viewport.width;
    m_stage->setViewport(isWhole ? m_viewport : Rect { 0, 0, width * scale, m_stage->stageHeight() * scale });
    // Text fields and web pages are placed again by hand, and only after the viewport has its new
    // size.
    TextInput::placeAll();
    C_NativeWebView::placeAll();
}

void Main::toggleMonitor()
{
    if (m_monitor) {
        // The field is null before the monitor is disposed, so the next press makes a new one.
        std::exchange(m_monitor, nullptr)->removeFromParent(Disposal::Dispose);
        return;
    }
    m_monitor = make<Monitor>();
    m_nativeStage->addChild(m_monitor);
}
