#pragma once

#include "game/base/Component.h"
#include "game/manager/BusListeners.h"

class GodArrows;
class GodImageContainer;
class GodInfoSprite;

// A carousel of artifacts beside the info box of the one that shows. A move raises "god_update".
class GodScrollSprite : public Component {
public:
    static constexpr double ALL_WIDTH = 600;
    using Selection = Callback<void(const Value& record)>;

    explicit GodScrollSprite(Value records, Selection callback = {}, double scale = 1);
    ~GodScrollSprite() override;

    void init() override;
    void clear() override;

    void scrollToPageIndex(int index);
    Value getSelectGodData() const;
    String getSelectGodId() const { return getSelectGodData()["god_id"].toText(); }
    void resetArrowXY(double dx, double dy); // Outside the edges, and below the cards' middle.

protected:
    struct Layout {
        double width, cardsX, infoX, infoScale;
    };
    GodScrollSprite(Ref<GodImageContainer> cards, Selection callback, Layout layout);

private:
    void turn(std::string_view direction);
    void showInfo(const Value& record);
    void showArrows();

    const Ref<GodImageContainer> m_cards;
    const Selection m_callback;
    const Layout m_layout;
    Ref<GodInfoSprite> m_info;
    Ref<GodArrows> m_arrows;
    BusListeners m_listeners;
};

// With the taller cards of a hero's view.
class GodScrollSpriteRole final : public GodScrollSprite {
public:
    static constexpr double ALL_WIDTH = 615, ALL_HEIGHT = 510;

    GodScrollSpriteRole(Value records, Selection callback);
};
