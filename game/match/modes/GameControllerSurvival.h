#pragma once

#include "game/match/modes/CountdownVoice.h"
#include "game/match/modes/StagedMode.h"

class ExtractionShipController;

/// The mode in which the players, with one life each, gather at beacon after beacon while the waves hunt
/// them. At the last one they hold out until the ship has come, and board it.
class GameControllerSurvival : public StagedMode {
public:
    static void Describe(ClassOf<GameControllerSurvival>& it);

    // ---- Set by the template or the scene

    /// Seconds from the last beacon until the ship comes.
    float extractionShipTimer = 60;
    /// As `CountdownVoice` wants them.
    std::vector<Sound> alertClips;
    /// The template that marks where the ship will land.
    Ref<SceneObject> shipLocalizator;
    /// Off, no banner tells the players to go on.
    bool notifyNextPoint = true;

    /// The map's, unless it has none or the default is asked for.
    float GetExtractionTimer(bool getDefault) const;

    // ---- On every peer

    bool waitingForExtraction = false;
    float extractionTimer = 0;
    /// None until it has been called.
    Ref<ExtractionShipController> extractionShip;
    /// It has landed and opened.
    bool boardShip = false;
    /// When it takes along also who isn't aboard, in game time; 0 if it waits for all.
    double shipLeavesAt = 0;

    std::string GetExtractionTimerFormat() const { return AsClock(extractionTimer); }
    std::string Task() const override;
    std::string Countdown() const override;
    std::string WhyItEnded() const override;
    std::optional<Vector3> PlaceOfNewcomers() const override;
    float SecondsToSeeTheEnd() const override;

    /// On this peer. The present stage again changes nothing.
    void NewtworkLoadStageConfigSurvival(int index, bool showWay) {
        LoadStage(index, showWay && notifyNextPoint);
    }
    /// The wave that is on becomes the last.
    void ChangeToFinalState();

private:
    static constexpr float LongestWait = 30;

    struct Gathering {
        int players = 0, present = 0;

        bool IsComplete() const { return players > 0 && present == players; }
        bool IsHalfThere() const { return present > 0 && 2 * present >= players; }
    };

    GameType Type() const override { return GameType::Survival; }
    bool CanBePlayed() const override { return stages.size() >= 2 && StagedMode::CanBePlayed(); }
    void Begin() override;
    void Rule() override;
    void Follow() override;
    void Refresh() override;
    ValueList Progress() const override;
    void TakeProgress(StateReader& progress) override;
    int ShownBase() const override;
    void AimWaves() override;
    std::optional<WayToShow> WayNow() const override;
    void TellStage(bool showWay) override;

    void OnGameStarted();
    /// With the winners. A match may also be won before it has landed.
    bool IsShipLeaving() const;
    void LeaveWithShip();
    void TellOfShip();
    void ReachBeacon();
    void CallShip();
    /// Of those who live and are in the room, around that place.
    Gathering GatheredAt(Vector3 place) const;
    /// Where they are to gather now: a beacon, or the ship. May be none.
    Ref<SceneObject> GatheringPlace() const;
    /// Everybody is there, or half of them have been for long enough.
    bool CanGoOn(const Gathering& gathering) const;
    /// Nobody can hold the others for ever by standing still.
    void BringAlong(Vector3 place);

    Ref<SceneObject> shipBeam;
    CountdownVoice voice;
    /// Until who has not come to the others is brought along.
    float secondsToWait = LongestWait;
    bool hasPlaced = false, isFinalState = false, hasToldOfShip = false;
};
