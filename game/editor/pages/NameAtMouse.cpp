/*
 * Each late frame looks up the entry of the thing pointed at and shows its name, or hides the text
 * if nothing fits or the thing is carried.
 */
#include "game/editor/pages/NameAtMouse.h"

#include "engine/input/Input.h"
#include "engine/objects/SceneObject.h"
#include "engine/panels/Box.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Text.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"

void NameAtMouse::Describe(ClassOf<NameAtMouse>& it) {
    it.Field("name", &NameAtMouse::name);
}

void NameAtMouse::OnLateFrame() {
    const Ref<EditorActor> thing = EditorSelection::instance->PointedAt();
    const Catalogue::Entry* entry =
        thing && !thing->IsCarried() && (thing->Thing().IsPlace() || thing->IsZone())
            ? Catalogue::instance->EntryOf(thing->Thing())
            : nullptr;
    name->object.SetActive(entry);
    if (!entry)
        return;
    name->SetText(entry->Name());
    constexpr Vector2 Below{0, -70};
    const Vector2 window = Panels::Current().window;
    // Measured from the middle of the window, where a bound cursor stays. In a window 1920 wide
    // with a canvas of 1280, a mouse at x = 1440 is 480 pixels off, which makes 320 units.
    const Vector2 way =
        input->cursor == Input::Cursor::Bound ? Vector2() : input->mouse.place - window * 0.5f;
    const float units = object.Get<Canvas>()->Extent().x / window.x;
    name->object.Get<Box>()->SetOffset(way * units + Below);
}
