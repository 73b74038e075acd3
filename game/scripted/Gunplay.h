#pragma once

#include <functional>
#include <string>

#include "engine/time/Routine.h"

class ScriptedPlayer;

// The scripted player's steps with a gun.

/// Takes one from the body into the main hand, unless that has one: by its key, or by reaching for it.
Routine DrawGun(ScriptedPlayer& player);

/// By its key, or by pointing it down.
Routine ReloadGun(ScriptedPlayer& player);

/// One move of a fight, which takes a moment: it draws, reloads, goes round a corner after an enemy, or
/// shoots a burst at the nearest that it sees.
Routine MakeMoveOfFight(ScriptedPlayer& player);

/// Stands its ground and shoots at the nearest enemy that it sees, until it is over. Only toward one that
/// stays afar and can't be hit from there does it go. It reloads, and draws again after a death.
/// `howItStands` is as in `ScriptedPlayer::Await`.
Routine Fight(ScriptedPlayer& player, std::function<bool()> isOver, std::function<std::string()> howItStands);
