#pragma once

#include "game/base/PanelBase.h"
#include "game/manager/BusListeners.h"
#include "game/view/panel/chat/ModelChat.h"

class TalkField;

// The chat: a tab for each channel, its messages, and a line to type in. It is built once the history has
// come. Sending is in PanelChatSending.cpp.
class PanelChat final : public PanelBase {
public:
    PanelChat();
    ~PanelChat() override;

    void init() override;
    void clear() override;

    void initView();
    void checkCostShow();
    void checkNews(); // The tip goes once the end of the list is near.
    int newsNum() const { return m_newsNum; } // Messages that came below what is in view.
    void setNewsNum(int count);
    void scrollToEnd();

private:
    void addTip();
    void tabTapped(Event&);
    void updateTabData();
    void listFilled();
    void received(Event& event);
    void addArrivals();
    void whisperTo(const Value& message);
    void showInput();

    void addSendLine();
    void showSendLine(); // As the tab has it.
    int freeSendsLeft() const;
    Value price() const; // [currency, amount] of the next send; none while it is free.
    bool maySend();
    void send();
    void sendTouched(Event& event);

    int tabIndex = ModelChat::TYPE_ALL_ZONE;
    std::array<int, 2> m_freeSends {}; // A day, by channel.
    std::optional<double> _chatTime; // Of the last send, in ms.
    Ref<ChatVo> _privatePeopleVo;
    int m_newsNum = 0;

    // A burst of messages becomes rows once, with the next frame.
    ModelChat::History m_arrivals;
    bool m_isFilled = false;
    Ref<Animatable> m_adding, m_showing;

    Ref<TalkField> m_input;
    Ref<Container> m_sendLine, m_tip;
    Ref<Node> m_privateDot;
    BusListeners m_listeners;
};
