#pragma once

#include <cstddef>
#include <vector>

// Samples stand left and right in turn.

// Echoes of a room that die away within two seconds. They go on behind the end, so leave space for them.
void addRoom(std::vector<float>& samples, double share);

// As loud to the ear as wanted, in dB below the loudest that a file can hold; peaks are bent rather than cut.
void setLoudness(std::vector<float>& samples, double decibels);
