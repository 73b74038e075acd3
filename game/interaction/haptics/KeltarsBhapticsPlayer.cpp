/*
 * Turns game events into named vest patterns. PlayEffect and PlayWeaponEffect choose a body part
 * and a pattern name and hand both to Play, which looks the name up in `patterns`, or to
 * KeepPlaying, which calls Play only when the running pattern is over or another one has taken
 * that part. Play notes in `playing` what a part does and until when, and KeepPlaying relies on
 * those notes, so every start has to go through Play. The device comes last and is optional.
 */
#include "game/interaction/haptics/KeltarsBhapticsPlayer.h"

#include <algorithm>

#include "engine/log/Log.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"

namespace {

/// The names of a weapon's patterns, with a "?" in the place of "L" or "R".
struct WeaponRecoil {
    const char* weapon;
    const char* arm;
    const char* vest;
    // Steady recoils go through KeepPlaying, so firing on doesn't restart them; the others begin
    // again with each shot.
    bool isSteady = false;
};
// A weapon has to match its row exactly. Rows may share patterns: AK8 and KL228 play those of AK5.
constexpr WeaponRecoil WeaponRecoils[] = {
    {"AK2", "recoil_AK2_?", "AK2_AK5_VestRecoil?"},
    {"AK5", "recoil_AK5_?", "AK2_AK5_VestRecoil?"},
    {"AK8", "recoil_AK5_?", "AK2_AK5_VestRecoil?"},
    {"KL228", "recoil_AK5_?", "AK2_AK5_VestRecoil?"},
    {"AK9", "recoil_AK9_?", "AK9_VestRecoil_?"},
    {"PlasmaBow", "arrow?", "arrow?Vest"},
    {"Gravity", "recoil_GravityGun_?", "GravityGunVestRecoil?", true},
    {"Flamethrower", "recoil_Flamethrower_?", "flamethrowerVestRecoil?", true},
};

/// The endings of the patterns of a flight.
const std::vector<std::string> Gusts{"1", "2", "3"};

std::string AnyPattern(const std::vector<std::string>& names) {
    return dice->Pick(names);
}

}  // namespace

void KeltarsBhapticsPlayer::Pattern::Describe(ClassOf<Pattern>& it) {
    it.Field("names", &Pattern::names);
    it.Field("seconds", &Pattern::seconds);
    it.Field("strengths", &Pattern::strengths);
}

// `device` isn't described, so code has to set it.
void KeltarsBhapticsPlayer::Describe(ClassOf<KeltarsBhapticsPlayer>& it) {
    it.Field("patterns", &KeltarsBhapticsPlayer::patterns);
}

// The first one created stays the instance; later ones leave it alone.
void KeltarsBhapticsPlayer::OnCreated() {
    if (!instance)
        instance = *this;
}

// The result is also empty while there are no settings or no player component, so callers have to
// be ready for that.
Ref<KeltarsBhapticsPlayer> KeltarsBhapticsPlayer::Worn() {
    if (AppSettings::instance && AppSettings::instance->hapticsEnabled)
        return instance;
    return nullptr;
}

void KeltarsBhapticsPlayer::PlayEffect(Effect effect, bool leftHand, bool bothHands) {
    using enum Source;
    const Source arm = leftHand ? LArm : RArm, half = leftHand ? LVest : RVest;
    const std::string side = leftHand ? "L" : "R";
    switch (effect) {
        case Effect::Spawn:
            return Play(arm, "spawnItem" + side);
        case Effect::Reload:
            if (!bothHands)
                return Play(arm, "reload" + side);
            Play(LArm, "reloadL");
            return Play(RArm, "reloadR");
        case Effect::ExplosiveDamage:
            Play(Head, "DMG_Explosion");
            // An explosion has no side and is given to LVest, so it replaces what the left half
            // was playing, such as a recoil.
            return Play(LVest, "Explosion");
        case Effect::FireDamage:
            return Play(LVest, AnyPattern({"EnvironmentFire_1", "EnvironmentFire_2", "FlamethrowerDamage"}));
        case Effect::RangedDamage:
            return Play(LVest, AnyPattern({"BulletHit_Level1", "BulletHit_Level2"}));
        case Effect::MeleeDamage: {
            // One draw settles both parts: the head's "R" goes with BulletHit_Level2, its "L" with
            // BulletHit_Level1.
            const bool fromRight = dice->Int(0, 2) == 1;
            Play(Head, fromRight ? "DMG_Melee_R" : "DMG_Melee_L");
            return Play(LVest, fromRight ? "BulletHit_Level2" : "BulletHit_Level1");
        }
        case Effect::BigMeleeDamage:
            if (dice->Int(0, 2) == 1)
                return Play(RVest, AnyPattern({"BigCreatureMeleeRight1", "BigCreatureMeleeRight2"}));
            return Play(LVest, AnyPattern({"BigCreatureMeleeLeft1", "BigCreatureMeleeLeft2"}));
        case Effect::Death:
            return Play(LVest, "DeathCollapse");
        case Effect::JetPackStart:
            return Play(LVest, "Jetpack_Startup");
        case Effect::JetPackFlying:
            // A gust is drawn at every call but counts only when a pattern begins: while
            // "FlyingAir_Back2" runs, a call that draws "3" changes nothing.
            return KeepPlaying(half, leftHand ? "FlyingAir_Back" : "FlyingAir_Front", dice->Pick(Gusts));
        case Effect::DrivingVehicle:
            return KeepPlaying(LVest, "Vehicle_Driving");
        case Effect::VehicleIdle:
            return Play(LVest, "Vehicle_Idle");
        case Effect::VehicleStart:
            return Play(LVest, "Vehicle_Start");
        case Effect::ArrowPulling:
            return Play(half, "ArrowPulling_" + side);
        case Effect::Slash:
            return Play(arm, "Slash_" + side);
        case Effect::InteractSaber:
            return Play(arm, "MeleeSlice_" + side);
        case Effect::Healing:
            return Play(LVest, "Healing");
        // These do nothing here. A recoil depends on the weapon, so it is played by
        // PlayWeaponEffect.
        case Effect::Test:
        case Effect::Recoil:
        case Effect::BulletDamage:
        case Effect::Flying:
            return;
    }
}

void KeltarsBhapticsPlayer::PlayWeaponEffect(Effect effect, const std::string& weapon, bool leftHand,
                                             bool bothHands) {
    const WeaponRecoil* recoil = std::ranges::find(WeaponRecoils, weapon, &WeaponRecoil::weapon);
    // For an unknown weapon `recoil` points past the table, so this test has to come before `play`
    // reads from it.
    if (effect != Effect::Recoil || recoil == std::end(WeaponRecoils))
        return;
    // With AK8 in the left hand alone, the two calls for the right side return early and the
    // others play "recoil_AK5_L" and "AK2_AK5_VestRecoilL". With both hands all four play. The
    // name is a copy, as its "?" is overwritten.
    const auto play = [&](Source source, std::string name, bool isLeft) {
        if (!bothHands && isLeft != leftHand)
            return;
        std::ranges::replace(name, '?', isLeft ? 'L' : 'R');
        recoil->isSteady ? KeepPlaying(source, name) : Play(source, name);
    };
    play(Source::RArm, recoil->arm, false);
    play(Source::LArm, recoil->arm, true);
    play(Source::LVest, recoil->vest, true);
    play(Source::RVest, recoil->vest, false);
}

void KeltarsBhapticsPlayer::Play(Source source, const std::string& name) {
    const auto pattern = std::ranges::find_if(
        patterns, [&](const Pattern& one) { return std::ranges::count(one.names, name) > 0; });
    // An unknown name leaves `playing` as it was, and the device hears nothing.
    if (pattern == patterns.end())
        return LogError(Path() + ": there is no pattern " + name);
    // The source's number is the index, so `playing` needs a place for each value of Source. This
    // is noted even without a device. A pattern of 0.5 seconds begun at 10 ends at 10.5.
    playing[std::size_t(source)] = {name, Game::Current()->clock.RealNow() + pattern->seconds};
    if (device)
        device->Play(source, name, *pattern);
}

void KeltarsBhapticsPlayer::KeepPlaying(Source source, const std::string& name, const std::string& variant) {
    const Playing& now = playing[std::size_t(source)];
    // Comparing only the beginning lets a variant count as the same pattern. A part that has
    // played nothing yet has an empty name, which doesn't begin with the one asked for, so the
    // pattern starts at once.
    if (!now.name.starts_with(name) || Game::Current()->clock.HasReachedReal(now.end))
        Play(source, name + variant);
}
