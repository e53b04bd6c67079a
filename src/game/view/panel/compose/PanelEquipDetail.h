#pragma once

#include "game/base/PanelBase.h"

// Tells where the item `framentId` of ModelBag can be had: the stages that drop it, or else who offers it. A
// side part of the pop-up of an equipment slot, or a pop-up of its own when it is opened with that slot.
class PanelEquipDetail final : public PanelBase {
public:
    PanelEquipDetail() { setType(PANEL_NODE); }
    void init() override;

private:
    void addHeader(const String& itemId);
    void addSources(const String& itemId);
    void addNote(const String& text);
    void goBack();
};
