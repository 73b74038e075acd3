/*
 * Turns a unit's last hit into a killer, a bonus and points, writes these on the victim, and
 * passes the points on to the match.
 */
#include "game/units/KillCredit.h"

#include "game/foundation/settings/AppSettings.h"
#include "game/units/MatchForUnits.h"
#include "game/units/TalvecAISystem.h"

void CreditKill(TalvecAISystem& victim) {
    using Kind = ZelvorActor::ActorType;
    constexpr float LongShot = 50;
    const Ref<ZelvorActor> killer = ZelvorActor::Of(victim.LastHitBy);
    if (!killer)
        return;
    const bool isLongShot =
        victim.allowsBonusHits && Distance(victim.LastHitByPosition, victim.transform.Position()) >= LongShot;
    victim.killedBonus = isLongShot ? ZelvorActor::KilledBonus::longShot : ZelvorActor::KilledBonus::noBonus;
    victim.KilledById = killer->ownerId;

    // Bots and structures keep their own tally; players are only reported, and for other kinds
    // nothing is reported.
    if (killer->actorType == Kind::Bot || killer->actorType == Kind::Structure)
        ++killer->actorKills;
    else if (killer->actorType != Kind::Player)
        return;
    // This raises the victim's own points, so a second call for the same death would raise them
    // again.
    if (isLongShot && AppSettings::instance)
        victim.killPoints *= AppSettings::instance->distanceBonus;
    ReportKill(*killer, victim.killPoints);
}
