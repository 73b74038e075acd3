#pragma once

#include "engine/panels/Button.h"
#include "engine/panels/Text.h"

/// The way to where everybody can find others: into the fullest public lobby that has a place left, or into a
/// new one.
class PublicLobby : public Component {
public:
    static void Describe(ClassOf<PublicLobby>& it);

    Ref<Button> enter;
    /// How many are there.
    Ref<Text> players;

private:
    void OnFirstFrame() override;
    void Show();
    void Enter();
};
