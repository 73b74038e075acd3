#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

class AvatarModel;
class WorldPlayerUI;
class ZelvorCharacter;

/// What the set-ups of players' and bots' avatars have in common: a body that follows a head and two hands.
class AvatarSetupBase : public Component {
public:
    static void Describe(ClassOf<AvatarSetupBase>& it);

    // Set by the template.
    /// What the body follows.
    Ref<SceneObject> head, leftHand, rightHand;
    /// The name tag.
    Ref<WorldPlayerUI> ui;
    /// A template, for those who name no body, or one that there isn't.
    Ref<SceneObject> defaultModel;

protected:
    /// Seconds after which the teams of a running match have reached everybody.
    static constexpr float TeamsDelay = 3;

    /// Names of a template and its skins, as any player may have written them.
    struct Looks {
        std::string model, head, body;

        bool operator==(const Looks&) const = default;
    };

    /// In place of the body that it has.
    Ref<AvatarModel> LoadModel(const Looks& looks, SceneObject& parent) const;
    /// Lets the parameters of the body's animator travel with the avatar.
    void ShareAnimation(const SceneObject& body) const;
    ZelvorCharacter& Character() const;

    static bool IsInProgress();
};
