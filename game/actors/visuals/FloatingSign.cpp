/*
 * Each late frame, a sign decides whether it shows, grows or shrinks towards that, turns to the
 * viewer and then shifts its panels to fit the window. Signs with a readWithin compete: each
 * stores its angle from the line of sight in `aside`, and the others compare theirs with it. A
 * sign whose turn comes later in the frame still holds its value from the frame before. Seen from
 * above, the competition is off.
 */
#include "game/actors/visuals/FloatingSign.h"

#include <algorithm>

#include "engine/objects/Find.h"
#include "engine/panels/Box.h"
#include "engine/panels/Text.h"
#include "game/actors/visuals/Floating.h"
#include "game/actors/visuals/HudWords.h"
#include "game/foundation/settings/AppSettings.h"

void FloatingSign::Describe(ClassOf<FloatingSign>& it) {
    it.Field("steadyFrom", &FloatingSign::steadyFrom);
    it.Field("needsSight", &FloatingSign::needsSight);
    it.Field("readWithin", &FloatingSign::readWithin);
    it.Field("sinksBelowWords", &FloatingSign::sinksBelowWords);
    it.Field("distanceText", &FloatingSign::distanceText);
}

void FloatingSign::OnLateFrame() {
    constexpr float Invisible = 0.0001f, SecondsToGrow = 0.15f;
    const bool isOneOfMany = readWithin > 0 && !IsViewerAbove();
    aside = isOneOfMany ? AsideOfLook() : std::nullopt;
    // IsLookedAtMost reads `aside` without a check, so the test before it must stay first.
    isShown = isOneOfMany ? aside && IsLookedAtMost() : CanBeSeen();

    const float step = Game::Current()->clock.RealFrameTime() / SecondsToGrow;
    growth = std::clamp(growth + (isShown ? step : -step), 0.0f, 1.0f);
    // The scale stops short of zero because KeepWhole divides by it. Turning and scaling must come
    // before KeepWhole, which uses the new right direction and world scale.
    transform.SetLocalScale(size * std::max(FaceViewer(transform, steadyFrom) * growth, Invisible));
    KeepWhole();
    if (distanceText)
        distanceText->SetText(MetresTo(transform.Position()));
}

bool FloatingSign::CanBeSeen() const {
    const bool isOver = AppSettings::instance && AppSettings::instance->gameState == GameState::GameEnded;
    const Vector3 place = transform.Position();
    const bool isClear =
        sinksBelowWords ? HudWords::PlaceBelow(place, {}).has_value() : !IsUnderDisplays(place);
    // With a half of 0, only the middle has to be in the window; KeepWhole sees to the edges. The
    // ray for walls comes last, so it is cast only for signs that pass the rest.
    return !isOver && PlaceWithinWindow(place, 0) && isClear && !(needsSight && IsBehindWalls(place));
}

void FloatingSign::KeepWhole() const {
    for (const Ref<SceneObject>& panel : object.Children()) {
        // The canvas is larger than the plate on it.
        const std::vector<Ref<SceneObject>> elements = panel->Children();
        const Ref<Box> plate = elements.empty() ? nullptr : elements.front()->Get<Box>();
        if (!plate)
            continue;
        const Vector3 place = transform.Position();
        const Vector2 half = plate->Extent() * (panel->transform.WorldScale().x / 2);
        const std::optional<Vector3> whole = PlaceWithinWindow(place, half.x);
        if (!whole)
            continue;
        if (sinksBelowWords) {
            panel->transform.SetPosition(HudWords::PlaceBelow(*whole, half).value_or(*whole));
            continue;
        }
        // The sign lies flat to the window.
        Vector3 beside = panel->transform.LocalPosition();
        // Turns the shift in metres into the sign's own units: 0.3 m at a scale of 0.5 gives 0.6.
        // When no shift is needed this is 0, which brings the panel back to the middle.
        beside.x = Dot(*whole - place, transform.Right()) / transform.WorldScale().x;
        panel->transform.SetLocalPosition(beside);
    }
}

std::optional<float> FloatingSign::AsideOfLook() const {
    // So that it doesn't flicker between two.
    constexpr float MoreToLeaveIt = 2;
    const Ref<SceneObject> viewer = Viewer();
    const Vector3 way = viewer ? transform.Position() - viewer->transform.Position() : Vector3();
    if (!viewer || way.Length() > readWithin || !CanBeSeen())
        return std::nullopt;
    // A sign shown at 10 degrees counts as 8, so another must come below 8 to replace it.
    return Angle(viewer->transform.Forward(), way) - (isShown ? MoreToLeaveIt : 0);
}

bool FloatingSign::IsLookedAtMost() const {
    return std::ranges::none_of(FindAll<FloatingSign>(), [&](const Ref<FloatingSign>& other) {
        return other->aside && *other->aside < *aside;
    });
}
