#pragma once

#include "platform/display/Container.h"

// The story box of a tutorial step: its text, the figures that speak it, and the speaker's name.
class GuideStory final : public Container {
public:
    enum class Arrow : uint8_t { Hidden, Shown }; // It tells that a tap goes on.

    void show(const Value& story, Arrow arrow); // Once it is on the stage.
    std::string_view typeName() const override { return "story"; }

private:
    void addBox();
    void addText();
    void addArrow();
    void addSpeaker(const Value& speaker);
    void addName();
    bool isOnRight() const { return m_story["align"] == 1; }

    Value m_story;
    Rect m_box;
    double m_figureX = 0;
    int m_speakers = 0;
};
