/*
 * Each late frame, scales a marker by its distance, turns it to the camera and hangs its panel, if
 * it has one, in the sky. The panel's place is reckoned from the player's eyes, fitted into the
 * window, raised above nearer signs and, from near, sunk below words. Markers depend on each
 * other: each reads the outline and `wantedRise` of the others, which are of this frame or of the
 * one before, depending on who ran first.
 */
#include "game/command_ui/hud/TargetUI.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "engine/maths/Numbers.h"
#include "engine/maths/Vector.h"
#include "engine/objects/Find.h"
#include "engine/panels/Box.h"
#include "engine/panels/Text.h"
#include "engine/scenery/Camera.h"
#include "game/actors/visuals/Floating.h"
#include "game/actors/visuals/FloatingSign.h"
#include "game/actors/visuals/HudWords.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/player/ZelvorPlayerController.h"

void TargetUI::Describe(ClassOf<TargetUI>& it) {
    it.Field("uiRoot", &TargetUI::uiRoot);
    it.Field("panel", &TargetUI::panel);
    it.Field("hasScaleClamp", &TargetUI::hasScaleClamp);
    it.Field("scaleClamp", &TargetUI::scaleClamp);
    it.Field("distanceText", &TargetUI::distanceText);
    it.Field("sinksWithin", &TargetUI::sinksWithin);
    it.Field("highestFromNear", &TargetUI::highestFromNear);
}

void TargetUI::OnLateFrame() {
    const Ref<Camera> camera = Pointing::View();
    if (!camera)
        return;
    const Vector3 away = transform.Position() - camera->transform.Position();
    const float scale = 2.05f * away.Length();
    // With a clamp of 41, the scale grows up to 20 m away; beyond that the marker looks smaller
    // the farther it is.
    uiRoot->transform.SetLocalScale(Vector3::One * (hasScaleClamp ? std::min(scale, scaleClamp) : scale));
    uiRoot->transform.SetRotation(FacingOf(camera->transform));
    // The scale and rotation have to be set by now, as the outline takes its size from the panel's
    // world scale.
    if (panel)
        HangUp(camera->transform.Position());
    if (distanceText)
        distanceText->SetText(MetresTo(transform.Position()));
}

Vector3 TargetUI::PlaceInSky() const {
    constexpr float OverTheHorizon = 0.12f, BelowTheHud = 0.4f;
    // From near, a sign that has risen seems to speak of what stands behind its target.
    constexpr float RisesFrom = 10, HasRisenAt = 25;
    const Vector3 place = transform.Position();
    const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
    if (!rig)
        return place;
    // From above too it is the player's: seen from there, the sign stays near its target.
    const Vector3 eyes = rig->centerEyeAnchor->transform.Position();
    const float distance = (place - eyes).Flat().Length();
    // At 50 m the sign hangs between 6 and 20 m above the eyes; at 10 m the upper bound is
    // `highestFromNear`, if that is more than 4.
    const float lowest = OverTheHorizon * distance,
                highest = std::max(BelowTheHud * distance, highestFromNear);
    const float own = std::min(place.y - eyes.y, highest);
    // Fades the lower bound in, so that the sign doesn't jump. At 17.5 m the share is a half: a
    // target 0.5 m above the eyes, with a lower bound of 2.1, gets its sign at 1.3.
    const float share = std::clamp((distance - RisesFrom) / (HasRisenAt - RisesFrom), 0.0f, 1.0f);
    return {place.x, eyes.y + Blend(own, std::max(own, lowest), share), place.z};
}

TargetUI::Outline::Outline(const SceneObject& panel, Vector3 away) : distance(away.Length()) {
    // Keeps a sign right above or below the eyes from being divided by nothing.
    const float level = std::max(away.Flat().Length(), 0.1f);
    way = away.Flat() / level;
    height = away.y / level;
    // The canvas is larger than the plate on it.
    const std::vector<Ref<SceneObject>> elements = panel.Children();
    const Ref<Box> plate = elements.empty() ? nullptr : elements.front()->Get<Box>();
    half = (plate ? plate->Extent() : Vector2{}) * (panel.transform.WorldScale().x / 2 / level);
}

void TargetUI::HangUp(Vector3 eyes) {
    constexpr float GlideRate = 6;
    Vector3 away = PlaceInSky() - eyes;
    outline = Outline(*panel, away);
    // The first outline serves to tell the panel's half width in metres, a share times the level
    // distance. If the window moves the panel, the outline is taken anew, so that the other
    // markers reckon with the new place.
    const std::optional<Vector3> whole =
        PlaceWithinWindow(eyes + away, outline.half.x * std::max(away.Flat().Length(), 0.1f));
    if (whole)
        outline = Outline(*panel, away = *whole - eyes);
    // The call still reads the old `wantedRise`, to know whether the sign has already risen.
    wantedRise = RiseWanted(eyes);
    // The exponential makes the glide the same at any frame rate: at 72 frames a second each
    // covers about 8% of what is left.
    rise += (wantedRise - rise) * (1 - std::exp(-GlideRate * Game::Current()->clock.RealFrameTime()));
    const float level = std::max(away.Flat().Length(), 0.1f);
    const Vector2 half = outline.half * level;
    Vector3 place = eyes + away + Vector3::Up * (rise * level);
    // Where there is no place below the words, the sign stays, and the test for cover below
    // decides whether it is hidden.
    if (whole && level < sinksWithin)
        place = HudWords::PlaceBelow(place, half).value_or(place);
    panel->transform.SetPosition(place);
    panel->SetActive(whole && !IsUnderDisplays(place) && !HudWords::Cover(place, half));
}

float TargetUI::RiseWanted(Vector3 eyes) const {
    // Once it has risen it needs more room to sink again, so that it doesn't bob while the player breathes.
    const float room = wantedRise > 0 ? 1.2f : 1.1f;
    std::vector<Outline> nearer;
    // Only strictly nearer signs count, so a marker never heeds itself and no two push each other
    // up in turns. The ways are level and 1 long, so the length of their cross product is the sine
    // of the angle between them: with half widths of 0.05 each and a room of 1.1, signs up to
    // about 6 degrees apart are in one line. The dot product leaves out what is behind the player.
    const auto heed = [&](const Outline& other) {
        if (other.distance < outline.distance && Dot(other.way, outline.way) > 0 &&
            Cross(other.way, outline.way).Length() < (other.half.x + outline.half.x) * room)
            nearer.push_back(other);
    };
    for (const Ref<TargetUI>& other : FindAll<TargetUI>())
        if (other->panel) {
            // Takes the height the other is gliding to, not where it is now, so that this one
            // needn't follow its glide.
            Outline risen = other->outline;
            risen.height += other->wantedRise;
            heed(risen);
        }
    // Those that float over a thing stay with it.
    for (const Ref<FloatingSign>& sign : FindAll<FloatingSign>())
        if (sign->IsShown())
            for (const Ref<SceneObject>& canvas : sign->object.Children())
                heed(Outline(*canvas, canvas->transform.Position() - eyes));
    // From the lowest up, one pass is enough: the height only ever grows, and a step above a later
    // sign can't lead back into an earlier one.
    std::ranges::sort(nearer, {}, &Outline::height);

    // From 0.2, with others at 0.2 and 0.35 and 0.1 needed between middles, it goes to 0.3, then
    // to 0.45, and the rise is 0.25.
    float height = outline.height;
    for (const Outline& other : nearer)
        if (const float apart = (other.half.y + outline.half.y) * room;
            std::abs(height - other.height) < apart)
            height = other.height + apart;
    return height - outline.height;
}
