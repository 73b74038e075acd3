#pragma once

#include <string>
#include <vector>

#include "engine/objects/SceneObject.h"

/// The places from which a mounted weapon fires in turn, each along its forward axis.
class Sockets : public Component {
public:
    static void Describe(ClassOf<Sockets>& it);

    /// Objects, and bones of the `Skeleton` on this object or below, which join them at creation.
    std::vector<Ref<SceneObject>> sockets;
    std::vector<std::string> socketBones;
    /// Where the next shot leaves.
    int currentSocket = 0;

    void AdvanceSocket();

protected:
    void OnCreated() override;
    SceneObject& Socket() const { return *sockets.at(currentSocket); }
};
