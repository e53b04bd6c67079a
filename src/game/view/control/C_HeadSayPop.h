#pragma once

#include "game/base/Component.h"

class C_TextPop;
class Image;

// A shopkeeper who has something to say about whatever the player does. The lines are lists of message ids
// under "0" to "4", of which the first three count.
class C_HeadSayPop final : public Component {
public:
    static constexpr std::string_view COMEIN = "0";
    static constexpr std::string_view BUY = "1";
    static constexpr std::string_view REFRESH = "2";
    static constexpr std::string_view SELLOUT = "3";
    static constexpr std::string_view HEADCLICK = "4";

    // The voice may be "". With a mask only the lower part of the head takes touches.
    C_HeadSayPop(const String& id, int type, const Value& config, bool isAddMask = false);

    void comein();
    void buy() { say(BUY); }
    void refresh() { say(REFRESH); }
    void sellout() { say(SELLOUT); }
    void headclick() { say(HEADCLICK, false); }
    void show(const String& text, bool isNow);
    void offsetText(int x, int y); // Where the bubble stands.

    double height() const override;

    void init() override;
    void clear() override;
    std::string_view typeName() const override { return "speaker"; }

private:
    void say(std::string_view list, bool isNow = true);
    void touched(Event& event);

    String m_id;
    int m_type;
    Value m_config;
    const bool m_isAddMask;
    Ref<Image> m_head;
    Ref<C_TextPop> m_bubble;
    Point m_offset;
};
