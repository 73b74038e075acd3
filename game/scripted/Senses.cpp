#include "game/scripted/Senses.h"

#include <algorithm>
#include <stdexcept>

#include "engine/input/Input.h"
#include "engine/objects/Find.h"
#include "engine/panels/Text.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/Camera.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"

Ref<Camera> Senses::View() {
    const std::vector<Ref<Camera>> cameras =
        Camera::AllFor(input->headset.isShowing ? Camera::Output::Headset : Camera::Output::Window);
    if (cameras.empty())
        throw std::runtime_error("No camera is on, so the player sees nothing.");
    return cameras.front();
}

const Transform& Senses::Eyes() {
    return View()->transform;
}

Vector3 Senses::Feet() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!rig)
        return Eyes().Position();
    return rig->centerEyeAnchor->transform.Position().Flat() + Vector3::Up * rig->transform.Position().y;
}

Quaternion Senses::Facing() {
    return Quaternion::Look(Cross(Eyes().Right(), Vector3::Up));
}

const Transform& Senses::Floor() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    return (rig ? rig->trackingSpaceRoot : View()->object.Parent())->transform;
}

const Transform& Senses::Pointing(Side side) {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    return (side == Side::Left ? rig->leftHandAnchor : rig->rightHandAnchor)->transform;
}

Side Senses::MainSide() {
    return Side::Right;
}

Vector3 Senses::MiddleOf(const SceneObject& object) {
    for (const Ref<Collider>& collider : object.GetAllBelow<Collider>())
        if (collider->IsOn())
            return collider->WorldBounds().Centre();
    return object.transform.Position();
}

bool Senses::Sees(const SceneObject& object) {
    const Vector3 eyes = Eyes().Position(), way = MiddleOf(object) - eyes;
    const std::optional<Hit> hit =
        physics->Ray(eyes, way, way.Length(), LayersNamed({"Default", "Ground"}), Triggers::Skip);
    return !hit || hit->object->Root().Get() == &object;
}

std::vector<Ref<SceneObject>> Senses::Enemies() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const int team = rig && rig->myCharacter ? rig->myCharacter->teamId : 0;
    std::vector<Ref<SceneObject>> enemies;
    for (const Ref<ZelvorActor>& actor : FindAll<ZelvorActor>())
        if (actor->teamId >= 0 && actor->teamId != team && !IsDead(actor->object))
            enemies.push_back(actor->object);
    return enemies;
}

bool Senses::IsDead(const SceneObject& object) {
    const Ref<ZelvorActor> actor = object.Get<ZelvorActor>();
    return actor && actor->CurrentHealth <= 0;
}

bool Senses::Reads(const std::string& words) {
    return std::ranges::any_of(FindAll<Text>(), [&](const Ref<Text>& text) {
        return text->IsOn() && text->Get().find(words) != std::string::npos;
    });
}
