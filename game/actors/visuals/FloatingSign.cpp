#include "game/actors/visuals/FloatingSign.h"

#include "game/actors/visuals/Floating.h"

void FloatingSign::OnLateFrame() {
    transform.SetLocalScale(size * FaceViewer(transform, steadyFrom));
}
