#pragma once

#include "platform/display/Container.h"

struct SliderRange {
    double least = 0, greatest = 1;
    double step = 0; // 0: any value.
    bool operator==(const SliderRange&) const = default;
};

// Chooses a number by moving a thumb along a track.
// Event: "change", at each new value; without live values a drag tells only the last one.
class Slider final : public Container {
public:
    static constexpr std::string_view kChange = "change";

    // Both are stretched by whoever makes them; they are centred across the slider.
    Slider(double width, double height, Ref<Node> track, Ref<Node> thumb, SliderRange range = {});

    double value() const { return m_value; }
    void setValue(double value); // Held to the range and its steps.
    const SliderRange& range() const { return m_range; }
    void setRange(SliderRange range);
    void setLive(bool isLive) { m_isLive = isLive; }
    void setMargin(double margin); // Where the thumb's way begins and ends.

    const Ref<Node>& thumb() const { return m_thumb; }

    void dispose() override;
    Node* hit(Point local) override;
    Rect measure() const override { return { 0, 0, m_width, m_height }; }
    const NumberProperty* numberProperty(std::string_view name) const override; // "value"
    std::string_view typeName() const override { return "slider"; }

protected:
    bool hasBox() const override { return true; }
    void setBox(double width, double height) override;
    void listeningChanged(std::string_view type, bool isListening) override;

private:
    void onTouch(Event& event);
    void place();
    double held(double value) const;

    double m_width, m_height;
    Ref<Node> m_track, m_thumb;
    SliderRange m_range;
    double m_value;
    double m_toldValue;
    double m_margin = 0;
    bool m_isLive = true;
    Ref<Touch> m_touch;
};
