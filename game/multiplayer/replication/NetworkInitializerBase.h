#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

/// Sets up an object of a map, on every peer, from the data that it was created with for the room.
class NetworkInitializerBase : public Component {
protected:
    /// Gives the object the name and the scale of the data; what is missing or unusable is left out.
    void TakeNameAndScale(const ValueList& data);
    /// What the map's maker has set for this object; empty when the data has none.
    static std::string SpawnParams(const ValueList& data);
};
