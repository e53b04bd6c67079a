#pragma once

#include "game/view/layer/ui/BottomMenu.h"

class ItemMenu;

// The launcher of the features: a button in the corner that unfolds a row and a column of icons, and the
// chat's button.
class PanelBottom final : public BottomMenu {
public:
    PanelBottom();
    ~PanelBottom() override;

    void init() override;
    void clear() override;

    bool isShow() const override { return m_state != kFold; }
    bool isTag() const override { return m_isTag; }
    C_Button* menu() const override { return m_menu.get(); }
    void showEffect(int type, bool isCode = false) override;

    ItemMenu* getMenu(std::string_view id) const; // Null without such an entry.
    void updateEnterTag(); // The folded menu's button shows that an entry has a dot.
    void checkChat(); // Makes its button once the chat is unlocked.
    void setChatVisible(bool isVisible);

private:
    using Entries = std::vector<Ref<ItemMenu>>; // The one next to the button first.

    void addDim();
    void addMenuButton();
    void addRow(const Value& ids);
    void addColumn(const Value& ids);
    void slideEntries();
    void tellState();
    void toggle(Event& event);
    void dimTouched(Event& event);
    void unfolded(const Value& data);

    Ref<Quad> m_dim;
    Ref<C_Button> m_menu, m_chat;
    Ref<Container> m_glows;
    Entries m_row, m_column;
    int m_state = 0; // Asked for last.
    bool m_isTag = false;
};
