#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/PerGame.h"
#include "engine/network/Streamed.h"
#include "game/foundation/settings/GameModes.h"
#include "game/match/modes/StageConfig.h"

/// A mode that has more to keep than the waves do. It sits beside the hub, and switches itself off on its
/// first frame unless it is the one that is played.
///
/// The master rules. Whenever its `Progress` has changed it goes to all, and the room keeps the latest for
/// newcomers; every peer then makes the level look that way in `Refresh`. So a new master just goes on.
class MatchMode : public Component {
public:
    static void Describe(ClassOf<MatchMode>& it);

    /// None in the modes that need none, and until a map has been wired.
    static inline Instance<MatchMode> played;
    /// The same, if it is of that class.
    template <class T>
    static Ref<T> Played() {
        return played ? Cast<T>(*played) : nullptr;
    }

    /// Set by the scene or the map. Each has a base.
    std::vector<Ref<StageConfig>> stages;
    /// Minerals to keep for who takes a gate, and for everybody whose escort has reached the next base, who
    /// has held out until the ship comes, or has lived to see a nest fall. To spend them in this match would
    /// let the first captures decide it.
    int prize = 250;

    /// No waves may begin now, whoever starts the match again.
    virtual bool HoldsWaves() const { return false; }

    /// What each frame does.
    void Play();

    /// Of a side, where something else decides than what its players have earned.
    virtual std::optional<double> PointsOf(int /*side*/) const { return {}; }
    /// For who comes into a map while the match runs; none is where it began.
    virtual std::optional<Vector3> PlaceOfNewcomers() const { return {}; }

    /// Seconds in which the end is still to be seen, before the end board covers it.
    virtual float SecondsToSeeTheEnd() const { return 0; }

    // ---- For displays; empty is nothing

    /// What the players have to do, in their language.
    virtual std::string Task() const = 0;
    /// Where that is, if the players may have left it behind.
    virtual std::optional<Vector3> PlaceOfTask() const { return {}; }
    struct Errand {
        Vector3 place;
        std::string words;
        /// It is said also to who looks there.
        bool isNamed = false;
    };
    /// What to turn to, for who looks elsewhere.
    virtual std::optional<Errand> Elsewhere() const { return {}; }
    /// "01:30", while the mode counts down to something.
    virtual std::string Countdown() const { return ""; }
    /// The key of a text, once the match is over.
    virtual std::string WhyItEnded() const { return ""; }

protected:
    virtual GameType Type() const = 0;
    /// The level has what it needs: stages with a base each, unless the mode does without.
    virtual bool CanBePlayed() const;
    /// On every peer, before any progress is taken.
    virtual void Begin() {}
    /// In each of the master's frames while the match runs.
    virtual void Rule() = 0;
    /// In each frame of every peer while the match runs.
    virtual void Follow() {}
    /// Makes level, hub and director agree with the progress. Doing it twice changes nothing.
    virtual void Refresh() {}

    virtual ValueList Progress() const { return {}; }
    /// It is another player's word: check what is read.
    virtual void TakeProgress(StateReader& /*progress*/) {}
    /// As the master, after a change that others must know before the next call; else the frame's end does.
    void Publish();

    /// Timers travel as whole seconds, so that they change once a second.
    static int WriteSeconds(float seconds);
    static float ReadSeconds(StateReader& progress);
    static std::string AsClock(float seconds);

    bool IsPlayed() const { return played && &*played == this; }
    bool IsStage(int index) const { return index >= 0 && index < std::ssize(stages); }
    /// This peer is the master, and what is gone has not merely gone with the room or its scene.
    static bool Decides();
    static void SendAliveEnemiesToPosition(Vector3 position);
    /// This player has earned the prize.
    void TakePrize();

private:
    void OnFirstFrame() override;
    void OnFrame() override { Play(); }
    void OnLateFrame() override { Share(); }

    void Share();
    void SetProgress(const ValueList& progress);

    /// What was last sent or heard. A map's newcomer hears it before there are stages.
    std::optional<ValueList> shared;
};

/// Where one stands before a base: its child "Destination", or else the base itself.
Ref<SceneObject> PlaceBefore(SceneObject& base);
