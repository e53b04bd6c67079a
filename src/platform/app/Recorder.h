#pragma once

#include "platform/value/Value.h"

#include <functional>

// In tests, what would reach out of the program is written down here in place of being done.
struct Recorder {
    // Null when things are really done.
    static Recorder* current();
    static void setCurrent(Recorder* recorder);

    struct Alert {
        String title, text;
        std::vector<String> buttons;
        std::function<void(int button)> press;
    };
    std::vector<Alert> alerts; // Those that are open, the oldest first.

    struct ServiceCall {
        String service, operation;
        Value arguments;
    };
    std::vector<ServiceCall> serviceCalls;

    std::vector<String> openedAddresses; // In the system's browser.

    struct PlayedSound {
        String name;
        double volume;
        double fromMs;
    };
    std::vector<PlayedSound> sounds;

    struct SavedFile {
        String defaultName;
        Bytes content;
    };
    std::vector<SavedFile> savedFiles; // By the save dialog.
};
