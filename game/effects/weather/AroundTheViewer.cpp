/*
 * Moves its object after the main camera in each frame, and sets the position only, never the
 * rotation.
 */
#include "game/effects/weather/AroundTheViewer.h"

#include "engine/maths/Vector.h"
#include "engine/physics/Layers.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/Camera.h"

void AroundTheViewer::Describe(ClassOf<AroundTheViewer>& it) {
    it.Field("isOnGround", &AroundTheViewer::isOnGround);
}

void AroundTheViewer::OnFrame() {
    const Ref<Camera> camera = Camera::Main();
    if (!camera)
        return;
    const Vector3 eyes = camera->transform.Position();
    if (!isOnGround)
        return transform.SetPosition(eyes);
    // Where the ray meets no ground within 300, the object stays at its last place.
    if (const auto ground = physics->Ray(eyes, -Vector3::Up, 300, LayersNamed({"Ground"}), Triggers::Skip))
        transform.SetPosition(ground->point);
}
