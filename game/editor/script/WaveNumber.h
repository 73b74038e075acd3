#pragma once

#include <vector>

#include "engine/objects/Component.h"
#include "engine/objects/Event.h"
#include "game/match/waves/Wave.h"

class Selector;

/// Lets the selector on its object show and choose one number of a wave.
class WaveNumber : public Component {
public:
    static void Describe(ClassOf<WaveNumber>& it);

    enum class Kind { Enemies, Bosses, Seconds, Health, Damage };

    // ---- Set by the template

    Kind kind{};
    /// In rising order; the last two kinds are in percent. What a wave has besides is offered too, so that
    /// it is shown as it is.
    std::vector<float> offered;

    Event<> Chosen;

    void Show(const Wave& wave);
    void WriteTo(Wave& wave) const;

private:
    void OnCreated() override;

    float ReadFrom(const Wave& wave) const;
    std::string TextOf(float number) const;

    Ref<Selector> selector;
    std::vector<float> numbers;
};
