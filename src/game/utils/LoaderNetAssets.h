#pragma once

#include "platform/value/Scope.h"
#include "platform/value/Value.h"

// Loads addresses strictly one after another. After a failure it waits for reLoad(), which begins with the
// item that failed.
class LoaderNetAssets : public Object {
public:
    struct Request {
        String address;
        Bytes bytes;
        bool isRefused = false; // Set by mComplete: the item counts as failed.
    };

    static LoaderNetAssets& getInstance();

    void loadArray(std::vector<String> addresses); // An empty list starts nothing and calls nothing.
    void loadLoop();
    void reLoad() { loadLoop(); }
    void stop(); // Breaks off silently.

    std::vector<String> mArrGroup;
    int mArrIndex = 0; // Items that are done, so also the place of the one under way.
    int mArrMax = 0;
    double mBytesLoaded = 0, mBytesTotal = 0; // Of the item under way; the total is 0 while unknown.

    Callback<void(Request&)> mComplete;
    Callback<void(double loaded, double total)> mProgress;
    Callback<void()> mIO_ERROR;

protected:
    virtual void begin(const String& address); // Ends with finish() or fail().
    virtual void finish(Bytes bytes);
    void fail();

    Scope m_load;
};
