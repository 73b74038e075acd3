#pragma once

#include "engine/objects/Find.h"
#include "game/actors/hive/AlienSpawner.h"
#include "game/match/TestMatch.h"
#include "game/match/modes/GameControllerDomination.h"
#include "game/match/modes/GameControllerProtect.h"
#include "game/match/modes/GameControllerSupremacy.h"
#include "game/match/modes/GameControllerSurvival.h"
#include "game/match/strategist/Overmind.h"
#include "game/match/waves/Onslaught.h"
#include "game/match/waves/WavePace.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/units/TalvecAISystem.h"
#include "game/world/TestMap.h"

// For stories of the modes on their real levels. What takes no player acts on the current game.

template <class T>
T& TheMode() {
    return *MatchMode::Played<T>();
}

/// Each stage has one wave of one runner, which appears among its starting places. Rests are short, the
/// collector is fast, and no ship or larva comes of itself.
inline void ShortenMatch() {
    // Beginners' help would change whatever is counted here.
    if (const Ref<Onslaught> fright = TheHub().object.Get<Onslaught>())
        fright->SetEnabled(false);
    constexpr float Soon = 0.2f, Never = 1e4f;
    for (const Ref<StageConfig>& stage : FindAll<StageConfig>(Inactive::Include)) {
        static_cast<WaveFiles&>(*stage) = {};
        stage->waves = {WaveOfRunners(1, Soon)};
        if (!stage->playerSpawnPoints.empty())
            stage->attackGroups = {{.name = "Near", .spawnPoint = {stage->playerSpawnPoints.back()}}};
    }
    TheDirector().waves = {WaveOfRunners(1, Soon)};
    TheDirector().gameStartCoolDown = Soon;
    TheDirector().dropShipPeriod = Never;
    TheDirector().probOfKillReward = 0;
    Overmind::instance->spawnerCheckTimer = Never;
    if (const auto staged = MatchMode::Played<StagedMode>())
        staged->escortCheckpointTime = 2;
    if (const auto survival = MatchMode::Played<GameControllerSurvival>())
        survival->extractionShipTimer = 3;
    if (const auto escort = GameControllerProtect::Escort())
        if (const Ref<TalvecAISystem> collector = escort->actorToProtect->Get<TalvecAISystem>())
            collector->WalkSpeed = 14;
}

inline void SettleIn(Story& story, Story::Player& player, const std::string& level) {
    story.peers.SetFrameRate(player.game, 30);
    EXPECT_TRUE(player.Plays("until scene is " + level + "\n until health > 0 \n patience 150"));
    EXPECT_TRUE(player.Sees([] { return !WorldBuilder::instance || IsWorldLoaded(); }));
    story.peers.Run(0.1f);
    player.game.Do(ShortenMatch);
}

/// Alone and on Easy, with a body, in a shortened match that has not begun.
inline Story::Player& AloneIn(Story& story, const std::string& level, GameType mode,
                              const std::function<void(AppSettings&)>& configure = {},
                              Story::Gear gear = Story::Gear::Mouse) {
    Story::Player& player = story.Add("Ann", gear, level);
    player.game.Do([&] {
        AppSettings& settings = *AppSettings::instance;
        settings.PrepareSoloMatch(level);
        settings.currentLevel = settings.currentLevel.value_or(AppSettings::LevelsData{.sceneName = level});
        settings.SetGameConfig(std::string(NameOf(mode)));
        settings.difficulty = AppSettings::Difficulty::Easy;
        settings.fillPvPWithBots = false;
        settings.CompanionUnits.clear();
        if (configure)
            configure(settings);
    });
    SettleIn(story, player, level);
    return player;
}

/// The same, in a room that others can join. The level "WorldBuilder" wants a map.
inline Story::Player& HostIn(Story& story, const std::string& level, GameType mode,
                             const std::string& map = "") {
    Story::Player& player = story.Add("Ann");
    EXPECT_TRUE(player.Plays(Story::IntoOwnLobby));
    player.game.Do([&] {
        AppSettings::instance->difficulty = AppSettings::Difficulty::Easy;
        GoToWorld(level, mode, map);
    });
    SettleIn(story, player, level);
    return player;
}

inline Story::Player& JoinIn(Story& story, const std::string& name, const std::string& level) {
    Story::Player& player = story.Add(name);
    player.game.Do([] { AppSettings::instance->CompanionUnits.clear(); });
    EXPECT_TRUE(player.Plays("press \"Join a game\" \n press Ann"));
    SettleIn(story, player, level);
    return player;
}

inline std::string AsThing(Vector3 point) {
    return std::to_string(point.x) + "," + std::to_string(point.y) + "," + std::to_string(point.z);
}

/// Steps for a script.
inline std::string RunTo(Vector3 point, float nearness = 1.5f) {
    return "\n hold LeftShift \n walk " + AsThing(point) + " " + std::to_string(nearness) +
           "\n release LeftShift \n";
}

inline Vector3 BeforeBase(int stage) {
    return PlaceBefore(*MatchMode::played->stages.at(stage)->mainBase)->transform.Position();
}

/// Steps that go to that gate and press its button, while looking at the sign over it.
inline std::string CaptureOf(int gate) {
    const Transform& button =
        MatchMode::played->stages.at(gate)->mainBase->FindChild("DominationPush")->transform;
    return RunTo(button.Position() + button.Forward() * 2, 1) + "walk " + AsThing(button.Position()) +
           " 1.3 \n look DominationPush/Hint \n wait 0.1 \n tap G \n";
}

[[nodiscard]] inline testing::AssertionResult EndsWith(Story::Player& player, bool isWon,
                                                       const std::string& reason) {
    const testing::AssertionResult hasEnded =
        player.Plays("until state is GameEnded \n patience 8 \n until shown \"" + reason + "\"");
    if (hasEnded && player.Ask([] { return TheHub().LastGameWon; }) != isWon)
        return testing::AssertionFailure() << "It has ended the other way";
    return hasEnded;
}

/// Spares a story a walk that is not its point.
inline void PutAt(Story::Player& player, Vector3 place) {
    player.game.Do([&] { ZelvorPlayerController::instance->MovePlayerToPosition(place); });
}

/// As the master: the last one can be stormed alone.
inline void SlayAllNestsButTheMain() {
    Overmind::instance->guardians.clear();
    for (const Ref<AlienSpawner>& nest : std::vector(Overmind::instance->spawners))
        if (nest != Overmind::instance->mainBase)
            Slay(*nest);
}

/// Also where the level has a pace of its own.
inline void LetTheFirstWaveCome(float seconds) {
    TheDirector().waveCountdown = TheDirector().gameStartCoolDown = seconds;
    if (const Ref<WavePace> pace = FindFirst<WavePace>())
        pace->start = seconds;
}

/// No wave comes, on this peer's watch, until `ReleaseWaves`.
inline void HoldBackWaves() {
    LetTheFirstWaveCome(1e3f);
}

inline void ReleaseWaves() {
    LetTheFirstWaveCome(0.2f);
}
