#include "engine/time/Delays.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/objects/Contain.h"

void Delays::Add(Referable& owner, float first, float every, const MethodKey& key, std::function<void()> call) {
    if (!owner.Exists())
        return;
    const int nextFrame = clock.Frame() + 1;
    // Not a number would have no place in the order of times, and hold up all other calls.
    if (std::isnan(first))
        first = 0;
    if (std::isnan(every))
        every = -1;
    Push(std::make_unique<Call>(
        Call{clock.Now() + first, count++, nextFrame, every, owner, key, std::move(call)}));
}

void Delays::Cancel(const Referable& owner, const MethodKey& key) {
    const auto cancel = [&](Call& call) {
        call.isCancelled |= call.owner.Get() == &owner && call.key == key;
    };
    for (const auto* list : {&heap, &forNextFrame})
        for (const auto& call : *list)
            cancel(*call);
    if (running)
        cancel(*running);
}

void Delays::RunDue() {
    if (clock.scale == 0)
        return;
    while (!heap.empty() && clock.HasReached(heap.front()->time)) {
        std::unique_ptr<Call> call = Pop();
        if (call->frame > clock.Frame()) {
            forNextFrame.push_back(std::move(call));
            continue;
        }
        if (call->isCancelled || !call->owner)
            continue;
        running = call.get();
        Contain(*call->owner, "a delayed call", call->run);
        running = nullptr;
        if (call->every < 0)
            continue;
        // A call that comes more often than frames do catches up; one without a pause comes every frame.
        call->time += call->every;
        if (call->every == 0)
            call->frame = clock.Frame() + 1;
        Push(std::move(call));
    }
    for (auto& call : std::exchange(forNextFrame, {}))
        Push(std::move(call));
}

bool Delays::IsLater(const std::unique_ptr<Call>& a, const std::unique_ptr<Call>& b) {
    return std::tie(a->time, a->number) > std::tie(b->time, b->number);
}

void Delays::Push(std::unique_ptr<Call> call) {
    heap.push_back(std::move(call));
    std::ranges::push_heap(heap, IsLater);
}

std::unique_ptr<Delays::Call> Delays::Pop() {
    std::ranges::pop_heap(heap, IsLater);
    std::unique_ptr<Call> call = std::move(heap.back());
    heap.pop_back();
    return call;
}
