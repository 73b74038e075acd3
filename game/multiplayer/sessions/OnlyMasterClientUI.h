#pragma once

#include "engine/network/Network.h"

/// Hides its object for good from whoever is the master, or becomes it, and from who is in no room. Only
/// guests see it.
class OnlyMasterClientUI : public Component {
public:
    static void Describe(ClassOf<OnlyMasterClientUI>&) {}

private:
    void OnFirstFrame() override {
        network->MasterChanged.Add(*this, &OnlyMasterClientUI::HideUnlessGuest);
        HideUnlessGuest();
    }

    void HideUnlessGuest() {
        if (!network->Client().IsConnected() || network->Room().IsMaster())
            object.SetActive(false);
    }
};
