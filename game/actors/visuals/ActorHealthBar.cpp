/*
 * Shows an actor's health, or the progress of some work, on a bar that faces the viewer. A running
 * flash, a hold or a progress keeps its object on; the late frame counts the flash down, switches
 * the object off once none of the three is left, and otherwise fills, paints and scales the bar.
 */
#include "game/actors/visuals/ActorHealthBar.h"

#include <algorithm>

#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/scenery/Drawn.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/visuals/Floating.h"
#include "game/foundation/settings/AppSettings.h"

namespace {

constexpr float BarSeconds = 2.5f;
constexpr float BarSteadyFrom = 16;
constexpr float PulseSeconds = 0.5f;
constexpr float PulseGrowth = 0.75f;

}  // namespace

void ActorHealthBar::Describe(ClassOf<ActorHealthBar>& it) {
    it.Field("fill", &ActorHealthBar::fill);
    it.Field("ownColour", &ActorHealthBar::ownColour);
    it.Field("rivalColour", &ActorHealthBar::rivalColour);
    it.Field("alienColour", &ActorHealthBar::alienColour);
    it.Field("progressColour", &ActorHealthBar::progressColour);
}

void ActorHealthBar::OnCreated() {
    actor = ZelvorActor::Of(object);
    size = transform.LocalScale();
}

void ActorHealthBar::Flash() {
    shownFor = BarSeconds;
    object.SetActive(true);
}

void ActorHealthBar::Hold(bool holds) {
    isHeld = holds;
    // Ends a running flash as well, so after letting go only a progress can keep the bar on.
    shownFor = 0;
    object.SetActive(holds || progress);
}

void ActorHealthBar::ShowProgress(std::optional<float> share) {
    progress = share;
    object.SetActive(isHeld || progress);
}

void ActorHealthBar::Pulse() {
    pulseLeft = PulseSeconds;
}

void ActorHealthBar::Hide() {
    // Has to come first, as Hold(false) leaves the object on while there is a progress.
    progress.reset();
    Hold(false);
}

Colour ActorHealthBar::SideColour() const {
    if (actor->teamId == ZelvorActor::AlienTeam)
        return alienColour;
    // Without a local character there is no side to compare with, and the bar gets the own colour.
    return actor->IsOnLocalTeam() || !ZelvorCharacter::Local() ? ownColour : rivalColour;
}

TextureAsset ActorHealthBar::OwnersPicture() const {
    // Friends tell their armies apart; among rivals the side matters more.
    const KnownRoom& room = network->Room();
    const Ref<AppSettings> settings = AppSettings::instance;
    if (!settings || room.Players().size() < 2 || settings->IsPlayingInVersusMode() || actor->ownerId <= 0 ||
        actor->teamId == ZelvorActor::AlienTeam)
        return {};
    return settings->PlayerHealthBar(AppSettings::FindPlayerIndexColor(room, actor->id));
}

void ActorHealthBar::Paint() {
    const TextureAsset picture = progress ? TextureAsset() : OwnersPicture();
    fill->SetTexture("colourMap", picture);
    fill->SetColour("colour", progress ? progressColour : picture.IsNone() ? SideColour() : Colour());
}

void ActorHealthBar::OnLateFrame() {
    shownFor -= FrameTime();
    if (!actor || (shownFor <= 0 && !isHeld && !progress)) {
        object.SetActive(false);
        return;
    }
    fill->SetFloat("fill", progress.value_or(actor->HealthShare()));
    Paint();
    pulseLeft = std::max(pulseLeft - FrameTime(), 0.0f);
    // Up and back once: with 0.5 seconds left the factor is 1, at 0.25 it is 1.75, at 0 it is 1
    // again.
    const float swell = 1 + PulseGrowth * PingPong(2 * pulseLeft / PulseSeconds, 1);
    // Starts from the size kept at creation; scaling the present one would add up frame by frame.
    transform.SetLocalScale(size * (FaceViewer(transform, BarSteadyFrom) * swell));
}
