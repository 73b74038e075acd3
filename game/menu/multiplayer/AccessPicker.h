#pragma once

#include "engine/panels/Selector.h"
#include "engine/panels/Switch.h"
#include "engine/panels/TextField.h"

/// Chooses who may come into a custom game, and starts it.
class AccessPicker : public Component {
public:
    static void Describe(ClassOf<AccessPicker>& it);

    Ref<Selector> access;
    /// What only a game with others needs, and what gives way to that.
    Ref<SceneObject> forOnline, forOffline;
    // Each is shown for its kind of room.
    Ref<TextField> password, roomName;
    Ref<Switch> lobbyFirst;

    Event<> AccessShown;

    /// Asks for the password or the name first, if that is still missing.
    void Create();
    /// Neither is.
    bool IsReady() const;

private:
    enum class Access { Offline, Public, WithPassword, Private };

    void OnCreated() override;
    void OnEnabled() override { Show(); }

    void Show();
    Access Chosen() const { return static_cast<Access>(access->Index()); }
    /// None for a game that needs neither.
    Ref<TextField> NeededField() const;
};
