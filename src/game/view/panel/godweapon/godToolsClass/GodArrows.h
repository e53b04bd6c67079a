#pragma once

#include "game/base/Component.h"
#include "game/view/control/C_Button.h"

#include <array>

// The two arrows that turn a carousel. One that leads somewhere bobs; the other is grey and still.
class GodArrows final : public Component {
public:
    static constexpr std::string_view kLeft = "left", kRight = "right";

    explicit GodArrows(Callback<void(std::string_view direction)> onPress);
    ~GodArrows() override;

    void init() override;
    void place(double left, double right, double y);
    void show(int page, int pageCount);

private:
    struct Arrow {
        std::string_view direction;
        double outward;
        Ref<Container> home = {};
        Ref<Container> bob = {};
        Ref<C_Button> button = {};
    };
    static void show(const Arrow& arrow, bool isEnabled);

    const Callback<void(std::string_view)> m_onPress;
    std::array<Arrow, 2> m_arrows;
};
