#pragma once

#include "platform/value/Value.h"

// Opens and closes panels by class name, for models and the request channel, which know no panel. The panel
// manager registers itself here.
class PanelAccess {
public:
    static inline PanelAccess* current = nullptr; // Null as long as nothing can be shown.

    virtual bool isPanelOpen(std::string_view name) const = 0;
    virtual void openPanel(std::string_view name, const Value& arguments = {}) = 0;
    virtual void closePanel(std::string_view name) = 0;

protected:
    ~PanelAccess() = default;
};
