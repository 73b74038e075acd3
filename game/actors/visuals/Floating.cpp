/*
 * Does the geometry for signs that float in the world: where the player's eyes are, how a sign
 * turns and scales towards them, and whether walls, displays or window edges get in its way.
 * Questions about the window go through WindowView, which gives none unless FPSMode is on. Without
 * a viewer or a window, a sign is left as it stands: size 1, not hidden, place unchanged. The only
 * state kept here is the viewer last found.
 */
#include "game/actors/visuals/Floating.h"

#include <algorithm>
#include <cmath>
#include <string>

#include "engine/maths/Numbers.h"
#include "engine/panels/Panels.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/Camera.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/tutorials/Lessons.h"

namespace {

/// Scores, what a lesson asks for, or what lies elsewhere.
bool HasWordsOnTop() {
    const ModeTraits& mode = ModeNow();
    return Lessons::instance || mode.IsVersus() || mode.isForBases || mode.hasCharge;
}

/// Hundreds of signs ask in one frame.
struct KnownViewer {
    double at = -1;
    Ref<SceneObject> object;
};
PerGame<KnownViewer> knownViewer;

}  // namespace

Ref<SceneObject> Viewer() {
    if (!AppSettings::instance || !AppSettings::instance->FPSMode)
        return CoreUtils::GetMainCameraGO();
    const double now = Game::Current()->clock.RealNow();
    // The exchange stores the new time and gives back the old one, so the cameras are searched
    // only on the first call at each clock time. Later calls get the stored object, even if it is
    // none.
    if (std::exchange(knownViewer->at, now) != now) {
        const std::vector<Ref<Camera>> cameras = Camera::AllFor(Camera::Output::Window);
        knownViewer->object = cameras.empty() ? nullptr : Ref<SceneObject>(cameras.front()->object);
    }
    return knownViewer->object;
}

Ref<Camera> WindowView() {
    const Ref<SceneObject> viewer =
        AppSettings::instance && AppSettings::instance->FPSMode ? Viewer() : nullptr;
    return viewer ? viewer->Get<Camera>() : nullptr;
}

bool IsViewerAbove() {
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    const Ref<FPSController> flat = *FPSController::active;
    return (rig && rig->IsGiant()) || (flat && flat->IsFromAbove());
}

std::string MetresTo(Vector3 place) {
    const Ref<ZelvorCharacter> me = IsViewerAbove() ? ZelvorCharacter::Local() : nullptr;
    const Ref<SceneObject> from = me ? Ref<SceneObject>(me->object) : Viewer();
    const float metres = from ? Distance(place, from->transform.Position()) : 0;
    return Filled("Metres", std::to_string(RoundToNearest(metres)));
}

Quaternion FacingOf(const Transform& viewer) {
    const Vector3 ahead = viewer.Forward();
    // The up direction comes from the flattened right ear, which drops any roll of the head but
    // keeps its pitch.
    return Quaternion::Look(ahead, Cross(ahead, viewer.Right().Flat()));
}

float BearingOf(Vector3 place, const Transform& viewer) {
    // From the right ear, which stays level when the viewer looks down.
    const Vector3 ahead = Cross(viewer.Right(), Vector3::Up);
    return SignedAngle(ahead, (place - viewer.Position()).Flat(), Vector3::Up);
}

float FaceViewer(Transform& sign, float steadyFrom) {
    constexpr float DoubledAt = 70;
    const Ref<SceneObject> camera = Viewer();
    if (!camera)
        return 1;
    const Vector3 away = sign.Position() - camera->transform.Position();
    sign.SetRotation(FacingOf(camera->transform));
    const float distance = away.Length();
    const Ref<SceneObject> parent = sign.object.Parent();
    const float inherited = parent ? std::max(parent->transform.WorldScale().y, 0.001f) : 1;
    // Up close the cap in the next line wins, so the sign keeps its apparent size; far away
    // distance / steadyFrom does the same. With steadyFrom 35, the size is 0.4 at 7 m, 1.5 at 35 m
    // and 4 at 140 m. Dividing by the parent's scale makes the result fit as a local scale.
    const float size = std::max(Blend(1.0f, 2.0f, distance / DoubledAt), distance / steadyFrom);
    return std::min(size, std::max(distance, 0.1f) / (steadyFrom / 2)) / inherited;
}

bool IsBehindWalls(Vector3 place) {
    const Ref<SceneObject> viewer = Viewer();
    if (!viewer)
        return false;
    // The ray ends at the place itself, so what stands behind the sign doesn't count.
    const Vector3 eyes = viewer->transform.Position(), way = place - eyes;
    return physics
        ->Ray(eyes, way.Normalized(), way.Length(), LayersNamed({"Default", "Ground"}), Triggers::Skip)
        .has_value();
}

bool IsUnderDisplays(Vector3 place) {
    const Ref<Camera> camera = WindowView();
    if (!camera)
        return false;
    // Shares of the window, with room for half a sign.
    constexpr float TaskWidth = 0.25f, RadarWidth = 0.18f, CornerHeight = 0.22f, SideOfWords = 0.33f,
                    WordsHeight = 0.13f;
    const Vector3 pixel = camera->PixelOf(place);
    const Vector2 window = Panels::Current().window;
    // Pixels count from the bottom of the window, hence the 1 minus. In a window of 1920 by 1080,
    // the left corner reaches 480 pixels in and about 237 down.
    const float x = pixel.x / window.x, fromTop = 1 - pixel.y / window.y;
    if (pixel.z <= 0)
        return false;
    if (x < TaskWidth || x > 1 - RadarWidth)
        return fromTop < CornerHeight;
    return fromTop < WordsHeight && std::abs(x - 0.5f) < 0.5f - SideOfWords && HasWordsOnTop();
}

std::optional<Vector3> PlaceWithinWindow(Vector3 place, float half) {
    constexpr float Margin = 10;
    const Ref<Camera> camera = WindowView();
    if (!camera)
        return place;
    const Vector3 right = camera->transform.Right(), pixel = camera->PixelOf(place);
    const float width = Panels::Current().window.x;
    if (pixel.z <= 0 || pixel.x < 0 || pixel.x > width)
        return std::nullopt;
    // One metre to the right at the same depth tells how many pixels a metre takes there. With 100
    // of them, a half of 1 m needs 110 pixels of room, so a sign at pixel 50 moves 0.6 m to the
    // right. Capping the room at half the window keeps the lower bound of the clamp from passing
    // the upper one.
    const float pixelsAMetre = camera->PixelOf(place + right).x - pixel.x;
    const float room = std::min(half * pixelsAMetre + Margin, width / 2);
    return place + right * ((std::clamp(pixel.x, room, width - room) - pixel.x) / pixelsAMetre);
}
