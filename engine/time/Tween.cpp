/*
 * Keeps the running tweens of each game and steps them once a frame by the game's clock.
 * StartTween stamps a record with the present time and hands it over; Animate works out the
 * progress, calls step and at last end, and then sweeps out what is over.
 */
#include "engine/time/Tween.h"

#include <memory>
#include <vector>

#include "engine/PerGame.h"
#include "engine/System.h"
#include "engine/objects/Contain.h"

namespace {

struct Running {
    Ref<Referable> owner;
    std::string key;
    double start;
    float seconds;
    std::function<void(float)> step;
    std::function<void()> end;
    bool isOver = false;
};

/// Steps the tweens of one game.
class Tweens : public System {
public:
    void Start(std::unique_ptr<Running> added) {
        // The replaced tween is only marked, as this may be called from a step while Animate goes
        // through the list. Its end is never called.
        for (const auto& tween : running)
            tween->isOver |= tween->owner == added->owner && tween->key == added->key;
        running.push_back(std::move(added));
    }

    void Animate() override {
        const double now = Game::Current()->clock.Now();
        // Steps may start others, which begin in the next frame.
        const std::size_t count = running.size();
        for (std::size_t i = 0; i < count; ++i) {
            Running& tween = *running[i];
            if (IsGone(tween))
                continue;
            const float passed = static_cast<float>(now - tween.start);
            // With 2 seconds and 0.5 passed this is 0.25. A length of 0 gives 1 at once and is
            // never divided by.
            const float progress = passed < tween.seconds ? passed / tween.seconds : 1;
            Contain(*tween.owner, "a tween", [&] { tween.step(progress); });
            // The step itself may have destroyed the owner or started a successor under the same
            // key.
            if (progress < 1 || IsGone(tween))
                continue;
            tween.isOver = true;
            if (tween.end)
                Contain(*tween.owner, "the end of a tween", tween.end);
        }
        std::erase_if(running, [](const auto& tween) { return IsGone(*tween); });
    }

private:
    static bool IsGone(const Running& tween) { return tween.isOver || !tween.owner; }

    std::vector<std::unique_ptr<Running>> running;
};

PerGame<Tweens> tweens;

}  // namespace

void StartTween(Referable& owner, std::string key, float seconds, std::function<void(float)> step,
                std::function<void()> end) {
    const double now = Game::Current()->clock.Now();
    tweens->Start(std::make_unique<Running>(
        Running{owner, std::move(key), now, seconds, std::move(step), std::move(end)}));
}
