#include "game/actors/visuals/FloatingSign.h"

#include <string>

#include "engine/maths/Numbers.h"
#include "engine/panels/Text.h"
#include "game/actors/visuals/Floating.h"
#include "game/foundation/settings/AppSettings.h"

void FloatingSign::Describe(ClassOf<FloatingSign>& it) {
    it.Field("steadyFrom", &FloatingSign::steadyFrom);
    it.Field("needsSight", &FloatingSign::needsSight);
    it.Field("distanceText", &FloatingSign::distanceText);
}

void FloatingSign::OnLateFrame() {
    constexpr float Invisible = 0.0001f;
    const float scale = FaceViewer(transform, steadyFrom);
    const bool isOver = AppSettings::instance && AppSettings::instance->gameState == GameState::GameEnded;
    const Vector3 place = transform.Position();
    const bool isHidden = isOver || IsUnderDisplays(place) || (needsSight && IsBehindWalls(place));
    transform.SetLocalScale(size * (isHidden ? Invisible : scale));
    if (const Ref<SceneObject> viewer = distanceText ? Viewer() : nullptr)
        distanceText->SetText(std::to_string(RoundToNearest(Distance(place, viewer->transform.Position()))) +
                              " m");
}
