#pragma once

#include "engine/objects/Component.h"

/// The script of the scene between: it leads on to where the player wants to go, or at the start of a run to
/// the main menu.
class GameStartLoader : public Component {
public:
    static void Describe(ClassOf<GameStartLoader>& it);

    /// Seconds before it goes on.
    float timeDelay = 0;
    /// A player who has never completed the rescue intro starts there.
    bool loadRescueIntro = false;

private:
    void OnCreated() override;
    void OnFirstFrame() override;

    Routine GoOn();
    void LoadScene() const;
};
