#pragma once

#include "engine/objects/Component.h"

/// Brings changed preferences to the disk within a second, so that a crash loses next to nothing, while a
/// slider that is being dragged isn't written in every frame. What a match has paid, and what was bought,
/// goes there with the same frame. No frame waits for the disk. When anything can't be saved, or what was
/// saved is damaged, it tells the player, once: in the main menu, where no fight is interrupted.
class PreferenceSaver : public Component {
public:
    static void Describe(ClassOf<PreferenceSaver>&) {}

private:
    void OnFirstFrame() override;
    void OnLateFrame() override;
    void TellPlayer();

    double nextSave = 0;
    /// The log has it already.
    bool isFailing = false;
    bool hasToldOfStart = false, hasToldOfDisk = false;
};
