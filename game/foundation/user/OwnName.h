#pragma once

#include <string>

#include "engine/network/Network.h"
#include "game/foundation/user/Anonymous.h"
#include "game/foundation/user/CoreUser.h"

/// What others call this player. In a room the name may have got a number.
inline std::string OwnName() {
    const bool isTogether = network->Client().IsOnline() && network->Client().IsInRoom();
    return isTogether ? network->Room().Me().nick : OrAnonymous(CoreUser::instance->GetNickName());
}
