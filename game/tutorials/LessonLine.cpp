#include "game/tutorials/LessonLine.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <vector>

#include "engine/objects/Find.h"
#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Text.h"
#include "game/actors/visuals/Floating.h"
#include "game/actors/visuals/FloatingSign.h"
#include "game/command_ui/hud/TargetUI.h"
#include "game/command_ui/placement/DepositSign.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/tutorials/ControlHint.h"
#include "game/tutorials/Lessons.h"

namespace {

/// In units of the canvas: above what is announced.
constexpr float UsualHeight = 350;

/// What a thing covers, as seen by the viewer: a metre ahead, in metres.
struct Cover {
    Cover(const Box& plate, const Transform& viewer) {
        const Vector3 place = viewer.PointToLocal(plate.transform.Position());
        const float ahead = std::max(place.z, 0.01f);
        isAhead = place.z > 0;
        middle = Vector2{place.x, place.y} / ahead;
        half = plate.Extent() * (plate.transform.WorldScale().x / viewer.WorldScale().x / 2 / ahead);
    }

    bool isAhead = false;
    Vector2 middle, half;
};

/// The plates of all signs that shine through the world.
std::vector<Ref<Box>> ShownSigns() {
    std::vector<Ref<SceneObject>> canvases;
    for (const Ref<TargetUI>& sign : FindAll<TargetUI>())
        if (sign->panel)
            canvases.push_back(sign->panel);
    for (const Ref<FloatingSign>& sign : FindAll<FloatingSign>())
        if (sign->IsShown())
            std::ranges::copy(sign->object.Children(), std::back_inserter(canvases));
    std::vector<Ref<Box>> plates;
    for (const Ref<SceneObject>& canvas : canvases)
        if (const std::vector<Ref<SceneObject>> elements = canvas->Children(); !elements.empty())
            if (const Ref<Box> plate = elements.front()->Get<Box>(); plate && plate->object.IsActive())
                plates.push_back(plate);
    return plates;
}

}  // namespace

void LessonLine::Describe(ClassOf<LessonLine>& it) {
    it.Field("line", &LessonLine::line);
    it.Field("arrow", &LessonLine::arrow);
}

void LessonLine::OnLateFrame() {
    const Ref<Lessons> lessons = Lessons::instance;
    const Ref<MatchMode> mode = MatchMode::played;
    const std::optional<MatchMode::Errand> errand = lessons ? std::nullopt : Errand();
    PointTo(lessons ? lessons->Goal() : errand ? std::optional(errand->place) : std::nullopt);
    const bool isTaught = lessons && !lessons->IsPanelInView() && !ControlHint::IsPlayerAiming();
    const bool isLeftBehind = errand && arrow->IsActiveSelf();
    std::string words = isTaught ? lessons->Words() : isLeftBehind ? errand->words : "";
    line->object.Parent()->SetActive(!words.empty());
    if (words.empty())
        return;
    if (const std::string left = isTaught && mode ? mode->Countdown() : ""; !left.empty())
        words += "  " + left;
    line->SetText(words);
    line->SetIcon(lessons ? "droid" : "pin");
    StandClear();
}

std::optional<MatchMode::Errand> LessonLine::Errand() {
    if (const std::optional<Vector3> deposit = DepositSign::PlaceToFind())
        return MatchMode::Errand{*deposit, LocalizationManager::GetText("Build it on crystals")};
    return MatchMode::played ? MatchMode::played->Elsewhere() : std::nullopt;
}

void LessonLine::PointTo(std::optional<Vector3> goal) const {
    constexpr float InView = 38, MoreToLeaveIt = 5;
    const Ref<SceneObject> viewer = Viewer();
    const float bearing = goal && viewer ? BearingOf(*goal, viewer->transform) : 0;
    arrow->SetActive(std::abs(bearing) > InView + (arrow->IsActiveSelf() ? 0 : MoreToLeaveIt));
    arrow->transform.SetLocalRotation(Quaternion::Euler(0, 0, 90 - bearing));
}

void LessonLine::StandClear() {
    constexpr float GlideRate = 6;
    const Canvas& view = *object.GetAbove<Canvas>();
    const float wanted = view.onScreen ? 0 : RiseWanted(view);
    rise += (wanted - rise) * (1 - std::exp(-GlideRate * Game::Current()->clock.RealFrameTime()));
    // Each new place has the whole canvas drawn anew.
    Box& strip = *line->object.Parent()->Get<Box>();
    if (const float height = std::round(UsualHeight + rise); strip.Offset().y != height)
        strip.SetOffset({0, height});
}

float LessonLine::RiseWanted(const Canvas& view) const {
    constexpr float Highest = 350, Gap = 1.15f;
    const Ref<SceneObject> viewer = Viewer();
    if (!viewer)
        return 0;
    const Box& strip = *line->object.Parent()->Get<Box>();
    const float unit =
        view.transform.WorldScale().x / Distance(view.transform.Position(), viewer->transform.Position());
    const Cover own(strip, viewer->transform);
    std::vector<Cover> signs;
    for (const Ref<Box>& plate : ShownSigns())
        if (const Cover sign(*plate, viewer->transform);
            sign.isAhead && std::abs(sign.middle.x - own.middle.x) < sign.half.x + own.half.x)
            signs.push_back(sign);
    std::ranges::sort(signs, {}, [](const Cover& sign) { return sign.middle.y; });
    const float usual = own.middle.y - rise * unit;
    float height = usual;
    for (const Cover& sign : signs)
        if (const float apart = (sign.half.y + own.half.y) * Gap; std::abs(height - sign.middle.y) < apart)
            height = sign.middle.y + apart;
    // Beyond that one would have to look up for it.
    return std::min((height - usual) / unit, Highest);
}
