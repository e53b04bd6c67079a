#pragma once

#include "platform/native/NativeLayer.h"

// A dialog of the shell. It lies over whatever is on the native stage, earlier dialogs included, and raises
// "TipUpdatePanel_remove" there when it goes.
class TipUpdatePanel final : public NativeSprite {
public:
    static constexpr std::string_view REMOVE = "TipUpdatePanel_remove";

    struct Options {
        String font;
        double size = 24; // Of title and button, in pixels; the message is a little smaller.
        String title;
        String content;
        String btn; // Empty: the dialog has no button.
        Callback<void()> click;
        double gapY = 5; // Between title and message.
    };

    static Ref<TipUpdatePanel> getTipUpdatePanel(NativeSprite& stage, Options options);
    static void clearQueue(NativeSprite& stage); // Presses all dialogs that are there.
    static std::vector<Ref<TipUpdatePanel>> onStage(NativeSprite& stage); // The topmost is the last.

    explicit TipUpdatePanel(Options options);

    void changeTxt(const String& text); // The dialog keeps its size.
    void onCLICK(); // Acts, then closes.
    void closeSelf();

    std::string_view typeName() const override { return "dialog"; }

private:
    void build();
    Ref<NativeText> makeText(const String& text, double size, double width) const;
    void addButton(NativeSprite& panel, double width, double y);
    void removed(Event& event);

    Options m_options;
    Ref<NativeText> m_message;
};
