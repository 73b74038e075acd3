#pragma once

#include <string>

#include "engine/panels/Button.h"
#include "engine/panels/TextField.h"

/// The menu's field for codes, and the makers' way into god mode.
class HiddenCodes : public Component {
public:
    static void Describe(ClassOf<HiddenCodes>& it);

    std::string achievementsCode, researchCode;
    Ref<TextField> field;
    /// There only in `DebugMode`.
    Ref<Button> godMode;

    /// Any other text than the two codes is refused in the field itself.
    void UnlockAchievements() const;
    void ActivateDebugAndGodMode() const;

private:
    void OnFirstFrame() override;
};
