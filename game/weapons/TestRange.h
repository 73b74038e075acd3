#pragma once

#include "engine/objects/Find.h"
#include "engine/panels/Text.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/testing/Story.h"
#include "game/weapons/ammunition/VisualAmmo.h"
#include "game/weapons/guns/VRGunHandler.h"

/// A scripted player on the gallery's range, with one gun on the right hip. By mouse it is in the hand
/// already.
class Range {
public:
    Range(Story::Gear gear, const std::string& gun, const std::function<void(AppSettings&)>& choose = {})
        : player(story.Add("Ann", gear, "gallery/range")) {
        player.game.Do([&] {
            AppSettings::instance->initialLoadout = {{gun, SlotPositions::RightBottom}};
            if (choose)
                choose(*AppSettings::instance);
        });
        EXPECT_TRUE(Plays("patience 6 \n until health > 0 \n wait 1"));
    }

    [[nodiscard]] testing::AssertionResult Plays(const std::string& script) { return player.Plays(script); }
    [[nodiscard]] testing::AssertionResult Draws() {
        return Plays(R"(reach "Right bottom" right
                        tap RightGrip
                        hand right 0.15,-0.2,0.3
                        wait 0.2)");
    }

    /// A step that puts the left hand on a part of the gun as that lies now, or so far from it.
    std::string LeftHandAt(const std::string& part, Vector3 offset = {}) {
        const Vector3 place = player.Ask([&] {
            const Transform& eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform;
            const Vector3 way = Held()->object.FindChild(part)->transform.Position() - eyes.Position();
            return Quaternion::Look(eyes.Forward().Flat()).Inverse() * way + offset;
        });
        return "hand left " + std::to_string(place.x) + "," + std::to_string(place.y) + "," +
               std::to_string(place.z) + " 0,0,0 \n wait 0.1 \n";
    }
    /// The steps that pull its slide back and let go.
    std::string Racking() {
        return LeftHandAt("Slide") + "hold LeftGrip \n wait 0.1 \n" + LeftHandAt("Slide", {0, 0, -0.12f}) +
               "release LeftGrip \n wait 0.2 \n";
    }

    /// The gun in the right hand of the current game, or none.
    static Ref<VRGunHandler> Held() {
        const Ref<VRInteractableItem> item = ZelvorPlayerController::instance->RightHand->heldItem;
        return item ? item->object.Get<VRGunHandler>() : nullptr;
    }
    std::string HeldId() {
        return player.Ask([] { return Held() ? Held()->itemId : std::string(); });
    }
    /// What its counter reads.
    std::string Counter() {
        return player.Ask([] {
            const VisualAmmo& counter = *Held()->object.Get<VisualAmmo>();
            return (counter.stateText->object.IsActive() ? counter.stateText : counter.leftBulletsText)
                ->Get();
        });
    }
    /// What that target has lost since it was last asked.
    int DamageOf(const std::string& target) {
        return player.Ask([&] {
            ZelvorActor& actor = *FindByName(target)->Get<ZelvorActor>();
            const int lost = actor.StartingHealth - actor.CurrentHealth;
            return lost - std::exchange(lostBefore[target], lost);
        });
    }

    Story story;
    Story::Player& player;

private:
    std::map<std::string, int> lostBefore;
};
