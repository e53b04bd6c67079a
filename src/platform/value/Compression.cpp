#include "platform/value/Compression.h"

#include <zlib.h>

Bytes deflateBytes(ByteView bytes, Packing packing)
{
    uLongf size = compressBound(bytes.size());
    Bytes packed(size);
    [[maybe_unused]] const int result = compress2(packed.data(), &size, bytes.data(), bytes.size(),
        packing == Packing::Stored ? Z_NO_COMPRESSION : Z_DEFAULT_COMPRESSION);
    assert(result == Z_OK);
    packed.resize(size);
    return packed;
}

std::optional<Bytes> inflateBytes(ByteView bytes, size_t limit)
{
    if (bytes.size() > std::numeric_limits<uInt>::max())
        return {};
    z_stream stream {};
    if (inflateInit(&stream) != Z_OK)
        return {};
    const std::unique_ptr<z_stream, int (*)(z_stream*)> ending(&stream, inflateEnd);
    stream.next_in = const_cast<Bytef*>(bytes.data());
    stream.avail_in = static_cast<uInt>(bytes.size());

    // One byte more than allowed tells a result that is just as long as the limit from a longer one.
    const size_t longest = std::min<size_t>(limit, std::numeric_limits<uInt>::max() - 1) + 1;
    Bytes result(std::min(longest, bytes.size() + 1024));
    int status = Z_OK;
    while (true) {
        stream.next_out = result.data() + stream.total_out;
        stream.avail_out = static_cast<uInt>(result.size() - stream.total_out);
        status = inflate(&stream, Z_NO_FLUSH);
        if (status != Z_OK || stream.avail_out != 0 || result.size() == longest)
            break;
        // The rest is likely to be packed as well as what has come. Memory that is not needed costs time too.
        const double ratio = static_cast<double>(stream.total_out) / std::max<uLong>(stream.total_in, 1);
        const double expected = std::min(1.1 * ratio * bytes.size(), 1.0 * longest);
        result.resize(std::min(longest, std::max(result.size() * 5 / 4, static_cast<size_t>(expected))));
    }
    if (status != Z_STREAM_END || stream.total_out > limit)
        return {};
    result.resize(stream.total_out);
    return result;
}
