#pragma once

#include <functional>

// Uniform in [0, 1), unseeded; tests replace the source.
double randomUnit();
void setRandomSource(std::function<double()> source); // None brings the own source back.
