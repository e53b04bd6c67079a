/*
 * Wraps Place with the look and names that the artifact screens share, and adds two shared
 * actions: the question that leads to summoning and the step onward in a tutorial. effect() and
 * portrait() can return null, so a caller must test the result before using it.
 */
#include "game/view/panel/godweapon/godToolsClass/GodParts.h"

#include "game/base/Shorthand.h"
#include "game/view/control/ItemIcon.h"
#include "game/view/layer/guide/Tutorial.h"
#include "game/view/panel/godweapon/ModelGodMain.h"

namespace GodParts {

namespace {

constexpr uint32_t kButtonTextColor = 0x5D2800;
constexpr int kSummoningQuestion = 22109;

void openSummoning()
{
    // PanelGodFunc::tabsReady() reads this mark and then opens the tab kept in tableIndex, so it
    // is set before another panel shows.
    model<ModelGodMain>().select_from = ModelGodMain::kFromSummoning;
    showPanel("PanelOpenAward");
}

}

Ref<C_Button> button(Container& parent, int text, const char* name, const Rect& box, Callback<void()> onPress)
{
    const auto result = Place::button(parent, msg(text), C_Button::NORMAL3, box, std::move(onPress));
    result->setFontColor(kButtonTextColor);
    result->name = name;
    return result;
}

Ref<Node> effect(Container& parent, const String& id, Point origin)
{
    const Ref<Node> result = Place::effectFrom(parent, id, origin);
    if (result) {
        result->name = id;
        result->setTouchable(false);
    }
    return result;
}

Ref<ItemIcon> portrait(Container& parent, const String& hero, Point corner, double scale)
{
    const auto icon = refCast<ItemIcon>(Place::emblem(parent, hero, corner));
    if (icon) {
        icon->clearType();
        icon->setScale(scale);
    }
    return icon;
}

void offerSummoning() { showQuestion(msg(kSummoningQuestion), openSummoning); }

void continueLesson(std::string_view group)
{
    Tutorial::release(group);
    Tutorial::advance(group);
}

}
