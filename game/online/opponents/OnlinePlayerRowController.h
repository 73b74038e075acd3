#pragma once

#include <string>

#include "engine/panels/Button.h"
#include "engine/panels/Text.h"

/// Somebody who is online, with a way to ask them for a match, and with what they say to it.
class OnlinePlayerRowController : public Component {
public:
    static void Describe(ClassOf<OnlinePlayerRowController>& it);

    // ---- Set by the template

    Ref<Text> nickName, status, responseTxt;
    Ref<Button> inviteButton;
    /// Full for who can play now, a ring for who is busy.
    Ref<Text> onlineStatus;

    void SetPlayerParams(const std::string& name, const std::string& doing);

private:
    void OnCreated() override;

    std::string user;
};
