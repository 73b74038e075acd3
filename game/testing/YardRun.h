/*
 * Builds a list of stages, each a script to play and a check to ask afterwards, for a player whose
 * main hand is the left or the right. The stages form one chain: each begins where the one before
 * left the body, the hands and the held buttons, so they are to be played in order and none can be
 * left out lightly. `ChooseMainHand` has to be given the same side as `Stages`, because scripts
 * name the hand while the first check asks the rig for it.
 */
#pragma once

#include <gtest/gtest.h>

#include "engine/objects/Find.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractor.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/movement/RigTravel.h"

/// All that a player with a headset can do in the gallery's yard, in one go and without turning its head.
namespace YardRun {

struct Stage {
    const char* what;
    std::string script;
    /// Asked in the player's game when the script is over.
    std::function<bool()> hasWorked;
};

// Needs the player's game to be the current one. The rig is told last, when the settings already
// hold the new choice.
inline void ChooseMainHand(Side side) {
    AppSettings& settings = *AppSettings::instance;
    settings.mainHand = side == Side::Left ? AppSettings::MainHand::Left : AppSettings::MainHand::Right;
    settings.swapControlsInLeftHandedMode = settings.minmapShowsTacticalView = true;
    ZelvorPlayerController::instance->ChangeMainHand();
}

inline std::vector<Stage> Stages(Side mainHand) {
    const bool isLeft = mainHand == Side::Left;
    const std::string main = isLeft ? "left" : "right", other = isLeft ? "right" : "left";
    const std::string grip = isLeft ? "LeftGrip" : "RightGrip", hand = "\n hand " + main + " ";
    // Looks the rig up at each call, so the list can be built while no game is current; only the
    // checks need one.
    const auto rig = []() -> ZelvorPlayerController& { return *ZelvorPlayerController::instance; };
    const auto place = [](const char* name) { return FindByName(name)->transform.Position(); };
    const auto feet = [=] { return RigTravel::Feet(rig()); };
    const auto heading = [=] {
        return SignedAngle(Vector3::Forward, rig().transform.Forward(), Vector3::Up);
    };
    const auto snap = [&](const char* way) {
        // The stick goes back to the middle, so that two in a row count as two turns: "turns"
        // plays it twice and expects a heading of -90 degrees.
        return "\n stick " + main + " " + way + " 0 \n wait 0.1 \n stick " + main + " 0 0 \n wait 0.1";
    };
    // Shared by two checks that outlive this function: "glides over the ravine" writes the landing
    // place, and "returns to its spot" compares with it.
    const auto spot = std::make_shared<Vector3>();
    // Grips stay held across stages. The first takes hold of the cube and the second lets go of
    // it; the giant holds both grips, the next stage turns the world with them, and the last
    // releases them. That turn is measured from the -90 degrees of "turns": a heading of -60 is 30
    // away and passes, -70 is only 20 away and fails.
    return {
        {"pulls from afar", hand + "0,-0.5,0.3 2,-43,0 \n hold " + grip + "\n wait 1.2",
         [=] { return Distance(place("Far cube"), rig().MainHand()->transform.Position()) < 0.02f; }},
        {"throws into the crate",
         hand + "-0.6,-0.6,0 \n wait 0.1 \n release " + grip + hand + "0.2,-0.65,0.5" +
             "\n wait 0.2 \n hold " + grip + "\n wait 0.2" + hand + "0,-0.5,-0.2 0,0,0 0.5 \n throw " + main +
             " 0,0.1,0.65 0.3 \n wait 2",
         [=] { return Distance(place("Cube"), place("Bin")) < 0.95f; }},
        {"presses by finger", hand + "0.4,-0.37,0.35 0,0,0 0.3" + hand + "0.4,-0.37,0.53 0,0,0 0.3",
         [] { return bool(FindByName("Lantern")); }},
        {"takes the ladder",
         "stick " + other + " 0.6 0.194 \n until distance Top < 1 \n stick " + other + " 0 0 \n wait 0.1",
         [=] { return feet().y > 3.8f; }},
        {"turns", snap("-1") + snap("-1"), [=] { return std::abs(heading() + 90) < 0.1f; }},
        {"teleports", "hand right 0,-0.4,0.3 -2,11.5,0 \n tap RightUpper 0.3 \n wait 0.7",
         [=] { return Distance(feet(), place("Lookout")) < 0.1f; }},
        {"glides over the ravine",
         "hand right 0.1,-0.3,0.3 -45,90,0 \n tap RightUpper 0.8 \n hand left 0,-0.3,0.7 \n hand right "
         "0,-0.3,-0.7 \n"
         "wait 4",
         [=] { return (*spot = feet()).z > 33 && !rig().isJumping; }},
        {"looks down as a giant, and scales the world",
         "tap LeftUpper \n wait 0.5 \n hand left -0.2,-0.4,0.3 \n hand right 0.2,-0.4,0.3 \n hold LeftGrip \n"
         "hold RightGrip \n wait 0.1 \n hand right 0.6,-0.4,0.3 0,0,0 0.3 \n wait 0.1",
         [=] { return std::abs(rig().transform.LocalScale().x - 15) < 0.5f; }},
        {"turns the world", "hand right 0.4,-0.4,0.7 0,0,0 0.3 \n wait 0.1",
         [=] { return std::abs(heading() + 90) > 25; }},
        {"returns to its spot",
         "release LeftGrip \n release RightGrip \n wait 0.1 \n tap LeftUpper \n wait 0.5",
         [=] { return Distance(feet(), *spot) < 0.3f; }},
    };
}

}  // namespace YardRun
