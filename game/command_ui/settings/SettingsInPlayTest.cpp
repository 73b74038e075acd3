/*
 * Plays a match through scripted input and checks that each setting, changed by its own control in
 * the menu, has the effect it promises. A Row names a setting, two choices and a figure that must
 * come out greater for the second choice. Try is the way through: it measures both choices with
 * FigureWith, which opens the menu, lets Choose press the controls, closes the menu, puts the
 * player back with Begin and then takes the figure. Choose notes in `changed` what a row showed at
 * first, and Try puts that back, so that the rows do not disturb one another. SettingsTogether
 * reuses all this with a second player for what others hear and see.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <iomanip>

#include "engine/effects/Tracer.h"
#include "engine/input/Input.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/panels/Group.h"
#include "engine/scenery/BuiltMesh.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/GameScreen.h"
#include "engine/scenery/Vignette.h"
#include "engine/sound/Sounds.h"
#include "engine/voice/VoiceChat.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/actors/visuals/UI_CombatText.h"
#include "game/command_ui/hud/PlayerHUDController.h"
#include "game/command_ui/menu/ContextualUIController.h"
#include "game/command_ui/placement/Materializer.h"
#include "game/command_ui/settings/ContextualUISettings.h"
#include "game/effects/cameras/CameraFlyByController.h"
#include "game/effects/cameras/SpectatorCameraActor.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/interaction/VRInteractor.h"
#include "game/match/TestMatch.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/player/PersonalInventoryController.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/avatar/VisualStatus.h"
#include "game/player/movement/RigTravel.h"
#include "game/scripted/Senses.h"
#include "game/weapons/carrying/ItemSlot.h"
#include "game/weapons/guns/VRGunHandler.h"
#include "game/weapons/selector/UIWeaponSelectorController.h"

namespace {

using Gear = Story::Gear;

// Which rig this is depends on the game that runs the code, so the tests call it from within Do,
// Ask or Sees of a player.
ZelvorPlayerController& Rig() {
    return *ZelvorPlayerController::instance;
}

/// Keeps the loudest of each sound.
struct Listener : SoundDevice {
    // By path, except that live sounds share the key "/voice/". It grows until somebody clears it,
    // so a figure has to start from an emptied map.
    std::map<std::string, float> heard;

    void Play(std::vector<HeardSound> sounds) override {
        for (const HeardSound& sound : sounds) {
            float& loudest = heard[sound.live ? "/voice/" : sound.path];
            loudest = std::max(loudest, sound.level);
        }
    }
    // Takes any path that contains the folder, and gives 0 if nothing of the kind was heard.
    float Loudest(const std::string& folder) const {
        float loudest = 0;
        for (const auto& [path, level] : heard)
            if (path.find(folder) != path.npos)
                loudest = std::max(loudest, level);
        return loudest;
    }
};

// Stands among the input sources just to be told of vibration. It reads nothing in, so the
// scripted input stays as it is, and it adds up the strengths whatever the hand.
struct Fingertips : InputSource {
    float felt = 0;

    void Read(Input&) override {}
    void Vibrate(Side, float strength, float, float) override { felt += strength; }
};

/// Of a row in the menu.
struct Place {
    // A sheet of -1 says that there is no such row now. Rows without `chosen`, such as buttons and
    // fields, count as 0.
    int sheet = -1, row = -1, chosen = 0;
    bool isSwitch = false;
};
// Builds the sheets anew on each call, because a choice can add or remove rows. The place
// therefore holds only until the next choice. It has to run inside a game, whose settings it
// reads.
Place PlaceOf(const std::string& title) {
    const std::vector<SettingsSheet> sheets = SettingsSheets();
    for (std::size_t sheet = 0; sheet < sheets.size(); ++sheet)
        for (std::size_t row = 0; row < sheets[sheet].settings.size(); ++row)
            if (const Setting& setting = sheets[sheet].settings[row]; setting.title == title)
                return {int(sheet), int(row), setting.chosen ? setting.chosen() : 0, setting.choices.empty()};
    return {};
}

/// Somebody in a match changes each setting by its control in the hand menu, and looks at what that does.
class SettingsInPlay : public testing::TestWithParam<Gear> {
protected:
    // The two choices stand in the order of their figures, not of their numbers: "Dim shots" has 1
    // before 0, since its figure is 1 while shots are not dim. A title may come twice, with
    // another pair of choices or another figure.
    struct Row {
        std::string title;
        /// Of these choices the first gives a smaller figure than the second.
        int less, more;
        // Runs after the menu is closed and Begin has set the player up. A yes or no becomes 1 or
        // 0. What it opens or holds down it has to close or let go again, as the next measurement
        // follows in the same match.
        std::function<float()> figure;
        /// What has to be chosen before, in rows that stand in this table too.
        std::vector<std::pair<std::string, int>> needs = {};
    };

    // `ann` refers to a player that `story` makes, so `story` must stay declared before it. With
    // false, Ann hosts a game that others can join.
    explicit SettingsInPlay(bool isAlone = true)
        : ann(isAlone ? story.Add("Ann", GetParam(), "Desert") : story.Host("Ann", GetParam())) {}

    // Gives every test the same quiet match: the director stands still, so no wave disturbs the
    // figures, and there are minerals enough to build. `home` is read last, once the player has
    // spawned and come to rest.
    void SetUp() override {
        ann.game.Do([&] {
            AppSettings& settings = *AppSettings::instance;
            settings.PrepareSoloMatch("Desert");
            settings.CompanionUnits.clear();
            settings.totalExpPoints = 20000;
            sounds->device = ears;
            input->sources.push_back(hands);
        });
        Play("until health > 0 \n wait 1.5");
        ann.game.Do([] {
            TheHub().StartGameBase();
            TheDirector().SetEnabled(false);
            TheDirector().StopRoutines();
            TheHub().purse.minerals = 100000;
        });
        home = ann.Ask([] { return RigTravel::Feet(Rig()); });
    }

    bool IsFlat() const { return GetParam() == Gear::Mouse; }
    void Play(const std::string& script) { EXPECT_TRUE(ann.Plays(script)); }
    float Ask(const std::function<float()>& figure) { return ann.Ask(figure); }

    /// Back at the start, looking north, with the gun of the right hip in the main hand.
    void Begin() {
        // Both figures of a row start from the same place, view and hands, so that the choice is
        // what makes them differ. What was heard and felt is emptied last, after the wait, so that
        // sounds of the menu or of drawing the gun do not count.
        ann.game.Do([&] {
            RigTravel::StandFacing(Rig(), home, Quaternion());
            Rig().SelectInventoryItem(SlotPositions::RightBottom);
        });
        Play(
            "headset: head 0,1.7,0 0,0,0 \n headset: hand left -0.25,-0.45,0.3 \n"
            "headset: hand right 0.25,-0.45,0.3 \n wait 0.3");
        ears->heard.clear();
        hands->felt = 0;
    }

    void OpenSettings() {
        Play(
            "mouse: tap Escape \n headset: hand left -0.2,-0.25,0.4 -10,0,0 \n headset: tap LeftMenu \n"
            "wait 0.3 \n press \"Settings tab\"");
    }
    // The same keys open and close the menu, so this must be called while it is open, or it would
    // open it.
    void CloseMenu() { Play("mouse: tap Escape \n headset: tap LeftMenu \n wait 0.3"); }

    // Needs the settings to be open. A negative Sheet() means that the tabs are showing. From
    // another sheet the way leads back to the tabs first, as they are pressed by their title.
    void OpenSheetOf(const std::string& title) {
        const int wanted = ann.Ask([&] { return PlaceOf(title).sheet; });
        const int open = ann.Ask([] { return FindFirst<ContextualUISettings>()->Sheet(); });
        if (open == wanted)
            return;
        if (open >= 0)
            Play("press \"Settings page/Back\"");
        Play("press \"Tabs/" + ann.Ask([&] { return SettingsSheets().at(wanted).title; }) + "\"");
    }
    /// By the controls of the open page. A choice may bring other rows, and so move this one.
    void Choose(const std::string& title, int choice) {
        // Asked afresh before each press and each comparison, since the last press may have moved
        // the row.
        const auto now = [&] { return ann.Ask([&] { return PlaceOf(title); }); };
        ASSERT_GE(now().sheet, 0) << "There is no row " << title;
        // Just the first value of a row is kept. When FigureWith chooses the same row again for
        // the second figure, the value from before the whole try stays.
        if (std::ranges::none_of(changed, [&](const auto& row) { return row.first == title; }))
            changed.emplace_back(title, now().chosen);
        OpenSheetOf(title);
        // Each press goes one step, so going from 2 to 10 takes eight presses to the right. The
        // limit of 12 ends the loop if a control does nothing, and the check below it then fails.
        // A longer scale would need a higher limit.
        for (int presses = 0; now().chosen != choice && presses < 12; ++presses) {
            // Rows are counted from 0 here and from 1 in the names of the controls: the third
            // setting of a sheet is "Row 3".
            const Place place = now();
            const std::string row = "press \"Settings page/Row " + std::to_string(place.row + 1);
            Play(place.isSwitch ? row + "/Switch\""
                                : row + "/Choice\" " + (place.chosen < choice ? "right" : "left"));
            OpenSheetOf(title);
        }
        EXPECT_EQ(now().chosen, choice) << title;
    }

    float FigureWith(const Row& row, int choice) {
        // The needs come before the row itself, since without them it may be missing or have no
        // effect. The menu is closed before the figure is taken, so that the keys and hands act on
        // the game again.
        OpenSettings();
        for (const auto& [title, needed] : row.needs)
            Choose(title, needed);
        Choose(row.title, choice);
        CloseMenu();
        Begin();
        return row.figure();
    }

    /// All is as before at the end.
    void Try(const Row& row) {
        SCOPED_TRACE(row.title);
        const float less = FigureWith(row, row.less), more = FigureWith(row, row.more);
        // The second figure must be more than a tenth greater, so that small differences between
        // two runs do not pass for an effect. The 0.001 keeps two zeros from passing. For example,
        // 0.2 needs more than 0.221, and 0 against 1 passes.
        EXPECT_GT(more, less * 1.1f + 0.001f);
        std::cout << std::left << std::setw(36) << row.title << std::setw(10) << less << more << "\n";
        OpenSettings();
        // Taken out of `changed` before the loop, because Choose adds to that list while it puts
        // things back. The order is backwards so that a need goes last: "Teleport by stick" is
        // restored while "Moving" is still 1, for without that its row could be gone.
        const auto before = std::exchange(changed, {});
        for (auto one = before.rbegin(); one != before.rend(); ++one)
            Choose(one->first, one->second);
        // Drops what the restoring itself noted, so that the next row records its own first
        // values.
        changed.clear();
        CloseMenu();
    }

    // The straight line between start and end, not the length of the way. Going there and back
    // would count as nothing.
    float Walked(const std::string& script) {
        const Vector3 from = ann.Ask([] { return RigTravel::Feet(Rig()); });
        Play(script);
        return Distance(ann.Ask([] { return RigTravel::Feet(Rig()); }), from);
    }
    // Compares the level headings before and after, so nodding does not count and a full circle
    // would come out as no turn. Keep the scripts to less than half a turn.
    float Turned(const std::string& script) {
        const auto heading = [] { return Rig().centerEyeAnchor->transform.Forward().Flat(); };
        const Vector3 from = ann.Ask(heading);
        Play(script);
        return Angle(ann.Ask(heading), from);
    }

    // A place as the scripts take it, with commas and without spaces, as a space ends the
    // argument.
    static std::string Point(Vector3 place) {
        return std::to_string(place.x) + "," + std::to_string(place.y) + "," + std::to_string(place.z);
    }

    std::vector<Row> Rows();
    std::vector<Row> RowsForBoth();
    std::vector<Row> RowsForMouse();
    std::vector<Row> RowsForHeadset();

    Story story;
    Story::Player& ann;
    std::shared_ptr<Listener> ears = std::make_shared<Listener>();
    std::shared_ptr<Fingertips> hands = std::make_shared<Fingertips>();
    Vector3 home;
    /// Rows with what they showed at first.
    std::vector<std::pair<std::string, int>> changed;
};

std::string NameOfGear(const testing::TestParamInfo<Gear>& test) {
    return test.param == Gear::Mouse ? "Mouse" : "Headset";
}
INSTANTIATE_TEST_SUITE_P(By, SettingsInPlay, testing::Values(Gear::Mouse, Gear::Headset), NameOfGear);

std::vector<SettingsInPlay::Row> SettingsInPlay::Rows() {
    std::vector<Row> rows = RowsForBoth();
    const std::vector<Row> others = IsFlat() ? RowsForMouse() : RowsForHeadset();
    rows.insert(rows.end(), others.begin(), others.end());
    return rows;
}

// The figures run long after this function has returned. They therefore capture the scripts and
// helpers by value, and a capture by reference would dangle.
std::vector<SettingsInPlay::Row> SettingsInPlay::RowsForBoth() {
    const std::string shoot = "tap " + std::string(IsFlat() ? "MouseLeft" : "RightTrigger") + " \n wait 0.05";
    const std::string handMenu = "mouse: tap E \n headset: tap RightLower \n wait 0.3";
    // Begin has just emptied the ears, so the music needs a moment to be heard again at the new
    // level.
    const auto music = [=, this] {
        Play("wait 0.3");
        return ears->Loudest("/music/");
    };
    const auto spectator = [] { return Ref<SpectatorCameraActor>(SpectatorCameraActor::instance); };
    return {
        {"Volume", 2, 10, music},
        {"Music", 2, 10, music},
        {"Effects", 2, 10,
         [=, this] {
             Play(shoot);
             return ears->Loudest("/guns/");
         }},
        {"Dim shots", 1, 0,
         [=, this] {
             // The wait in `shoot` is short because the tracer of the shot must still be there to
             // be looked at.
             Play(shoot);
             return Ask([] { return !FindFirst<Tracer>()->object.FindChild("Dim")->IsActive(); });
         }},
        {"Points for kills", 0, 1,
         [=, this] {
             // The bug stands six ahead and dies at once by Slay, so no aim is involved. The
             // figure is the number of texts that are up just after: none with the switch off.
             ann.game.Do([&] {
                 Slay(*network->Create("BugModel2AI", home + Vector3{0, 0, 6}, {}, OwnedBy::Room)
                           ->Get<ZelvorActor>());
             });
             return Ask([] { return FindAll<UI_CombatText>().size(); });
         }},
        {"Language", 0, 1,
         [=, this] {
             Play(handMenu);
             const float isSpanish = Ask([] { return Senses::Reads("Construir"); });
             Play(handMenu);
             return isSpanish;
         }},
        {"No menu animations", 0, 1,
         [=, this] {
             // Opens the menu and reads how solid it is within one call, before a frame can pass.
             // A menu that fades in is still faint then, while one without animation is solid
             // already.
             const float solid = Ask([] {
                 Rig().OpenContextualUI(true, true);
                 return Rig().contextualUI->GetBelow<Group>()->Alpha();
             });
             Play(handMenu);
             return solid;
         }},
        {"Multitool with the menu", 0, 1,
         [=, this] {
             Play(handMenu);
             const float holds = Ask([] { return Rig().HoldsMultitool(); });
             Play(handMenu);
             return holds;
         }},
        {"Usual order", 0, 2,
         [=, this] {
             // The droid is picked by a click, then the ground is clicked about 5.4 away from it,
             // from (1, 7) to (-4, 9). That is far enough for it to be still on its way 0.3
             // seconds later, if the click meant a march.
             const Ref<SceneObject> droid = ann.Ask(
                 [&] { return network->Create("CombatDroid", home + Vector3{1, 0, 7}, Quaternion()); });
             Play(
                 "wait 0.5 \n mouse: tap F \n wait 1.5 \n headset: hand left -0.2,-0.25,0.4 -10,0,0 \n"
                 "headset: tap RightLower \n wait 0.3 \n click CombatDroid \n wait 0.2 \n headset: click " +
                 Point(home + Vector3{-4, 0, 9}) + " \n mouse: click " + Point(home + Vector3{-4, 0, 9}) +
                 " MouseRight \n wait 0.3");
             const float marches = Ask([&] { return droid->Get<ControllableActor>()->ismoving; });
             // Otherwise the second choice would find two droids to click on.
             ann.game.Do([&] { network->Destroy(*droid); });
             Play("mouse: tap F \n headset: tap RightLower \n wait 0.5");
             return marches;
         }},
        {"Camera for onlookers", 0, 1,
         [=, this] { return Ask([&] { return spectator()->cameraComponent->IsOn(); }); }},
        {"Point of view",
         0,
         1,
         [=, this] {
             return Ask([&] {
                 return Distance(spectator()->cameraComponent->transform.Position(),
                                 Rig().centerEyeAnchor->transform.Position());
             });
         },
         {{"Camera for onlookers", 1}}}};
}

std::vector<SettingsInPlay::Row> SettingsInPlay::RowsForMouse() {
    return {{"Mouse speed", 0, 6,
             [=, this] {
                 // The same 100 sideways for both choices, so that the speed alone decides how far
                 // the view turns.
                 ann.scripted->body->MoveMouse({100, 0});
                 return Turned("wait 0.1");
             }},
            {"Headphones", 0, 1, [=, this] { return Ask([] { return sounds->hasHeadphones; }); }}};
}

std::vector<SettingsInPlay::Row> SettingsInPlay::RowsForHeadset() {
    const std::string shoot = "tap RightTrigger \n wait 0.05";
    const auto walk = [this](const std::string& seconds) {
        return Walked("stick left 0 1 \n wait " + seconds + "\n stick left 0 0");
    };
    const auto turn = [this](const std::string& hand) {
        return Turned("stick " + hand + " 1 0 \n wait 0.5 \n stick " + hand + " 0 0 \n wait 0.1");
    };
    // The strength or shape is read while the stick is still pushed, as walking is what brings the
    // rim up. Letting go and waiting gives it time to fade before the next measurement.
    const auto vignette = [this](const std::function<float(Vignette&)>& figure) {
        Play("stick left 0 1 \n wait 0.6");
        const float value = Ask([&] { return figure(*FindFirst<Vignette>()); });
        Play("stick left 0 0 \n wait 0.5");
        return value;
    };
    // Degrees from the middle of the view.
    const auto ring = [](Vignette& rim, std::size_t number) {
        // Takes the vertices as six rings of equal size, one after another, and looks at the first
        // vertex of the ring asked for. With 150 vertices, ring 1 starts at 25 and ring 3 at 75.
        // The angle between those two is the width of the soft edge.
        const Mesh& ball = rim.object.GetBelow<BuiltMesh>()->Edit();
        return Angle(ball.positions.at(ball.positions.size() / 6 * number), Vector3::Forward);
    };
    // Gives two figures of one flight: x is the height above the start and y the strength of the
    // vignette, both read in the air. It then waits for the landing, so that the next measurement
    // does not begin in flight.
    const auto flies = [this] {
        Play("hand right 0.1,-0.3,0.3 -75,0,0 \n tap RightUpper 0.8 \n wait 0.3");
        const float height = Ask([&] { return RigTravel::Feet(Rig()).y - home.y; });
        const float narrowed = Ask([] { return FindFirst<Vignette>()->Strength(); });
        EXPECT_TRUE(ann.Sees([] { return !Rig().isJumping; }, 8));
        return Vector2{height, narrowed};
    };
    const std::string aimArc = "hand right 0.2,-0.4,0.3 10,0,0";
    const std::vector<std::pair<std::string, int>> teleports{{"Moving", 1}};
    const auto takes = [this](const std::string& key) {
        // The gun is dropped and given 1.5 seconds to come back to the hip before the hand reaches
        // for it. The row "Quick gun return" counts on 0.5 seconds being too short without that
        // setting.
        ann.game.Do([] { Rig().MainHand()->Drop(); });
        Play("wait 1.5 \n reach \"Right bottom\" right \n tap " + key + " \n wait 0.2");
        return Ask([] { return bool(Rig().MainHand()->heldItem); });
    };
    // The second tap comes only if the player is still a giant. With the setting off the first tap
    // did not raise the view, and another would not be a way back.
    const auto above = [this](const std::function<float()>& figure) {
        Play("tap LeftUpper \n wait 0.5");
        const float value = figure();
        if (Ask([] { return Rig().IsGiant(); }))
            Play("tap LeftUpper \n wait 0.5");
        return value;
    };
    return {
        {"Always show the HUD", 0, 1,
         [=, this] { return Ask([] { return Rig().HUD->permanentHud->IsActive(); }); }},
        {"Selector on the right", 0, 1,
         [=, this] {
             Play("tap RightLower \n wait 0.3");
             const float isOpen = Ask([] { return Rig().weaponSelector->IsOpen(); });
             Play("tap RightLower \n wait 0.3");
             return isOpen;
         }},
        {"Raised palm swaps gun and multitool", 0, 1,
         [=, this] {
             Play("hand left -0.1,-0.2,0.4 0,0,0 \n hand left -0.1,-0.2,0.4 -90,90,0 \n wait 0.5");
             return Ask([] { return Rig().HoldsMultitool(); });
         }},
        {"Stick turns buildings", 0, 1,
         [=, this] {
             Play(
                 "hand left -0.2,-0.25,0.4 -10,0,0 \n tap RightLower \n wait 0.3 \n press \"Turret card\" \n"
                 "aim " +
                 Point(home + Vector3{0, 0, 6}) + "\n wait 0.2");
             // Follows the building that is being placed, not the player, since the same stick
             // turns the player otherwise.
             const auto way = [] { return FindFirst<Materializer>()->transform.Forward(); };
             const Vector3 before = ann.Ask(way);
             Play("stick right 1 0 \n wait 0.5 \n stick right 0 0");
             const float turned = Angle(ann.Ask(way), before);
             Play("tap RightLower \n wait 0.3");
             return turned;
         }},
        {"Map button looks from above", 0, 1,
         [=, this] { return above([this] { return Ask([] { return Rig().IsGiant(); }); }); }},
        {"Speed from above",
         0,
         3,
         [=] { return above([=] { return walk("0.5"); }); },
         {{"Map button looks from above", 1}}},
        {"Moving", 0, 1, [=, this] { return Walked(aimArc + "\n tap RightUpper 0.3 \n wait 0.3"); }},
        // Before a dash has got anywhere.
        {"Teleport", 1, 0, [=, this] { return Walked(aimArc + "\n tap RightUpper 0.3"); }, teleports},
        {"Teleport by stick", 0, 1,
         [=, this] {
             return Walked(aimArc + "\n stick right 0 1 \n wait 0.3 \n stick right 0 0 \n wait 0.3");
         },
         teleports},
        {"Always run", 0, 1, [=] { return walk("1"); }},
        {"Walk where the hand points", 0, 1,
         [=, this] {
             // The hand points to the right while the player looks north. Walking by the view
             // leads along z and leaves x alone, walking by the hand leads along x. The distance
             // walked would be alike in both cases, so the figure is the way along x.
             const float from = Ask([] { return RigTravel::Feet(Rig()).x; });
             Play("hand left -0.25,-0.45,0.3 0,90,0");
             walk("1");
             return Ask([] { return RigTravel::Feet(Rig()).x; }) - from;
         }},
        {"Turning", 2, 0, [=] { return turn("right"); }},
        {"Turning", 0, 1, [=] { return turn("right"); }},
        {"Turning speed", 0, 4, [=] { return turn("right"); }, {{"Turning", 1}}},
        {"Jet pack", 2, 0, [=] { return flies().x; }},
        {"Jet pack", 0, 1, [=] { return flies().y; }},
        {"Vignette", 0, 1, [=] { return vignette([](Vignette& rim) { return rim.Strength(); }); }},
        {"Vignette size",
         10,
         2,
         [=] { return vignette([=](Vignette& rim) { return ring(rim, 1); }); },
         {{"Vignette", 1}}},
        {"Vignette softness",
         0,
         10,
         [=] { return vignette([=](Vignette& rim) { return ring(rim, 3) - ring(rim, 1); }); },
         {{"Vignette", 1}}},
        {"Main hand", 0, 1, [=, this] { return Ask([] { return bool(Rig().LeftHand->heldItem); }); }},
        {"Left hand turns", 0, 1, [=] { return turn("left"); }, {{"Main hand", 1}}},
        {"Seated", 0, 1,
         [=, this] {
             // Seated, the slot at the hip has to sit higher above the feet, so its height is
             // measured from them and not from the world.
             return Ask([] {
                 return Rig()
                            .inventoryController->GetSlot(SlotPositions::LeftBottom)
                            ->transform.Position()
                            .y -
                        RigTravel::Feet(Rig()).y;
             });
         }},
        {"Vibration", 0, 1,
         [=, this] {
             Play(shoot);
             return hands->felt;
         }},
        {"Soft start", 1, 0, [=] { return walk("0.3"); }},
        {"Grip", 1, 0, [=] { return takes("RightGrip"); }},
        {"Grip", 0, 2,
         [=, this] {
             // Begin has put the gun in the hand, so this asks whether a tap of the grip lets it
             // go. With the row before, it tells the three choices apart: with 0 a tap takes and
             // also drops, with 1 a tap does not take, with 2 a tap does not drop.
             Play("tap RightGrip \n wait 0.2");
             return Ask([] { return bool(Rig().MainHand()->heldItem); });
         }},
        {"Trigger grabs", 0, 1, [=] { return takes("RightTrigger"); }},
        {"Reload", 0, 1,
         [=, this] {
             return Ask([] { return Rig().MainHand()->heldItem->object.Get<VRGunHandler>()->damage; });
         }},
        {"Quick gun return", 0, 1,
         [=, this] {
             // Looks into the slot half a second after the drop: with the setting the gun is back
             // by then, without it the slot is still empty.
             ann.game.Do([] { Rig().MainHand()->Drop(); });
             Play("wait 0.5");
             return Ask(
                 [] { return bool(Rig().inventoryController->TryGetItem(SlotPositions::RightBottom)); });
         }},
        {"Guns on the body", 0, 1,
         [=, this] {
             return Ask([] {
                 return Rig().inventoryController->TryGetItem(SlotPositions::LeftBottom)->object.IsActive();
             });
         }},
        {"Sharpness", 0, 3, [=, this] { return Ask([] { return input->headset.resolutionScale; }); }},
        {"Fly-by camera", 0, 1,
         [=, this] {
             Play("tap F \n wait 0.3");
             const float isAway = Ask([] { return FindFirst<CameraFlyByController>()->FlyByActive; });
             Play("tap F \n wait 0.3");
             return isAway;
         }},
        {"HUD for onlookers",
         0,
         1,
         [=, this] { return Ask([] { return SpectatorCameraActor::instance->hud->IsActive(); }); },
         {{"Camera for onlookers", 1}}}};
}

// Applies to headsets, so with the mouse it ends at once. The head is put at 1.4: after
// forgetting, the eyes must be at that true height above the rig, and after measuring, the same
// head must come out at 1.7.
TEST_P(SettingsInPlay, ASizeIsForgottenAndMeasuredAnew) {
    if (IsFlat())
        return;
    const auto height = [this] {
        return Ask(
            [] { return Rig().centerEyeAnchor->transform.Position().y - Rig().transform.Position().y; });
    };
    const auto press = [this](const std::string& title) {
        OpenSettings();
        OpenSheetOf(title);
        const int row = ann.Ask([&] { return PlaceOf(title).row; });
        Play("press \"Settings page/Row " + std::to_string(row + 1) + "/Button\" \n wait 3");
        // A button may have closed the menu itself, and CloseMenu would then open it again.
        if (Ask([] { return Rig().contextualUIOpen; }))
            CloseMenu();
    };
    Play("head 0,1.4,0 \n wait 0.5");
    press("Forget my size");
    EXPECT_NEAR(height(), 1.4f, 0.01f);
    press("Measure my height");
    EXPECT_NEAR(height(), 1.7f, 0.02f);
}

TEST_P(SettingsInPlay, CheatsDoWhatTheySayAtOnce) {
    // Without this the rows of the cheats are not among the sheets, and Choose would not find
    // them.
    ann.game.Do([] { AppSettings::instance->GodMode = true; });
    for (const Row& row : std::vector<Row>{
             {"Invincible", 0, 1,
              [this] {
                  return Ask([] {
                      ZelvorCharacter& self = *ZelvorCharacter::Local();
                      // The share left after the blow is the figure: full when invincible, less
                      // otherwise. Health is filled up again afterwards, so that the second blow
                      // meets the same player and does not kill.
                      self.TakeDamage(90, DamageType::KillVolume, 0, self.object, self.object);
                      const float share = self.HealthShare();
                      self.CurrentHealth = self.StartingHealth;
                      return share;
                  });
              }},
             {"Unlimited minerals", 0, 1, [this] {
                  // With an empty purse the card can start a building only if minerals are
                  // unlimited, and the figure is whether one is in hand.
                  ann.game.Do([] { TheHub().purse.minerals = 0; });
                  Play(
                      "mouse: tap E \n headset: hand left -0.2,-0.25,0.4 -10,0,0 \n"
                      "headset: tap RightLower \n wait 0.3 \n press \"Turret card\" \n wait 0.2");
                  const float mayBuild = Ask([] { return bool(FindFirst<Materializer>()); });
                  Play("mouse: tap E \n headset: tap RightLower \n wait 0.3");
                  // The first tap may have ended the placing and left the menu open, or closed it,
                  // so a second one depends on what is open now.
                  if (Ask([] { return Rig().contextualUIOpen; }))
                      Play("mouse: tap E \n headset: tap RightLower \n wait 0.3");
                  return mayBuild;
              }}})
        Try(row);

    OpenSettings();
    Choose("One enemy a wave", 1);
    CloseMenu();
    ann.game.Do([] {
        // SetUp had stopped the director, so it is switched on again here with a wave of five
        // runners and no delay. Once the first is there, two more seconds give the others time to
        // appear, and still one must be alive.
        TheDirector().waves = {WaveOfRunners(5, 0.1f)};
        TheDirector().gameStartCoolDown = 0;
        TheDirector().SetEnabled(true);
        TheHub().StartGameBase();
    });
    EXPECT_TRUE(ann.Sees([] { return !TheDirector().aliveEnemies.empty(); }));
    Play("wait 2");
    EXPECT_EQ(Ask([] { return TheDirector().aliveEnemies.size(); }), 1);
}

/// Rows about others. Ann and Bob stand before each other, on two sides, and both hum.
class SettingsTogether : public SettingsInPlay {
protected:
    SettingsTogether() : SettingsInPlay(false) {}

    // Replaces the SetUp of the base instead of adding to it: there is no solo match here, and
    // nobody listens for vibration. It must set `home` itself, since Begin uses it.
    void SetUp() override {
        for (Story::Player* player : {&ann, &bob})
            player->game.Do([&] {
                AppSettings::instance->SetGameConfig("TeamDeathMatch");
                // A steady tone instead of a real microphone, so that there is something to hear
                // whenever a voice is let through.
                voiceChat->openMicrophone = [] { return ToneMicrophone(); };
                sounds->device = player == &ann ? ears : earsOfBob;
            });
        ann.game.Do([] {
            // Player 1 gets team 0 and player 2 gets team 1. They have to be on different sides,
            // or talking to the team only would change nothing for Bob.
            for (const auto& [number, player] : network->Room().Players())
                PlayerKeys::Team.Write(player, number - 1);
        });
        home = ann.Ask([] { return RigTravel::Feet(Rig()); });
        bob.game.Do([&] { Rig().MovePlayerToPosition(home + Vector3{0, 0, 4}); });
        Play("wait 2");
    }
    // The first wait lets the script take effect and older sound die away. Bob's ears are emptied
    // after it, as Begin empties only Ann's, and the next half second is what counts.
    float HeardByBob(const std::string& script = "") {
        Play(script + "\n wait 0.5");
        earsOfBob->heard.clear();
        Play("wait 0.5");
        return earsOfBob->Loudest("/voice/");
    }

    // Made after the base class, so Ann is already hosting when Bob joins her.
    Story::Player& bob = story.Join("Bob", "Ann");
    std::shared_ptr<Listener> earsOfBob = std::make_shared<Listener>();
};

INSTANTIATE_TEST_SUITE_P(By, SettingsTogether, testing::Values(Gear::Mouse, Gear::Headset), NameOfGear);

TEST_P(SettingsInPlay, EachRowDoesWhatItSays) {
    std::set<std::string> tried;
    for (const Row& row : Rows()) {
        Try(row);
        tried.insert(row.title);
    }
    // Those are tried below, or need a renderer or the web service.
    tried.insert({"Others may ask me", "Microphone", "Mute other players", "Talk to the team only", "Name",
                  "Names of players", "Quality", "Smooth edges", "Measure my height", "Forget my size"});
    // Guards against settings without a test: one that is added to the sheets fails here until it
    // has a row above or a name in the list. Names that do not occur on this gear do no harm.
    ann.game.Do([&] {
        for (const SettingsSheet& sheet : SettingsSheets())
            for (const Setting& setting : sheet.settings)
                EXPECT_TRUE(tried.contains(setting.title)) << setting.title << " was not tried";
    });
}

TEST_P(SettingsTogether, EachRowDoesWhatItSays) {
    const std::string hold = IsFlat() ? "hold Z" : "hand left 0,0.05,0.2 \n hold LeftTrigger";
    const std::string letGo = IsFlat() ? "release Z" : "release LeftTrigger";
    const auto heardByBob = [this] { return HeardByBob(); };
    // Lets go again after listening, since a key still held would spoil the next figure.
    const auto heardWhileAsking = [=, this] {
        const float level = HeardByBob(hold);
        Play(letGo);
        return level;
    };
    // The three rows for the microphone tell its choices apart: 0 is silent, 1 is heard all the
    // time, and 2 is heard while the key is held but not without it.
    for (const Row& row : std::vector<Row>{{"Microphone", 0, 1, heardByBob},
                                           {"Microphone", 2, 1, heardByBob},
                                           {"Microphone", 0, 2, heardWhileAsking},
                                           {"Talk to the team only", 1, 0, heardByBob, {{"Microphone", 1}}},
                                           {"Mute other players", 1, 0,
                                            [this] {
                                                Play("wait 0.5");
                                                return ears->Loudest("/voice/");
                                            }},
                                           {"Names of players",
                                            0,
                                            1,
                                            [this] {
                                                return Ask([] {
                                                    return std::ranges::any_of(
                                                        FindAll<VisualStatus>(),
                                                        [](const auto& status) { return status->ShowingUI; });
                                                });
                                            },
                                            {{"Camera for onlookers", 1}}}})
        Try(row);

    OpenSettings();
    const int row = ann.Ask([] { return PlaceOf("Name").row; });
    OpenSheetOf("Name");
    // Typing adds to the name that stands in the field, so "Ann" and " Bee" give "Ann Bee". It is
    // read in Bob's game, which shows that the change has reached the others.
    Play("press \"Settings page/Row " + std::to_string(row + 1) +
         "/Field\" \n type \" Bee\" \n mouse: tap Enter \n headset: press enter \n wait 1");
    EXPECT_EQ(bob.Ask([] { return network->Room().FindPlayer(1)->nick; }), "Ann Bee");
}

TEST(SettingsInTheHangar, HaveTheDifficultyOfTheNextGame) {
    Story story;
    Story::Player& ann = story.Add("Ann");
    ASSERT_TRUE(ann.Plays("press \"Custom game\" \n press Places/Settings"));
    // The row is counted within its own sheet, and the test then opens the tab "Player" by name.
    // If the difficulty moves to another sheet, that tab has to change too.
    const Place place = ann.Ask([] { return PlaceOf("Difficulty"); });
    ASSERT_TRUE(ann.Plays("press Tabs/Player"));
    // One step to the left must lead to Easy, so this relies on the difficulty starting one above
    // it. The choice is looked for twice: on the page of the custom game, and in the settings once
    // the match is running.
    ASSERT_TRUE(
        ann.Plays("press \"Sheets/Row " + std::to_string(place.row + 1) +
                  "/Choice\" left \n press \"Custom game\" \n expect shown Easy \n press Right/Play \n"
                  "until scene is Desert \n until health > 0"));
    EXPECT_EQ(ann.Ask([] { return AppSettings::instance->difficulty; }), AppSettings::Difficulty::Easy);
}

}  // namespace
