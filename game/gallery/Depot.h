#pragma once

#include "engine/objects/SceneObject.h"

/// Shows what it has received: one child more for each delivery. A full store is emptied.
class Depot : public Component {
public:
    static void Describe(ClassOf<Depot>& it);

    void Receive();
    int Received() const { return received; }

private:
    void OnCreated() override;

    int received = 0;
};
