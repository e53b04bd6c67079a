/*
 * Shows one of three views in the dialog of the player's own mine, chosen by the progress that
 * ModelGraveOre holds. init() builds the empty frame, then show() sets the heading and puts the
 * matching view into m_holder. While the dialog is open, EVENT_FINDING_TO_FINDEND leads to
 * mineFinished(), which swaps in the view of the finished mine through the same show().
 */
#include "game/view/panel/graveore/PanelClass/PanelGraveOreSelectType.h"

#include "game/base/Shorthand.h"
#include "game/event/MainEvent.h"
#include "game/manager/PanelRegistry.h"
#include "game/utils/Tools.h"
#include "game/view/panel/graveore/PanelClass/PanelGraveOreFindEnd.h"
#include "game/view/panel/graveore/PanelClass/PanelGraveOreFindStart.h"
#include "game/view/panel/graveore/PanelClass/PanelGraveOreFinding.h"
#include "game/view/panel/graveore/ToolsClass/MineParts.h"

namespace {

const bool isRegistered = registerPanel<PanelGraveOreSelectType>("PanelGraveOreSelectType");

constexpr int kStartText = 22701, kRunningText = 22702, kFinishedText = 22703;

constexpr double kWidth = 610, kHeight = 350, kHolderYWithBadges = 85;
constexpr Point kHolder { 25, 100 };

}

PanelGraveOreSelectType::PanelGraveOreSelectType() = default;
PanelGraveOreSelectType::~PanelGraveOreSelectType() = default;

void PanelGraveOreSelectType::init()
{
    initPop({ .w = kWidth, .h = kHeight });
    // The title stays empty here because show() sets it together with the view.
    m_heading = MineParts::addTitleBar(*this, kWidth, "");
    m_holder = Place::group(*this, kHolder);
    resetClose();
    m_listeners.add(MainEvent::EVENT_FINDING_TO_FINDEND, { this, &PanelGraveOreSelectType::mineFinished });

    const ModelGraveOre& mines = model<ModelGraveOre>();
    if (mines.progressType() == ModelGraveOre::GRAVE_FIND_START) {
        // The holder moves up from 100 to 85 when the start view has double rewards to mark.
        if (mines.checkHaveDouble())
            m_holder->setY(kHolderYWithBadges);
        show(kStartText, make<PanelGraveOreFindStart>());
    } else if (mines.progressType() == ModelGraveOre::GRAVE_FIND_ING) {
        show(kRunningText, make<PanelGraveOreFinding>());
    } else if (mines.progressType() == ModelGraveOre::GRAVE_FIND_END) {
        show(kFinishedText, make<PanelGraveOreFindEnd>());
    } else {
        // An unknown state is only logged. The dialog stays open with an empty heading and an
        // empty holder.
        Tools::debug({ "寻宝的类型传值错误" });
    }
}

void PanelGraveOreSelectType::clear()
{
    m_listeners.clear();
    PanelBase::clear();
}

void PanelGraveOreSelectType::show(int title, const Ref<Node>& view)
{
    m_heading->setText(msg(title));
    // The old view has to go first, or the new one would lie on top of it.
    Tools::clearChildren(m_holder.get());
    m_holder->addChild(view);
}

void PanelGraveOreSelectType::mineFinished(const Value&)
{
    // The event alone isn't enough: the state is asked for again, and the view stays as it is
    // unless the mine has really ended.
    if (model<ModelGraveOre>().getCurrentFindType() == ModelGraveOre::GRAVE_FIND_END)
        show(kFinishedText, make<PanelGraveOreFindEnd>());
}
