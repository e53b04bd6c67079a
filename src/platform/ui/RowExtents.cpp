/*
 * Holds the line lengths twice: as measured, and as partial sums in a binary indexed tree, which
 * numbers the lines from 1. A measurement or a change at the end touches a few sums; an insert or
 * erase elsewhere and a new estimate rebuild them all in one pass. Gaps are left out of the sums
 * and added by the queries.
 */
#include "platform/ui/RowExtents.h"

#include <algorithm>
#include <bit>

namespace {

int lowestBit(int number) { return number & -number; }

}

void RowExtents::reset(int count)
{
    m_lines.assign(count, -1);
    rebuild();
}

void RowExtents::rebuild()
{
    m_sums.assign(m_lines.size() + 1, 0);
    for (int number = 1; number <= count(); ++number) {
        m_sums[number] += extent(number - 1);
        // Sum 6 covers the lines numbered 5 and 6 and is passed on to sum 8.
        if (const int next = number + lowestBit(number); next <= count())
            m_sums[next] += m_sums[number];
    }
}

void RowExtents::insert(int line)
{
    m_lines.insert(m_lines.begin() + line, -1);
    if (line + 1 < count() || m_sums.empty())
        return rebuild();
    // One at the end only needs the spans that end with it.
    const int number = count();
    double sum = m_estimate;
    // A new number 8 adds sums 7, 6 and 4 to its own estimate.
    for (int below = 1; below < lowestBit(number); below *= 2)
        sum += m_sums[number - below];
    m_sums.push_back(sum);
}

void RowExtents::erase(int line)
{
    m_lines.erase(m_lines.begin() + line);
    if (line == count())
        m_sums.pop_back();
    else
        rebuild();
}

void RowExtents::measure(int line, double extent)
{
    const double difference = extent - this->extent(line);
    m_lines[line] = extent;
    if (difference != 0)
        add(line, difference);
}

void RowExtents::setEstimate(double extent)
{
    m_estimate = extent;
    rebuild();
}

double RowExtents::average() const
{
    double sum = 0;
    int measured = 0;
    for (const double extent : m_lines)
        if (extent >= 0) {
            sum += extent;
            ++measured;
        }
    return measured ? sum / measured : 0;
}

void RowExtents::add(int line, double difference)
{
    for (int number = line + 1; number <= count(); number += lowestBit(number))
        m_sums[number] += difference;
}

double RowExtents::before(int line, double gap) const
{
    double sum = line * gap;
    for (int number = line; number > 0; number -= lowestBit(number))
        sum += m_sums[number];
    return sum;
}

double RowExtents::total(double gap) const { return count() ? before(count(), gap) - gap : 0; }

int RowExtents::lineAt(double place, double gap) const
{
    int line = 0;
    for (int step = static_cast<int>(std::bit_floor(m_lines.size())); step > 0; step /= 2) {
        const int next = line + step;
        if (next > count())
            continue;
        const double length = m_sums[next] + step * gap;
        if (length <= place) {
            line = next;
            place -= length;
        }
    }
    return std::clamp(line, 0, std::max(count() - 1, 0));
}
