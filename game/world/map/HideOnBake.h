#pragma once

#include "game/world/WorldBuilder.h"

/// Marks what only counts while a map is built: it is hidden once the ways are baked, or at once where
/// nothing is being built.
class HideOnBake : public Component {
public:
    static void Describe(ClassOf<HideOnBake>&) {}

    void Hide() { object.SetActive(false); }

private:
    void OnCreated() override {
        if (WorldBuilder::instance && !WorldBuilder::instance->worldLoaded)
            WorldBuilder::instance->OnMapCreatedEvent.Add(*this, &HideOnBake::Hide);
        else
            Hide();
    }
};
