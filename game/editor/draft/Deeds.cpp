/*
 * Keeps two stacks of steps in `editorMemory`, one to take back and one to do again. Note fills
 * the first. GoBack serves both directions: what the deeds note while they are taken back lands in
 * `reverse` and becomes a step of the other stack. As long as `reverse` is set, Note leaves both
 * stacks alone, so it has to be reset after each go.
 */
#include "game/editor/draft/Deeds.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "engine/Game.h"
#include "engine/input/Input.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/editor/draft/EditorMemory.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/pages/EditorMenu.h"
#include "game/editor/pages/Refusal.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/StandingThings.h"

namespace {

bool IsThere(const Deeds::Deed& deed) {
    return !deed.isThere || deed.isThere();
}

bool IsDeleted(const Deeds::Deed& deed) {
    return deed.isDeleted && deed.isDeleted();
}

bool IsAsLeft(const Deeds::Deed& deed) {
    return !deed.isAsLeft || deed.isAsLeft();
}

}  // namespace

void Deeds::OnFirstFrame() {
    MapDraft::instance->Opened.Add(*this, [] {
        if (!MapDraft::instance->GoesOn())
            editorMemory->steps = editorMemory->undone = {};
    });
    MapDraft::instance->Outdated.Add(*this, [] { SayNo("OthersChangedThis"); });
}

void Deeds::OnFrame() {
    // An error may have ended it.
    reverse.reset();
    FollowPress();
}

void Deeds::FollowPress() {
    const double now = Game::Current()->clock.RealNow();
    for (const Key key : {Key::MouseLeft, Key::LeftTrigger, Key::RightTrigger}) {
        const KeyState& state = input->Get(key);
        if (state.wentDown)
            pressedAt = now;
        if (state.isHeld)
            heldAt = now;
    }
}

void Deeds::Note(Deed deed) {
    // What was dragged is put down a little after it was let go.
    constexpr double Moment = 0.1;
    constexpr std::size_t Most = 100;
    if (reverse)
        return reverse->parts.push_back(std::move(deed));
    Steps& steps = editorMemory->steps;
    editorMemory->undone.clear();
    // OnFrame may not have run yet in this frame, and a press that has just begun must not join
    // the step before it.
    FollowPress();
    const double now = Game::Current()->clock.RealNow();
    Step* last = steps.empty() ? nullptr : &steps.back();
    const bool isSameFrame = last && last->notedAt == now;
    // Say a slider is pressed at 10.0, notes at 10.2 and is let go at 10.5: a note at 10.55 still
    // joins, one at 10.7 begins a new step.
    if (last && !deed.what.empty() && (isSameFrame || (last->notedAt >= pressedAt && now <= heldAt + Moment)))
        if (const auto begun = std::ranges::find(last->parts, deed.what, &Deed::what);
            begun != last->parts.end()) {
            // The `takeBack` of the first note stays, as it leads to the value before the whole
            // drag. Only the check has to know the newest value.
            begun->isAsLeft = std::move(deed.isAsLeft);
            last->notedAt = now;
            return;
        }
    if (isSameFrame)
        return last->parts.push_back(std::move(deed));
    steps.push_back({{std::move(deed)}, now});
    if (steps.size() > Most)
        steps.erase(steps.begin());
}

void Deeds::Forget(const std::string& what) {
    for (Step& step : editorMemory->steps)
        std::erase_if(step.parts, [&](const Deed& deed) { return deed.what == what; });
}

bool Deeds::HasAny() {
    return HasAny(editorMemory->steps);
}

bool Deeds::HasUndone() {
    return HasAny(editorMemory->undone);
}

void Deeds::TakeBackLast() {
    GoBack(editorMemory->steps, editorMemory->undone);
}

void Deeds::DoAgain() {
    GoBack(editorMemory->undone, editorMemory->steps);
}

bool Deeds::HasAny(Steps& some) {
    // After a match the things have to come back first.
    if (!MapDraft::instance->IsOpen())
        return false;
    // Steps that Forget has emptied go here, too, as `none_of` holds when there are no parts.
    while (!some.empty() && std::ranges::none_of(some.back().parts, IsThere))
        some.pop_back();
    return !some.empty();
}

void Deeds::GoBack(Steps& from, Steps& to) {
    if (!HasAny(from))
        return;
    const Step last = std::move(from.back());
    from.pop_back();
    // What was said of a step that is gone.
    if (const Ref<ContextualUIController> menu = ContextualUIController::instance)
        menu->EndHint();
    std::vector<Deed> parts = last.parts;
    std::erase_if(parts, [](const Deed& deed) { return !IsThere(deed) || IsDeleted(deed); });
    // The step has left its stack by now, so a refusal here drops it for good, while a failed
    // TakeBack below puts it back whole.
    if (parts.empty() || !std::ranges::all_of(parts, IsAsLeft))
        return SayNo("OthersChangedThis");
    if (!TakeBack(parts))
        return from.push_back(last);
    if (!reverse->parts.empty())
        to.push_back(std::move(*reverse));
    reverse.reset();
    const std::vector<std::string>& pages = parts.front().pages;
    if (const Ref<EditorMenu> menu = EditorMenu::instance;
        menu && !pages.empty() &&
        std::ranges::none_of(pages, [&](const std::string& page) { return menu->Shows(page); }))
        menu->Show(pages.front());
}

bool Deeds::TakeBack(const std::vector<Deed>& parts) {
    std::vector<Ref<EditorActor>> moving;
    for (const Deed& deed : parts)
        for (const int id : deed.things)
            if (const Ref<EditorActor> thing = EditorActor::Find(id))
                moving.push_back(thing);
    const StandingThings before(moving);
    reverse = Step{};
    // Last first. If A and B are taken back as B, A, then `reverse` holds them in that order, and
    // doing them again runs A before B.
    for (const Deed& deed : std::views::reverse(parts)) {
        if (deed.takeBack())
            continue;
        // The fresh Step catches what the way back notes, so that it reaches neither `done`, which
        // is being walked through, nor the stacks. The reset below discards it.
        const Step done = *std::exchange(reverse, Step{});
        for (const Deed& one : std::views::reverse(done.parts))
            one.takeBack();
        reverse.reset();
        return false;
    }
    before.ComeDown();
    return true;
}
