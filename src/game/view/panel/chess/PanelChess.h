#pragma once

#include "game/base/PanelBase.h"

// The dice board. What a roll brings becomes the player's when the piece has arrived.
class PanelChess final : public PanelBase {
public:
    std::string_view type() const override { return PANEL_THREE; }
    void init() override;
    void clear() override;

    void showEffect(int steps, const Value& delta); // The dice, then the walk.
    void setStatus(int steps); // The walk.
    void updateTimes();
    void setBtnTouchable(bool isTouchable);

private:
    void addButtons();
    void addBoard();
    void addCells();
    Ref<Node> addSegment(int cell, Container& layer); // The one that leads to it.
    void markWalked(int cell);

    void roll();
    void step();
    void arrive();
    void receive(); // What waits for the end of the walk.
    void showObtained();
    void checkObtained();

    Ref<CommandBase> m_command;
    int m_cellCount = 0; // Of those on show.
    int m_walked = 0, m_stepsLeft = 0;
    Value m_delta; // Of the last roll, until it is the player's.
    Ref<Container> m_trail, m_marks, m_piece, m_pause;
    Ref<C_Button> m_roll, m_obtained;
    Ref<C_TextField> m_pauseText;
};
