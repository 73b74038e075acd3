#include "game/actors/visuals/UI_CombatText.h"

#include <set>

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
    // Later than that, the other one has risen out of the way.
    constexpr float Beside = 1.5f, SecondsToRise = 0.4f;
    std::set<int> taken;
    for (const Ref<UI_CombatText>& other : FindAll<UI_CombatText>())
        if (other->age < SecondsToRise && Distance(other->startPoint, place) < Beside)
            taken.insert(other->row);
    int row = 0;
    while (taken.contains(row))
        ++row;
    const Ref<UI_CombatText> text = Create(original, {.position = place})->Get<UI_CombatText>();
    text->row = row;
    // Else whoever earns it late in a frame sees it mirrored until the next one.
    text->Hover();
    return text;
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

void UI_CombatText::Hover() {
    constexpr float SteadyFrom = 9, RowHeight = 0.45f;
    const float size = FaceViewer(transform, SteadyFrom);
    transform.SetLocalScale(Vector3::One * size);
    const float height = rise * Eased(Ease::Out, age / duration) + RowHeight * float(row);
    transform.SetPosition(startPoint + Vector3::Up * (size * height));
    canvas->SetAlpha(1 - Eased(Ease::In, age / duration));
}
