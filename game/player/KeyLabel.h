#pragma once

#include <string>

#include "engine/classes/ClassOf.h"
#include "engine/input/Key.h"
#include "engine/objects/Component.h"

/// Writes on the text beside it what a key is called on the player's keyboard. The text names it as an
/// American one does.
class KeyLabel : public Component {
public:
    static void Describe(ClassOf<KeyLabel>&) {}

private:
    void OnCreated() override;
    /// Another layout may be chosen at any time.
    void OnLateFrame() override;

    std::string key;
};
