#pragma once

#include <string>
#include <vector>

#include "engine/time/Routine.h"
#include "game/actors/ZelvorActor.h"

/// On the hub: the one time in a mission that beginners fear for their base. On Easy, a swarm breaks out of
/// the ground around it in the middle of a wave, and goes on coming until the base has lost half its health,
/// or all have come. Then it goes back into the ground, droids stand guard, and the base mends. That help
/// comes earlier, and no swarm after it, where anybody else brings the base, or players without one, so low.
class Onslaught : public Component {
public:
    static void Describe(ClassOf<Onslaught>& it);

    /// It comes with the first wave that is on after so many seconds of the match.
    float after = 120;
    /// Templates of aliens.
    std::vector<std::string> swarm;
    /// So many aliens are about, one each `gap` seconds, for so many seconds at most. Who shoots them as they
    /// come has beaten the swarm after so many in all, and isn't drowned in their minerals.
    int atOnce = 22, inAll = 90;
    float gap = 0.3f, lasts = 75;
    /// Templates of units.
    std::vector<std::string> squad;
    /// They leave after so many seconds: whoever only looks on still loses.
    float guards = 25;
    /// The share of its health that the base regains each second, and for how many.
    float mending = 0.02f;
    int seconds = 25;

    /// So often at most in a match; what is left of them.
    int helps = 1;

    /// What the players must not lose now. Where they have only themselves, it is the weakest of them.
    static Ref<ZelvorActor> Base();

private:
    void OnFirstFrame() override;
    void OnFrame() override;
    /// Those who play may still choose another difficulty before the start.
    static bool IsForBeginners();
    bool IsTimeToCome(const ZelvorActor& base) const;

    // For those who are there.
    void AnnounceSwarm();
    void AnnounceHelp();
    /// The master may leave, and who takes over may have come after it all.
    void SetCourse(bool isSwarmOut, int helpsLeft, float nextHelp);

    Routine Storm(Ref<ZelvorActor> base);
    /// Into the ground.
    void SendBack() const;
    void BreakOut(const std::string& kind, const ZelvorActor& base);
    Routine SendSquad(Ref<ZelvorActor> base);
    Routine Mend(Ref<ZelvorActor> base);

    bool hasCome = false;
    float helpsFrom = 0;
    Ref<SceneObject> hole;
};
