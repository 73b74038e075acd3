#include "engine/panels/Tooltip.h"

#include <cmath>

#include "engine/Game.h"
#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "engine/panels/Control.h"
#include "engine/panels/Text.h"

void Tooltip::Describe(ClassOf<Tooltip>& it) {
    it.Field("text", &Tooltip::text);
    it.Field("covers", &Tooltip::covers);
    it.Field("below", &Tooltip::below);
    it.Method("SetText", &Tooltip::SetText);
}

void Tooltip::SetText(std::string to) {
    if (text == to)
        return;
    text = std::move(to);
    // It comes again with the new text.
    if (tip)
        tip->Destroy();
}

void Tooltip::OnFrame() {
    const Ref<Control> control = object.Get<Control>();
    if (!control || !control->IsHovered() || text.empty()) {
        since = -1;
        if (tip)
            tip->Destroy();
        return;
    }
    const Clock& clock = Game::Current()->clock;
    if (since < 0)
        since = clock.RealNow();
    if (tip || !clock.HasReachedReal(since + Panels::Current().theme.motion.tip))
        return;
    tip = Create(*Template("Tip"), {.parent = object});
    tip->Get<Text>()->SetText(text);
    Box& box = *tip->Get<Box>();
    box.Float(Vertical::Top);
    if (covers)
        box.SetOffset({box.Offset().x, (object.Get<Box>()->Extent().y - box.Size().y) / 2});
    else if (below)
        box.SetOffset({box.Offset().x, -std::abs(box.Offset().y)});
}

void Tooltip::OnDisabled() {
    if (tip)
        tip->Destroy();
    PanelPart::OnDisabled();
}
