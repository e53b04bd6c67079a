#pragma once

#include "platform/value/ByteView.h"
#include "platform/value/Value.h"

#include <optional>

// One message of the remoting envelope, as client and server exchange it.
struct RemotingMessage {
    String target; // Service of a request; "/1/onResult" or "/1/onStatus" of an answer.
    String answerTarget; // "/1" of a request.
    Value body; // The one argument of a request, or the result.
};

// Empty when the body cannot be written.
[[nodiscard]] std::optional<Bytes> writeRemotingRequest(const RemotingMessage& message);
[[nodiscard]] std::optional<Bytes> writeRemotingAnswer(const RemotingMessage& message);
// Empty for what is no such envelope. A body that is a list of arguments stays a list.
[[nodiscard]] std::optional<std::vector<RemotingMessage>> readRemoting(ByteView bytes);
