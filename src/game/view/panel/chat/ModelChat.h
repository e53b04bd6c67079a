#pragma once

#include "game/base/ModelBase.h"
#include "game/view/panel/chat/vo/ChatVo.h"

#include <array>
#include <deque>

class Container;
class TextField;

// The last messages of each channel, and what their rows need to show them.
class ModelChat final : public ModelBase {
public:
    static constexpr std::string_view IDENTITY = "ModelChat";
    // Channels, and the tabs of the screen
    static constexpr int TYPE_ALL_ZONE = 0, TYPE_ZONE = 1, TYPE_GANG = 2, TYPE_PRIVATE = 3;
    static constexpr std::array<std::string_view, 4> kMethods { "chat_all_zone", "chat_zone", "",
        "chat_private" };
    static constexpr size_t kKept = 50; // Of a channel.

    using History = std::deque<Ref<ChatVo>>; // The oldest first.

    ModelChat();
    ~ModelChat() override;

    void init(); // Forgets all messages.
    void addData(int channel, Ref<ChatVo> message);
    const History& history(int channel) const { return m_histories.at(channel); }
    static int channelOf(std::string_view method); // -1 for any other.

    struct Wrapped {
        String msg; // With line breaks.
        int lineNum = 1;
        double maxWidth = 0;
    };
    static Wrapped getRealText(const String& text, int fontSize, double width); // Of plain text.

    // The name is markup. A negative offset lets it begin left of its plate.
    static Ref<Container> getUserNameAndVip(const String& name, Container& parent, int vip = 0,
        uint32_t color = 0xFFFFFF, int size = 25, double offsetX = 0);

private:
    double measure(const String& text, int fontSize);

    std::array<History, kMethods.size()> m_histories;
    Ref<TextField> m_ruler; // Never shown.
};
