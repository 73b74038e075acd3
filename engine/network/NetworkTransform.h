#pragma once

#include "engine/network/Follower.h"
#include "engine/network/Timeline.h"

/// Moves its object smoothly as the owner moves it, about a seventh of a second later than the line could.
/// The view on the object, or one above, must observe it.
class NetworkTransform : public Follower {
public:
    static void Describe(ClassOf<NetworkTransform>& it);

    // Set by the template or the scene.
    /// Below its parent, not in the world: for parts of something that moves.
    bool isLocal = false;
    bool withScale = false;
    /// Further than so many metres from one state to the next it jumps, and doesn't glide.
    float jumpFrom = 5;

protected:
    void Write(ValueList& state) override;
    void Read(StateReader& state, double now) override;
    void Show(double now) override;
    void Forget() override { timeline.Clear(); }

private:
    struct Place {
        Vector3 position;
        Quaternion rotation;
        Vector3 scale = Vector3::One;

        bool operator==(const Place&) const = default;
    };

    void Put(const Place& place);

    Timeline<Place> timeline;
};
