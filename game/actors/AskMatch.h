#pragma once

#include <functional>
#include <string>
#include <vector>

class Referable;
class SceneObject;
class ZelvorActor;
class ZelvorCharacter;

/// All that actors ask of the match and tell it. Without a match each does nothing.
namespace AskMatch {

void NoteAttack(ZelvorActor& victim);
/// It is a gate from which the players have moved on, and whose fall ends nothing.
bool IsGivenUp(const ZelvorActor& gate);
/// A structure or unit is dead.
void NoteLoss(const ZelvorActor& actor);
void NoteCharacter();
void NoteCharactersDeath();
/// As the master, where players fight each other: perhaps leaves a reward where one fell.
void DropKillReward(const ZelvorCharacter& fallen);
void EnterGate(ZelvorActor& gate);
/// Gives a new structure its team and activates it, for all.
void SetUpStructure(const ZelvorActor& structure, int team);
/// It is played on Easy or Normal.
bool IsGentle();

/// Players still prepare, so neither side attacks. Never true in the lobby.
bool IsBeforeStart();
/// Also true where there are none to wait for.
bool HaveWavesBegun();
/// What this player may spend.
float AvailableMinerals();
/// False, and the announcer says so, when this player has too few.
bool Pay(float minerals);
/// Its minerals go to its owner, or to all players if these share theirs.
bool MinesForMe(const ZelvorActor& extractor);
/// On every peer, to those for whom it mines.
void Deliver(int minerals, const ZelvorActor& extractor);
/// For this player alone; all peers have to `NoteFind` it.
void Find(int minerals);
/// On every peer: `finder` can have so many more.
void NoteFind(const ZelvorActor& finder, int minerals);

void AnnounceDropship();
/// By the map that is played.
bool IsWeaponAllowed(const std::string& id);
/// What the last crate held; -1 before the first.
int LastLootKind();
void NoteLootKind(int kind);
/// On every peer, for whoever is there counts it as found.
void RecoverArtifact(int type, int researchPoints);

/// Each side has one armory, and the match knows that of this player's.
void NoteArmory(SceneObject& armory, bool isOwn);
/// The ids that this player has researched; of a chain only the highest.
std::vector<int> Researched();
/// `replaced` are the ids that it makes void.
void CompleteResearch(int id, const std::vector<int>& replaced, int cost, const std::string& name);
void ListenToResearch(Referable& listener, std::function<void()> call);

}  // namespace AskMatch
