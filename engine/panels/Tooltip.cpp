#include "engine/panels/Tooltip.h"

#include <algorithm>
#include <cmath>

#include "engine/Game.h"
#include "engine/content/Templates.h"
#include "engine/objects/Create.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Control.h"
#include "engine/panels/Text.h"

namespace {

/// Before the layout has put the tip there.
bool WouldCoverTitle(const Box& tip) {
    const Canvas& canvas = *tip.object.GetAbove<Canvas>();
    const Vector3 owner = canvas.transform.PointToLocal(tip.object.Parent()->transform.Position());
    const Vector2 place = Vector2{owner.x, owner.y} + tip.Offset();
    return std::ranges::any_of(canvas.object.GetAllBelow<Text>(), [&](const Ref<Text>& text) {
        const Box& title = *text->object.Get<Box>();
        const Vector3 middle = canvas.transform.PointToLocal(title.transform.Position());
        const Vector2 room = (title.Extent() + tip.Size()) * 0.5f;
        return text->IsTitle() && std::abs(middle.x - place.x) < room.x &&
               std::abs(middle.y - place.y) < room.y;
    });
}

/// Lays the tip over the card from its top, and never over the name in its foot. Of a card with a name it
/// hides all the rest, of which scraps would look out.
void Cover(const Box& card, Box& tip) {
    const float top = card.Inside().high.y, foot = card.Foot().high.y;
    if (card.foot > 0)
        tip.SetSize({tip.Size().x, std::max(tip.Size().y, top - foot)});
    const float half = tip.Size().y / 2;
    tip.SetOffset({tip.Offset().x, std::max(top - half, foot + half)});
}

}  // namespace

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
        Cover(*object.Get<Box>(), box);
    else if (below || WouldCoverTitle(box))
        box.SetOffset({box.Offset().x, -std::abs(box.Offset().y)});
}

void Tooltip::OnDisabled() {
    if (tip)
        tip->Destroy();
    PanelPart::OnDisabled();
}
