#pragma once

#include <vector>

#include "engine/objects/SceneObject.h"

class SoundSource;

/// A row of bars that dance to what some sources play, low tones on the left.
class SpectrumBars : public Component {
public:
    static void Describe(ClassOf<SpectrumBars>& it);

    std::vector<Ref<SoundSource>> sources;
    /// One metre high; it is copied for each band.
    Ref<SceneObject> bar;

private:
    void OnFirstFrame() override;
    void OnFrame() override;

    std::vector<Ref<SceneObject>> bars;
};
