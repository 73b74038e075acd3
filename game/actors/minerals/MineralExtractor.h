#pragma once

#include "engine/objects/SceneObject.h"

class MineralSource;
class Text;
class ZelvorStructure;

/// Drains the deposits around its structure into the minerals of that one's owner, once a second while the
/// waves run.
class MineralExtractor : public Component {
public:
    static void Describe(ClassOf<MineralExtractor>& it);

    // Set by the template.
    /// Minerals a second.
    int extractionSpeed = 1;
    float extractionRadius = 4;
    /// On while it has a deposit.
    Ref<SceneObject> miningIndicator;
    Ref<Text> txtMinerals;

    Ref<MineralSource> source;
    int mineralsExtracted = 0;
    bool active = false;

    /// Looks for a deposit anew.
    void ActivateExtractor();

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    void ExtractMinerals();
    void SetMiningState(bool mining);
    void ShowWork() const;
    void TellNewcomer(int player);
    void NetworkDeliverMinerals(int taken, int inAll);

    Ref<ZelvorStructure> structure;
    float counter = 1;
};
