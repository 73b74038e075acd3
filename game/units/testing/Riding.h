/*
 * Turns what a person does at guns and in vehicles into lines of script that the player then
 * plays, with one wording for mouse and keys and another for a headset. Places are read in the
 * player's own game just before they are written into a line. Most steps give back a Result, so
 * that a test can assert them one by one. TakesHandles has to come before PointsGunAt, which with
 * a headset needs the gun found there.
 */
#pragma once

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/TeleportSnapPoint.h"
#include "game/testing/Story.h"
#include "game/units/TalvecAISystem.h"
#include "game/vehicles/VehicleSeats.h"
#include "game/vehicles/guns/GunHandles.h"
#include "game/vehicles/guns/WeaponStation.h"

/// For tests: a player of a story at guns and in vehicles, who does with either gear what a person would.
class Riding {
public:
    using Result = testing::AssertionResult;

    Riding(Story& story, Story::Player& player)
        : player(player), story(story), isFlat(player.scripted->body->gear == Story::Gear::Mouse) {}

    Story::Player& player;

    /// Points at the place that the arc locks onto there, a little higher since the arc bends.
    Result AimsArcAt(SceneObject& target) {
        const Vector3 point = player.Ask([&] {
            const Vector3 place = target.GetBelow<TeleportSnapPoint>()->transform.Position();
            const float distance = Distance(place, Senses::Feet());
            // The lift grows with the square of the distance: at 10 m it is 0.5 + 1.2 = 1.7 m.
            return place + Vector3::Up * (0.5f + 0.012f * distance * distance);
        });
        return player.Plays("aim " + Words(point));
    }
    // Only presses the button and waits, so the arc must have been aimed before.
    std::string Teleport() const {
        return isFlat ? "tap MouseRight \n wait 0.8" : "tap RightUpper \n wait 0.8";
    }
    Result TeleportsOnto(SceneObject& target) {
        const Result aimed = AimsArcAt(target);
        // If the aiming fails, nothing is pressed and that failure is what the test gets to see.
        return aimed ? player.Plays(Teleport()) : aimed;
    }

    Result TakesHandles(SceneObject& target) {
        gun = player.Ask([&] { return target.GetBelow<GunHandles>(); });
        // Looking at a point 50 m in front of the gun turns the player the way that it faces
        // before the hands go out.
        const Vector3 ahead = player.Ask([&] { return gun->transform.PointToWorld({0, 0, 50}); });
        if (const Result looked = player.Plays("look " + Words(ahead)); !looked)
            return looked;
        const auto place = [&](Ref<GunHandle> handle) {
            return Words(player.Ask([&] { return handle->transform.Position(); }));
        };
        const Result taken = player.Plays(isFlat ? "tap G"
                                                 : "reach " + place(gun->leftHandle) + " left \n reach " +
                                                       place(gun->rightHandle) +
                                                       " right \n wait 0.2 \n tap LeftGrip \n tap RightGrip");
        // The script can succeed though a hand has missed its handle, so the grip is checked as
        // well. A failure of the script itself is passed on unchanged.
        return taken && !gun->IsHeldByBoth() ? testing::AssertionFailure() << "The hands are empty." : taken;
    }
    // The same keys take the handles, so this is for a player who holds them.
    Result LetsGo() { return player.Plays(isFlat ? "tap G" : "tap LeftGrip \n tap RightGrip"); }
    Result PointsGunAt(Vector3 target) {
        if (isFlat)
            return player.Plays("look " + Words(target) + "\n wait 0.1");
        // Both at once, and within the cabin, which may be turning.
        player.game.Do([&] {
            ScriptedBody& body = *player.scripted->body;
            for (const Ref<GunHandle>& handle : {gun->leftHandle, gun->rightHandle}) {
                // GripToward gives the place of a hand for this aim. It is brought into the space
                // of the floor and then into that of the chest, which is how Glide gets it.
                const Vector3 place = Senses::Floor().PointToLocal(gun->GripToward(*handle, target));
                body.Glide(ScriptedBody::HandOn(handle == gun->leftHandle ? Side::Left : Side::Right),
                           {body.Chest().rotation.Inverse() * (place - body.Chest().position)}, 0.1f);
            }
        });
        // Twice the 0.1 s of the glide, so that the hands have arrived.
        return player.Plays("wait 0.2");
    }

    std::string Trigger(Side side) const {
        if (side == Side::Left)
            return isFlat ? "MouseRight" : "LeftTrigger";
        return isFlat ? "MouseLeft" : "RightTrigger";
    }
    /// Leans a stick for a while, or holds the key for it: W, S, A, D, Space or LeftControl.
    Result Steers(const std::string& key, float seconds) {
        // With a headset a key that isn't listed here makes at() throw; with mouse and keys the
        // name goes into the script as it is.
        static const std::map<std::string, std::string> sticks{
            {"W", "left 0 1"},  {"S", "left 0 -1"},     {"A", "right -1 0"},
            {"D", "right 1 0"}, {"Space", "right 0 1"}, {"LeftControl", "right 0 -1"}};
        const std::string time = std::to_string(seconds);
        // A key is tapped for the given time, but a stick has to be put back to the middle, and
        // both are, whichever was leaned.
        return player.Plays(isFlat ? "tap " + key + " " + time
                                   : "stick " + sticks.at(key) + "\n wait " + time +
                                         "\n stick left 0 0 \n stick right 0 0 \n wait 0.05");
    }
    /// With a headset it takes a teleport to the ground.
    Result GetsOff() {
        // The hold of 0.8 is what sets this apart from the short tap in LetsGo.
        if (isFlat)
            return player.Plays("tap G 0.8");
        // The hands let go first; then the arc goes to a spot 7 m along x from the feet, at height
        // 0.
        const Vector3 ground = player.Ask([] { return Senses::Feet().Flat() + Vector3{7, 0, 0}; });
        return player.Plays("tap LeftGrip \n tap RightGrip \n aim " + Words(ground) + "\n" + Teleport());
    }

    /// An alien that stands still.
    Ref<ZelvorActor> Dummy(Vector3 place, int health) {
        const Ref<ZelvorActor> alien = player.Ask([&] {
            const Ref<TalvecAISystem> made = network->Create("BugModel2AI", place, {})->Get<TalvecAISystem>();
            made->isPosessed = true;
            return made;
        });
        story.peers.Run(0.1f);
        // Both are set to the same number, so the alien starts unhurt and the loss can be read as
        // their difference.
        alien->CurrentHealth = alien->StartingHealth = health;
        return alien;
    }

    // Has no spaces, so a point stays one word in a line of script.
    static std::string Words(Vector3 point) {
        return std::to_string(point.x) + "," + std::to_string(point.y) + "," + std::to_string(point.z);
    }

private:
    Story& story;
    const bool isFlat;
    Ref<GunHandles> gun;
};
