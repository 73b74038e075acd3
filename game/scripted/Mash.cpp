/*
 * Makes a scripted player act at random for a while, and apart from that leads it back to the
 * hangar. Mash seeds player.luck and then makes one move after another; the helpers draw their
 * choices from that same luck, so the order and number of draws decide what a seed does. A move
 * that throws ends only itself. LeaveForHangar works by trial: it presses a way out, calls the
 * menu after a failure, and looks at the scene again. Both set player.patience for their own steps
 * and put the former value back once they are done.
 */
#include "game/scripted/Mash.h"

#include <algorithm>
#include <stdexcept>
#include <string>

#include "engine/panels/Panels.h"
#include "engine/panels/Press.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scenery/GameScreen.h"
#include "game/foundation/travel/CoreSceneLoader.h"
#include "game/scripted/Facts.h"
#include "game/scripted/ScriptedPlayer.h"

namespace {

/// In seconds: so long it tries to reach a control.
constexpr float MashPatience = 0.8f;

// One entry is typed whole in a single move. A change to this list can change what a given seed
// does.
const std::vector<std::string> oddTexts = {"a",
                                           "Zoë",
                                           " ",
                                           "-1",
                                           "0",
                                           "99999999999999999999",
                                           "1e999",
                                           "nan",
                                           "'; drop table maps; --",
                                           "<b>%s%n{0}</b>&amp;\\",
                                           "../../../..",
                                           "a/b\\c:d|e;f",
                                           "\t\r\n",
                                           "👩‍🚀🪐",
                                           "مرحبا שלום",
                                           "ห้องทดสอบ 名前",
                                           std::string(3000, 'W')};

/// Of any panel; empty when none has one. Each panel is as likely as the others, however little is on it.
std::string AnyControl(Random& luck) {
    // The panels are brought up to date before their targets are read.
    Panels& panels = Panels::Current();
    panels.Update();
    std::vector<std::vector<std::string>> found;
    for (const Ref<Canvas>& canvas : panels.Canvases()) {
        std::vector<std::string> paths;
        // Controls that can't be used just now are passed over, and so is whatever bears exactly
        // the name "Quit". The first character of the path is cut off, so "/Hall/Door" would
        // become "Hall/Door", the form in which LeaveForHangar names controls too.
        for (const Painter::Target& target : canvas->Targets())
            if (target.control && target.control->IsUsable() && target.control->object.Name() != "Quit")
                paths.push_back(target.control->object.Path().substr(1));
        // Empty lists stay out, so the inner Pick below has something to choose from.
        if (!paths.empty())
            found.push_back(std::move(paths));
    }
    // First a panel is drawn, then one of its controls. With two panels of one and nine controls,
    // the single one comes up half the time, each of the nine once in eighteen.
    return found.empty() ? "" : luck.Pick(luck.Pick(found));
}

/// The middle of something near, or just anywhere.
Vector3 AnyPlace(Random& luck) {
    // Serves twice: as the radius in which things are looked for, and as the distance of a place
    // that is just anywhere.
    constexpr float Near = 8;
    const Vector3 eyes = Senses::Eyes().Position();
    const std::vector<Ref<Collider>> things = physics->InSphere(eyes, Near);
    // With nothing near, the second condition isn't evaluated and no number is drawn for it.
    return things.empty() || luck.Float() < 0.3f ? eyes + luck.OnSphere() * Near
                                                 : luck.Pick(things)->WorldBounds().Centre();
}

// Relies on the order of the Key enum: what the hands hold lies from LeftTrigger on, what a
// keyboard and mouse have from A on. A key added in between shifts what a seed presses.
Key AnyKey(ScriptedPlayer& player) {
    const bool hasHands = player.body->gear == ScriptedPlayer::Gear::Headset;
    const Key first = hasHands ? Key::LeftTrigger : Key::A, end = hasHands ? Key::PadLeft : Key::LeftTrigger;
    return Key(player.luck.Int(int(first), int(end)));
}

// A key or stick that MakeAnyMove has pushed without a tap stays so until a later move changes it
// or this is called.
void LetGo(ScriptedPlayer& player) {
    // It goes through all keys rather than keeping a record of which are down.
    for (int key = 0; key < KeyCount; ++key)
        player.body->Push(Key(key), 0);
    for (const Side side : {Side::Left, Side::Right}) {
        player.body->PushStick(side, {});
        player.body->Rest(side);
    }
}

Routine PointAnywhere(ScriptedPlayer& player, Side side) {
    const Vector3 place = AnyPlace(player.luck);
    const bool drags = player.luck.Float() < 0.3f;
    const Clock& clock = Game::Current()->clock;
    // The bool becomes 1 or 0, so in seven of ten cases this lets go of a trigger that an earlier
    // move has left down.
    player.body->Push(player.Trigger(), drags);
    // The place stays the same throughout, but the aim is renewed in each frame.
    for (const double end = clock.RealNow() + player.luck.Float(0.1f, 0.8f); !clock.HasReachedReal(end);) {
        player.PointToward(place, side);
        co_await NextFrame();
    }
    co_await player.Tap(player.Trigger(), player.luck.Float(0.02f, 0.3f));
}

// It only starts the movement and doesn't wait for it, so the next move may begin while the hand
// or head is still under way.
void ReachAnywhere(ScriptedPlayer& player, Side side) {
    constexpr float ArmLength = 0.7f;
    Random& luck = player.luck;
    const BodyPart part = luck.Float() < 0.2f ? BodyPart::Head : ScriptedBody::HandOn(side);
    // The reach is added to this middle: a head around 1.3 can end up between 0.6 and 2 in height.
    const Vector3 middle = part == BodyPart::Head ? Vector3{0, 1.3f, 0} : Vector3{0, -0.3f, 0.2f};
    player.body->Glide(part, {middle + luck.InSphere() * ArmLength, luck.Rotation()}, luck.Float(0.05f, 1));
}

/// Mostly with free hands, or it would walk away from what it aims at.
Routine PressAnyControl(ScriptedPlayer& player, Side side) {
    Random& luck = player.luck;
    if (luck.Float() < 0.8f)
        LetGo(player);
    const std::string control = AnyControl(luck);
    // Without a side, the choice of hand is left to PressControl.
    const std::optional<Side> half = luck.Int(0, 3) == 0 ? std::optional(side) : std::nullopt;
    if (control.empty())
        co_return;
    // The failure is noted here and dealt with after the handler, since C++ allows no co_await
    // inside a catch block.
    bool isOutOfReach = false;
    try {
        co_await player.PressControl(control, half);
    } catch (const std::exception&) {
        isOutOfReach = true;
    }
    // That brings it back to panels, or panels to it.
    if (isOutOfReach && luck.Int(0, 3) == 0)
        co_await player.Tap(player.body->gear == ScriptedPlayer::Gear::Mouse ? Key::Escape : Key::LeftMenu);
}

// The width of a branch is its share: 0 to 6 press a control, 7 and 8 tap a key, 14 and 15 point,
// while 9 to 13 stand for one kind of move each. Side and seconds are drawn before the move even
// where it uses neither, so each move begins with the same draws.
Routine MakeAnyMove(ScriptedPlayer& player) {
    Random& luck = player.luck;
    const Side side = luck.Int(0, 2) == 0 ? Side::Left : Side::Right;
    const float seconds = luck.Float(0.02f, 0.5f);
    const int move = luck.Int(0, 17);
    if (move < 7) {
        co_await PressAnyControl(player, side);
    } else if (move < 9) {
        co_await player.Tap(AnyKey(player), seconds);
    } else if (move < 10) {
        // Pushed with any strength and not released here, so that later moves happen with the key
        // down.
        player.body->Push(AnyKey(player), luck.Float());
    } else if (move < 11) {
        LetGo(player);
    } else if (move < 12) {
        player.body->PushStick(side, luck.InCircle());
    } else if (move < 13) {
        player.body->TurnWheel(luck.Float(-3, 3));
    } else if (move < 14) {
        player.body->Type(luck.Pick(oddTexts));
    } else if (move < 16) {
        co_await PointAnywhere(player, side);
    } else if (player.body->gear == ScriptedPlayer::Gear::Headset) {
        ReachAnywhere(player, side);
    } else {
        player.body->PlaceMouse({luck.Float() * gameScreen->width, luck.Float() * gameScreen->height});
    }
}

/// In the hand, on the end board, or on a wall.
std::string WayOut() {
    // The order is the preference: the first that is shown and usable wins. "Leave" is returned
    // unchecked, and if it isn't there either, the press fails and LeaveForHangar tries again.
    for (const char* const name : {"Ways out/Leave", "Hangar"})
        try {
            if (FindControl(name)->IsUsable())
                return name;
        } catch (const std::runtime_error&) {
            // It isn't shown.
        }
    return "Leave";
}

/// With Escape, who has strolled away in the hangar stands before the menu again. Elsewhere it opens in the
/// hand, or closes.
Routine CallMenu(ScriptedPlayer& player, bool isInHangar) {
    if (player.body->gear == ScriptedPlayer::Gear::Mouse) {
        co_await player.Tap(Key::Escape);
    } else if (isInHangar) {
        co_await player.WalkTo("/Menu", 0.3f);
    } else {
        // The hand comes up first, as the menu opens in it.
        co_await player.HoldUpOtherHand();
        co_await player.Tap(Key::LeftMenu);
    }
}

}  // namespace

// The luck is replaced for good, while the patience is only lent. Time is checked between moves,
// so a long last move can outlast the given seconds.
Routine Mash(ScriptedPlayer& player, float seconds, int seed) {
    const float patience = std::exchange(player.patience, MashPatience);
    player.luck = Random(seed);
    const Clock& clock = Game::Current()->clock;
    // The wait for the next frame stands in the loop's head, so it also follows a move that has
    // thrown at once; otherwise such failures could follow each other within one frame.
    for (const double end = clock.RealNow() + seconds; !clock.HasReachedReal(end); co_await NextFrame())
        try {
            co_await MakeAnyMove(player);
        } catch (const std::exception&) {
            // Most of what it wants can't be done.
        }
    // Keys and sticks that random moves have left pushed would otherwise act on whatever comes
    // next.
    LetGo(player);
    player.patience = patience;
    co_await NextFrame();
}

Routine LeaveForHangar(ScriptedPlayer& player) {
    constexpr float PatienceWithStep = 2, Settling = 0.5f;
    const FactCondition isInHangar({"scene", "is", CoreSceneLoader::MenuScene});
    const float patience = std::exchange(player.patience, PatienceWithStep);
    const Clock& clock = Game::Current()->clock;
    // The player's former patience limits the whole way back, while each single step gets only
    // PatienceWithStep.
    const double end = clock.RealNow() + patience;
    std::string obstacle;
    // Done only when "Places/Home" was pressed from within the hangar and the scene is still the
    // hangar after the pause. From a match that takes two rounds at least: one presses the way
    // out, the next one "Places/Home".
    for (bool isThere = false; !isThere || !isInHangar.Holds();) {
        if (clock.HasReachedReal(end))
            throw std::runtime_error("No way has led back to the hangar. " + obstacle);
        isThere = false;
        try {
            // The menu is called only after a failed round. Should that fail as well, obstacle is
            // filled again, and the next round repeats it.
            if (!obstacle.empty())
                co_await CallMenu(player, isInHangar.Holds());
            obstacle.clear();
            // Noted before the press, which may itself change the scene.
            const bool isNear = isInHangar.Holds();
            co_await player.PressControl(isNear ? "Places/Home" : WayOut());
            isThere = isNear;
        } catch (const std::exception& error) {
            obstacle = error.what();
        }
        // What was pressed before may lead away again.
        co_await RealSeconds(Settling);
    }
    player.patience = patience;
}
