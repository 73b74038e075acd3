#pragma once

#include "engine/objects/SceneObject.h"
#include "game/foundation/platform/PlayerGear.h"

/// Keeps what hangs on the body of a player who sits where a hand gets at it, in spite of lap and chair.
class SeatedPlace : public Component {
public:
    static void Describe(ClassOf<SeatedPlace>& it) { it.Field("position", &SeatedPlace::position); }

    /// Instead of where the template puts its object.
    Vector3 position;

private:
    void OnCreated() override { standing = transform.LocalPosition(); }
    void OnFrame() override {
        const bool sits = playerGear->Uses(&AppSettings::SeatedMode);
        if (std::exchange(isSeated, sits) != sits)
            transform.SetLocalPosition(sits ? position : standing);
    }

    Vector3 standing;
    bool isSeated = false;
};
