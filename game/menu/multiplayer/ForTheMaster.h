#pragma once

#include <vector>

#include "engine/network/Network.h"
#include "engine/panels/Group.h"

/// Keeps parts of panels for the room's master, whoever that is at the moment.
class ForTheMaster : public Component {
public:
    static void Describe(ClassOf<ForTheMaster>& it) {
        it.Field("shown", &ForTheMaster::shown);
        it.Field("usable", &ForTheMaster::usable);
    }

    /// Only the master sees these.
    std::vector<Ref<SceneObject>> shown;
    /// All see these, and only the master can press what is on them.
    std::vector<Ref<Group>> usable;

private:
    void OnFirstFrame() override {
        network->RoomEntered.Add(*this, &ForTheMaster::Apply);
        network->RoomLeft.Add(*this, &ForTheMaster::Apply);
        network->MasterChanged.Add(*this, &ForTheMaster::Apply);
        Apply();
    }

    void Apply() {
        for (const Ref<SceneObject>& part : shown)
            part->SetActive(network->Room().IsMaster());
        for (const Ref<Group>& part : usable)
            part->SetUsable(network->Room().IsMaster());
    }
};
