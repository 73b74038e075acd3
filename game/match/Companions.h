#pragma once

#include "engine/objects/SceneObject.h"

/// Gives a lone player the units of `AppSettings::CompanionUnits`, which appear by the in-game menu and
/// follow. It sits beside the hub of levels that have them.
class Companions : public Component {
public:
    static void Describe(ClassOf<Companions>& it);

private:
    void OnFirstFrame() override;
    Routine SpawnCompanionUnits();
};
