#pragma once

#include "engine/time/Routine.h"
#include "game/multiplayer/avatars/AvatarSetupBase.h"

/// Sets a bot's avatar up: the master enters it into the match and moves it; all load its body and name.
class SetupBotAvatar : public AvatarSetupBase {
public:
    static void Describe(ClassOf<SetupBotAvatar>& it);

    // Set by the template.
    /// The child that walks. The networked object above it goes where it goes.
    Ref<SceneObject> botAvatar;
    /// Of its body: one that no player has.
    Colour accent;

    void SetupBot();
    /// To its team's spawn point or, before the match, in front of the menu.
    void MoveBotToSpawnPosition();
    /// In a running team match: all learn which side it is on.
    void SetTeamsDelayed();

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    void Register() const;
    Routine SetUpWhenRegistered();
    void GoToStart() const;
    void GatherAtMenu() const;
    void SetMyColorMidGame(int id);

    Vector3 originalLocalPosition;
    Quaternion originalLocalRotation;
    Ref<AvatarModel> model;
};
