#pragma once

#include <vector>

// How long the lines of a list are along its way. Finding a line by place and a place by line takes the same
// few steps for any length of list. Lines never measured count with an estimate.
class RowExtents {
public:
    int count() const { return static_cast<int>(m_lines.size()); }
    void reset(int count); // All unmeasured.
    void insert(int line);
    void erase(int line);
    void measure(int line, double extent);
    void setEstimate(double extent);
    double estimate() const { return m_estimate; }
    double average() const; // Of the measured ones; 0 without any.

    double extent(int line) const { return m_lines[line] < 0 ? m_estimate : m_lines[line]; }
    double before(int line, double gap) const; // Where the line begins.
    double total(double gap) const; // Without a gap after the last one.
    int lineAt(double place, double gap) const; // The line that the place, or the gap after it, belongs to.

private:
    void rebuild();
    void add(int line, double difference);

    std::vector<double> m_lines; // Negative: not measured.
    std::vector<double> m_sums; // Each holds the sum of a span whose length is the lowest bit of its number.
    double m_estimate = 0;
};
