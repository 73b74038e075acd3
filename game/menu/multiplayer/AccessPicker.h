#pragma once

#include "engine/panels/Selector.h"
#include "engine/panels/TextField.h"

/// Chooses who may come into a new room, and creates it.
class AccessPicker : public Component {
public:
    static void Describe(ClassOf<AccessPicker>& it);

    Ref<Selector> access;
    // Each is shown for its kind of room. They are equally high, so that the selector stays under the
    // pointer.
    Ref<SceneObject> openToAll;
    Ref<TextField> password, roomName;

    /// Asks for the password or the name first, if that is still missing.
    void Create();

private:
    enum class Access { Public, WithPassword, Private };

    void OnCreated() override;
    void OnEnabled() override { Show(); }

    void Show();
    /// None for a public room.
    Ref<TextField> NeededField() const;
};
