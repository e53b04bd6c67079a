/*
 * Adds tools for tuning a figure: a button and a slider for each bone, a weight slider, and a
 * button for each animation. m_bonesScale outlives the figure, so addBonesUI can put earlier
 * scales on a newly built one, whereas m_slidersDic belongs to the current screen and is emptied
 * by clear(). Slider changes pass through slide, which alters the first figure and records bone
 * scales. changeBone swaps a bone's picture for a random effect and records nothing.
 */
#include "game/view/layer/fight/view/WarriorViewer.h"

#include "game/manager/EffectManager.h"
#include "game/utils/Config.h"
#include "game/utils/Tools.h"
#include "game/view/control/C_Button.h"
#include "game/view/control/Place.h"
#include "game/view/layer/effect/EffectTest.h"
#include "game/view/layer/fight/unit/Warrior.h"
#include "game/view/layer/fight/view/WarriorSprite.h"
#include "platform/app/Random.h"
#include "platform/display/Image.h"
#include "platform/ui/Slider.h"

namespace {

constexpr double kFirstBoneY = 100, kBoneStep = 20;
constexpr double kBoneButtonWidth = 70, kBoneSliderWidth = 160;
constexpr Point kWeightSlider { 280, 110 };
constexpr double kWeightSliderWidth = 320;
constexpr Point kFirstAnimation { 280, 140 }, kAnimationStep { 55, 35 };
constexpr int kAnimationColumns = 6;
constexpr double kButtonScale = 0.6;
constexpr SliderRange kRange { 0.5, 2, 0.05 };
constexpr int kBonesChangedAtOnce = 3;

// Those that only carry effects come last.
std::vector<String> boneNames(Skeleton& skeleton)
{
    std::vector<String> names;
    for (const SkeletonJoint& bone : skeleton.joints())
        names.push_back(bone.name());
    // false sorts before true, so "leg" comes ahead of "eff1" in spite of the alphabet.
    std::ranges::sort(names, {}, [](const String& name) { return std::pair(name.starts_with("eff"), name); });
    return names;
}

Ref<Slider> newSlider(double width)
{
    const Ref<Image> track = Tools::getImage("fight_boss_mp_bg"),
                     thumb = Tools::getImage(Config::UI_BG_TAG0_);
    track->setWidth(width);
    track->setHeight(kBoneStep);
    track->setAlpha(0.3);
    thumb->setHeight(kBoneStep - 2);
    // Needs the height set first, since it takes its measure from the resulting scaleY.
    thumb->setScaleX(0.65 * thumb->scaleY());
    thumb->setAlpha(0.8);
    const auto slider = make<Slider>(width, kBoneStep, track, thumb, kRange);
    slider->setMargin(10);
    return slider;
}

Ref<Node> randomEffect()
{
    // The second draw is a new one: with even draws from 0 to 1, particles come up 30% of the
    // time, images 0.7 x 0.7 = 49% and skeletons 21%.
    const int kind = randomUnit() < 0.3 ? EffectTest::kParticles
        : randomUnit() < 0.7            ? EffectTest::kImage
                                        : EffectTest::kSkeleton;
    const Value record = EffectTest::getRndAttrs(kind);
    record.set("isg", 1); // The battle stands still.
    return EffectManager::instance().addEffectOne(record);
}

}

void WarriorViewer::addBonesUI(WarriorSprite& figure)
{
    if (!m_showSpr || !figure.body())
        return;
    m_slidersDic.clear();
    double y = kFirstBoneY;
    for (const String& bone : boneNames(*figure.body())) {
        // Sizes are divided by the scale applied below: 70 / 0.6 is about 117, which shows as 70
        // again and ends where the slider begins.
        const auto button = Place::button(*m_showSpr, bone, "ui_bg_line_small_0001",
            { 0, y, kBoneButtonWidth / kButtonScale, kBoneStep / kButtonScale },
            { this, [this, bone] { changeBone(bone); } });
        button->setFontSize(20);
        button->setScale(kButtonScale);
        addSlider(bone, { kBoneButtonWidth, y }, kBoneSliderWidth);
        // addSlider only shows the stored scale; the figure itself has to be given it here.
        if (const auto stored = m_bonesScale.find(bone); stored != m_bonesScale.end())
            figure.body()->joint(bone).setOwnScale(stored->second);
        y += kBoneStep;
    }
    // The empty bone name marks the weight, which slide treats apart.
    addSlider({}, kWeightSlider, kWeightSliderWidth);
    addAnimationButtons(figure);
}

void WarriorViewer::addSlider(const String& bone, Point place, double width)
{
    const Ref<Slider> slider = newSlider(width);
    slider->name = bone.empty() ? "weight" : "scale of " + bone;
    slider->setPosition(place.x, place.y);
    const auto stored = m_bonesScale.find(bone);
    // Set before the listener is added, so showing the stored value does not call slide.
    slider->setValue(stored == m_bonesScale.end() ? 1 : stored->second);
    // The listener holds a bare pointer because a Ref in the slider's own listener would keep the
    // slider alive.
    slider->on(Slider::kChange,
        { this, [this, bone, slider = slider.get()](Event&) { slide(bone, slider->value()); } });
    m_showSpr->addChild(slider);
    m_slidersDic.push_back({ slider, bone });
}

void WarriorViewer::slide(const String& bone, double value)
{
    WarriorSprite* const figure = firstFigure();
    if (!figure || !figure->body())
        return;
    // The weight returns before m_bonesScale is written, so its slider starts at 1 whenever it is
    // rebuilt.
    if (bone.empty()) {
        figure->setWeight(value);
        return;
    }
    figure->body()->joint(bone).setOwnScale(value);
    m_bonesScale[bone] = value;
}

void WarriorViewer::addAnimationButtons(WarriorSprite& figure)
{
    std::vector<String> names = figure.body()->actionNames();
    std::ranges::sort(names);
    int index = 0;
    for (const String& name : names) {
        const Point place { kFirstAnimation.x + index % kAnimationColumns * kAnimationStep.x,
            kFirstAnimation.y + index / kAnimationColumns * kAnimationStep.y };
        // The name is captured by value because the button outlives the loop, and the figures are
        // looked up at the press rather than kept.
        const auto play = [this, name] {
            forEachFigure([&name](WarriorSprite& shown) { shown.playAnimation(name, true); });
        };
        Place::button(*m_showSpr, name, C_Button::SMALL2,
            { place.x, place.y, kAnimationStep.x / kButtonScale, kAnimationStep.y / kButtonScale },
            { this, play })
            ->setScale(kButtonScale);
        ++index;
    }
}

void WarriorViewer::allDonesRandom()
{
    // The rebuild empties m_slidersDic through clear(), so it must come before the loop and not
    // within it.
    refreshShow();
    for (const auto& [slider, bone] : m_slidersDic) {
        slider->setValue(0.5 + randomUnit());
        // Takes the value back from the slider, so that bone and slider agree.
        slide(bone, slider->value());
    }
}

void WarriorViewer::changeBone(const String& name)
{
    const WarriorSprite* const figure = firstFigure();
    if (!figure || !figure->body() || m_slidersDic.empty())
        return;
    const int last = static_cast<int>(m_slidersDic.size()) - 1;
    for (int pass = 0; pass < (name.empty() ? kBonesChangedAtOnce : 1); ++pass) {
        // An unnamed change draws from the sliders' names, the weight's empty one included. Draws
        // may repeat, and a joint that tests false uses up its pass, so fewer than three bones may
        // change.
        SkeletonJoint bone
            = figure->body()->joint(name.empty() ? m_slidersDic[Tools::getRandom(0, last)].bone : name);
        if (!bone)
            continue;
        // The reference keeps the old picture alive until it has been replaced and can be cleared.
        const Ref<Node> old = bone.picture();
        bone.setPicture(randomEffect());
        Tools::clearDisplayObject(old);
    }
}
