#pragma once

#include "platform/ui/ListRow.h"

// Base of list rows, and of cells that panels make themselves: setting the data builds it anew, setting none
// empties it.
class ItemBase : public ListRow {
public:
    void initUI(); // Builds it anew; for data that was changed in place.
    void dispose() override; // It can be filled again.

    // Builds from data(). Listeners are added here too.
    virtual void init() { }
    virtual void layout() { }
    virtual void clear(); // Ends what init() began, then calls this one.

    bool perform(NodeAction action) override;
    std::string_view typeName() const override { return "item"; }

protected:
    void commitData() override;
};
