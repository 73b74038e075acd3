#pragma once

#include "engine/network/NetworkView.h"

/// What the ready-made streams have in common: they play back what the owner has sent until the object
/// becomes this player's, send little while nothing changes, and do neither while they are off.
class Follower : public Component, public Streamed {
public:
    void WriteState(ValueList& state) final;
    void ReadState(StateReader& state) final;

protected:
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnDisabled() override;

    virtual void Write(ValueList& state) = 0;
    /// `now` is on the shared clock.
    virtual void Read(StateReader& state, double now) = 0;
    virtual void Show(double now) = 0;
    /// What has come so far no longer holds: the object is in other hands, or this was switched off.
    virtual void Forget() = 0;
    virtual void OnFollowingChanged(bool /*isFollowing*/) {}

private:
    void NoticeOwner();
    void SetFollowing(bool on);

    Ref<NetworkView> view;
    bool isFollowing = false;
    /// The player whose states are shown.
    int leader = 0;

    ValueList lastWritten;
    int repeats = 0;
    int audience = 0;
};
