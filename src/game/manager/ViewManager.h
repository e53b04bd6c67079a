#pragma once

#include "game/base/PanelLayers.h"

#include <vector>

// How a panel is opened.
struct PanelOpening {
    Value args = {}; // For the panel's constructor, now and whenever it is brought back.
    String isIgore = {}; // Another slot than the panel's own.
    Callback<void()> fun = {}; // After a pop-up's opening effect.
};

// Opens and closes every screen, pop-up and message box by class name, and knows the way back: closing a
// screen brings back what it had replaced, made anew from its name and arguments.
class ViewManager {
public:
    static ViewManager& instance();

    // The layers sign up; null leaves the other one as it is.
    void registerLayers(HostLayer* ui, RootLayer* loading);
    void unregister(bool ui = true);

    void showPanel(std::string_view cl, const PanelOpening& opening = {});
    void closePanel(std::string_view cl, const Callback<void()>& fun = {});

    Ref<PanelBase> checkExisit(std::string_view cl, std::string_view type = {}, bool isRemove = false);
    bool exisit(std::string_view cl) const;
    enum class Step : uint8_t {
        Auto, // Brings panels back only when the last entry's count runs out.
        Back, // Always.
        Again, // Always, and the last entry stays.
    };
    void checkClose(Step step); // One step back.

    // The way back. A class name is "" when there is none.
    String getLastPanel(bool isAll = true, bool isCheckFight = false) const;
    int getPanelOneTwoCount() const; // Full screens on the way back, less one.
    bool getExisitOneOrTwo(std::string_view type, std::string_view c = {}, bool isCheck = false) const;
    bool checkScene() const { return !m_returns.empty(); }
    bool checkMenu() const { return m_returns.size() > 1; }
    void setArgs(const String& key, const String& value, const Value& args);

    int getThreeLength() const { return static_cast<int>(m_three.size()); }
    bool isOpen() const { return m_isOpen; } // Whether the last request was to open, not to close.
    bool isLoginMain() const { return !m_uiLayer; }

    // At most one message box. Each button is {text, fun, args}; an empty record has the default label. A new
    // box takes the place of the open one, whose callbacks never run.
    void showAlert(const String& title, const String& content, const Value& btns = {}, const Value& fun = {},
        bool isSys = false, int lineMax = 15);
    void closeAlert(const Callback<void()>& fun = {}); // The callback comes after the closing effect.
    void closeAlertAll();
    struct Alert {
        Ref<PanelBase> box;
        String title, content;
        Value buttons;
        Value fun; // Called after any close.
        bool isSys; // Above everything, and not part of a tutorial.
    };
    const std::vector<Alert>& alerts() const { return m_alerts; }

    void hideInput(bool value); // True shows the native text inputs.
    void closeAllPanel(bool b = false); // True: also forgets the way back and brings the city back.
    void clear();

    // Called for every touch that ends beside the player comments.
    void registerClick(Callback<void()> fun);
    void unregisterClick();

    bool getMenuTag() const;
    C_Button* getMenu() const;
    RootLayer* root() const { return m_loadLayer.get(); }

private:
    struct Entry {
        String c;
        Ref<PanelBase> p; // Null while it is off the screen.
        String type;
        int count; // How many more steps back it survives.
        Value args;
    };
    using Group = std::vector<Entry>; // Never empty.
    using Panels = std::vector<Ref<PanelBase>>;
    enum class Mode : uint8_t { Open, Reopen };

    void open(std::string_view cl, const PanelOpening& opening, Mode mode);
    void openScreen(const Entry& entry, Mode mode);
    void openScreenLike(const Entry& entry, Mode mode);
    void openPop(const Entry& entry, const Callback<void()>& fun, Mode mode);
    void openNode(const Entry& entry, Mode mode);
    void openTop(PanelBase& panel);
    void record(const Entry& entry, Mode mode);
    void checkShow(std::string_view type, std::string_view c);
    void placeTooltip(PanelBase& panel) const;
    void bringUp(const PanelBase& panel);
    void dropLast();
    void resultClosed();
    void restore();

    Panels* panelsOf(std::string_view type);
    void takeOffHost(PanelBase& panel);
    void takeOffRoot(PanelBase& panel);
    void forget(const PanelBase& panel);
    void inputRule(std::string_view cl);
    void rootTouched(Event& event);

    bool m_isOpen = true;
    Weak<HostLayer> m_uiLayer;
    Weak<RootLayer> m_loadLayer;
    Panels m_ones, m_twos, m_three, m_top;
    std::vector<Alert> m_alerts;
    std::vector<Group> m_returns;
    Callback<void()> m_clickFun;
    const EventCallback m_touchListener { [this](Event& event) { rootTouched(event); } };
};
