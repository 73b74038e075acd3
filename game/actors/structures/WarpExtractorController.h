#pragma once

#include "engine/objects/SceneObject.h"

class Particles;
class Picture;
class ZelvorStructure;

/// Makes the structure on its object a warp gate: a base that the match knows of, and that shows whose it is.
class WarpExtractorController : public Component {
public:
    static void Describe(ClassOf<WarpExtractorController>& it);

    Ref<Particles> extractorEffect;
    /// Behind its label.
    Ref<Picture> uiBackPanel;
    /// Which of the bases it is, from 0; the announcer names it.
    int baseIndex = 0;

    void ChangeTeamColor() const;
    /// Flares up, as when something is delivered.
    void CallExtractor();
    void NotifyBaseUnderAttack() const;

private:
    void OnFirstFrame() override;
    void OnGameStarted();
    void FitDifficulty();

    Ref<ZelvorStructure> gate;
    /// It has the extra quarter of health that gentle matches give.
    bool isReinforced = false;
};
