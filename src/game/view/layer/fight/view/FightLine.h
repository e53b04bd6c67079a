#pragma once

#include "platform/value/Object.h"

#include <vector>

class PanelFight;

// Shares the height of the screen among the lines, and frames the units of each with its camera.
class FightLine final : public Object {
public:
    struct Layout {
        double lineY = 0; // The upper boundary on the screen.
        bool isShown = false; // The rest counts only then.
        double rectY = 0, rectH = 0; // The clip, seen from the strip.
        double maskY = 0; // Where the strip stands: the ground of its units.
        double maskH = 0; // Its share of the height.
    };

    explicit FightLine(PanelFight& screen);

    void refreshLine(double time);
    const std::vector<Layout>& updateLineObjList();
    static std::vector<Layout> layOut(const std::vector<double>& weights);
    void cameraLineMask(double time = 1);
    // Frames every open line, whichever the caller names. A cap from 0 on replaces the largest zoom.
    void cameraLine(bool isInit = false, int line = -1, double cap = -1);
    void clear() { lineObjList.clear(); }

    std::vector<Layout> lineObjList;

private:
    struct CameraMove;

    static CameraMove chooseMove(bool isInit, double cap);
    double largestZoom(int line) const;
    void moveCamera(int line, bool isInit, const CameraMove& move);
    void moveSeparator(int line, double time);

    PanelFight& m_screen;
};
