#pragma once

#include "engine/classes/ClassTable.h"

/// Who gets a remote call. Buffered ones also reach those who join later, for as long as the object lives.
enum class To { All, AllBuffered, Others, OthersBuffered, Master };

/// Some of the room's players, or one by number.
struct Receivers {
    Receivers(To group) : group(group) {}
    /// The master answers for the room (0).
    static Receivers Player(int number);

    To group;
    /// Above 0 it holds in place of the group.
    int player = 0;
};

inline Receivers Receivers::Player(int number) {
    Receivers one(To::Master);
    one.player = number;
    return one;
}

/// The component that makes its object one and the same for all players in a room. The other components of
/// the object speak through it, without knowing of networks.
class Replica {
public:
    virtual ~Replica() = default;

    virtual bool IsMine() const = 0;
    virtual void SendCall(const Receivers& to, const Method& method, const ValueList& arguments) = 0;
};
