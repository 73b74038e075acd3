#pragma once

#include "engine/objects/Event.h"
#include "engine/objects/SceneObject.h"

class TalvecAISystem;

/// Makes the unit on its object a miner that shuttles between mineral spots and its extractor. The master
/// decides when it turns back, and where to; every peer moves it.
class CollectorAI : public Component {
public:
    static void Describe(ClassOf<CollectorAI>& it);

    enum class CurrentDestination { Extractor, Mineral };

    // ---- Set by the template or the scene

    /// Without any it serves the level's deposits, and its first warp gate.
    std::vector<Ref<SceneObject>> mineralTargetTransform;
    Ref<SceneObject> extractorPosition;
    /// Shown while it carries.
    Ref<SceneObject> mineral;
    /// Seconds that it stays at either end, and that a fight may hold it up.
    float timeToCollect = 4, timeToGoBackCollecting = 10;

    // ---- Set by an escort

    /// It heads for the extractor, whatever else it is told.
    bool isBeingEscorted = false;
    /// The mode leads it: it goes to `destination` and raises `WayPointReached` there.
    bool isFollowingWaypoints = false;
    Ref<SceneObject> destination;
    /// On the master, in every frame in which it stands at its way point.
    Event<> WayPointReached;

    CurrentDestination currentDest = CurrentDestination::Mineral;

    /// On this peer: from now on it works for this one, at the spots of the mode's present stage.
    void ChangeDestinationTransforms(Ref<SceneObject> extractorTransform);
    /// On this peer.
    void GoToDestination();
    void GoToDestinationNetworked();
    /// As the master: it turns back, for all.
    void ChangeDestinationNetworked();

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnFrame() override;

    /// To the difficulty and, in an escort, to the number of players.
    void FitHealth();
    void FindWork();
    void TurnBack();
    /// This peer's player, who would otherwise end up inside the hull.
    void ShoveAside() const;
    void TellNewcomer(int player);

    // On every peer.
    void ChangeDestination(int index, CurrentDestination target);

    Ref<TalvecAISystem> unit;
    /// Of the spot that it goes to, or comes from.
    int spot = 0;
    float timeCollecting = 0, timeWithoutCollecting = 0;
    /// As its template has it, and as the match had it when that was looked at last.
    int fullHealth = 0, fittedHealth = 0;
};
