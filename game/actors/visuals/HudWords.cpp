/*
 * Finds out whether a sign in the world would lie over words on the player's display, and how far
 * it must sink to be clear of them. PlaceBelow tries lower and lower places, and Cover asks the
 * HudWords found in the game about each. Metres become pixels at the sign's depth, then units of
 * the canvas. Without a window view, nothing is covered and the sign stays put.
 */
#include "game/actors/visuals/HudWords.h"

#include <algorithm>
#include <cmath>

#include "engine/objects/Find.h"
#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Panels.h"
#include "engine/scenery/Camera.h"
#include "game/actors/visuals/Floating.h"

void HudWords::Describe(ClassOf<HudWords>& it) {
    it.Field("places", &HudWords::places);
}

bool HudWords::Cover(Vector3 sign, Vector2 half) {
    const Ref<Camera> view = WindowView();
    if (!view)
        return false;
    const Vector3 pixel = view->PixelOf(sign);
    const float pixelsAMetre = view->PixelOf(sign + view->transform.Right()).x - pixel.x;
    return pixel.z > 0 && std::ranges::any_of(FindAll<HudWords>(), [&](const Ref<HudWords>& words) {
               return words->CoversPixels({pixel.x, pixel.y}, half * pixelsAMetre);
           });
}

std::optional<Vector3> HudWords::PlaceBelow(Vector3 sign, Vector2 half) {
    // Shares of the distance.
    constexpr float Step = 0.005f, Deepest = 0.5f;
    const Ref<Camera> view = WindowView();
    if (!view)
        return sign;
    // Steps grow with the level distance: at 20 m each is 0.1 m, and the search ends just short of
    // 10 m. The minimum keeps them from being zero when the sign is straight above or below the
    // eyes.
    const float level = std::max((sign - view->transform.Position()).Flat().Length(), 0.1f);
    for (float sunk = 0; sunk < Deepest; sunk += Step) {
        const Vector3 place = sign - Vector3::Up * (sunk * level);
        if (view->PixelOf(place + Vector3::Up * half.y).y <= Panels::Current().window.y &&
            !IsUnderDisplays(place) && !Cover(place, half))
            return place;
    }
    return std::nullopt;
}

bool HudWords::CoversPixels(Vector2 middle, Vector2 half) const {
    const Canvas& canvas = *object.Get<Canvas>();
    const Vector2 window = Panels::Current().window;
    const float unitsAPixel = canvas.Extent().x / window.x;
    // Canvas places are measured from its middle, pixels from a corner of the window.
    const Vector2 sign = (middle - window / 2) * unitsAPixel;
    for (const Ref<SceneObject>& place : places)
        for (const Ref<SceneObject>& row : place->Children()) {
            const Ref<Box> box = row->IsActive() ? row->Get<Box>() : nullptr;
            if (!box)
                continue;
            const Vector3 at = canvas.transform.PointToLocal(row->transform.Position());
            // Two boxes overlap when their middles are closer than the sum of their halves on both
            // axes.
            const Vector2 room = box->Extent() / 2 + half * unitsAPixel;
            if (std::abs(at.x - sign.x) < room.x && std::abs(at.y - sign.y) < room.y)
                return true;
        }
    return false;
}
