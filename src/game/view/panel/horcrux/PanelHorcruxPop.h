#pragma once

#include "game/base/PanelBase.h"

// Base of the two pop-ups of a relic: its picture between arrows that page to others, a tip at the bottom,
// and the places of a stock, of a row for each stat, and of one or two buttons with their costs.
class PanelHorcruxPop : public PanelBase {
public:
    explicit PanelHorcruxPop(const Value& row);

    std::string_view type() const override { return PANEL_THREE; }
    const Value& row() const { return m_row; } // Of the relic that shows.
    Value relicId() const { return m_row["id"]; }
    virtual void updateView() = 0;

protected:
    static constexpr double kWidth = 580, kMiddle = kWidth / 2;
    static constexpr double kHeadingY = 284, kFirstRowY = 324, kRowStep = 30;
    static constexpr int kTextSize = 22;
    enum class Side : int8_t { Left = -1, Middle, Right };

    struct Texts {
        int title, tip, noOther;
    };
    void initFrame(double height, const Texts& texts, const std::function<bool(const Value& row)>& isPagedTo);
    virtual bool mayTurn() { return true; }

    void beginView(); // Empties m_view and shows the picture in it.
    String statLine(const Value& stat) const; // Its name and its value at the relic's level.
    static void addStock(Container& parent, const String& text, const String& currency);
    void addCost(Container& parent, Side side, const String& text, const String& currency) const;
    Ref<C_Button> addButton(Container& parent, Side side, int text, const char* skin, const char* name,
        Callback<void()> onPress) const;

    Ref<Container> m_view;

private:
    void turn(int direction);

    Value m_row;
    Value m_pagingIds = Value::list();
    int m_noOtherText = 0;
};
