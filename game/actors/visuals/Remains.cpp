/*
 * Two kinds of remains share one end here. Those set up with a hulk and smoke time themselves from
 * their first frame; the body of a unit gets this component from `Leave`, with neither of them.
 * Both go through `BurnAway`, after `seconds` or earlier when `ClearAway` or the limit in `Leave`
 * sends them off, and `isGoing` lets that run once. `Follow` and `Collapse` let a hulk take over
 * the look of what it replaces.
 */
#include "game/actors/visuals/Remains.h"

#include <algorithm>

#include "engine/Game.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/Solver.h"
#include "engine/effects/Particles.h"
#include "engine/objects/Find.h"
#include "engine/physics/Collider.h"
#include "engine/scenery/Model.h"
#include "engine/sound/Sounds.h"
#include "engine/time/Tween.h"
#include "game/actors/visuals/Charring.h"

void Remains::Describe(ClassOf<Remains>& it) {
    it.Field("seconds", &Remains::seconds);
    it.Field("hulk", &Remains::hulk);
    it.Field("smoke", &Remains::smoke);
}

// Corpses count here as well as wrecks. The short time has to be set before `BurnAway`, which
// reads it for the tween. One that burns already is not hurried: `BurnAway` returns at once for
// it.
void Remains::ClearAway(Vector3 site) {
    constexpr float Near = 2, Quickly = 0.3f;
    for (const Ref<Remains>& wreck : FindAll<Remains>()) {
        if (Distance(wreck->transform.Position(), site) > Near)
            continue;
        wreck->burnSeconds = Quickly;
        wreck->BurnAway();
    }
}

void Remains::Leave(SceneObject& body, const Sound& burning, bool isLarge) {
    constexpr int MostCorpses = 12;
    constexpr float SecondsToLie = 5, BurnSeconds = 1, LargeSecondsToLie = 9, LargeBurnSeconds = 2;
    std::vector<Ref<Remains>> corpses = FindAll<Remains>();
    // Those that burn already don't count, or one of them could be picked again and nothing would
    // make room.
    std::erase_if(corpses, [](const Ref<Remains>& one) { return !one->isCorpse || one->isGoing; });
    if (std::ssize(corpses) >= MostCorpses)
        (*std::ranges::min_element(corpses, {}, [](const Ref<Remains>& one) {
            // False sorts before true, so a small corpse left at second 50 goes before a large one
            // left at second 10. Among equals the oldest goes.
            return std::pair(one->isLarge, one->leftAt);
        }))->BurnAway();
    for (const Ref<Solver>& solver : body.GetAllBelow<Solver>())
        solver->SetEnabled(false);
    // Else it would catch shots, and the beam of who builds.
    for (const Ref<Collider>& part : body.GetAllBelow<Collider>())
        part->SetEnabled(false);
    body.SetParent({});
    // Without hulk or smoke, `OnFirstFrame` has nothing to do for a corpse but start the delay, so
    // `seconds` has to be set before it runs.
    const Ref<Remains> corpse = body.Add<Remains>();
    corpse->isCorpse = true;
    corpse->isLarge = isLarge;
    corpse->seconds = isLarge ? LargeSecondsToLie : SecondsToLie;
    corpse->burnSeconds = isLarge ? LargeBurnSeconds : BurnSeconds;
    corpse->burnSound = burning;
    corpse->leftAt = Game::Current()->clock.Now();
}

// The hulk is switched on even where no model below `whole` bears the name of its own. It then
// stands where its template has it, and doesn't collapse.
void Remains::Follow(const SceneObject& whole) {
    if (!hulk)
        return;
    hulk->SetActive(true);
    const Ref<Model> look = hulk->Get<Model>();
    for (const Ref<Model>& one : whole.GetAllBelow<Model>())
        if (look && one->name == look->name)
            return Collapse(*one);
}

// Needs a hulk with a model, which `Follow` has made sure of.
void Remains::Collapse(const Model& whole) {
    constexpr float Seconds = 0.6f;
    const Ref<Model> look = hulk->Get<Model>();
    if (const Ref<Skeleton> before = whole.object.Get<Skeleton>()) {
        const Ref<Skeleton> pose = hulk->Add<Skeleton>();
        pose->model = before->model;
        // Both skeletons use the same model, so a bone has the same index in each.
        for (int bone = 0; bone < std::ssize(before->Model().bones); ++bone)
            pose->SetLocal(bone, before->Local(bone));
        // Who has legs folds them.
        if (before->Model().FindClip("death"))
            hulk->Add<Animator>()->Play("death");
    }
    // The hulk's own offset and tilt say how far it falls, not where it begins, and have to be
    // read before `SetPlace` overwrites them. With an offset of half a metre down, the square
    // makes it sink 0.125 m by half time and the rest after that.
    const Vector3 sinking = hulk->transform.LocalPosition();
    const Quaternion tilting = hulk->transform.LocalRotation();
    hulk->transform.SetPlace(whole.transform.Position(), whole.transform.Rotation());
    // Read back after `SetPlace`, so that the start is in the space of the hulk's parent, as the
    // steps of the tween are.
    const Vector3 place = hulk->transform.LocalPosition();
    const Quaternion turn = hulk->transform.LocalRotation();
    const Charring charring(*look, whole, look->Wears().colour);
    const auto collapse = [=, this](float progress) {
        const float fallen = progress * progress;
        hulk->transform.SetLocalPosition(place + turn * sinking * fallen);
        hulk->transform.SetLocalRotation(turn * Slerp({}, tilting, fallen));
        charring.Show(progress);
    };
    // Sets the starting state now, without waiting for the first step of the tween.
    collapse(0);
    StartTween(*this, "Collapse", Seconds, collapse);
}

void Remains::OnFirstFrame() {
    constexpr float SecondsUntilSmoke = 0.6f;
    if (hulk)
        hulk->SetActive(true);
    // `ShowSmoke` uses `smoke` without a check, so it is made here.
    if (smoke)
        Delay(SecondsUntilSmoke, &Remains::ShowSmoke);
    if (seconds > 0)
        Delay(seconds, &Remains::BurnAway);
}

void Remains::BurnAway() {
    // Until the last of its smoke has thinned out.
    constexpr float SmokeSeconds = 7;
    if (std::exchange(isGoing, true))
        return;
    for (const Ref<Particles>& smoke : object.GetAllBelow<Particles>())
        smoke->Stop();
    // Below the cries of those that still live.
    constexpr float Volume = 0.5f;
    // `Leave` alone sets this sound, so other remains burn in silence.
    if (!burnSound.IsNone())
        sounds->PlayAt(burnSound, transform.Position(), Volume, "Units");
    StartTween(*this, "Burn", burnSeconds, [parts = object.GetAllBelow<Drawn>()](float progress) {
        // The list is made once, and a part may be gone before the burn ends.
        for (const Ref<Drawn>& part : parts)
            if (part)
                part->SetFloat("dissolve", progress);
    });
    // A corpse goes with the end of its burn. A wreck stays 7 seconds even if it burned in 0.3,
    // since its smoke would vanish with it.
    object.DestroyAfter(isCorpse ? burnSeconds : SmokeSeconds);
}
