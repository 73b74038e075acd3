/*
 * Decides what of a beacon the local player sees. The first frame lays the gathering ring once and
 * colours the distance text; after that OnFrame asks IsOfRivals anew and switches parts, panel and
 * ring by separate conditions. SetAwaitsPlayers only sets a flag that OnFrame reads, while
 * ShowSlots changes the slots at once.
 */
#include "game/match/modes/objects/Beacon.h"

#include "engine/effects/WorldLine.h"
#include "engine/network/Network.h"
#include "engine/panels/Text.h"
#include "engine/physics/Physics.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/player/ZelvorPlayerController.h"

void Beacon::Describe(ClassOf<Beacon>& it) {
    it.Field("uiRoot", &Beacon::uiRoot);
    it.Field("distanceText", &Beacon::distanceText);
    it.Field("survivalRadius", &Beacon::survivalRadius);
    it.Field("slots", &Beacon::slots);
}

void Beacon::OnFirstFrame() {
    if (survivalRadius)
        LayRingOnGround();
    const Ref<NetworkView> view = object.Get<NetworkView>();
    // Without a view, an owner in the room or a colour of theirs, the text keeps its colour.
    if (const RoomPlayer* builder = view ? network->Room().FindPlayer(view->Owner()) : nullptr)
        if (const std::optional<Vector3> colour = PlayerKeys::Color.Of(*builder))
            distanceText->SetColour(Colour{colour->x, colour->y, colour->z});
}

// False too while there is no local character or no actor on this object.
bool Beacon::IsOfRivals() const {
    const Ref<ZelvorActor> structure = object.Get<ZelvorActor>();
    return structure && ZelvorCharacter::Local() && !structure->IsOnLocalTeam();
}

void Beacon::OnFrame() {
    constexpr float RingSeenFrom = 30;
    // Its team comes a moment after the beacon itself.
    const bool isHidden = IsOfRivals();
    // The panel and the ring are left out, since each has its own condition below.
    for (const Ref<SceneObject>& part : object.Children())
        if (part != uiRoot && part != survivalRadius)
            part->SetActive(!isHidden);
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    uiRoot->SetActive(!isHidden && rig && GameControllerBase::IsRunning());
    if (survivalRadius)
        survivalRadius->SetActive(showSurvivalRadius && rig &&
                                  Distance(rig->transform.Position(), transform.Position()) < RingSeenFrom);
}

void Beacon::LayRingOnGround() const {
    constexpr int Corners = 72;
    // Over the edge of a path it goes on at the foot of the slope.
    constexpr float Step = 3, Deepest = 40, Lift = 0.25f;
    std::vector<Vector3>& points = survivalRadius->Get<WorldLine>()->points;
    points.clear();
    // Corners are 5 degrees apart, and corner 72 falls on corner 0 again to close the ring.
    for (int corner = 0; corner <= Corners; ++corner) {
        const Vector3 level =
            transform.Position() +
            Quaternion::Euler(0, 360.0f * float(corner) / Corners, 0).Forward() * GatheringRadius;
        // The ray ends 40 metres below the beacon's height; where it meets nothing, the corner is
        // left out.
        const auto ground = physics->Ray(level + Vector3::Up * Step, -Vector3::Up, Step + Deepest,
                                         LayersNamed({"Ground"}), Triggers::Skip);
        if (ground)
            points.push_back(ground->point + Vector3::Up * Lift);
    }
}

void Beacon::ShowSlots(int players, int present) {
    if (players == slotsShown && present == slotsLit)
        return;
    slotsShown = players;
    slotsLit = present;
    // With 4 players and 2 present, slots 0 and 1 are lit, 2 and 3 quiet, and the rest hidden.
    for (int index = 0; index < std::ssize(slots); ++index) {
        slots[index]->object.SetActive(index < players);
        slots[index]->SetIcon(index < present ? "check" : "player");
        slots[index]->SetColour(index < present ? "own" : "quiet");
    }
}
