#pragma once

#include "engine/panels/Graphic.h"

/// The slanted stripes at one side of a banner. They run toward its text when something comes, and away from
/// it when something is done.
class BannerStripes : public Graphic {
public:
    static void Describe(ClassOf<BannerStripes>& it) { it.Field("isRight", &BannerStripes::isRight); }

    enum class Clip { WaveClear, EnemiesIncomming };

    bool isRight = false;

    void Play(Clip next);
    void Draw(Painter& painter, const Box& box) override;

private:
    Clip clip = Clip::WaveClear;
    /// In real time.
    double began = 0;
};
