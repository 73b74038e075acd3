#include "game/player/avatar/UnseenFromWithin.h"

#include <utility>

#include "engine/maths/Geometry.h"
#include "engine/scenery/Drawn.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/visuals/Floating.h"

bool UnseenFromWithin::IsInTheWay() const {
    // In metres. Between the two it stays as it is, so that nobody flickers.
    constexpr float GoneWithin = 0.45f, BackBeyond = 0.55f;
    const Ref<SceneObject> viewer = Viewer();
    // One's own body is the rig's, and none of it hangs here.
    if (!viewer || object.Get<ZelvorCharacter>()->myPlayerController)
        return false;
    const Vector3 eyes = viewer->transform.Position(), top = head->transform.Position();
    const Vector3 feet{top.x, transform.Position().y, top.z};
    return Distance(eyes, NearestOnSegment(feet, top, eyes)) < (hidden.empty() ? GoneWithin : BackBeyond);
}

void UnseenFromWithin::OnLateFrame() {
    if (!IsInTheWay()) {
        for (const Ref<Drawn>& part : std::exchange(hidden, {}))
            if (part)
                part->SetEnabled(true);
        return;
    }
    // Again in every frame, since it may draw another weapon.
    for (const Ref<Drawn>& part : object.GetAllBelow<Drawn>())
        if (part->IsEnabled()) {
            part->SetEnabled(false);
            hidden.push_back(part);
        }
}
