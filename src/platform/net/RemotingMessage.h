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

// Empty for what is no such envelope. Bodies in the older form of values are read too.
[[nodiscard]] std::optional<std::vector<RemotingMessage>> readRemotingRequests(ByteView bytes);
[[nodiscard]] std::optional<std::vector<RemotingMessage>> readRemotingAnswers(ByteView bytes);
