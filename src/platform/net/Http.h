#pragma once

#include "platform/value/ByteView.h"
#include "platform/value/Scope.h"

struct HttpReply {
    bool isOk = false; // All arrived with a status below 400.
    int status = 0; // 0 when no answer came.
    Bytes body; // Empty after a failure.
    String error; // For the log; "" when all went well.

    std::string_view text() const; // Without a mark of the byte order.
};

struct HttpRequest {
    String address; // http or https.
    String contentType; // Not empty: the body is posted.
    Bytes body;
    size_t limit = 256u << 20; // A longer answer is a failure.
    std::function<void(double loaded, double total)> progress; // The total is 0 while unknown.
};

using HttpHandler = std::function<void(HttpReply&)>; // May move the body out.

// Each request ends exactly once, with the handler or by cancel(). Requests run in parallel; the answer comes
// through the loop. Keep the result in a Scope, or drop it and let the request run.
Ref<Cancelable> httpSend(HttpRequest request, HttpHandler done);
Ref<Cancelable> httpGet(const String& address, HttpHandler done);
// Posts form variables (see encodeForm).
Ref<Cancelable> httpPostForm(const String& address, const Value& fields, HttpHandler done);
