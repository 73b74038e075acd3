#pragma once

#include <string>

#include "engine/panels/Text.h"

/// What the launcher shows of its connection, on whichever of these a scene gives it. A part of
/// `CorePhotonLauncher`.
class SessionFeedback {
public:
    static void Describe(ClassOf<SessionFeedback>& it);

    Ref<SceneObject> btnConnect, btnDisconnect;
    Ref<Text> txtConnectedTo;
    /// A log for makers.
    Ref<Text> feedbackText;

    void LogFeedback(const std::string& message);
    void ClearFeedback();

protected:
    void ShowButtons(bool isConnected);
    void ShowConnecting();
    void ShowLobby();
    void ShowRoom();
    void ShowDisconnected();

private:
    void ShowStatus(const std::string& status);
};
