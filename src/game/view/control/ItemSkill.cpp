/*
 * Shows a skill's texture at the cell's size and hands touches to describe() if the skill's tag
 * asks for it.
 */
#include "game/view/control/ItemSkill.h"

#include "game/data/SkillData.h"
#include "game/utils/Tools.h"
#include "platform/display/Image.h"
#include "platform/display/Touch.h"

void ItemSkill::init()
{
    const auto skill = data().as<SkillData>();
    // Without a skill or its config the name is an empty String, and no null is read.
    const auto icon = make<Image>(Tools::getTexture(skill && skill->config ? skill->config->res : String()));
    icon->setWidth(kSize);
    icon->setHeight(kSize);
    addChild(icon);
    on(TouchEvent::kType, this, &ItemSkill::onTouch);
}

void ItemSkill::onTouch(Event& event)
{
    const auto touch = static_cast<TouchEvent&>(event).touch(*this);
    const auto skill = data().as<SkillData>();
    if (touch && touch->phase != TouchPhase::Hover && skill && skill->tag == "show_description")
        describe(*touch);
}
