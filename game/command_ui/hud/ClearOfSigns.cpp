/*
 * Moves a strip of words up or down so that it does not cross the signs seen through the world.
 * Each late frame gathers the shown plates, compares them with the strip from the viewer's eyes,
 * and glides toward the nearest free place in the strip's own direction. Strips that sink also
 * read the shift of their earlier siblings, so that a column moves down together.
 */
#include "game/command_ui/hud/ClearOfSigns.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <vector>

#include "engine/objects/Find.h"
#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Group.h"
#include "game/actors/visuals/Floating.h"
#include "game/actors/visuals/FloatingSign.h"
#include "game/command_ui/hud/SeenPlate.h"
#include "game/command_ui/hud/TargetUI.h"
#include "game/tutorials/LessonLine.h"
#include "game/tutorials/first_battle/IntroFadeController.h"

namespace {

/// The plates of all signs that shine through the world, and the title of a place.
std::vector<Ref<Box>> ShownSigns() {
    std::vector<Ref<SceneObject>> canvases;
    for (const Ref<TargetUI>& sign : FindAll<TargetUI>())
        if (sign->panel)
            canvases.push_back(sign->panel);
    for (const Ref<FloatingSign>& sign : FindAll<FloatingSign>())
        if (sign->IsShown())
            std::ranges::copy(sign->object.Children(), std::back_inserter(canvases));
    std::vector<Ref<Box>> plates;
    for (const Ref<IntroFadeController>& opening : FindAll<IntroFadeController>())
        if (opening->title->object.IsActive())
            plates.push_back(opening->title->object.Get<Box>());
    // Only the first element of a canvas counts as its plate. Canvases that are empty, or whose
    // first element has no box or is switched off, are left out.
    for (const Ref<SceneObject>& canvas : canvases)
        if (const std::vector<Ref<SceneObject>> elements = canvas->Children(); !elements.empty())
            if (const Ref<Box> plate = elements.front()->Get<Box>(); plate && plate->object.IsActive())
                plates.push_back(plate);
    return plates;
}

}  // namespace

void ClearOfSigns::Describe(ClassOf<ClearOfSigns>& it) {
    it.Field("height", &ClearOfSigns::height);
    it.Field("sinks", &ClearOfSigns::sinks);
    it.RunsAfter<LessonLine>();
}

void ClearOfSigns::OnLateFrame() {
    constexpr float GlideRate = 6;
    const Canvas& view = *object.GetAbove<Canvas>();
    const float wanted = view.onScreen ? 0 : ShiftWanted(view);
    // Depends on the real time passed, so the glide takes as long at a low frame rate as at a high
    // one, and goes on while the game clock is slowed.
    shift += (wanted - shift) * (1 - std::exp(-GlideRate * Game::Current()->clock.RealFrameTime()));
    // Each new place has the whole canvas drawn anew.
    Box& strip = *object.Get<Box>();
    // Rounding to whole units lets the strip rest once the glide has nearly arrived, and an
    // unchanged place is not set again.
    if (const float place = std::round(height + shift); strip.Offset().y != place)
        strip.SetOffset({0, place});
}

float ClearOfSigns::ShiftWanted(const Canvas& view) const {
    constexpr float Farthest = 350, Gap = 1.15f;
    const Ref<SceneObject> viewer = Viewer();
    if (!viewer)
        return 0;
    const float unit =
        view.transform.WorldScale().x / Distance(view.transform.Position(), viewer->transform.Position());
    const SeenPlate own(*object.Get<Box>(), viewer->transform);
    std::vector<SeenPlate> signs;
    // Signs behind the viewer or to the side of the strip cannot cross it, so they do not push it.
    for (const Ref<Box>& plate : ShownSigns())
        if (const SeenPlate sign(*plate, viewer->transform); sign.isAhead && !sign.IsBeside(own))
            signs.push_back(sign);
    const float way = sinks ? -1 : 1;
    // Sorted in the direction of travel, lowest first when rising and highest first when sinking,
    // so one pass is enough: a push can only lead to signs that are still to come.
    std::ranges::sort(signs, {}, [&](const SeenPlate& sign) { return way * sign.middle.y; });
    // The strip was measured where it stands now, so its present shift is taken out first.
    // Otherwise the shift would be counted again in each frame.
    const float usual = own.middle.y - shift * unit;
    float place = usual + (sinks ? ShiftOfOthersAbove() * unit : 0);
    // With half heights of 0.05 each, the distance kept is 0.1 * 1.15 = 0.115. A rising strip at 0
    // with signs at 0.05 and 0.15 goes to 0.165, is still too near the second, and ends at 0.265.
    for (const SeenPlate& sign : signs)
        if (const float apart = (sign.half.y + own.half.y) * Gap; std::abs(place - sign.middle.y) < apart)
            place = sign.middle.y + way * apart;
    // Beyond that one would have to look up or down for it.
    return std::clamp((place - usual) / unit, -Farthest, Farthest);
}

float ClearOfSigns::ShiftOfOthersAbove() const {
    float lowest = 0;
    for (const Ref<SceneObject>& row : object.Parent()->Children()) {
        // Only siblings before this one stand above it, so the order of the children matters.
        if (row.Get() == &object)
            break;
        // Sinking shifts are negative, so the smallest is the deepest: of -40 and -90, this strip
        // follows -90.
        if (const Ref<ClearOfSigns> strip = row->IsActive() ? row->Get<ClearOfSigns>() : nullptr;
            strip && strip->sinks)
            lowest = std::min(lowest, strip->shift);
    }
    return lowest;
}
