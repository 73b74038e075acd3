/*
 * Decides twice a second whether the local player is hurt enough for advice, picks the one hint
 * that fits the surroundings, and shows it until its reading time is used up. Late frames only
 * take a hint away early, through the same look. Reading time is kept for each hint and starts
 * again from zero once the player has been found unhurt or dead.
 */
#include "game/command_ui/hud/HealingHint.h"

#include <algorithm>

#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/rewards/DropshipCaller.h"
#include "game/actors/rewards/DropshipParachute.h"
#include "game/actors/rewards/ZelvorReward.h"
#include "game/actors/visuals/Floating.h"
#include "game/command_ui/hud/MatchNews.h"
#include "game/match/GameControllerBase.h"

namespace {

constexpr float SecondsBetweenLooks = 0.5f;

bool IsHealth(const Ref<ZelvorActor>& actor) {
    const Ref<ZelvorReward> reward = actor->object.Get<ZelvorReward>();
    return reward && reward->rewardType == ZelvorReward::RewardType::Health;
}

// A landed crate whose despawn timer is zero is taken for a placed one, and counts only if it
// isn't behind walls. One still falling, or with its timer running, counts wherever it is.
bool IsHealingCrate(const Ref<ZelvorActor>& actor) {
    const Ref<DropshipParachute> crate = actor->object.Get<DropshipParachute>();
    if (!crate || !crate->Heals())
        return false;
    // One that a map has placed may lie in a room that is still closed.
    const bool isPlaced = crate->landed && crate->despawnTimer == 0;
    return !isPlaced || !IsBehindWalls(crate->transform.Position() + Vector3::Up);
}

bool AreCratesComing(Vector3 place) {
    const Ref<DropshipCaller> ships = GameControllerBase::instance->object.Get<DropshipCaller>();
    return ships && ships->BringsCratesNear(place);
}

bool HasTeammates(const ZelvorCharacter& character) {
    return std::ranges::any_of(livingActors->All(), [&](const Ref<ZelvorActor>& actor) {
        const Ref<ZelvorCharacter> other = actor->object.Get<ZelvorCharacter>();
        return other && !other->isBot && other->teamId == character.teamId && other.Get() != &character;
    });
}

}  // namespace

void HealingHint::Describe(ClassOf<HealingHint>& it) {
    it.Field("crate", &HealingHint::crate);
    it.Field("health", &HealingHint::health);
    it.Field("nextCrate", &HealingHint::nextCrate);
    it.Field("teammates", &HealingHint::teammates);
}

void HealingHint::OnFirstFrame() {
    Repeat(SecondsBetweenLooks, SecondsBetweenLooks, &HealingHint::Look);
}

bool HealingHint::IsOfUse() {
    const Ref<ZelvorCharacter> character = ZelvorCharacter::Local();
    return GameControllerBase::IsRunning() && character && !character->IsDead &&
           character->HealthShare() < DropshipParachute::HurtShare;
}

// Look clears isHurt here, so this calls it once for each recovery or death and not in every frame
// after.
void HealingHint::OnLateFrame() {
    // Not even for the moment until the next look: the fallen have no use for advice.
    if (isHurt && !IsOfUse())
        Look();
}

void HealingHint::Look() {
    constexpr float SecondsToRead = 12;
    isHurt = IsOfUse();
    if (!isHurt)
        secondsRead = {};
    const Ref<SceneObject> wanted = isHurt ? HintFor(*ZelvorCharacter::Local()) : nullptr;
    for (std::size_t i = 0; const Ref<SceneObject>& hint : {crate, health, nextCrate, teammates}) {
        float& seconds = secondsRead[i++];
        // With half a second added per look, a hint is shown for 24 looks, at 0 to 11.5 seconds,
        // and hidden at the 25th. One that gives way to another keeps its seconds and goes on from
        // there.
        hint->SetActive(hint == wanted && seconds < SecondsToRead);
        if (hint == wanted)
            seconds += SecondsBetweenLooks;
    }
}

// The order is the priority: loose health comes before a crate. These two are for anybody hurt,
// while the next crate and teammates are mentioned only below LowHealthShare. Null means that
// nothing applies, and then Look hides all four.
Ref<SceneObject> HealingHint::HintFor(const ZelvorCharacter& character) const {
    const std::vector<Ref<ZelvorActor>> nearby =
        livingActors->Within(character.transform.Position(), DropshipCaller::CrateReach);
    if (std::ranges::any_of(nearby, IsHealth))
        return health;
    if (std::ranges::any_of(nearby, IsHealingCrate))
        return crate;
    if (character.HealthShare() >= LowHealthShare)
        return nullptr;
    if (AreCratesComing(character.transform.Position()))
        return nextCrate;
    return HasTeammates(character) ? teammates : nullptr;
}
