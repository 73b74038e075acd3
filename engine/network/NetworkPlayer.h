#pragma once

#include <string>

#include "engine/classes/ClassOf.h"

/// A player as the argument of a remote call: `Ref<NetworkPlayer>`, from `Network::Player`. The reference
/// reads none once the player has left.
class NetworkPlayer : public Referable {
public:
    static void Describe(ClassOf<NetworkPlayer>&) {}

    explicit NetworkPlayer(int number) : number(number) {}

    /// For `KnownRoom::FindPlayer`, which has nick and properties.
    const int number;

    const ClassTable& Class() const override { return TableOf<NetworkPlayer>(); }
    std::string Path() const override { return "player " + std::to_string(number); }
};
