/*
 * Shows one rule of the map and edits it in place. `Show` keeps a copy of the rule, which `Edit`,
 * `Take` and `Reset` then work on. `Edit` flips a switch at once, but for a number it puts the
 * field in place of the value, and the end of typing leads to `Take`.
 */
#include "game/editor/script/RuleLine.h"

#include "engine/panels/Button.h"
#include "engine/panels/Text.h"
#include "engine/panels/TextField.h"
#include "engine/panels/Typing.h"
#include "engine/text/NumberText.h"
#include "engine/text/Utf8.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/Refusal.h"
#include "game/foundation/language/LocalizationManager.h"

void RuleLine::Describe(ClassOf<RuleLine>& it) {
    it.Field("name", &RuleLine::name);
    it.Field("value", &RuleLine::value);
    it.Field("field", &RuleLine::field);
    it.Field("reset", &RuleLine::reset);
    it.Field("isBrief", &RuleLine::isBrief);
    it.Method("Edit", &RuleLine::Edit);
    it.Method("Reset", &RuleLine::Reset);
}

void RuleLine::OnCreated() {
    field->Ended.Add(*this, &RuleLine::Take);
}

void RuleLine::Show(const MapRule& shown) {
    rule = shown;
    const MapRecords::World& map = MapDraft::instance->Map();
    const bool isSet = rule.IsSet(map);
    object.SetName(rule.name);
    name->SetText(isBrief ? "" : LocalizationManager::GetText(rule.name));
    const std::string text = rule.Text(rule.Value(map));
    value->SetText(text);
    // A long number needs the room of the sign.
    constexpr std::size_t Long = 5;
    // Characters are counted, not bytes, as units may be outside ASCII. A brief line keeps its
    // icon at any length, for nothing else names the rule there.
    name->SetIcon(isSet && CountCharacters(text) >= Long && !isBrief ? "" : rule.sign);
    value->SetColour(isSet ? "own" : "disabled");
    reset->object.SetActive(isSet);
}

std::string RuleLine::About() const {
    return LocalizationManager::GetText(std::string(rule.name) + "Tip");
}

void RuleLine::Edit() {
    const float now = rule.Value(MapDraft::instance->Map());
    // Any value above 0 becomes 0 and any other becomes 1, without typing.
    if (rule.IsSwitch())
        return void(rule.Set(now > 0 ? 0 : 1));
    value->object.SetActive(false);
    field->object.SetActive(true);
    field->SetText("");
    // The present value is only a hint in an empty field, so leaving without typing writes
    // nothing. A negative value gives no hint.
    field->SetHint(now < 0 ? "" : Plain(now));
    Typing::Current().Edit(field);
}

void RuleLine::Take() {
    // The value comes back before the early return below, so that it is seen again even when
    // nothing was typed.
    field->object.SetActive(false);
    value->object.SetActive(true);
    // The end of the scene ends the typing, too.
    if (!field->IsChanged() || !MapDraft::instance)
        return;
    const std::optional<float> number = field->Number();
    // `Set` may settle on another number than the typed one and returns what counts. Text that is
    // no number changes nothing, and the present value is reported.
    const float taken = number ? rule.Set(*number) : rule.Value(MapDraft::instance->Map());
    SayIfOther(number, taken, rule.Text(taken), rule.Range());
}
