#pragma once

#include "game/view/layer/barrage/BarrageType.h"
#include "platform/display/Container.h"

#include <deque>

// Moves the players' comments over the screens: with the seconds of the ticker it starts the next comment in
// a free lane, and the next notice above the lanes.
class BarrageManager final : public BarrageType {
public:
    struct Line {
        String info; // Markup; what players have written is escaped.
        uint32_t color = 0; // 0 is the usual dark one.
        Ref<Node> bg = {}; // Behind the player's own.
    };
    using Lines = std::deque<Line>; // The front one shows next.
    static constexpr int kEndless = -1;

    static BarrageManager& instance();
    void init(const Ref<Container>& stage); // Reads the settings.
    void reset(); // The container goes.

    // The budget counts the lanes' ticks; the engine stops when it is used up.
    void start(Lines showArr, Lines readyArr, Lines noticeArr, int barrageNum = 5, double barrageInitY = 200,
        int barrageMaxNum = kEndless);
    void ready(Lines readyArr, Lines noticeArr); // In place of all that waits.
    void stop(); // What moves already goes on.
    void wipe(); // All lines, those that move and those that wait.

    void addMyBarrage(Line attrs);
    void checkNoticeBarrage(int type = TYPE_HELL_PASS, const Value& data = {});
    void showNoticeBarrage(const String& info, const Value& replaceArr);
    static Line notice(const String& info, const Value& replaceArr); // The arguments are plain texts.

    void checkNotice();
    void checkBarrage();
    void showBarrage(const Line& attrs, bool isNotice = false);

    // A toast above the comments; as that of the EffectManager.
    void showText(const String& value, double x = 0.5, double y = 0.5, uint32_t color = 0xFFFFFF,
        bool isAddBg = true, Container* parent = nullptr, const String& fontName = {}, bool isIgnore = false);

    Weak<Container> _stage; // The comments move on it; null before the first login screen.
    Lines _barrageList, _noticeList;

private:
    void tick(int seconds);
    double setting(std::string_view key) const { return m_settings[key].toNumber(0); }

    Value m_settings;
    int BARRAGE_NUM = 5; // Lanes.
    double BARRAGE_HEIGHT = 200; // Where the notices run; the lanes lie below.
    int BARRAGE_MAX_NUM = kEndless; // What is left of the budget.
    int m_lane = 0; // Of the last comment, from 1.
    std::deque<int> _busyIndexArr; // Of the last comments.
    int barrage_my_send_time = 0; // Ticks until the player may write again.
    int barrage_end_time = 0; // Ticks without a waiting comment.
    String _lastText;
    double _lastTime = -1; // Of the last toast, in ms.
};
