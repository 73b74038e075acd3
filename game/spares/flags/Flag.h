#pragma once

#include "engine/objects/SceneObject.h"
#include "engine/physics/Contact.h"
#include "game/spares/flags/ZelvorPlayer.h"

class Shape;

/// A side's flag. Rivals carry it off by touching it, and its own side sends it home so. Every peer moves its
/// own copy by the contacts that it sees; the master tells the players. Kept for the older flag game.
class Flag : public Component, public ContactListener {
public:
    static void Describe(ClassOf<Flag>& it);

    using Team = ZelvorPlayer::Team;

    // ---- Set by the template or the scene

    Team flagTeam = Team::A;
    /// Takes its side's colour.
    Ref<Shape> flag;

    Vector3 initialPosition;

    /// Blue for A, red for B.
    static Colour ColourOf(Team team);

    /// For all: it falls from its carrier.
    void DropFlagBase() { Call(To::All, &Flag::DropFlag); }
    /// On this peer.
    void GoHome();

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    void OnEnter(const Contact& contact) override;

    void DropFlag();
    void SetLoose(bool isLoose);
    void Tell(const std::string& what) const;

    Ref<ZelvorPlayer> carrier;
    bool isCarried = false;
};

/// Where a side scores, by bringing the other's flag into its trigger. The master counts, in the room's
/// properties. Kept for the older flag game.
class FlagBase : public Component, public ContactListener {
public:
    static void Describe(ClassOf<FlagBase>& it);

    Flag::Team flagBaseTeam = Flag::Team::A;
    /// Takes its side's colour.
    Ref<Shape> teamBase;

private:
    void OnFirstFrame() override;
    void OnEnter(const Contact& contact) override;
};
