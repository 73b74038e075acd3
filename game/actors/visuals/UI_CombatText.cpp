#include "game/actors/visuals/UI_CombatText.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/maths/Ease.h"
#include "engine/objects/Create.h"
#include "engine/objects/Find.h"
#include "engine/panels/Group.h"
#include "engine/panels/Text.h"
#include "game/actors/visuals/Floating.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/settings/AppSettings.h"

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
    text->MakeRoom();
    return text;
}

UI_CombatText::Outline UI_CombatText::SeenFrom(const Transform& viewer) const {
    const Vector3 away = viewer.Rotation().Inverse() * (startPoint - viewer.Position());
    const float distance = std::max(away.z, 0.1f), metre = transform.LocalScale().y / distance;
    return {away.x / distance, away.y / distance + lift * metre, metre};
}

void UI_CombatText::MakeRoom() const {
    constexpr float Width = 1.3f, Height = 0.45f;
    const Ref<SceneObject> viewer = Viewer();
    if (!viewer)
        return;
    const Outline own = SeenFrom(viewer->transform);
    std::vector<Ref<UI_CombatText>> above;
    float lowest = own.y + Height * own.metre;
    for (const Ref<UI_CombatText>& other : FindAll<UI_CombatText>()) {
        const Outline seen = other->SeenFrom(viewer->transform);
        const float metre = std::max(own.metre, seen.metre);
        if (other.Get() == this || std::abs(seen.x - own.x) > Width * metre ||
            seen.y + other->RisenBy() * seen.metre < own.y - Height * metre)
            continue;
        above.push_back(other);
        lowest = std::min(lowest, seen.y);
    }
    for (const Ref<UI_CombatText>& other : above)
        other->lift += (own.y + Height * own.metre - lowest) / other->SeenFrom(viewer->transform).metre;
}

void UI_CombatText::ShowKillPoints(int points, Colour color, bool isLongShot) {
    Show(isLongShot ? "attack" : "", points, color);
}

void UI_CombatText::ShowPlayerKilled(const std::string& name, Colour color) {
    const bool isNameFirst = AppSettings::instance->Language() == "ja";
    label->SetPlainText(isNameFirst ? name + LocalizationManager::GetText("You killed")
                                    : LocalizationManager::GetText("You killed") + " " + name);
    label->SetColour(color);
}

void UI_CombatText::Show(const std::string& icon, int points, Colour color) {
    label->SetIcon(icon);
    label->SetPlainText("+" + std::to_string(points));
    label->SetColour(color);
}

void UI_CombatText::OnLateFrame() {
    age += FrameTime();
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
    const float size = FaceViewer(transform, SteadyFrom);
    transform.SetLocalScale(Vector3::One * size);
    lifted += (lift - lifted) * (1 - std::exp(-GlideRate * FrameTime()));
    transform.SetPosition(startPoint + Vector3::Up * (size * (RisenBy() + lifted)));
    canvas->SetAlpha(1 - Eased(Ease::In, age / duration));
}
