#pragma once

#include "engine/text/NumberText.h"
#include "game/multiplayer/replication/NetworkInitializerBase.h"

/// Shows the players the way while its stage is played. It begins hidden; the staged modes show it.
class PathIndicator : public NetworkInitializerBase {
public:
    static void Describe(ClassOf<PathIndicator>& it) {
        it.Field("stage", &PathIndicator::stage);
        it.Field("hint", &PathIndicator::hint);
    }

    int stage = 0;
    Ref<SceneObject> hint;

    void SetVisible(bool visibile) { hint->SetActive(visibile); }

private:
    void OnCreated() override { SetVisible(false); }
    void OnNetworkCreated(const ValueList& data) override {
        TakeNameAndScale(data);
        stage = ReadInt(SpawnParams(data)).value_or(0);
    }
};
