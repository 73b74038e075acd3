/*
 * Reads JSON replies about a login and about the user, and passes the results on to the user
 * service and to CoreUser.
 */
#include "game/spares/devices/PicoCallbacks.h"

#include <nlohmann/json.hpp>

#include "game/foundation/user/CoreUser.h"
#include "game/foundation/user/UserService.h"

namespace {

// A string comes back without its quotes, and anything else as its JSON text: 17 becomes "17" and
// true becomes "true".
std::string TextOf(const Json& value) {
    return value.is_string() ? value.get<std::string>() : value.dump();
}

}  // namespace

void PicoCallbacks::Describe(ClassOf<PicoCallbacks>& it) {
    it.Method("LoginCallback", &PicoCallbacks::LoginCallback);
    it.Method("UserInfoCallback", &PicoCallbacks::UserInfoCallback);
}

void PicoCallbacks::LoginCallback(const std::string& LoginInfo) {
    const Json reply = Json::parse(LoginInfo);
    // The message is kept even if the reply lacks isSuccess and goes no further.
    if (reply.contains("msg"))
        loginMessage = TextOf(reply["msg"]);
    if (!reply.contains("isSuccess"))
        return;
    loginState = TextOf(reply["isSuccess"]);
    if (*userService)
        (*userService)->AskWhoIsLoggedIn();
}

void PicoCallbacks::UserInfoCallback(const std::string& result) {
    const Json reply = Json::parse(result);
    if (!reply.contains("ret_code"))
        return;
    // A missing entry makes at() throw. Name and id are both read before either is stored, so an
    // incomplete reply leaves the user unchanged.
    const std::string name = TextOf(reply.at("data").at("username"));
    CoreUser& user = *CoreUser::instance;
    user.CurrentUser.Id = TextOf(reply.at("data").at("openid"));
    user.CurrentUser.UserName = name;
    // Raised last, so that listeners find the new id and name together.
    user.userNameChangedEvent.Raise();
}
