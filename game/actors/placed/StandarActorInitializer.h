#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

/// A component that takes the parameters which a map's maker has set for its object.
class IInitializeStandardActors {
public:
    virtual ~IInitializeStandardActors() = default;

    virtual void TakeSpawnParams(const std::string& text) = 0;
};

/// On map objects that every peer makes by itself: hands their parameters to the component beside it.
class StandarActorInitializer : public Component {
public:
    static void Describe(ClassOf<StandarActorInitializer>&) {}

    void Init(const std::string& spawnParams) const {
        object.Get<IInitializeStandardActors>()->TakeSpawnParams(spawnParams);
    }
};
