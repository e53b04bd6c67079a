#pragma once

#include "game/base/CommandBase.h"

// Decides which channel of comments belongs to what the player sees, fetches its batches for the engine and
// saves the player's own.
class CommandBarrage final : public CommandBase {
public:
    static constexpr const char* CHECK_BARRAGE_SHOW = "CHECK_BARRAGE_SHOW";
    static constexpr const char* GET_BARRAGE_MSG = "GET_BARRAGE_MSG";
    static constexpr const char* GET_BARRAGE_NEXT_MSG = "GET_BARRAGE_NEXT_MSG";
    static constexpr const char* SAVE_BARRAGE_MSG = "SAVE_BARRAGE_MSG";

    using CommandBase::CommandBase;

    void init() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;
    void serverFailed(const String& action, const Value& params) override;

private:
    enum class Button : uint8_t { Stays, Hidden };

    void onUpdateViewHandler(const Value& data);
    void decide(const Value& data);
    void decideAtLogin(const Value& data);
    void decideAtHome();
    void open(const String& type, const String& label);
    void close(const String& label, Button button = Button::Stays);

    void barrageEndHandler(const Value&);
    void fetch(const String& action, const String& type);
    void save(const Value& data);
    bool isOfOpenChannel(const Value& params);
    void checkBarrage(const Value& sys_msgArr, const Value& user_msgArr, bool isStart);

    Value openUiDic = Value::record(); // Channels by the class of a full screen.
    String _lastPanel; // Of the last decision.
    bool m_awaitsFirstBatch = false;
};
