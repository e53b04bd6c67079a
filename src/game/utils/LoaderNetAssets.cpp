#include "game/utils/LoaderNetAssets.h"

#include "platform/net/Http.h"

LoaderNetAssets& LoaderNetAssets::getInstance()
{
    static const Ref<LoaderNetAssets> instance = make<LoaderNetAssets>();
    return *instance;
}

void LoaderNetAssets::loadArray(std::vector<String> addresses)
{
    stop();
    mArrGroup = std::move(addresses);
    mArrIndex = 0;
    mArrMax = static_cast<int>(mArrGroup.size());
    loadLoop();
}

void LoaderNetAssets::loadLoop()
{
    m_load.cancelAll();
    mBytesLoaded = mBytesTotal = 0;
    if (mArrIndex < mArrMax)
        begin(mArrGroup[static_cast<size_t>(mArrIndex)]);
}

void LoaderNetAssets::stop()
{
    m_load.cancelAll();
    mArrGroup.clear();
    mArrIndex = mArrMax = 0;
}

void LoaderNetAssets::begin(const String& address)
{
    HttpRequest request { .address = address };
    request.progress = [this](double loaded, double total) {
        mBytesLoaded = loaded;
        mBytesTotal = total;
        mProgress(loaded, total);
    };
    m_load.own(httpSend(std::move(request), [this](HttpReply& reply) {
        if (reply.isOk)
            finish(std::move(reply.body));
        else
            fail();
    }));
}

void LoaderNetAssets::finish(Bytes bytes)
{
    Request request { mArrGroup[static_cast<size_t>(mArrIndex)], std::move(bytes) };
    ++mArrIndex;
    mComplete(request);
    if (request.isRefused) {
        --mArrIndex;
        fail();
    } else {
        loadLoop();
    }
}

void LoaderNetAssets::fail() { mIO_ERROR(); }
