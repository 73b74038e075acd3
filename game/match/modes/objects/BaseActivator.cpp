/*
 * Keeps a gate's button, cap and tooltip in step with what the local player may do, and passes
 * captures on to the bases mode being played. The look is worked out anew each frame, so a change
 * of owner or a death needs no event of its own. Only the sound of a revival hangs on one, to
 * which the first frame subscribes.
 */
#include "game/match/modes/objects/BaseActivator.h"

#include "engine/scenery/Shape.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/actors/ZelvorStructure.h"
#include "game/foundation/sound/SoundManager.h"
#include "game/interaction/buttons/PushableControl.h"
#include "game/match/GameControllerBase.h"
#include "game/match/modes/BasesMode.h"

void BaseActivator::Describe(ClassOf<BaseActivator>& it) {
    it.Field("thisStructure", &BaseActivator::thisStructure);
    it.Field("tooltip", &BaseActivator::tooltip);
    it.Field("button", &BaseActivator::button);
    it.Field("cap", &BaseActivator::cap);
    it.Method("Activate", &BaseActivator::Activate);
}

void BaseActivator::OnFirstFrame() {
    // The structure must be set before the first frame.
    thisStructure->StructureRevived.Add(*this, &BaseActivator::PlayRevival);
}

void BaseActivator::OnFrame() {
    constexpr float Shining = 2;
    const bool canBeCaptured = CanBeCaptured();
    button->SetEnabled(canBeCaptured);
    cap->glow = canBeCaptured ? Shining : 0;
    cap->colour = canBeCaptured ? Colour{1, 0.62f, 0.1f} : Colour{0.2f, 0.22f, 0.25f};
    tooltip->SetActive(IsAtHand());
}

bool BaseActivator::IsAtHand() const {
    // From further away the gate's marker says it.
    constexpr float Near = 20;
    // CanBeCaptured has to come first: it rules out a missing local character, which the distance
    // then relies on.
    return CanBeCaptured() &&
           Distance(ZelvorCharacter::Local()->transform.Position(), transform.Position()) < Near;
}

bool BaseActivator::CanBeCaptured() const {
    const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
    // A dead gate is open to either side, its former owners included, a living one only to those
    // it doesn't belong to.
    return GameControllerBase::IsRunning() && me && !me->IsDead &&
           (thisStructure->IsDead || !thisStructure->IsOnLocalTeam());
}

void BaseActivator::Activate() {
    // Asks again, as things may have changed since the frame that enabled the button. In another
    // mode the press does nothing.
    if (const Ref<BasesMode> mode = MatchMode::Played<BasesMode>(); mode && CanBeCaptured())
        mode->BaseOn(*thisStructure);
}

void BaseActivator::BotActivate(int teamId) const {
    // CanBeCaptured looks at the local player and would say nothing about a bot. Team 0 is valid,
    // negative ones are turned away.
    if (const Ref<BasesMode> mode = MatchMode::Played<BasesMode>(); mode && teamId >= 0)
        mode->BaseOn(*thisStructure, teamId);
}

void BaseActivator::PlayRevival() {
    constexpr float Near = 20;
    const Ref<ZelvorCharacter> me = ZelvorCharacter::Local();
    // Measured from the structure, not from the button as in IsAtHand.
    if (me && Distance(me->transform.Position(), thisStructure->transform.Position()) < Near)
        SoundManager::instance->PlayRespawn();
}
