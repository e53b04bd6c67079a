#pragma once

class Painter;

// Frames a second and draw calls in the top left corner of the stage.
class RateReadout {
public:
    void draw(Painter& painter, int drawCalls);

private:
    double m_sinceMs = 0;
    int m_frames = 0;
    int m_rate = 0;
};
