#include "engine/panels/Typing.h"

#include <algorithm>
#include <cmath>

#include "engine/PerGame.h"
#include "engine/panels/Dialog.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Scroll.h"

namespace {

PerGame<Typing> typing;

struct Stop {
    Ref<Canvas> canvas;
    Ref<Control> control;
    Vector2 place;
};

/// All controls that can be pressed on a canvas, from the top left on.
std::vector<Stop> StopsOn(Canvas& canvas) {
    canvas.Update();
    std::vector<Stop> stops;
    for (const Painter::Target& target : canvas.Targets()) {
        const Vector2 place = target.Middle();
        const Painter::Target* const met = canvas.Pick(place);
        // Of a control in several parts, the first one stands for all.
        const bool isKnown = std::ranges::find(stops, target.control, &Stop::control) != stops.end();
        if (target.control && met == &target && !isKnown && target.control->IsUsable() &&
            target.control->takesKeys)
            stops.push_back({canvas, target.control, place});
    }
    std::ranges::stable_sort(stops, [](const Stop& a, const Stop& b) {
        return a.place.y != b.place.y ? a.place.y > b.place.y : a.place.x < b.place.x;
    });
    return stops;
}

std::vector<Stop> AllStops() {
    std::vector<Stop> stops;
    for (const Ref<Canvas>& canvas : Panels::Current().Canvases())
        for (Stop& stop : StopsOn(*canvas))
            stops.push_back(std::move(stop));
    return stops;
}

/// Where a stop is in units of another canvas.
Vector2 PlaceOn(const Canvas& canvas, const Stop& stop) {
    const Vector3 inWorld = stop.canvas->transform.PointToWorld({stop.place.x, stop.place.y, 0});
    const Vector3 place = canvas.transform.PointToLocal(inWorld);
    return {place.x, place.y};
}

/// How far off the way in the direction of a key; not at all on it is infinite.
float WayTo(Vector2 way, PanelKey key) {
    const bool isAcross = key == PanelKey::Left || key == PanelKey::Right;
    const float sign = key == PanelKey::Right || key == PanelKey::Up ? 1 : -1;
    const float along = sign * (isAcross ? way.x : way.y), aside = std::abs(isAcross ? way.y : way.x);
    return along > 1 ? along + 2 * aside : Box::Unlimited;
}

/// The same between two stops. Panels that stand side by side follow one another, behind all that is on the
/// first.
float WayBetween(const Stop& from, const Stop& to, PanelKey key) {
    constexpr float ToNextPanel = 1e6f;
    if (from.canvas == to.canvas)
        return WayTo(to.place - from.place, key);
    const bool isAcross = key == PanelKey::Left || key == PanelKey::Right;
    if (!isAcross || from.canvas->onScreen || to.canvas->onScreen)
        return Box::Unlimited;
    return ToNextPanel + WayTo(PlaceOn(*from.canvas, to) - from.place, key);
}

/// A dialog that opened since covers what was chosen.
bool IsBelowDialog(const Ref<Control>& control, Canvas& canvas) {
    const bool mayBe = std::ranges::any_of(canvas.object.GetAllBelow<Dialog>(), [&](const Ref<Dialog>& one) {
        return one->IsOpen() && control->object.GetAbove<Dialog>() != one;
    });
    return mayBe && !std::ranges::count(StopsOn(canvas), control, &Stop::control);
}

/// Whether its groups still let the player use what was chosen. An open list may cover it.
bool TakesInput(const Ref<Control>& control, const Ref<Canvas>& canvas) {
    if (!canvas)
        return false;
    canvas->Update();
    return std::ranges::find(canvas->Targets(), control, &Painter::Target::control) !=
               canvas->Targets().end() &&
           !IsBelowDialog(control, *canvas);
}

/// Brings the next rows of a list into view when the last one that can be seen is chosen.
bool ScrollsOn(const Stop& from, const std::vector<Stop>& stops, PanelKey key) {
    const Ref<Scroll> list = from.control->object.GetAbove<Scroll>();
    if (!list || (key != PanelKey::Up && key != PanelKey::Down))
        return false;
    const bool hasNext = std::ranges::any_of(stops, [&](const Stop& stop) {
        return stop.control->object.GetAbove<Scroll>() == list &&
               WayTo(stop.place - from.place, key) < Box::Unlimited;
    });
    const float before = list->Position();
    if (!hasNext)
        list->Move(from.control->object.Get<Box>()->Extent().y * (key == PanelKey::Down ? 1.0f : -1.0f));
    return list->Position() != before;
}

}  // namespace

Typing& Typing::Current() {
    return *typing;
}

void Typing::Type(std::string_view text) {
    if (field)
        field->Type(text);
}

void Typing::Edit(const Ref<TextField>& to) {
    if (field == to)
        return;
    const Ref<TextField> before = std::exchange(field, to);
    if (before)
        before->End();
    if (to)
        to->Begin();
}

void Typing::Leave(const Ref<Control>& pressed) {
    if (field && Ref<Control>(field) != pressed)
        Edit({});
}

void Typing::Yield(const Pointer& other) {
    if (&other != &pointer)
        pointer.Rest();
}

bool Typing::Press(PanelKey key) {
    if (field && field->Press(key))
        return true;
    const Ref<Control> chosen = pointer.Over();
    if (chosen && chosen->IsUsable() && TakesInput(chosen, pointer.Panel()) && chosen->Press(key))
        return true;
    if (key == PanelKey::Enter && chosen) {
        // Nobody has chosen the answer that lies over it by now.
        if (const Ref<Canvas> on = pointer.Panel(); on && IsBelowDialog(chosen, *on))
            return true;
        pointer.SetPressed(true);
        pointer.SetPressed(false);
        return true;
    }
    if (key != PanelKey::Escape)
        return MoveOn(key);
    if (AnswerSafely())
        return true;
    Escaped.Raise();
    return false;
}

bool Typing::AnswerSafely() {
    // A dialog covers those below it, so their answers are no stops.
    for (const Stop& stop : AllStops()) {
        const Ref<Dialog> dialog = stop.control->object.GetAbove<Dialog>();
        if (dialog && Ref<Control>(dialog->safeAnswer) == stop.control) {
            dialog->safeAnswer->Click();
            return true;
        }
    }
    return false;
}

bool Typing::MoveOn(PanelKey key) {
    const bool isStep = key == PanelKey::Next || key == PanelKey::Before;
    if (!isStep && key != PanelKey::Left && key != PanelKey::Right && key != PanelKey::Up &&
        key != PanelKey::Down)
        return false;
    const std::vector<Stop> stops = AllStops();
    if (stops.empty())
        return false;
    const auto at = std::ranges::find(stops, pointer.Over(), &Stop::control);
    const Stop* to = &stops.front();
    if (at != stops.end() && isStep) {
        const std::size_t count = stops.size(), place = static_cast<std::size_t>(at - stops.begin());
        to = &stops[(place + (key == PanelKey::Next ? 1 : count - 1)) % count];
    } else if (at != stops.end()) {
        const auto way = [&](const Stop& stop) { return WayBetween(*at, stop, key); };
        if (ScrollsOn(*at, stops, key))
            return MoveOn(key);
        to = &*std::ranges::min_element(stops, {}, way);
        if (way(*to) == Box::Unlimited)
            return false;
    }
    pointer.AimAt(*to->canvas, to->place);
    return true;
}
