#pragma once

#include "platform/display/Container.h"

class List;

// A row of a list. The list puts it into its content, sets index and owner, then the data, and only then
// reads its width, height and padding. So a row finds its parents while it builds: row - content - list -
// owner of the list. Rows are reused: when one leaves the view or the list its data becomes none at once.
// Event: "change", when it is selected or no longer is.
class ListRow : public Container {
public:
    static constexpr std::string_view kChange = "change";

    int index() const { return mIndex; }
    virtual void setIndex(int index) { mIndex = index; }
    List* owner() const { return mOwner; }
    virtual void setOwner(List* owner) { mOwner = owner; }
    const Value& data() const { return _data; }
    virtual void setData(const Value& data); // The same object again does nothing.
    bool isSelected() const { return mIsSelected; }
    virtual void setSelected(bool isSelected);
    double padding() const { return mPadding; }
    virtual void setPadding(double padding) { mPadding = padding; } // Free space kept around the row.

    std::string_view typeName() const override { return "row"; }

protected:
    // Builds the row anew from its data, inside the call; without data it only takes down what stood.
    virtual void commitData() = 0;

    int mIndex = -1;
    List* mOwner = nullptr;
    Value _data;
    bool mIsSelected = false;
    double mPadding = 0;
};
