#include "game/actors/visuals/FloatingSign.h"

#include "game/actors/visuals/Floating.h"
#include "game/foundation/settings/AppSettings.h"

void FloatingSign::OnLateFrame() {
    constexpr float Invisible = 0.0001f;
    const float scale = FaceViewer(transform, steadyFrom);
    const bool isOver = AppSettings::instance && AppSettings::instance->gameState == GameState::GameEnded;
    const Vector3 place = transform.Position();
    const bool isHidden = isOver || IsUnderDisplays(place) || (needsSight && IsBehindWalls(place));
    transform.SetLocalScale(size * (isHidden ? Invisible : scale));
}
