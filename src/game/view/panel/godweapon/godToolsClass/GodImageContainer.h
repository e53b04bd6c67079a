#pragma once

#include "game/base/Component.h"

class GodArrows;
class GodImageSprite;
class Tween;

struct GodCarousel {
    bool createArrow = true;
    Callback<void(const Value& record)> callback = {}; // Hears of every move, but of no jump.
    bool showAvt = false;
};

// A row of artifact cards of which one shows. Only arrows and its owner turn it.
class GodImageContainer : public Component {
public:
    GodImageContainer(Value records, GodCarousel options = {}, double scale = 1);
    ~GodImageContainer() override;

    void init() override;
    double width() const override { return m_size.x; }
    double height() const override { return m_size.y; }

    // "left" or "right". A move that is under way ends at once.
    void changeImage(std::string_view direction, double time = 0.3);
    void scrollToPageIndex(int index);
    const Value& records() const { return m_records; }
    Value getSelectIndexData() const { return m_records[m_page]; }
    void updateGodDataByIndex(const Value& data);
    int gethorizontalPageCount() const { return m_records.size(); }
    int getSelectPageIndex() const { return m_page; }
    bool getScrolling() const { return m_move != nullptr; }

    void resetArrowXY(double dx = 0, double dy = 0); // From the middle.
    void showBtn(bool isVisible);

protected:
    GodImageContainer(Value records, GodCarousel options, Point size);
    virtual Ref<GodImageSprite> makeCard(const Value& record, bool showAvt) const;

private:
    GodImageSprite* cardAt(int page) const;
    void settle();
    void showArrows();

    const Value m_records;
    const GodCarousel m_options;
    const Point m_size;
    int m_page = 0, m_leftPage = 0;
    Ref<Container> m_strip;
    Ref<GodArrows> m_arrows;
    Ref<Tween> m_move;
};

// With the taller cards of a hero's view.
class GodImageContainerRole final : public GodImageContainer {
public:
    explicit GodImageContainerRole(Value records, GodCarousel options = {});

private:
    Ref<GodImageSprite> makeCard(const Value& record, bool showAvt) const override;
};
