/*
 * Turns the ownership of a gate into what the local player sees of it. The static methods answer
 * for any gate index from the mode being played, and keep no state. OnFrame asks StatusOf for its
 * own gate each frame, then sets light, marker and accent from it and from where the viewer
 * stands.
 */
#include "game/match/modes/objects/GateTeamVisualizer.h"

#include <algorithm>

#include "engine/scenery/Model.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/visuals/Floating.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/BasesMode.h"
#include "game/match/modes/objects/SideColours.h"

void GateTeamVisualizer::Describe(ClassOf<GateTeamVisualizer>& it) {
    it.Field("icon", &GateTeamVisualizer::icon);
    it.Field("gate", &GateTeamVisualizer::gate);
    it.Field("model", &GateTeamVisualizer::model);
    it.Field("light", &GateTeamVisualizer::light);
}

// Gate 0 gives "A" and gate 4 "E"; -1 and 5 give an empty string.
std::string GateTeamVisualizer::LetterOf(int gate) {
    constexpr int Letters = 5;
    return gate >= 0 && gate < Letters ? std::string(1, static_cast<char>('A' + gate)) : "";
}

// Neutral also when the mode played has no bases. An unowned gate is told apart before the teams
// are compared.
SupremacyIconController::Status GateTeamVisualizer::StatusOf(int gate) {
    using enum SupremacyIconController::Status;
    const Ref<BasesMode> mode = MatchMode::Played<BasesMode>();
    const int owner = mode ? mode->OwnerOf(gate) : ZelvorActor::NoTeam;
    return owner == ZelvorActor::NoTeam ? Neutral : owner == GameControllerBase::MyTeam() ? Ally : Rival;
}

// False for an index past the last stage, and for a stage whose base has no actor.
bool GateTeamVisualizer::IsAttacked(int gate) {
    const Ref<BasesMode> mode = MatchMode::Played<BasesMode>();
    const Ref<ZelvorActor> actor =
        mode && gate < std::ssize(mode->stages) ? ZelvorActor::Of(mode->stages[gate]->mainBase) : nullptr;
    return actor && GameControllerBase::instance->WasAttacked(*actor);
}

// Looks from above, without heights, for another base that is nearer than this one, within 25
// metres, ahead, and less than 5 metres off the line of sight. The cross product is that offset
// times the length of the way: for a gate 40 metres off, a base 3 metres aside gives 120, below
// 200, and hides the sign; one 6 metres aside gives 240 and does not.
bool GateTeamVisualizer::IsBehindNearGate(Vector3 eyes) const {
    constexpr float Near = 25, HalfWidth = 5;
    const Ref<BasesMode> mode = MatchMode::Played<BasesMode>();
    const Vector3 way = (transform.Position() - eyes).Flat();
    return mode && std::ranges::any_of(mode->stages, [&](const Ref<StageConfig>& stage) {
               if (!stage->mainBase)
                   return false;
               const Vector3 other = (stage->mainBase->transform.Position() - eyes).Flat();
               return stage->mainBase.Get() != &gate->object &&
                      other.Length() < std::min(Near, way.Length()) && Dot(other, way) > 0 &&
                      Cross(other, way).Length() < HalfWidth * way.Length();
           });
}

void GateTeamVisualizer::OnFrame() {
    // In the order of the states.
    static constexpr Colour Accents[] = {SideColours::Own, SideColours::Rivals, {0.25f, 0.27f, 0.3f}};
    const SupremacyIconController::Status status = StatusOf(thisGateIndex);
    light->SetActive(!gate->IsDead);
    // A viewer from above counts as none, which skips the test for gates in between.
    const Ref<SceneObject> viewer = IsViewerAbove() ? nullptr : Viewer();
    // At the end it would stand before the end board.
    icon->object.SetActive(AppSettings::instance->gameState != GameState::GameEnded &&
                           !(viewer && IsBehindNearGate(viewer->transform.Position())));
    icon->SetState(thisGateIndex, status);
    // In each frame, since `SideColours` may paint it too.
    model->accent = Accents[static_cast<int>(status)];
}
