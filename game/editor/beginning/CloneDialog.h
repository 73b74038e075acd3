#pragma once

#include <functional>
#include <string>

#include "engine/objects/Component.h"
#include "engine/panels/Dialog.h"
#include "game/foundation/settings/GameModes.h"

class ModeChoice;

/// Asks the player of which mode the copy of a map shall be. It belongs on a dialog of the menu.
class CloneDialog : public Component {
public:
    static void Describe(ClassOf<CloneDialog>& it);

    // ---- Set by the template
    Ref<ModeChoice> mode;
    Ref<Button> confirm;

    /// At first it is that of the map.
    static void Ask(const std::string& title, GameType now, std::function<void(GameType)> whenChosen);

private:
    void OnCreated() override;

    std::function<void(GameType)> chosen;
};
