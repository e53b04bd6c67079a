#pragma once

#include "game/base/CommandBase.h"
#include "platform/display/Container.h"

// Base of the root view, its layers, every panel and the shared controls. It builds itself in init(), which
// runs once, when it first reaches the stage, and ends in clear(), which runs once, when it leaves it.
class Component : public Container {
public:
    Component();

    virtual void registerListener();
    virtual void ADDED_TO_STAGE(Event& event);
    virtual void REMOVED_FROM_STAGE(Event& event);
    virtual void init() { }
    // Drops every listener of the view, its command and its children.
    virtual void clear();

    virtual CommandBase* command() const { return m_command.get(); }
    virtual void setCommand(Ref<CommandBase> command) { m_command = std::move(command); }

    bool perform(NodeAction action) override;
    std::string_view typeName() const override { return "component"; }

private:
    Ref<CommandBase> m_command;
};
