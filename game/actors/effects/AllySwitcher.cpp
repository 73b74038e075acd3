/*
 * Lends an actor to another side and gives it back by a delayed call. ChangeTeams asks the actor
 * for the switch, and RestoreAfter starts the clock. ShowSwitch raises the marker, at once and on
 * each TeamChanged, and RestoreTeams undoes it all and destroys the component.
 */
#include "game/actors/effects/AllySwitcher.h"

#include "engine/Game.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/visuals/ActorVisualStatus.h"

void AllySwitcher::OnCreated() {
    // The marker has the colour of the new side, which the others hear of only later.
    object.Get<ZelvorActor>()->TeamChanged.Add(*this, &AllySwitcher::ShowSwitch);
}

void AllySwitcher::ChangeTeams(int team, float seconds) {
    object.Get<ZelvorActor>()->ChangeTeams(team);
    RestoreAfter(seconds);
}

void AllySwitcher::RestoreAfter(float seconds) {
    until = Game::Current()->clock.Now() + seconds;
    // Otherwise the end of an earlier call would cut the renewed time short.
    CancelDelays(&AllySwitcher::RestoreTeams);
    Delay(seconds, &AllySwitcher::RestoreTeams);
    ShowSwitch();
}

void AllySwitcher::ShowSwitch() {
    const Ref<ActorVisualStatus> visuals = object.Get<ActorVisualStatus>();
    // On a peer that has not heard of the switch yet nothing shows here; TeamChanged calls again
    // when the news comes.
    if (visuals && object.Get<ZelvorActor>()->HasSwitchedTeam())
        visuals->unitCorrupted.Raise();
}

void AllySwitcher::RestoreTeams() {
    if (const Ref<ActorVisualStatus> visuals = object.Get<ActorVisualStatus>())
        visuals->unitBackToNormal.Raise();
    object.Get<ZelvorActor>()->RestoreTeams();
    Destroy();
}

float AllySwitcher::SecondsLeft() const {
    return float(until - Game::Current()->clock.Now());
}
