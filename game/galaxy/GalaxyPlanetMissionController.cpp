/*
 * Keeps whether a mission is won and whether it is chosen, and shows both in the colours and size
 * of its mark. Setup has to come before Select, because it only stores the win and sets tick and
 * icon, while Select turns both facts into colours. OnLateFrame then applies the size and faces
 * the sign to the viewer.
 */
#include "game/galaxy/GalaxyPlanetMissionController.h"

#include "game/actors/visuals/Floating.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/galaxy/GalaxyMissionInfo.h"

void GalaxyPlanetMissionController::Describe(ClassOf<GalaxyPlanetMissionController>& it) {
    it.Field("sign", &GalaxyPlanetMissionController::sign);
    it.Field("tick", &GalaxyPlanetMissionController::tick);
    it.Field("spot", &GalaxyPlanetMissionController::spot);
    it.Field("edge", &GalaxyPlanetMissionController::edge);
    it.Field("face", &GalaxyPlanetMissionController::face);
    it.Field("mode", &GalaxyPlanetMissionController::mode);
}

void GalaxyPlanetMissionController::Setup(const GalaxyMissionInfo& info) {
    // A win at whichever difficulty counts.
    isWon = AppSettings::CompletedDifficulty(info.mission.MarkedAs()).has_value();
    tick->SetActive(isWon);
    mode->SetIcon(info.SignOfMode());
}

void GalaxyPlanetMissionController::Select(bool isOne) {
    isChosen = isOne;
    // Being chosen outranks being won. A won mission that isn't chosen has "own" on spot, edge and
    // mode and "own-deep" on its face; once chosen, nothing but the tick tells of the win.
    const Tint line = isChosen ? "text" : isWon ? "own" : "quiet";
    spot->SetColour(line);
    edge->SetColour(isChosen ? "ink" : line);
    face->SetColour(isChosen ? "text" : isWon ? "own-deep" : "plate");
    mode->SetColour(isChosen ? "ink" : isWon ? "own" : "text");
}

void GalaxyPlanetMissionController::OnLateFrame() {
    constexpr float Larger = 1.45f;
    // Starts from the size recorded at creation, so 1.45 isn't multiplied in again each frame.
    sign->transform.SetLocalScale(size * (isChosen ? Larger : 1));
    if (const Ref<SceneObject> viewer = Viewer())
        sign->transform.SetRotation(FacingOf(viewer->transform));
}
