/*
 * Moves a ship that stands on its pad: an intro flight to or from that place, and a scripted
 * take-off. `OnFirstFrame` picks the intro, hides the ship or lets it wait for `GameStarted`,
 * which leads to `BackToSpace`. `GoBackToSpace` sets `isLeaving` and then mostly changes thrusts
 * at set times, while `OnFrame` turns these into speed and movement. The intro writes the position
 * itself, so it ends once `isLeaving` is set.
 */
#include "game/actors/rewards/LandedDropship.h"

#include <algorithm>

#include "engine/animation/Hinge.h"
#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/sound/SoundSource.h"
#include "game/actors/rewards/ShipApproach.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/match/GameControllerBase.h"

void LandedDropship::Describe(ClassOf<LandedDropship>& it) {
    it.Field("landed", &LandedDropship::landed);
    it.Field("goBackToSpace", &LandedDropship::goBackToSpace);
    it.Field("IntroToPlanet", &LandedDropship::IntroToPlanet);
    it.Field("IntroFromPlanet", &LandedDropship::IntroFromPlanet);
    it.Field("approach", &LandedDropship::approach);
    it.Field("introSeconds", &LandedDropship::introSeconds);
    it.Field("shipDestination", &LandedDropship::shipDestination);
    it.Field("verticalLandingThrust", &LandedDropship::verticalLandingThrust);
    it.Field("gear", &LandedDropship::gear);
    it.Field("door", &LandedDropship::door);
    it.Field("wings", &LandedDropship::wings);
    it.Field("engines", &LandedDropship::engines);
    it.Field("audioMechanical", &LandedDropship::audioMechanical);
    it.Field("audioEngine", &LandedDropship::audioEngine);
    it.Field("engineAfterburner", &LandedDropship::engineAfterburner);
    it.Field("engineAfterburnerBoost", &LandedDropship::engineAfterburnerBoost);
    it.Field("doorOpen", &LandedDropship::doorOpen);
    it.Field("doorClose", &LandedDropship::doorClose);
    it.Field("landingClose", &LandedDropship::landingClose);
    it.Method("BackToSpace", &LandedDropship::BackToSpace);
    it.Method("OpenDoor", &LandedDropship::OpenDoor);
    it.Remote("NetworkShipHasLeft", &LandedDropship::NetworkShipHasLeft, From::Master);
}

void LandedDropship::OnFirstFrame() {
    constexpr float IdlePitch = 0.6f, IntroVolume = 0.15f;
    const bool isShared = AppSettings::instance &&
                          AppSettings::instance->GameMode == AppSettings::GameNetWorkModeTypes::MultiPlayer;
    audioMechanical->volume = audioEngine->volume = isShared ? 0.5f : 1;
    // A newcomer hears of the match only after its first frame, and would see the ship take off late.
    network->PlayerInScene.Add(*this, [this](int player) {
        // The one that brings somebody home is for them alone.
        if (isLeaving && object.Get<NetworkView>() && network->Room().IsMaster())
            Call(Receivers::Player(player), &LandedDropship::NetworkShipHasLeft);
    });
    // The departure may have begun before this first frame. What follows would then lower the
    // engine's pitch again and could start an intro.
    if (isLeaving)
        return;
    audioEngine->pitch = IdlePitch;
    if (const Ref<GameControllerBase> hub = GameControllerBase::instance)
        hub->GameStarted.Add(*this, &LandedDropship::BackToSpace);
    if (IntroToPlanet || IntroFromPlanet) {
        audioEngine->volume = 0;
        audioMechanical->volume = IntroVolume;
        Start(PlayIntro());
    } else if (landed && GameControllerBase::IsRunning()) {
        // The start that this ship would have waited for is already past.
        object.SetActive(false);
    }
}

void LandedDropship::OnFrame() {
    if (!isLeaving)
        return;
    // Thrust changes the speed, and speed the position. Setting a thrust back to 0 therefore
    // doesn't stop the ship, but lets it go on at the speed it has reached.
    landingSpeed += landingThrust * FrameTime();
    mainSpeed += mainThrust * FrameTime();
    transform.SetPosition(transform.Position() +
                          (transform.Up() * landingSpeed + transform.Forward() * mainSpeed) * FrameTime());
}

void LandedDropship::LightEngines(float size) const {
    for (const Ref<SceneObject>& engine : engines) {
        engine->SetActive(true);
        engine->transform.SetLocalScale(Vector3::One * size);
    }
}

void LandedDropship::OpenDoor() {
    door->isSwung = true;
    audioMechanical->PlayOnce(doorOpen);
}

Routine LandedDropship::PlayIntro() {
    const Vector3 place = transform.Position();
    const Quaternion heading = transform.Rotation();
    // One that leaves flies on ahead, and doesn't back out.
    const Vector3 farEnd = IntroToPlanet ? approach : approach.Scaled({-1, 1, -1});
    LightEngines(1);
    for (float done = 0; done < 1 && !isLeaving;) {
        // The clamp makes the last pass run at exactly 1, however long the frame was. With
        // `introSeconds` at 5, a frame of 0.02 seconds adds 0.004.
        done = Clamp01(done + FrameTime() / introSeconds);
        const float away = IntroToPlanet ? 1 - done : done;
        const ShipApproach now(farEnd, away);
        // Reckoned each time from the place and heading saved at the start, so no error adds up
        // and the path turns with the pad.
        transform.SetPlace(place + heading * now.position, heading * now.rotation);
        // An arriving ship has these swung for the first 40 percent of the time, a leaving one for
        // the last 40 percent.
        gear->isSwung = wings->isSwung = away > 0.6f;
        co_await NextFrame();
    }
}

void LandedDropship::BackToSpace() {
    // A ship that has been hidden stays hidden and plays no take-off.
    if (goBackToSpace && object.IsActive())
        Start(GoBackToSpace());
}

Routine LandedDropship::GoBackToSpace() {
    // A second request while the ship is leaving ends here, so the sounds and thrusts aren't
    // started twice.
    if (std::exchange(isLeaving, true))
        co_return;
    door->isSwung = false;
    audioMechanical->PlayOnce(doorClose);
    audioEngine->pitch = 1;
    audioEngine->PlayOnce(engineAfterburner);
    co_await Seconds(3);
    LightEngines(1);
    landingThrust = verticalLandingThrust;
    co_await Seconds(1);
    gear->isSwung = true;
    audioMechanical->PlayOnce(landingClose);
    // One second of thrust is all the lift-off gets. With `verticalLandingThrust` at 2, the ship
    // gains 2 metres a second and keeps climbing at that speed during the turn.
    landingThrust = 0;
    co_await Seconds(3);
    mainThrust = 0.135f;
    // The next stage waits until the ship faces its destination; meanwhile it already creeps ahead
    // under the small thrust.
    co_await TurnToDestination();
    mainThrust = 0.9f;
    wings->isSwung = true;
    co_await Seconds(5);
    audioEngine->pitch = 1.2f;
    mainThrust = 2.7f;
    co_await Seconds(6);
    landingThrust = 45;
    // The two stages before added about 4.5 and 16.2 metres a second; ten seconds at 135 add some
    // 1,350, which carries the ship out of sight.
    mainThrust = 135;
    audioMechanical->PlayOnce(engineAfterburnerBoost);
    LightEngines(1.3f);
    co_await Seconds(10);
    // Fades by a tenth each 0.2 seconds: from a volume of 1 that takes just under two seconds,
    // from 0.5 less than one.
    for (; audioEngine->volume > 0.1f; audioEngine->volume -= 0.1f)
        co_await Seconds(0.2f);
    // Only the master destroys the ship for all; any other peer just hides its own copy at the end
    // of the routine.
    if (network->Room().IsMaster())
        network->Destroy(object);
    else
        object.SetActive(false);
}

Routine LandedDropship::TurnToDestination() {
    constexpr float NearEnough = 10;
    // Without a destination there is no turn, and the ship leaves on the heading it has.
    while (shipDestination) {
        const Vector3 way = (shipDestination->transform.Position() - transform.Position()).Flat();
        const float off = SignedAngle(transform.Forward().Flat(), way, Vector3::Up);
        if (std::abs(off) <= NearEnough)
            break;
        // The turn slows as the ship comes round: 32.4 degrees a second when it is 90 off, and
        // about 6.4 near the limit of 10. The fixed part keeps it from dying away.
        const float degreesASecond = 3.15f + 0.325f * std::abs(off);
        // The rate is always positive, so the side to turn to comes from the sign of `off`.
        transform.TurnInWorld(std::copysign(degreesASecond, off) * FrameTime(), Vector3::Up);
        co_await NextFrame();
    }
}
