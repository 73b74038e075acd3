/*
 * Seats one scripted player in a game of its own, then plays scripts there and reads back where
 * the player and things are. The constructor lets 0.7 seconds of play pass before anything is
 * asked. Questions go through `player.Ask`, which makes that game the current one, as the rig is
 * looked up in the current game.
 */
#pragma once

#include "engine/objects/Find.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/testing/Story.h"

/// A scripted player in the gallery's yard for hands, who stands before its table.
class Yard {
public:
    explicit Yard(Story::Gear gear = Story::Gear::Headset) : player(story.Add("Ann", gear, "gallery/hands")) {
        EXPECT_TRUE(player.Plays("wait 0.7"));
    }

    [[nodiscard]] testing::AssertionResult Plays(const std::string& script) { return player.Plays(script); }
    void Choose(const std::function<void(AppSettings&)>& choice) {
        player.game.Do([&] {
            choice(*AppSettings::instance);
            ZelvorPlayerController::instance->ChangeMainHand();
        });
    }

    /// The name of what that hand holds; empty for nothing.
    std::string Held(Side side = Side::Right) {
        return player.Ask([&] {
            const Ref<VRInteractableItem> item =
                (side == Side::Left ? Rig().LeftHand : Rig().RightHand)->heldItem;
            return item ? item->item->Name() : std::string();
        });
    }
    // Asks for inactive things too, which `IsShown` does not. The name has to exist, since the
    // result is used unchecked.
    Vector3 PlaceOf(const std::string& name) {
        return player.Ask([&] { return FindByName(name, Inactive::Include)->transform.Position(); });
    }
    bool IsShown(const std::string& name) {
        return player.Ask([&] { return bool(FindByName(name)); });
    }
    /// Below the head.
    Vector3 Feet() {
        // The eyes give x and z, the rig the height: eyes at (1, 1.7, 2) over a rig at height 0.5
        // make (1, 0.5, 2).
        return player.Ask([] {
            return Rig().centerEyeAnchor->transform.Position().Flat() +
                   Vector3::Up * Rig().transform.Position().y;
        });
    }
    float Heading() {
        return player.Ask(
            [] { return SignedAngle(Vector3::Forward, Rig().transform.Forward(), Vector3::Up); });
    }

    /// Of the current game.
    static ZelvorPlayerController& Rig() { return *ZelvorPlayerController::instance; }

    // Has to stand before `player`, which refers into it: members are set up in the order of their
    // declaration.
    Story story;
    Story::Player& player;
};
