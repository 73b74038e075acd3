#pragma once

#include <string>

#include "engine/panels/Text.h"

/// The button of an avatar. It is locked until the avatar's row in the table is met, and says by what.
class UnlockAvatarController : public Component {
public:
    static void Describe(ClassOf<UnlockAvatarController>& it);

    int avatarId = 0;
    /// Above 0, so many won galaxies open it instead.
    int reqGalaxies = 0;
    Ref<Text> nameTxt, pointsTxt;

    /// Of its template.
    const std::string& AvatarName() const;
    void CheckAvatarState() const;

private:
    void OnEnabled() override { CheckAvatarState(); }

    /// Empty when nothing is.
    std::string WhatIsMissing() const;
};
