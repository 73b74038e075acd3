/*
 * Picks one untold lesson for the weapon in use and shows it until it has been up for five seconds
 * on end. Each late frame WeaponInUse names the weapon, NextFor finds its first lesson not yet in
 * said, and the lesson goes on the line or, if other hints are up, to ControlHint or nowhere. What
 * has been told is saved, so it isn't told again in a later game.
 */
#include "game/tutorials/WeaponLessons.h"

#include <algorithm>

#include "engine/panels/Text.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/settings/Saved.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/tutorials/ControlHint.h"
#include "game/tutorials/Lessons.h"
#include "game/weapons/AskPlayer.h"
#include "game/weapons/melee/ThrowableAxe.h"

namespace {

constexpr const char* SaidKey = "weaponLessons";

}  // namespace

void WeaponLessons::Lesson::Describe(ClassOf<Lesson>& it) {
    it.Field("weapons", &Lesson::weapons);
    it.Field("gear", &Lesson::gear);
    it.Field("research", &Lesson::research);
    it.Field("deed", &Lesson::deed);
    it.Field("text", &Lesson::text);
}

void WeaponLessons::Describe(ClassOf<WeaponLessons>& it) {
    it.Field("lessons", &WeaponLessons::lessons);
    it.Field("line", &WeaponLessons::line);
    it.Field("otherHints", &WeaponLessons::otherHints);
}

void WeaponLessons::OnFirstFrame() {
    Saved::Read(SaidKey, said);
}

void WeaponLessons::OnLateFrame() {
    constexpr float SecondsToRead = 5;
    const std::string weapon = WeaponInUse();
    const Lesson* const next = weapon.empty() ? nullptr : NextFor(weapon);
    const bool isCrowded = Lessons::instance || IsOtherHintShown();
    // A lesson on anything but the trigger gives way to other hints. As it then counts as not
    // shown, its five seconds start again from zero when the others are gone.
    const Lesson* const lesson = next && isCrowded && next->deed != Controls::Deed::Fire ? nullptr : next;
    if (std::exchange(shown, lesson) != lesson)
        secondsShown = 0;
    const bool isApart = lesson && isCrowded;
    line->SetActive(lesson && !isApart);
    if (isApart)
        ControlHint::ShowUrgent(lesson->deed, lesson->text);
    // Has to run before the return below, so that the urgent hint is also ended when there is no
    // lesson left at all.
    if (std::exchange(wasApart, isApart) && !isApart)
        ControlHint::EndUrgent();
    if (!lesson)
        return;
    if (!isApart)
        Show(*lesson);
    secondsShown += FrameTime();
    if (secondsShown < SecondsToRead)
        return;
    // The weapon is part of the entry, so a lesson for two weapons is told once for each. From the
    // next frame on NextFor passes it over.
    said.push_back(weapon + " " + lesson->text);
    Saved::Write(SaidKey, said);
}

// Besides naming the weapon this sets lastHeld, which Show reads; wherever a name is returned,
// lastHeld is the item it belongs to.
std::string WeaponLessons::WeaponInUse() {
    const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
    if (!AskPlayer::MayFire() || rig.IsDead() || rig.isOnVehicle)
        return "";
    // Who has thrown the axe still needs to know how it comes back.
    const Ref<ThrowableAxe> axe = lastHeld ? lastHeld->object.Get<ThrowableAxe>() : nullptr;
    if (axe && axe->IsAway())
        return lastHeld->itemId;
    for (const Ref<VRInteractor>& hand : {rig.MainHand(), rig.SecondaryHand()})
        if (hand->heldItem && NextFor(hand->heldItem->itemId)) {
            lastHeld = hand->heldItem;
            return lastHeld->itemId;
        }
    return "";
}

const WeaponLessons::Lesson* WeaponLessons::NextFor(const std::string& weapon) const {
    const Gear gear = AskPlayer::PlaysOnScreen() ? Gear::Screen : Gear::Headset;
    const auto next = std::ranges::find_if(lessons, [&](const Lesson& lesson) {
        return Contains(lesson.weapons, weapon) && (lesson.gear == Gear::Any || lesson.gear == gear) &&
               (lesson.research < 0 || AskPlayer::HasResearched(lesson.research)) &&
               !Contains(said, weapon + " " + lesson.text);
    });
    // Points into lessons, so that list must not change while the result is in use.
    return next == lessons.end() ? nullptr : &*next;
}

bool WeaponLessons::IsOtherHintShown() const {
    // The line is a child of the same parent and would otherwise count as another hint and silence
    // itself.
    const auto isShown = [&](const Ref<SceneObject>& hint) { return hint != line && hint->IsActiveSelf(); };
    return std::ranges::any_of(line->Parent()->Children(), isShown) ||
           std::ranges::any_of(otherHints, isShown);
}

void WeaponLessons::Show(const Lesson& lesson) {
    const Controls::Control control = Controls::For(lesson.deed);
    Text& key = *line->FindChild("Key")->Get<Text>();
    key.object.SetActive(bool(control));
    key.SetIcon(control.icon);
    key.SetText(control.name);
    LocalizationUIText& job = *line->FindChild("Job")->Get<LocalizationUIText>();
    job.key = lesson.text;
    // Whoever finds it in a crate has never read its name.
    job.object.Get<Text>()->SetText(LocalizationManager::GetText(lastHeld->itemId + "LongName") + ": " +
                                    LocalizationManager::GetText(lesson.text));
}
