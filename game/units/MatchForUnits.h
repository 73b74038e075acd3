#pragma once

#include "game/actors/ZelvorActor.h"

// All that units ask of the match, and tell it. Outside of one they get no answer, and nobody listens.

/// The waves have somewhere to go.
bool WavesHaveTarget();
/// For a unit that has found nobody to fight.
void AskWavesForGoal(TalvecAISystem& unit);

/// It is a gate from which players have moved on, so that its fall would end nothing.
bool IsLeftBehind(const Ref<SceneObject>& target);

void ReportSeenEnemy(ZelvorActor::ActorNameId kind);
/// A lesson may be waiting for it.
void ReportDeath();
// Only the master's word counts, so that each counts once.
void ReportKill(ZelvorActor& killer, int points);
/// What an enemy of the waves has summoned joins them.
void ReportSummoned(TalvecAISystem& summoner, TalvecAISystem& helper);
void ReportCapture(TalvecAISystem& alien, bool isCaptured);
