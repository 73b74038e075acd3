#include "game/tutorials/ControllerButtonsController.h"

#include "engine/effects/WorldLine.h"
#include "engine/panels/Text.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"

void ControllerButtonsController::Button::Describe(ClassOf<Button>& it) {
    it.Field("part", &Button::part);
    it.Field("light", &Button::light);
}

void ControllerButtonsController::Describe(ClassOf<ControllerButtonsController>& it) {
    it.Field("standardButtons", &ControllerButtonsController::standardButtons);
    it.Field("infoText", &ControllerButtonsController::infoText);
    it.Field("infoGO", &ControllerButtonsController::infoGO);
    it.Field("infoLine", &ControllerButtonsController::infoLine);
    it.Field("restingPlace", &ControllerButtonsController::restingPlace);
}

void ControllerButtonsController::Hold(VRInteractor& hand) {
    // Seen from the right hand: clear of a gun, on the side of the other one, and turned so that the eyes
    // meet its trigger and grip too.
    constexpr Vector3 BesideItem{-0.14f, 0.03f, 0.08f};
    constexpr float InProfile = -62;
    isLeft = hand.IsLeftHand();
    const float side = isLeft ? -1 : 1;
    const bool isBeside = bool(hand.heldItem);
    // On that side is the hand menu, when it is open, and above are the words that say what to do.
    isOutside = isBeside && ZelvorPlayerController::instance->contextualUIOpen;
    if (isOutside)
        return StandOutside(hand, side);
    const Quaternion turn = isBeside ? Quaternion::Euler(0, InProfile * side, 0) : Quaternion();
    transform.SetPlace(
        hand.transform.PointToWorld(isBeside ? BesideItem.Scaled({side, 1, 1}) : Vector3::Zero),
        hand.transform.Rotation() * turn);
}

void ControllerButtonsController::StandOutside(const VRInteractor& hand, float side) {
    // The hand points down at the menu, or across, and the model would hide its own trigger.
    constexpr Vector3 FromHand{0.14f, 0.04f, 0.12f};
    constexpr float InProfile = 62;
    const Vector3 eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform.Position(),
                  place = hand.transform.PointToWorld(FromHand.Scaled({side, 1, 1}));
    transform.SetPlace(place, Quaternion::Look(place - eyes) * Quaternion::Euler(0, InProfile * side, 0));
}

void ControllerButtonsController::HighlightButton(Controls::Control::Part part) {
    for (const Button& button : standardButtons)
        button.light->SetActive(false);
    lit = nullptr;
    for (const Button& button : standardButtons)
        if (button.part == part)
            lit = button.light;
    if (lit)
        lit->SetActive(true);
}

void ControllerButtonsController::SetInfoText(const std::string& info, const std::string& icon) {
    infoGO->SetActive(!info.empty());
    infoLine->object.SetActive(!info.empty());
    // The light says which one it is, except of a pad, which the model lacks.
    infoText->SetIcon(icon.starts_with("pad") || !IsSeen() ? icon : "");
    infoText->SetText(info);
    if (!info.empty())
        PlaceLabel();
}

bool ControllerButtonsController::IsSeen() const {
    constexpr float InView = 30;
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    // A label before the eyes would hang behind the hand menu, to which that hand points.
    return isOutside || Angle(eyes.Forward(), transform.Position() - eyes.Position()) < InView;
}

void ControllerButtonsController::PlaceLabel() {
    // So near that a cabin hides none of it, also from who looks down.
    constexpr float AtArmsLength = 0.9f, BelowGaze = 0.18f, FarSize = 1.53f;
    const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
    const bool isSeen = IsSeen();
    // Farther outside it would leave the view.
    constexpr Vector3 OverModel{0, 0.075f, 0};
    const Vector3 rest = isOutside ? OverModel : restingPlace.Scaled({isLeft ? -1.0f : 1.0f, 1, 1});
    const Vector3 place =
        isSeen
            ? transform.Position() + Quaternion::Look((transform.Position() - eyes.Position()).Flat()) * rest
            : eyes.Position() + eyes.Forward() * AtArmsLength - Vector3::Up * BelowGaze;
    infoGO->transform.SetPlace(place, Quaternion::Look(place - eyes.Position()));
    infoGO->transform.SetLocalScale(Vector3::One * (isSeen ? 1 : FarSize));
    const Vector3 start = lit ? lit->transform.Position() : transform.Position();
    infoLine->points = {start, place};
}
