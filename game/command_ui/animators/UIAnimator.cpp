/*
 * Plays one move of a panel, with a fade and, if wanted, a change of scale. TriggerEffect notes
 * the real time and shows the first moment; from then on OnFrame turns the time passed into a
 * progress from 0 to 1 and hands it to Show, until the duration is over. OnEnabled and
 * OnFirstFrame start it according to the trigger. Where the settings turn motion off,
 * TriggerEffect goes to the end by itself and OnFrame has nothing to do.
 */
#include "game/command_ui/animators/UIAnimator.h"

#include "engine/Game.h"
#include "engine/maths/Ease.h"
#include "engine/maths/Numbers.h"
#include "engine/panels/Group.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

Ease EaseOf(UIAnimator::ScaleFunction function) {
    using enum UIAnimator::ScaleFunction;
    return function == EaseIn ? Ease::In : function == EaseOut ? Ease::Out : Ease::InOut;
}

bool IsHandMenuOpen() {
    return ZelvorPlayerController::instance && ZelvorPlayerController::instance->contextualUIOpen;
}

}  // namespace

void UIAnimator::Describe(ClassOf<UIAnimator>& it) {
    it.Field("trigger", &UIAnimator::trigger);
    it.Field("duration", &UIAnimator::duration);
    it.Field("startPoint", &UIAnimator::startPoint);
    it.Field("endPoint", &UIAnimator::endPoint);
    it.Field("scaleFunction", &UIAnimator::scaleFunction);
    it.Field("useWorldPosition", &UIAnimator::useWorldPosition);
    it.Field("refObject", &UIAnimator::refObject);
    it.Field("alwaysUpdatePosition", &UIAnimator::alwaysUpdatePosition);
    it.Field("effect", &UIAnimator::effect);
    it.Field("canvas", &UIAnimator::canvas);
    it.Field("scaleAnimation", &UIAnimator::scaleAnimation);
    it.Field("startScale", &UIAnimator::startScale);
    it.Field("endScale", &UIAnimator::endScale);
    it.Method("TriggerEffect", &UIAnimator::TriggerEffect);
}

void UIAnimator::OnCreated() {
    if (!canvas)
        canvas = object.GetBelow<Group>(Inactive::Include);
}

void UIAnimator::OnEnabled() {
    // Runs each time the object is enabled, while OnStart plays only once, on the first frame.
    if (trigger == TriggerPoint::OnEnable)
        TriggerEffect();
}

void UIAnimator::OnFirstFrame() {
    if (trigger == TriggerPoint::OnStart)
        TriggerEffect();
}

void UIAnimator::TriggerEffect() {
    isAnimating = !AppSettings::instance || !AppSettings::instance->disableContextualTween;
    if (isAnimating) {
        began = Game::Current()->clock.RealNow();
        // Puts the panel at its start now, so it isn't seen for a frame where the last move left
        // it.
        Show(0);
        return;
    }
    MoveTo(endPoint);
    if (scaleAnimation == ScaleAnimation::Enabled)
        transform.SetLocalScale(endScale);
    if (canvas)
        canvas->SetAlpha(1);
}

void UIAnimator::OnFrame() {
    if (!isAnimating)
        return;
    const float passed = static_cast<float>(Game::Current()->clock.RealNow() - began);
    isAnimating = passed < duration;
    // The last call gets exactly 1, however late the frame: 0.05 s of 0.2 s give 0.25, but 0.21 s
    // give 1. A duration of 0 goes straight to 1 and is never divided by.
    Show(isAnimating ? passed / duration : 1);
}

void UIAnimator::Show(float progress) const {
    if (scaleAnimation == ScaleAnimation::Enabled)
        transform.SetLocalScale(Blend(startScale, endScale, Eased(Ease::Out, progress)));
    // The scale is set before this check and so changes even while the hand menu is closed. Time
    // runs on as well: a menu opened halfway finds the move halfway.
    if (!alwaysUpdatePosition && !IsHandMenuOpen())
        return;
    MoveTo(Blend(startPoint, endPoint, Eased(EaseOf(scaleFunction), progress)));
    // The fade takes the plain progress; only the move and the scale are eased.
    if (canvas)
        canvas->SetAlpha(effect == AnimationEffect::FadeIn ? progress : 1 - progress);
}

void UIAnimator::MoveTo(Vector3 point) const {
    // Without a refObject the point itself is the place in the world.
    if (useWorldPosition)
        transform.SetPosition(refObject ? refObject->transform.Position() + point : point);
    else
        transform.SetLocalPosition(point);
}
