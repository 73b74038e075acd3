#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

/// Takes the replies of a store's account service, which come as messages with a JSON text. Kept for the
/// build for that store.
class PicoCallbacks : public Component {
public:
    static void Describe(ClassOf<PicoCallbacks>& it);

    /// As the last reply to a login told them.
    std::string loginState, loginMessage;

    void LoginCallback(const std::string& LoginInfo);
    void UserInfoCallback(const std::string& result);
};
