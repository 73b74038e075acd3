/*
 * Fills a mark with a team letter and a stage number from the thing of the `EditorActor` above it,
 * at the first frame and then whenever that actor's `Changed` fires. Each late frame turns and
 * scales the mark for the current view. The refresh also enables the component only while the mark
 * has something to show, which decides whether that work is done at all.
 */
#include "game/editor/pages/TeamVisualizer.h"

#include <algorithm>

#include "engine/panels/Text.h"
#include "engine/scenery/Camera.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/ThingParameters.h"
#include "game/editor/things/EditorActor.h"

void TeamVisualizer::Describe(ClassOf<TeamVisualizer>& it) {
    it.Field("teamVisualizerObject", &TeamVisualizer::teamVisualizerObject);
    it.Field("team", &TeamVisualizer::team);
    it.Field("stage", &TeamVisualizer::stage);
}

void TeamVisualizer::OnFirstFrame() {
    object.GetAbove<EditorActor>()->Changed.Add(*this, &TeamVisualizer::RefreshTeamVisualizer);
    RefreshTeamVisualizer();
}

void TeamVisualizer::RefreshTeamVisualizer() {
    // It may change while it is hidden.
    const MapThing& thing = object.GetAbove<EditorActor>(Inactive::Include)->Thing();
    const std::string& mode = MapDraft::instance->Map().mainGameMode;
    const bool isGate = thing.list == MapThing::List::Targets && mode == "CaptureTheFlag";
    // A gate shows its team even if the thing is set to neutral.
    const bool hasTeam = isGate || (HasTeam(thing, mode) && !thing.actor.isNeutral);
    team->object.SetActive(hasTeam);
    team->SetText(thing.actor.Team == 0 ? "A" : "B");
    team->SetColour(thing.actor.Team == 0 ? "own" : "rival");
    stage->object.SetActive(HasStage(thing, mode));
    // Stages count from 0, but are shown from 1.
    stage->SetText(std::to_string(thing.stage + 1));
    teamVisualizerObject->SetActive(hasTeam || stage->object.IsActiveSelf());
    // Of the others there may be hundreds.
    SetEnabled(teamVisualizerObject->IsActiveSelf());
}

void TeamVisualizer::OnLateFrame() {
    constexpr float FullSizeAt = 70;
    const Ref<Camera> view = Pointing::View();
    if (!view)
        return;
    const Vector3 way = transform.Position() - view->transform.Position();
    // Size 1 close by, 1.5 at a distance of 35, and 2 from 70 on.
    transform.SetLocalScale(Vector3::One * (1 + std::clamp(way.Length() / FullSizeAt, 0.0f, 1.0f)));
    // Seen from straight above or below, no level direction is left, so the last turn stays.
    if (const Vector3 level = way.Flat(); level.Length() > 0.01f)
        transform.SetRotation(Quaternion::Look(level));
}
