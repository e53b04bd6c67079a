/*
 * Gathers bytes and cuts whole lines off the front; after an overlong line it yields nothing until
 * clear().
 */
#include "platform/net/LineReader.h"

namespace {

constexpr size_t kLongestLine = 1u << 20;

}

void LineReader::add(ByteView bytes)
{
    if (m_isOverlong)
        return;
    m_rest.erase(0, m_start);
    m_searched -= m_start;
    m_start = 0;
    m_rest += textOf(bytes);
}

std::optional<String> LineReader::next()
{
    while (!m_isOverlong) {
        const size_t end = m_rest.find("\r\n", m_searched);
        if (end == String::npos) {
            // A CR at the end is searched again, as its LF may come with the next add(): "ab\r"
            // leaves m_searched at 2.
            m_searched = std::max(m_start, m_rest.size() - (m_rest.ends_with('\r') ? 1 : 0));
            m_isOverlong = m_rest.size() - m_start > kLongestLine;
            return {};
        }
        const size_t begin = std::exchange(m_start, end + 2);
        m_searched = m_start;
        m_isOverlong = end - begin > kLongestLine;
        if (end > begin && !m_isOverlong)
            return m_rest.substr(begin, end - begin);
    }
    return {};
}

void LineReader::clear() { *this = {}; }
