/*
 * Floating texts that make room for each other. `At` creates one, places it with `Hover` and lets
 * `MakeRoom` raise earlier ones in its way; the caller then fills the label with one of the `Show`
 * methods. From then on each late frame adds to its age and calls `Hover`, until `duration` is
 * over and the object destroys itself. `lift` is the height that later texts ask for, and `lifted`
 * glides after it.
 */
#include "game/actors/visuals/UI_CombatText.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/maths/Ease.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Group.h"
#include "engine/panels/Text.h"
#include "game/actors/visuals/Floating.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/user/Anonymous.h"

void UI_CombatText::Describe(ClassOf<UI_CombatText>& it) {
    it.Field("label", &UI_CombatText::label);
    it.Field("canvas", &UI_CombatText::canvas);
    it.Field("duration", &UI_CombatText::duration);
    it.Field("rise", &UI_CombatText::rise);
}

Ref<UI_CombatText> UI_CombatText::At(const SceneObject& original, Vector3 place) {
    const Ref<UI_CombatText> text = Create(original, {.position = place})->Get<UI_CombatText>();
    // Else whoever earns it late in a frame sees it mirrored until the next one.
    text->Hover();
    // After `Hover`, since `SeenFrom` reads the scale that it sets.
    text->MakeRoom();
    return text;
}

std::optional<UI_CombatText::Outline> UI_CombatText::SeenFrom(const Transform& viewer) const {
    constexpr float Nearest = 0.1f;
    const Vector3 away = viewer.Rotation().Inverse() * (startPoint - viewer.Position());
    // Depth below the height offset means more than 45 degrees up or down. The least depth also
    // keeps the divisions below away from zero.
    if (away.z < std::max(std::abs(away.y), Nearest))
        return {};
    const float metre = transform.LocalScale().y / away.z;
    // A start 2 m to the right at a depth of 10 m gives x = 0.2, and at scale 1 a metre covers
    // 0.1. It counts `lift`, not `lifted`: where the text is going, not how far it has glided.
    return Outline{away.x / away.z, away.y / away.z + lift * metre, metre};
}

void UI_CombatText::MakeRoom() const {
    constexpr float Width = 1.3f, Height = 0.45f;
    const Ref<SceneObject> viewer = Viewer();
    const std::optional<Outline> own = viewer ? SeenFrom(viewer->transform) : std::nullopt;
    if (!own)
        return;
    std::vector<std::pair<Ref<UI_CombatText>, Outline>> above;
    // Starts at the top edge of the new text, so the shift below can't be negative.
    float lowest = own->y + Height * own->metre;
    for (const Ref<UI_CombatText>& other : FindAll<UI_CombatText>()) {
        const std::optional<Outline> seen = other->SeenFrom(viewer->transform);
        const float metre = seen ? std::max(own->metre, seen->metre) : 0;
        // Leaves out itself, those too far to the side, and those that even with their rise are
        // below the new one. There is no upper limit: higher ones move along, or the raised ones
        // would run into them.
        if (!seen || other.Get() == this || std::abs(seen->x - own->x) > Width * metre ||
            seen->y + other->RisenBy() * seen->metre < own->y - Height * metre)
            continue;
        above.emplace_back(other, *seen);
        lowest = std::min(lowest, seen->y);
    }
    // All move by the same share of the view, which keeps their spacing. With the new one at y =
    // 0, the lowest other at 0.02 and a metre of 0.1 for both, the top is at 0.045, and the others
    // rise by 0.025 / 0.1 = 0.25 m.
    for (const auto& [other, seen] : above)
        other->lift += (own->y + Height * own->metre - lowest) / seen.metre;
}

void UI_CombatText::ShowKillPoints(int points, Colour color, bool isLongShot) {
    // The icon of the scores, of which they are a part.
    Show(isLongShot ? "attack" : "scoreboard", points, color);
}

void UI_CombatText::ShowPlayerKilled(const std::string& name, Colour color) {
    const bool isNameFirst = AppSettings::instance->Language() == "ja";
    const std::string who = ShownName(name), words = LocalizationManager::GetText("You killed");
    label->SetPlainText(isNameFirst ? who + words : words + " " + who);
    label->SetColour(color);
}

void UI_CombatText::Show(const std::string& icon, int points, Colour color) {
    label->SetIcon(icon);
    label->SetPlainText("+" + std::to_string(points));
    label->SetColour(color);
}

void UI_CombatText::OnLateFrame() {
    age += FrameTime();
    // Returning here keeps `age / duration` below 1 in `Hover`.
    if (age >= duration) {
        object.Destroy();
        return;
    }
    Hover();
}

float UI_CombatText::RisenBy() const {
    return rise * Eased(Ease::Out, age / duration);
}

void UI_CombatText::Hover() {
    constexpr float SteadyFrom = 9, GlideRate = 20;
    // As large as where it began: a larger one would be higher up, thus farther away, and so larger still.
    transform.SetPosition(startPoint);
    const float wanted = FaceViewer(transform, SteadyFrom);
    // A near one looks no larger than others: it would hide who comes next.
    const Ref<SceneObject> viewer = Viewer();
    const float distance = viewer ? Distance(startPoint, viewer->transform.Position()) : SteadyFrom;
    // At 3 m the size is at most a third, at 18 m at most 2. The half metre keeps it from
    // shrinking to nothing right before the viewer's eyes.
    const float size = std::min(wanted, std::max(distance, 0.5f) / SteadyFrom);
    transform.SetLocalScale(Vector3::One * size);
    // The exponential makes the glide independent of the frame rate: after 0.05 s about 63 percent
    // of the way is done, in however many frames.
    lifted += (lift - lifted) * (1 - std::exp(-GlideRate * FrameTime()));
    transform.SetPosition(startPoint + Vector3::Up * (size * (RisenBy() + lifted)));
    canvas->SetAlpha(1 - Eased(Ease::In, age / duration));
}
