#pragma once

#include "engine/panels/Button.h"
#include "engine/panels/Dialog.h"

/// Shows the lobby's hand-shake: to the master who is ready and who has failed, to the others that it runs.
class WaitingForPlayers : public Component {
public:
    static void Describe(ClassOf<WaitingForPlayers>& it);

    Ref<Dialog> waitingForPlayersPanel;
    /// Only the master has it.
    Ref<Button> cancel;

private:
    void OnFirstFrame() override;

    void Show();
};
