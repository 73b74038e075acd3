#pragma once

#include "engine/PerGame.h"
#include "engine/objects/Component.h"

/// The fields of `PlaceRules`, with what holds for an ordinary battle.
struct PlaceRecord {
    // ---- The match

    /// One is played here, with scores, a radar, pauses and a difficulty of its own. Elsewhere players wait or
    /// build, and what they choose is for the next one.
    bool hasMatch = true;
    /// Until somebody has pressed "Start", nothing is built or researched, and turrets rest.
    bool needsStart = true;
    /// There is something to win, and the end pays: the displays tell what, and when the next wave comes.
    bool hasGoal = true;
    /// Bots take the seats that players leave free.
    bool allowsBots = true;
    /// The players' session goes on when its master leaves.
    bool outlastsMaster = true;

    // ---- Lessons

    /// They lead through the match: they say what to do and when it goes on, and lend what is still locked.
    bool hasLessons = false;
    /// A new player comes here first, and has seen neither hangar nor lobby.
    bool isFirstVisit = false;
    /// A new unit guards where it was built, until it is told something else.
    bool newUnitsGuard = true;

    // ---- What players may do

    /// They are at home: no weapon is in hand, and there is nothing to command.
    bool handsAreFree = false;
    /// Also fists and pulses. Without them, the multitool is all there is.
    bool allowsWeapons = true;
    /// The mode and the map may take the jet pack away.
    bool limitsJetPack = true;
    bool hasViewFromAbove = true;
    /// The land lies on a table. Players work on it precisely, at whatever size they like, where others would
    /// look from above.
    bool isOnTable = false;

    // ---- What is shown

    /// Things of maps do their work: doors push, volumes kill. Else they only stand there to be seen.
    bool thingsWork = true;
    bool hasIntercom = true;
    /// While it is left for another.
    bool hasTips = true;
};

/// What a scene's place allows and has. Whoever would do something "unless it is the lobby, or a lesson" asks
/// here for the reason instead, so a new kind of place is a scene with other values:
///
///     if (PlaceRules::Here().allowsBots) AddBot();
///
/// A scene names only what differs from a battle, and one without this component is a battle.
class PlaceRules : public Component, public PlaceRecord {
public:
    static void Describe(ClassOf<PlaceRules>& it);

    static const PlaceRecord& Here();

    /// For who changes them as the game runs. None in an ordinary battle.
    static inline Instance<PlaceRules> instance;

private:
    void OnCreated() override { instance = *this; }
};
