#pragma once

#include "engine/panels/Selector.h"
#include "engine/panels/TextField.h"

/// Shows in the lobby who may come, and lets the host change it: anybody, who knows a password, or who knows
/// the room's name, if it has one that people can read.
class LobbyAccess : public Component {
public:
    static void Describe(ClassOf<LobbyAccess>& it);

    Ref<Selector> access;
    Ref<TextField> password;

private:
    enum Access { Public, WithPassword, Private };

    void OnFirstFrame() override;
    void Choose(int chosen);
    void TakePassword(const std::string& typed);
    void Show();
};
