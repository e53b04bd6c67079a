#pragma once

#include "game/base/CommandBase.h"
#include "game/view/panel/roleinfo/RoleParts.h"

class PanelRoleInfo;

// Every growth of a hero goes through here: the tabs and pop-ups ask over the bus, it checks and sends, and
// shows the reply. A reply changes the player even when the screen has closed.
class CommandRoleInfo final : public CommandBase {
public:
    using CommandBase::CommandBase;

    void init() override;
    void clear() override;
    void viewMessage(const String& action, const Value& data) override;
    void serverMessage(const String& action, const Value& reply) override;
    void serverFailed(const String& action, const Value& params) override;

private:
    void offerStarUp();
    void ROLE_STARUP_ENTER(const Value& data);
    void starredUp(PanelRoleInfo& panel);
    void starUpShown();

    void ROLE_RANKUP(const Value& data);
    void ROLE_RANKUP_ENTER(const Value& data);
    void rankedUp(PanelRoleInfo& panel);
    void ROLE_RANKUPEFFECT_COMPLETE(const Value& data);

    void ROLE_EQUIPUP(const Value& data);
    void ROLE_EQUIPUPALL(const Value& data);
    void dressed(PanelRoleInfo& panel, double guideSeconds);

    void ROLE_SKILLUSE(const Value& data);
    void ROLE_SKILLBUY(const Value& data);
    void buySkillPoints(int price);
    void skillRaised(PanelRoleInfo& panel, const Value& index);
    void pointsBought(PanelRoleInfo& panel);

    void ROLE_EXP_USE(const Value& data);
    void ROLE_EXPUSE_ONMYSELF(const Value& data);
    void ROLE_EXPUSE_LEVELUP(const Value& data);
    void fed(PanelRoleInfo& panel, const Value& counts);

    void ROLE_UPDAEINFO(const Value& data);
    void MENU_CLICK(const Value& data);

    void showResult(std::string_view popUp);
    void holdGuide();
    void releaseGuide();
    void resumeGuide(); // Releases it and goes on to the next step.

    bool m_holdsGuide = false;
};
