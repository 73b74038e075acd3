/*
 * Plays scripts of mouse, key and hand gestures in the map editor and checks where things end up,
 * how large they are, and what they are grouped with. A test puts things on a flat map through
 * `maker`, plays steps with `Does`, and reads the outcome through `Ask`, `Place`, `Size` or
 * `Chosen`. Scripts aim at points of the room while expectations are in coordinates of the land,
 * so `InRoom` turns the one into the other. Scripts wait after a gesture before a result is read,
 * and later steps of a test often build on the history, selection or mode that earlier ones left.
 */
#include <cmath>
#include <map>

#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/panels/Canvas.h"
#include "engine/panels/Keyboard.h"
#include "engine/panels/Press.h"
#include "engine/panels/TextField.h"
#include "engine/text/NumberText.h"
#include "game/command_ui/multitool/Pointing.h"
#include "game/editor/MapTable.h"
#include "game/editor/TestMaker.h"
#include "game/editor/draft/Deeds.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/pages/EditorKeyHints.h"
#include "game/editor/pages/Refusal.h"
#include "game/editor/sharing/ValidationEditorUI.h"
#include "game/editor/things/DeletedThings.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/Foothold.h"
#include "game/editor/things/PlatformSizeController.h"
#include "game/editor/things/PointedPlace.h"
#include "game/editor/things/TableMouse.h"
#include "game/editor/things/WayBeside.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/interaction/VRInteractableItem.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/player/flat/FPSController.h"
#include "game/scripted/Senses.h"
#include "game/testing/Overflow.h"

namespace {

/// Puts things into a flat land, and asks where they are.
class ThingsOfEditor : public testing::TestWithParam<Story::Gear> {
protected:
    // `GetParam()` is valid only inside a `TEST_P`. As a default argument it is evaluated only
    // when no gear is passed, which is why the fixtures for `TEST_F` below hand over a fixed gear.
    explicit ThingsOfEditor(Story::Gear gear = GetParam()) : maker(gear) { maker.OpensFlatMap(); }

    // Selects directly, without a click, so that a test doesn't depend on the thing being in view
    // or free of others in front of it. The wait gives the panel time to show the card of the new
    // selection before a script presses its buttons.
    void Selects(const std::string& name) {
        maker.ann.game.Do([&] { EditorSelection::instance->Select(FindByName(name)->Get<EditorActor>()); });
        maker.Does("wait 0.3");
    }
    // Joins the things without a gesture. The names are looked up within the game of the player,
    // and each has to be there already, because the result of the search is used at once.
    void Groups(const std::vector<std::string>& names) {
        maker.ann.game.Do([&] {
            ThingGroup::Things things;
            for (const std::string& name : names)
                things.push_back(FindByName(name)->Get<EditorActor>());
            ThingGroup::Join(things);
        });
        maker.Does("wait 0.3");
    }
    /// Two rooms below two roofs, as one group whose floors are so high. Returns its pieces.
    std::vector<std::string> FindsHouse(const std::string& name, Vector3 place) {
        // `beside` is counted from the middle of the house and `turned` is the angle around the
        // upright axis. The two floors lie at x -2 and 2, so with tiles of 4 the house reaches
        // from -4 to 4, which is where the side walls stand.
        struct Piece {
            const char *name, *kind;
            Vector3 beside;
            float turned = 0;
        };
        // Collects the full names, such as "house left wall", in the order of the list below.
        // `Groups` needs them all at once at the end, and callers use the returned list to compare
        // places before and after.
        std::vector<std::string> names;
        for (const Piece& piece :
             {Piece{"floor", "floor", {-2, 0, 0}}, Piece{"other floor", "floor", {2, 0, 0}},
              Piece{"left wall", "wall", {-4, 0, 0}, -90}, Piece{"right wall", "wall", {4, 0, 0}, 90},
              Piece{"wall", "wall", {-2, 0, 2}}, Piece{"other wall", "wall", {2, 0, 2}},
              Piece{"door", "door", {-2, 0, -2}, 180}, Piece{"window", "window", {2, 0, -2}, 180},
              Piece{"roof", "roof", {-2, 4, 0}}, Piece{"other roof", "roof", {2, 4, 0}, 90}}) {
            names.push_back(name + " " + piece.name);
            maker.ann.game.Do([&] {
                // A copy of the catalogue's entry is changed and then placed, so the entry itself
                // stays as it is for the next piece of that kind. The UID that is set here is the
                // name by which the tests find the piece again.
                MapThing thing = Catalogue::instance->Find(std::string("Station ") + piece.kind)->thing;
                thing.actor.UID = names.back();
                thing.actor.Position = place + piece.beside;
                thing.actor.Rotation = {0, piece.turned, 0};
                WorldEditor::instance->Place(thing);
            });
        }
        maker.Does("wait 0.3");
        Groups(names);
        return names;
    }
    /// Which the map needs.
    static Ref<EditorActor> LastGate() {
        // Takes the first thing whose list is `Targets`. The result is used without a check, so
        // the map that the test has opened must contain one. It is called within `Do` or `Ask`,
        // since it searches the game of the player.
        const std::vector<Ref<EditorActor>> things = FindAll<EditorActor>();
        return *std::ranges::find(things, MapThing::List::Targets,
                                  [](const Ref<EditorActor>& one) { return one->Thing().list; });
    }
    // Makes a group of one thing that can be deleted and one that stays when its group is deleted,
    // then selects it by the gate. Unlike `Groups` it doesn't wait, so the scripts that follow
    // begin with a wait of their own.
    void SelectsGroupWithGate(const std::string& name) {
        maker.ann.game.Do([&] {
            ThingGroup::Join({LastGate(), FindByName(name)->Get<EditorActor>()});
            EditorSelection::instance->Select(LastGate());
        });
    }
    // Turns a place on the land into the "x,y,z" of the room that script steps such as `aim` and
    // `drag` take. It reads the table of the running game, so it is called from within `Ask`, and
    // the result holds only while the table stays as it is.
    static std::string InRoom(Vector3 place) {
        const Vector3 point = WorldEditor::instance->table->transform.PointToWorld(place);
        return std::to_string(point.x) + "," + std::to_string(point.y) + "," + std::to_string(point.z);
    }
    // The recorded position, in coordinates of the land, as the map would keep it. It isn't the
    // place in the room, so it can be compared with the numbers that were given to `Finds`.
    Vector3 Place(const std::string& name) { return maker.Actor(name).Position; }
    // Reads one axis only, which is enough for things that grow evenly. Tests with zones compare
    // the whole scale instead.
    float Size(const std::string& name) { return maker.Actor(name).Scale.x; }
    // The name of the last thing selected. After a copy was made this is the copy, which has a new
    // name, so tests use it to find what they have just made. Something must be selected.
    std::string Chosen() {
        return maker.ann.Ask([] { return EditorSelection::instance->Last()->object.Name(); });
    }

    // GoogleTest builds a new fixture for each test, so each one gets its own maker with a fresh
    // flat map, and nothing that one test places is there in another.
    MapMaker maker;
};

class ThingsByMouse : public ThingsOfEditor {
protected:
    // Passes the gear itself, so that `GetParam()` isn't evaluated in tests that have no
    // parameter.
    ThingsByMouse() : ThingsOfEditor(Story::Gear::Mouse) {}
};

class PiecesByMouse : public ThingsByMouse {
protected:
    // The tap of F changes to the view from above, and the two seconds let the camera arrive.
    // `Drags` works out its points from where the eye is, so a camera that is still moving would
    // make them wrong.
    PiecesByMouse() { maker.Does("tap F \n wait 2"); }

    /// So far along the ground.
    void Drags(const std::string& name, Vector3 way) {
        // The foot may be above the ground, for example at 0.42 on a floor. The pointer that sees
        // it there sees the ground at a point further behind, and it is from that point that the
        // way has to be counted.
        const Vector3 foot = Place(name);
        maker.Does(maker.ann.Ask([&] {
            const MapTable& table = *WorldEditor::instance->table;
            const Vector3 eye = Pointing::View()->transform.Position();
            // Follows the line from the eye through the foot until it meets the ground. Dragging
            // from the foot to this point plus `way` carries the thing by `way` itself. Adding
            // `way` to the raised foot and dropping it to the ground would give a different
            // distance for each height.
            const Vector3 behind =
                *table.GroundAlong(eye, (table.transform.PointToWorld(foot) - eye).Normalized());
            return "drag " + InRoom(foot) + " " + InRoom(*table.GroundAt(behind + way));
        }) + " \n wait 0.3");
    }
    /// Walls, a stone, and floors by any other name.
    void FindsBuilding(const std::map<std::string, Vector3>& places) {
        // The kind follows from the name: "other wall" becomes a wall and "stone" a stone, while
        // "ceiling", "balcony" or "roof" become floors. A new name that ends in "wall" is
        // therefore a wall whatever the test means by it.
        for (const auto& [name, place] : places)
            maker.Finds(name,
                        name.ends_with("wall") ? "Station wall"
                        : name == "stone"      ? "Stone 1"
                                               : "Station floor",
                        place);
    }
    // Deletes by the key, as a player does, so the deletion enters the history and can be taken
    // back by Ctrl+Z. The count at the end makes the test fail here rather than later, when places
    // are compared.
    void Deletes(const std::string& name) {
        Selects(name);
        maker.Does("tap Delete \n wait 0.3 \n expect count \"" + name + "\" is 0");
    }
};

class ThingsByHand : public ThingsOfEditor {
protected:
    // Walks up to the table first, because hands have to reach the things there. That is also why
    // most things in these tests lie near z -75, on the side close to the player.
    ThingsByHand() : ThingsOfEditor(Story::Gear::Headset) { maker.Does("walk 0.3,0,1.2 0.3"); }
};

TEST_F(ThingsByMouse, AreTakenOnlyFromRightUnderTheCrosshair) {
    maker.Finds("rock", "Stone 1", {12, 0, -72});
    maker.Does("walk 0.3,0,1.2 0.3");
    // The position in the room, not the one on the land, since `aim` takes points of the room.
    const Vector3 rock = maker.ann.Ask([] { return FindByName("rock")->transform.Position(); });
    // Aims so far to the side of the rock, clicks, presses G, and tells whether the rock is then
    // carried.
    const auto isTaken = [&](float beside) {
        maker.Does("aim " + std::to_string(rock.x + beside) + "," + std::to_string(rock.y) + "," +
                   std::to_string(rock.z) + " \n wait 0.3 \n tap MouseLeft \n wait 0.2 \n tap G \n wait 0.3");
        return maker.ann.Ask([] { return FindByName("rock")->Get<EditorActor>()->IsCarried(); });
    };
    // The miss has to come first. A hit leaves the rock in the hand, and `IsCarried` would then be
    // true for the second try whatever it aimed at.
    EXPECT_FALSE(isTaken(0.1f));
    EXPECT_TRUE(isTaken(0));
}

TEST_F(ThingsByMouse, MoveGrowAndReturnWithTheirGroup) {
    const Vector3 first{0, 0, -40}, second{6, 0, -40};
    maker.Finds("first", "Stone 1", first);
    maker.Finds("second", "Agave", second);
    Groups({"first", "second"});
    Selects("first");
    // One press of Larger multiplies by 1.25. The group grows around the first thing, which stands
    // at x 0, so the second one grows to 1.25 and also moves from x 6 to 6 * 1.25 = 7.5.
    maker.Does("tap F \n wait 2 \n press Size/Larger \n wait 0.3");
    EXPECT_NEAR(Size("second"), 1.25f, 0.001f);
    EXPECT_NEAR(Place("second").x, 7.5f, 0.01f);
    // "3x" can't be read as a number, so the sizes stay at 1.25 rather than becoming 3.
    maker.Does("press Size/Value \n wait 0.3 \n type 3x \n tap Enter \n wait 0.3");
    EXPECT_NEAR(Size("first"), 1.25f, 0.001f) << "no number changes nothing";
    // Larger makes it 1.5625 before the typed value replaces that by 2, so a typed size is
    // absolute and not a factor. The comma counts as a decimal point, and the second thing comes
    // to 6 * 2 = 12.
    maker.Does("press Size/Larger \n press Size/Value \n wait 0.3 \n type 2,0 \n tap Enter \n wait 0.3");
    EXPECT_NEAR(Size("first"), 2, 0.001f);
    EXPECT_NEAR(Place("second").x, 12, 0.01f);
    maker.Does("press \"Actions/Own size\" \n wait 0.3");
    EXPECT_NEAR(Place("second").x, 6, 0.01f);

    // By keys and by its card it is one history.
    maker.Does("drag first 0.4,0.8,3.2 \n wait 0.3");
    // By now the history holds, from the oldest, the steps of size, the return to the own size,
    // and the drag. Ctrl+Z takes back the drag, and the Undo button then takes back the own size,
    // so the first thing is at 2 again. Two redos bring both forward again.
    const Vector3 moved = Place("second");
    EXPECT_GT(Distance(moved, second), 5);
    maker.Does("hold LeftControl \n tap Z \n release LeftControl \n wait 0.3");
    EXPECT_LT(Distance(Place("first"), first), 0.01f);
    EXPECT_LT(Distance(Place("second"), second), 0.01f);
    maker.Does("press Actions/Undo \n wait 0.3");
    EXPECT_NEAR(Size("first"), 2, 0.001f);
    EXPECT_LT(Distance(Place("first"), first), 0.01f);
    maker.Does("hold LeftControl \n tap Y \n wait 0.2 \n tap Y \n release LeftControl \n wait 0.3");
    EXPECT_LT(Distance(Place("second"), moved), 0.01f);

    // A copy lies beside them, and is what one goes on with.
    const Vector3 before = Place("first");
    // Counts everything in the map, also what the flat map has from the start, so only differences
    // are compared with it.
    const auto count = [&] { return maker.ann.Ask([] { return FindAll<EditorActor>().size(); }); };
    const std::size_t things = count();
    maker.Does("press Actions/Clone \n wait 0.3");
    const float away = Distance(Place(Chosen()), before);
    EXPECT_GT(away, 1);
    EXPECT_LT(away, 10.1f);
    // The whole group of two is copied. As the copy is selected as a group too, a single Delete
    // removes both of its things and the count is back where it was.
    EXPECT_EQ(count(), things + 2);
    maker.Does("tap Delete \n wait 0.3");
    EXPECT_EQ(count(), things);
}

TEST_F(ThingsByMouse, StayWhereTheyWereChosenAlsoWhenTheirGroupIsTurned) {
    const std::vector<std::string> names{"first", "second", "third", "fourth"};
    for (std::size_t i = 0; i < names.size(); ++i) {
        maker.Finds(names[i], "Stone 1", {float(i) * 6, 0, -40});
        maker.ann.game.Do([&] {
            EditorActor& stone = *FindByName(names[i])->Get<EditorActor>();
            MapThing turned = stone.Thing();
            // Turns of 0, 37, 74 and 111 degrees, so that no two stones have the same axes.
            // Scaling and back would leave small errors of place if it were worked out along the
            // axes of one of them.
            turned.actor.Rotation = {0, float(i) * 37, 0};
            stone.Change(turned);
        });
    }
    Groups(names);
    Selects("first");
    maker.Does("tap F \n wait 2");
    // The places aren't set anew between the sizes. An error that each round leaves would add up
    // over the three of them and pass 0.05.
    for (const char* size : {"0.7", "1.3", "0.45"}) {
        maker.Does(std::string("press Size/Value \n wait 0.3 \n type ") + size +
                   " \n tap Enter \n wait 0.3 \n press \"Actions/Own size\" \n wait 0.3");
        for (std::size_t i = 0; i < names.size(); ++i)
            EXPECT_LT(Distance(Place(names[i]), {float(i) * 6, 0, -40}), 0.05f) << names[i] << " " << size;
    }
}

TEST_F(ThingsByMouse, TurnWhereTheyStandUnderAStillMouse) {
    const Vector3 place{5, 0, -60};
    maker.Finds("wall", "Ancient wall", place);
    // The wheel is turned while the button holds the wall and the mouse rests. One notch turns by
    // 15 degrees, and the wall must not slide, though holding it is also how a drag begins.
    maker.Does("tap F \n wait 2 \n aim wall \n hold MouseLeft \n wait 0.2 \n wheel 1 \n wait 0.4");
    const auto turn = [&] { return maker.Actor("wall").Rotation.y; };
    maker.Does("release MouseLeft \n wait 0.4");
    EXPECT_NEAR(turn(), 15, 0.1f);
    EXPECT_LT(Distance(Place("wall"), place), 0.1f);
}

TEST_F(ThingsByMouse, ComeBackInTheirGroupAfterTheyWereDeleted) {
    const Vector3 first{0, 0, -40}, second{6, 0, -40};
    maker.Finds("first", "Stone 1", first);
    maker.Finds("second", "Agave", second);
    maker.Finds("alone", "Stone 1", {-12, 0, -40});
    Groups({"first", "second"});
    Selects("first");
    // Y alone deletes, while Ctrl+Y elsewhere in these tests is redo. One press removes the whole
    // group, so it is enough to count its second thing.
    maker.Does("tap F \n wait 2 \n tap Y \n wait 0.3 \n expect count second is 0");
    // Not by who begins to type a name that others will read.
    maker.Does(MapMaker::OpensMenu + "press Map \n wait 0.3");
    // With this panel open somebody is typing, so the same key must not delete the selected stone.
    // After it is closed the key works again, which shows that the stone could have been deleted.
    maker.ann.game.Do([] { ValidationEditorUI::instance->Open(1); });
    Selects("alone");
    maker.Does("tap Y \n wait 0.3 \n expect count alone is 1");
    maker.ann.game.Do([] { ValidationEditorUI::instance->Close(); });
    maker.Does("tap Y \n wait 0.3 \n expect count alone is 0");
    // Each press brings back what went before the last.
    maker.Does(
        "hold LeftControl \n tap Z \n wait 0.3 \n expect count alone is 1 \n expect count second is 0");
    // Ctrl is still held from the step before. The group was deleted before "alone", so it is the
    // second to come back, and its two things must be joined again and not just present.
    maker.Does("tap Z \n release LeftControl \n wait 0.3");
    EXPECT_LT(Distance(Place("first"), first), 0.01f);
    EXPECT_LT(Distance(Place("second"), second), 0.01f);
    EXPECT_EQ(maker.ann.Ask([] { return FindByName("first")->Get<EditorActor>()->Group().size(); }), 2u);
}

TEST_F(ThingsByMouse, ComeBackOntoALandThatGotSmaller) {
    maker.ResizesLand(3);
    // The place lies on the land of size 3 and must be outside that of size 1 for the test to mean
    // anything. The second stone hangs 3 above the first, as one group with it.
    const Vector3 first{0, maker.GroundAt({0, 0, -150}), -150};
    maker.Finds("far", "Stone 1", first);
    maker.Finds("above", "Stone 1", first + Vector3::Up * 3);
    Groups({"far", "above"});
    Selects("far");
    maker.Does("tap F \n wait 2 \n tap Y \n wait 0.3 \n expect count far is 0");
    maker.ResizesLand(1);
    maker.ann.game.Do([] { DeletedThings::instance->BringBack(); });
    maker.Does("wait 0.3");
    // The stored place no longer exists on the smaller land. The group is moved as a whole to
    // where there is land: the lower stone stands on the ground there, and the upper one is still
    // 3 above it.
    const Vector3 place = Place("far");
    EXPECT_TRUE(maker.ann.Ask([&] { return WorldEditor::instance->table->IsOnLand(place); }));
    EXPECT_NEAR(place.y, maker.GroundAt(place), 0.01f);
    EXPECT_LT(Distance(Place("above"), place + Vector3::Up * 3), 0.01f);
}

TEST_F(ThingsByMouse, AreOneGroupAgainWithWhatHadToStay) {
    maker.Finds("stone", "Stone 1", {6, 0, -40});
    SelectsGroupWithGate("stone");
    maker.Does("wait 0.3 \n tap F \n wait 2 \n tap Y \n wait 0.3 \n expect count stone is 0");
    maker.Does("hold LeftControl \n tap Z \n release LeftControl \n wait 0.3 \n expect count stone is 1");
    // The gate stayed when its group was deleted, so it was on its own for a while. Taking the
    // deletion back has to join the stone to it again, which makes two.
    EXPECT_EQ(maker.ann.Ask([] { return LastGate()->Group().size(); }), 2u);
}

TEST_F(ThingsByMouse, ComeBackThoughWhatHadToStayWasMovedBefore) {
    maker.Finds("stone", "Stone 1", {6, 0, -40});
    SelectsGroupWithGate("stone");
    // The drag moves the group and with it the gate, so the gate isn't where it first stood when
    // the stone is deleted. The return of the stone must not depend on that first place.
    maker.Does("wait 0.3 \n tap F \n wait 2 \n drag stone 0.3,0.8,2.9 \n wait 0.3");
    ASSERT_GT(Distance(Place("stone"), {6, 0, -40}), 1);
    maker.Does("tap Y \n wait 0.3 \n expect count stone is 0");
    maker.Does("hold LeftControl \n tap Z \n release LeftControl \n wait 0.3 \n expect count stone is 1");
}

TEST_F(ThingsByMouse, AreDraggedAtTheTableToo) {
    maker.Finds("stone", "Stone 1", {25, 0, -50});
    // The first tap of E frees the mouse at the table, and the one further down brings the
    // crosshair back. The stone is dragged in both ways.
    maker.Does("tap E \n wait 0.7 \n drag stone 0.3,0.8,2.9 \n wait 0.3");
    const Vector3 there = Place("stone");
    EXPECT_GT(Distance(there, {25, 0, -50}), 5);
    // Behind the menu nobody would find it.
    maker.Does("drag stone -1.6,2.1,3 \n wait 0.3");
    EXPECT_LT(Distance(Place("stone"), there), 0.01f);
    // And with the crosshair.
    maker.Does("tap E \n wait 0.7 \n drag stone 0.5,0.8,2.6 \n wait 0.3");
    EXPECT_GT(Distance(Place("stone"), there), 5);
}

TEST_F(ThingsByMouse, AreNotDugUpByWhoComesFromTheGroundOverAnotherPage) {
    maker.Finds("stone", "Stone 1", {25, 0, -50});
    const float before = maker.GroundAt({25, 0, -50});
    // The tool that raises the ground is still chosen when the pages change. A drag on the page of
    // things must move the stone, and the ground below its old place must be exactly as high as
    // before.
    maker.Does(MapMaker::OpensMenu +
               "press Ground \n wait 0.3 \n press Tools/Raise \n press Map \n wait 0.3 \n" +
               "press Things \n wait 0.3 \n drag stone 0.3,0.8,2.9 \n wait 0.3");
    EXPECT_GT(Distance(Place("stone"), {25, 0, -50}), 5);
    EXPECT_EQ(maker.GroundAt({25, 0, -50}), before);
}

TEST_F(ThingsByMouse, SayThatTheyAreLocked) {
    const Vector3 place{0, 0, -40};
    maker.Finds("stone", "Stone 1", place);
    Selects("stone");
    maker.Does(
        "tap F \n wait 2 \n press Actions/Lock \n drag stone 0.4,0.8,3.2 \n"
        "expect shown \"It is locked in place.\"");
    EXPECT_LT(Distance(Place("stone"), place), 0.01f);
    // The same button takes the lock off again, and the same drag that was refused above now moves
    // the stone, so it was the lock and not the way of the drag that kept it.
    maker.Does("press Actions/Lock \n drag stone 0.4,0.8,3.2 \n wait 0.3");
    EXPECT_GT(Distance(Place("stone"), place), 5);
}

TEST_F(ThingsByMouse, ShowWhoseLockIsTakenBack) {
    const Vector3 place{0, 0, -40};
    maker.Finds("stone", "Stone 1", place);
    Selects("stone");
    const auto isLocked = [&] {
        return maker.ann.Ask([] { return FindByName("stone")->Get<EditorActor>()->IsLocked(); });
    };
    // Two steps enter the history: the drag and then the lock. They are taken back one by one
    // below, the lock first, while the stone stays where the drag has left it.
    maker.Does("tap F \n wait 2 \n drag stone 0.4,0.8,3.2 \n wait 0.3 \n press Actions/Lock \n wait 0.3");
    const Vector3 moved = Place("stone");
    ASSERT_TRUE(isLocked());
    // Clears the selection on purpose. When the lock is taken back with nothing selected, nothing
    // on the screen would tell which thing it was, so undo has to select the stone itself.
    maker.Does("tap Escape \n wait 0.3");
    ASSERT_TRUE(maker.ann.Ask([] { return !EditorSelection::instance->Last(); }));
    const std::string undo = "hold LeftControl \n tap Z \n release LeftControl \n wait 0.3";
    maker.Does(undo);
    EXPECT_FALSE(isLocked());
    EXPECT_EQ(Chosen(), "stone");
    EXPECT_EQ(Place("stone"), moved);
    maker.Does(undo);
    EXPECT_LT(Distance(Place("stone"), place), 0.01f);
}

TEST_P(ThingsOfEditor, StayLargeEnoughToBeFoundAgain) {
    maker.Finds("stone", "Stone 1", {5, 0, -75});
    Selects("stone");
    // Steps that begin with "mouse:" or "headset:" are for that gear only, so one script serves
    // both runs. With a headset the menu is opened too, and the number is confirmed on the
    // keyboard in the room.
    maker.Does("mouse: tap F \n mouse: wait 2 \n headset: walk 0.3,0,1.2 0.3 \n" +
               (maker.hasHeadset ? MapMaker::OpensMenu : "") +
               "press Size/Value \n wait 0.5 \n type 0 \n mouse: tap Enter \n headset: press enter \n"
               "wait 0.3 \n expect shown \"The value is 0.1.\"");
    // A typed 0 becomes the least size, 0.1, and a line says so. At that size the stone can still
    // be pointed at and touched, which the steps below try out after the selection was cleared.
    EXPECT_FLOAT_EQ(Size("stone"), 0.1f);
    maker.ann.game.Do([] { EditorSelection::instance->Clear(); });
    maker.Does("headset: tap RightLower \n headset: hand left -0.4,-0.5,0.2 \n wait 0.5");
    if (maker.hasHeadset)
        maker.Touches("stone");
    maker.Does(
        "mouse: click stone \n headset: hold RightGrip \n wait 0.2 \n headset: release RightGrip \n"
        "wait 0.5");
    EXPECT_EQ(Chosen(), "stone");

    // What older maps have, also mirrored, is moved as it is, and can become so again.
    for (const float size : {0.02f, -1.0f}) {
        // Neither 0.02 nor -1 could be typed, but maps may contain them. A mere move must not
        // correct them, so the size is compared after it.
        const std::string name = size < 0 ? "mirrored" : "speck";
        maker.Finds(name, "Stone 1", {-5, 0, -75}, size);
        maker.ann.game.Do([&] {
            Company company(FindByName(name)->Get<EditorActor>());
            Company::Place there = Company::Place::Of(company.Leader()->transform);
            // This is 0.1 in the room, where the land is much smaller, so it is several units on
            // the land: enough to bring the thing from x -5 to beyond -2.
            there.position.x += 0.1f;
            company.MoveTo(there);
            company.LetGo();
        });
        maker.Does("wait 0.3");
        EXPECT_GT(Place(name).x, -2);
        EXPECT_FLOAT_EQ(Size(name), size);
        maker.ann.game.Do([&] {
            Company company(FindByName(name)->Get<EditorActor>());
            // The size is absolute: both 0.02 and -1 become 2. `LetGo` ends the change and makes
            // it one step of the history.
            company.Resize(Vector3::One * 2);
            company.LetGo();
        });
        maker.Does("wait 0.3");
        EXPECT_FLOAT_EQ(Size(name), 2);
        // Takes back the new size but not the move before it, and has to bring back the odd size
        // as it was, although a player could not enter it.
        maker.ann.game.Do([] { Deeds::instance->TakeBackLast(); });
        maker.Does("wait 0.3");
        EXPECT_FLOAT_EQ(Size(name), size);
    }
}

TEST_P(ThingsOfEditor, AreCopiedToTheNearestFreePlace) {
    const Vector3 place{0, 0, -70};
    maker.Finds("stone", "Stone 1", place);
    // Makes a copy, notes its place and deletes it again, so that each call finds the same free
    // places except for what the test has put there in between. It selects the stone anew, because
    // afterwards the copy would be what is selected.
    const auto copies = [&] {
        Selects("stone");
        maker.Does("press Actions/Clone \n wait 0.4");
        const Vector3 copy = Place(Chosen());
        maker.ann.game.Do([] { EditorSelection::instance->Last()->Group().Delete(); });
        maker.Does("wait 0.2");
        return copy;
    };
    // The places are tried to the right first, at x 3. With the crag there it is the left, at -3,
    // then behind at z -67, and at last in front at z -73. Each obstacle below takes away the
    // place that was found just before.
    EXPECT_LT(Distance(copies(), {3, 0, -70}), 0.3f);
    // In a rock, whose surface is all that is solid, and in a plant, which lets all through.
    maker.Finds("crag", "Crag 2", {5, 0, -70});
    EXPECT_LT(Distance(copies(), {-3, 0, -70}), 0.3f);
    maker.Finds("agave", "Agave", {-3, 0, -70});
    EXPECT_LT(Distance(copies(), {0, 0, -67}), 0.3f);
    maker.Finds("wall", "Station wall", {0, 0, -67});
    EXPECT_LT(Distance(copies(), {0, 0, -73}), 0.3f);
}

TEST_F(ThingsByMouse, AreCopiedBesideThemselvesHoweverWideTheyAre) {
    maker.Finds("cube", "Cube", {0, 0, 40}, 4);
    // A room, with another one beside it.
    constexpr float Growth = 1.5f, Tile = 4 * Growth, Floor = 0.42f * Growth;
    for (const std::string room : {"room", "other"}) {
        const Vector3 corner{room == "room" ? 0 : 3 * Tile, Floor, -60};
        std::vector<std::string> pieces;
        for (int tile = 0; tile < 6; ++tile) {
            pieces.push_back(room + std::to_string(tile));
            maker.Finds(pieces.back(), "Station floor",
                        corner + Vector3{float(tile % 3), 0, float(tile / 3)} * Tile, Growth);
        }
        Groups(pieces);
    }
    maker.Finds("west", "Stone 1", {-30, 0, 0});
    maker.Finds("middle", "Agave", {0, 0, 8});
    maker.Finds("east", "Stone 1", {30, 0, 0});
    Groups({"west", "middle", "east"});
    for (const char* name : {"cube", "room0", "west"}) {
        SCOPED_TRACE(name);
        maker.ann.game.Do([&] {
            const EditorActor& original = *FindByName(name)->Get<EditorActor>();
            // Taken before the copy is made, so that the copy isn't compared with itself. It is
            // taken anew for each name, so the copies of earlier rounds count as obstacles too.
            const std::vector<Ref<EditorActor>> before = FindAll<EditorActor>();
            const Ref<EditorActor> copy = original.object.Get<EditorActor>()->Clone(WayBeside(original));
            EXPECT_LT(Distance(copy->Thing().actor.Position, original.Thing().actor.Position), 35);
            for (const Ref<EditorActor>& one : copy->Group())
                for (const Ref<EditorActor>& other : before) {
                    // Two things are apart if there is a gap between them along x or along z.
                    // Height isn't looked at, so a copy above something also counts as standing in
                    // it.
                    const Bounds a = one->Reach(), b = other->Reach();
                    EXPECT_TRUE(a.high.x < b.low.x || b.high.x < a.low.x || a.high.z < b.low.z ||
                                b.high.z < a.low.z)
                        << one->Kind() << " stands in " << other->object.Name();
                }
        });
    }
}

TEST_F(ThingsByMouse, AreCopiedOntoLevelGroundRatherThanIntoAHill) {
    maker.Finds("cabin", "Crew cabin", {0, 0, -40});
    // `Reach` is in the room, while the corners below are looked up on the land, so the size is
    // turned into units of the land first.
    const Vector3 size = maker.ann.Ask([] {
        return WorldEditor::instance->table->transform.VectorToLocal(
            FindByName("cabin")->Get<EditorActor>()->Reach().Size());
    });
    // The hill lies to the right, where a copy would go first. The ground at x 11 has to be more
    // than 3 high, or the hill would be no obstacle and the test would prove nothing.
    maker.RaisesHill({14, 0, -40}, 0.12f);
    ASSERT_GT(maker.GroundAt({11, 0, -40}), 3);
    maker.ann.game.Do([&] {
        EditorActor& cabin = *FindByName("cabin")->Get<EditorActor>();
        const MapTable& table = *WorldEditor::instance->table;
        // The cabin must stand level: at each of its four corners, half its size from the middle,
        // the ground has to be within 0.5 of its foot.
        const Vector3 copy = cabin.Clone(WayBeside(cabin))->Thing().actor.Position;
        for (const float x : {-0.5f, 0.5f})
            for (const float z : {-0.5f, 0.5f})
                EXPECT_NEAR(table.GroundAt(copy + size.Scaled({x, 0, z}))->y, copy.y, 0.5f);
    });
}

TEST_P(ThingsOfEditor, AreCopiedInLineIfTheyArePieces) {
    for (const char* piece : {"Ancient wall", "Station floor", "Outpost low wall"}) {
        SCOPED_TRACE(piece);
        // The position of a floor is that of its upper side. At 0.42 it lies on the ground, while
        // walls stand on it at 0. Other tests use the same 0.42 for what stands on a floor.
        const Vector3 first{0, piece == std::string("Station floor") ? 0.42f : 0, -70};
        maker.Finds("piece", piece, first);
        Selects("piece");
        // Each leads on from the last, the second time in a row too.
        for (const float way : {4.0f, 8.0f}) {
            maker.Does("press Actions/Clone \n wait 0.5");
            // The pieces are 4 wide, so the copies stand at x 4 and 8, edge to edge. The second is
            // made from the first copy, which is selected by then, and so carries the row on
            // instead of finding the place beside the original taken.
            EXPECT_LT(Distance(Place(Chosen()), first + Vector3::Right * way), 0.02f);
        }
        maker.ann.game.Do([] {
            // Removes the row before the next kind of piece comes, which would otherwise find its
            // places taken. Only props go, so what the flat map needs stays.
            for (const Ref<EditorActor>& one : FindAll<EditorActor>())
                if (one->Thing().actor.Type == "Prop")
                    network->Destroy(one->object);
        });
        maker.Does("wait 0.3");
    }
}

TEST_P(ThingsOfEditor, AreCopiedDownASlopeOntoTheGround) {
    maker.RaisesHill({0, 0, -60}, 0.4f);
    const Vector3 flank = {8, maker.GroundAt({8, 0, -60}), -60};
    // Makes sure that the ground falls between x 8 and 12. On a flat or rising stretch the copies
    // would stand on the ground without any help.
    ASSERT_GT(flank.y, maker.GroundAt({12, 0, -60}) + 0.5f);
    maker.Finds("wall", "Ancient wall", flank);
    Selects("wall");
    for (int copy = 0; copy < 3; ++copy) {
        const Vector3 before = Place(Chosen());
        maker.Does("press Actions/Clone \n wait 0.5");
        const Vector3 place = Place(Chosen());
        EXPECT_GT(Distance(place, before), 3) << copy;
        // A wall sinks into the slope that it stands on, by less than half its height.
        EXPECT_GT(place.y, maker.GroundAt(place) - 2) << copy;
        EXPECT_LT(place.y, maker.GroundAt(place) + 0.25f) << copy;
    }
}

TEST_P(ThingsOfEditor, AreCopiedByEachPressOfAStillHand) {
    maker.Finds("stone", "Stone 1", {5, 0, -75});
    maker.Does("mouse: tap F \n mouse: wait 2 \n headset: look stone");
    Selects("stone");
    // The first press finds the button. After that only the trigger or the mouse button is used,
    // without aiming, so the button has to stay under the pointer although the panel now belongs
    // to the copy.
    maker.Does("press Actions/Clone \n wait 0.5");
    for (int again = 0; again < 2; ++again)
        maker.Does("mouse: tap MouseLeft \n headset: tap RightTrigger \n wait 0.5");
    const auto isStone = [](const Ref<EditorActor>& one) {
        return one->Thing().actor.AddressableId == "Stone 1";
    };
    // The original, the copy of the first press, and two more by the still hand make 4.
    EXPECT_EQ(maker.ann.Ask([&] { return std::ranges::count_if(FindAll<EditorActor>(), isStone); }), 4);
}

TEST_P(ThingsOfEditor, AreCopiedFromAFloorOntoTheGroundBesideIt) {
    maker.Finds("floor", "Station floor", {0, 0.42f, -70});
    maker.Finds("wall", "Station wall", {0, 0.42f, -68});
    Selects("wall");
    maker.Does("press Actions/Clone \n wait 0.4");
    // The wall stands at 0.42 on the edge of a floor. Its copy lands where there is no floor, so
    // it must stand at 0 and not keep the height of the original in the air.
    EXPECT_NEAR(Place(Chosen()).y, 0, 0.02f);
    EXPECT_NEAR(Place("wall").y, 0.42f, 0.01f);
}

TEST_F(ThingsByMouse, StayOnTheLandTogether) {
    const float edge = maker.ann.Ask([] { return MapDraft::instance->Map().terrain.Limits().x; });
    maker.Finds("first", "Stone 1", {edge - 30, 0, -40});
    maker.Finds("second", "Agave", {edge - 20, 0, -40});
    Groups({"first", "second"});
    // The land is 50 times as large as what is seen of it here, so this point is 5 short of the
    // edge. The second thing stands 10 further out than the first and would come to 5 beyond the
    // edge, so neither may move.
    const std::string beyond = std::to_string((edge - 5) / 50) + ",0.8,2.8";
    maker.Does("tap F \n wait 2 \n drag first " + beyond + " \n wait 0.3");
    EXPECT_NEAR(Place("first").x, edge - 30, 0.01f);
    EXPECT_NEAR(Place("second").x, edge - 20, 0.01f);
}

TEST_F(ThingsByMouse, ShowOnLevelGroundAlsoWhenSunkInASlope) {
    maker.ann.game.Do([] {
        for (int touch = 0; touch < 40; ++touch)
            GroundDraft::instance->Touch({.place = {0.28f, 1.05f}, .radius = 0.3f, .force = 0.01f});
    });
    maker.Does("wait 0.5");
    // Its lower side stands free.
    const float low = maker.GroundAt({32, 0, -5}), high = maker.GroundAt({28, 0, -5});
    ASSERT_GT(high - low, 1);
    maker.Finds("rock", "Crag 2", {28, low, -5});
    maker.Finds("agave", "Agave", {20, maker.GroundAt({20, 0, -5}), -5});
    Groups({"agave", "rock"});
    // The rock was placed at the height of the ground at x 32 though it stands at 28, where the
    // ground is more than 1 higher, so it is sunk. Had it kept that depth, it would disappear
    // below the level ground it is taken to.
    maker.Does("tap F \n wait 2 \n drag agave 0.1,0.8,2.6 \n wait 0.5");
    EXPECT_LT(Place("rock").z, -30);
    EXPECT_NEAR(Place("rock").y, maker.GroundAt(Place("rock")), 0.3f);
}

TEST_F(ThingsByMouse, EachStandOnTheGroundWhereTheirGroupIsTaken) {
    maker.ann.game.Do([] {
        for (int touch = 0; touch < 20; ++touch)
            GroundDraft::instance->Touch({.place = {0.28f, 1.05f}, .radius = 0.3f, .force = 0.01f});
    });
    maker.Does("wait 0.5");
    // Gives the place on the shaped ground at x and z, so it has to be called after the hill was
    // raised.
    const auto onGround = [&](float x, float z, float above = 0) {
        return Vector3{x, maker.GroundAt({x, 0, z}) + above, z};
    };
    // On the hill, with a post on one of them, and a mark in the air.
    maker.Finds("rock", "Crag 2", onGround(20, -5));
    // The top of the rock where the post will stand. It is asked before the post is there, which
    // would otherwise be the top itself.
    const float top = maker.ann.Ask([] { return WorldEditor::instance->table->TopAt({20, 0, -5})->y; });
    maker.Finds("post", "Stone 1", {20, top, -5});
    maker.Finds("agave", "Agave", onGround(32, -5));
    ASSERT_GT(std::abs(Place("rock").y - Place("agave").y), 1);
    const float above = Place("post").y - Place("rock").y;
    const std::vector<Vector3> places{Place("rock"), Place("agave"), Place("post")};
    Groups({"agave", "rock", "post"});
    // The rock and the agave start at heights that differ by more than 1, yet both must reach the
    // ground where the ground is level. The group can't be moved as one stiff body. The post
    // follows the rock and not the ground.
    maker.Does("tap F \n wait 2 \n drag agave 0.1,0.8,2.6 \n wait 0.5");
    EXPECT_LT(Place("rock").z, -30);
    for (const char* name : {"rock", "agave"})
        EXPECT_NEAR(Place(name).y, maker.GroundAt(Place(name)), 0.3f) << name;
    EXPECT_NEAR(Place("post").y - Place("rock").y, above, 0.01f);
    maker.ann.game.Do([] { Deeds::instance->TakeBackLast(); });
    maker.Does("wait 0.2");
    for (std::size_t i = 0; i < places.size(); ++i)
        EXPECT_LT(Distance(Place(std::vector{"rock", "agave", "post"}[i]), places[i]), 0.05f) << i;

    // And where they are copied to.
    const std::vector<std::string> copies = maker.ann.Ask([] {
        EditorActor& agave = *FindByName("agave")->Get<EditorActor>();
        std::vector<std::string> names;
        // The copy of the post is left out, as it stands on the rock and not on the ground. That
        // leaves the copies of the rock and the agave.
        for (const Ref<EditorActor>& one : agave.Clone(WayBeside(agave))->Group())
            if (one->Thing().actor.AddressableId != "Stone 1")
                names.push_back(one->object.Name());
        return names;
    });
    ASSERT_EQ(copies.size(), 2u);
    // The rock sinks into the slope.
    for (const std::string& name : copies)
        EXPECT_NEAR(Place(name).y, maker.GroundAt(Place(name)), 0.9f);
}

TEST_F(PiecesByMouse, JoinBesideAPieceAndNotOnTheirHeads) {
    maker.Finds("low wall", "Outpost low wall", {0, 0, -40});
    // It is so large that its foot is nearer to the other's foot than their sides are.
    maker.Finds("gate", "Ancient gate", {0, 0, -25}, 2);
    Drags("gate", {0, 0, -15});
    // The low wall reaches 2 to each side and the gate, at size 2, reaches 4, so side by side
    // their middles are 2 + 4 = 6 apart. Either side will do, hence `copysign`. The upward axis
    // shows that the gate hasn't been tipped over to fit.
    const MapRecords::WorldActor gate = maker.Actor("gate");
    EXPECT_GT(Quaternion::Euler(gate.Rotation).Up().y, 0.99f);
    EXPECT_LT(Distance(gate.Position, {std::copysign(6.0f, gate.Position.x), 0, -40}), 0.05f);
}

TEST_F(PiecesByMouse, CloseADoorwayExactly) {
    const float floor = 0.42f;
    maker.Finds("floor", "Station floor", {0, floor, -40});
    const Vector3 doorway{0, floor, -42}, inWall{2, floor, -40};
    maker.Finds("frame", "Station door", doorway);
    maker.Finds("wall", "Station wall", inWall);
    maker.Finds("door", "Station door leaf", {8, 0, -50});
    maker.ann.game.Do([] {
        const Ref<EditorActor> door = FindByName("door")->Get<EditorActor>();
        MapThing turned = door->Thing();
        turned.actor.Rotation.y = 20;
        door->Change(turned);
    });
    // Brings the leaf to about x 0.5, z -41.7, near the doorway but not in it, and it stands 20
    // degrees askew. Joining has to correct both. It may face either way, so the angle is compared
    // by multiples of 180.
    Drags("door", {-7.5f, 0, 8.3f});
    EXPECT_LT(Distance(Place("door"), doorway), 0.02f);
    EXPECT_NEAR(std::remainder(maker.Actor("door").Rotation.y, 180.0f), 0, 0.5f);
    // This leads to the middle of a wall without an opening. The leaf may stand nearby, but it
    // must not be drawn exactly into the wall as it was into the frame.
    Drags("door", {2, 0, 2});
    EXPECT_GT(Distance(Place("door"), inWall), 0.05f) << "that has none";
}

TEST_F(PiecesByMouse, TurnByANotchAlsoWhileTheyAreJoined) {
    maker.Finds("floor", "Station floor", {0, 0.42f, -40});
    maker.Finds("wall", "Station wall", {0, 0.42f, -38});
    const float before = maker.Actor("wall").Rotation.y;
    maker.Does(
        "aim wall \n hold MouseLeft \n wait 0.2 \n wheel 1 \n wait 0.4 \n release MouseLeft \n wait 0.3");
    // A wall on the edge of a floor fits there in two ways only, so one notch turns it by 180
    // degrees rather than by 15. `remainder` brings the difference between -180 and 180, so that
    // turning either way counts the same.
    EXPECT_NEAR(std::abs(std::remainder(maker.Actor("wall").Rotation.y - before, 360.0f)), 180, 1);
    EXPECT_LT(Distance(Place("wall"), {0, 0.42f, -38}), 0.05f);
}

TEST_F(PiecesByMouse, GoOntoTheRoofUnderTheMouseUnlessTheyStoodBelowOne) {
    const float top = 4.82f;
    // Each roof is made of four floors of 4 by 4, which cover x from -2 to 6 and z from -46 to -38
    // for the first one, so its middle is at 2 and -42. The other lies 16 further to the right.
    for (const float x : {0, 4, 16, 20})
        for (const float z : {-40, -44})
            maker.Finds("roof " + std::to_string(int(x)) + std::to_string(int(z)), "Station floor",
                        {x, top, z});
    const Vector3 roof{2, top, -42}, other{18, top, -42};
    const auto inRoom = [&](Vector3 place) { return maker.ann.Ask([&] { return InRoom(place); }); };
    // The place along the ground may be off by up to 1, as the pointer isn't exact, but the height
    // must fit closely, because it tells the roof from the ground.
    const auto expectAt = [&](const std::string& name, Vector3 place) {
        EXPECT_LT((Place(name) - place).Flat().Length(), 1) << name;
        EXPECT_NEAR(Place(name).y, place.y, 0.05f) << name;
    };
    for (const std::string card : {"Stone 1", "Agave"}) {
        // Takes the thing from its card and carries it over open ground before it goes to the
        // roof, so it has to change its height on the way.
        maker.Does("press \"At hand/" + card + "\" \n wait 0.5 \n hold MouseLeft \n wait 0.1 \n aim " +
                   inRoom({10, 0, -60}) + " \n wait 0.2 \n aim " + inRoom(roof) +
                   " \n wait 0.2 \n release MouseLeft \n wait 0.3");
        expectAt(Chosen(), roof);
        maker.Does("tap Delete \n wait 0.3");
    }
    // From the ground, from one roof to the other, and down again.
    maker.Finds("stone", "Stone 1", {10, 0, -60});
    for (const Vector3 place : {roof, other, Vector3{10, 0, -60}}) {
        maker.Does("drag " + inRoom(Place("stone")) + " " + inRoom(place) + " \n wait 0.3");
        expectAt("stone", place);
    }
    // Where one sees below the roof.
    maker.Finds("below", "Stone 1", {2, 0, -45.5f});
    // The stone starts half a unit inside the edge of the roof, which ends at z -46, and goes
    // further in. It can be seen below the roof there, so it must stay on the ground and not jump
    // up to 4.82.
    Drags("below", {0, 0, 2});
    expectAt("below", {2, 0, -43.5f});
    // Behind it one sees only the head.
    maker.Finds("behind", "Ancient wall", {2, 0, -36});
    // The wall is taken 3 above its foot, where it shows above the roof. Although the mouse is
    // over the roof's outline, the wall only moves sideways by 1.5 and stays on the ground.
    maker.Does("drag " + inRoom({2, 3, -36}) + " " + inRoom({3.5f, 3, -36}) + " \n wait 0.3");
    expectAt("behind", {3.5f, 0, -36});
}

TEST_F(PiecesByMouse, RoofARoomAndGoOverItsWallsOnlyAsRoofs) {
    const float floor = 0.42f;
    maker.Finds("floor", "Station floor", {0, floor, -40});
    maker.Finds("front", "Station wall", {0, floor, -42});
    maker.Finds("side", "Station wall", {2, floor, -40});
    maker.ann.game.Do([] {
        const Ref<EditorActor> side = FindByName("side")->Get<EditorActor>();
        side->transform.SetRotation(Quaternion::Euler(0, 90, 0));
    });
    // Clears the selection first, so the drag begins with an unselected piece, and then drags it
    // by its foot to the very point in the room. It returns where the piece has come to rest.
    const auto carries = [&](const std::string& roof, Vector3 place) {
        const Vector3 from = Place(roof);
        maker.ann.game.Do([] { EditorSelection::instance->Clear(); });
        maker.Does(maker.ann.Ask([&] { return "drag " + InRoom(from) + " " + InRoom(place); }) +
                   " \n wait 0.3");
        return Place(roof);
    };
    // To where the front hides its foot.
    maker.Finds("back", "Station wall", {14, 0, -60});
    // Leads to z -38, the far edge of the floor. The front wall hides that spot, yet the piece has
    // to stand at the height of the floor there.
    Drags("back", {-14, 0, 22});
    EXPECT_LT(Distance(Place("back"), {0, floor, -38}), 0.05f);
    // Over the room, on to the next one, and down again.
    const Vector3 above{0, floor + 4, -40}, beside{4, floor + 4, -40}, away{14, 0, -50};
    // A roof rests on the walls, which are 4 high and stand on the floor: 0.42 + 4 = 4.42. The
    // drags aim up to 0.8 beside the right place, so the pieces have to be drawn into line.
    maker.Finds("roof", "Station roof", {14, 0, -40});
    maker.Finds("dome", "Station dome", away);
    EXPECT_LT(Distance(carries("roof", above + Vector3{0.8f, 0, 0.5f}), above), 0.05f);
    EXPECT_LT(Distance(carries("dome", beside + Vector3{0.8f, 0, 0.5f}), beside), 0.05f);
    EXPECT_LT(Distance(carries("dome", above + Vector3{0, 0, 4.8f}), above + Vector3{0, 0, 4}), 0.05f);
    EXPECT_LT(Distance(carries("dome", away), away), 0.5f);
}

TEST_F(PiecesByMouse, StandOnTheGroundAgainAwayFromWhatTheyWereJoinedTo) {
    struct Case {
        const char* piece;
        float height, alone;
    };
    // Beside a floor, which lies on the ground, and high up in the air.
    for (const Case& one : {Case{"Station wall", 0.42f, 0}, Case{"Station floor", 8, 0.42f}}) {
        maker.Finds("neighbour", "Station floor", {0, one.height, -40});
        maker.Finds("piece", one.piece, {4, one.height, -40});
        // A pull of 1.5 is too short to leave the neighbour, so the piece goes back to its old
        // place beside it.
        Drags("piece", {1.5f, 0, 0});
        EXPECT_LT(Distance(Place("piece"), {4, one.height, -40}), 0.05f) << one.piece << " finds back";
        Drags("piece", {12, 0, 10});
        EXPECT_GT(Place("piece").x, 10) << one.piece;
        EXPECT_NEAR(Place("piece").y, one.alone, 0.05f) << one.piece;
        maker.ann.game.Do([] {
            for (const char* name : {"neighbour", "piece"})
                network->Destroy(*FindByName(name));
        });
    }
}

TEST_F(PiecesByMouse, ComeDownWithAllThatStandsOnThemWhenTheirFloorGoes) {
    // A room with a stone on its ceiling, and what hangs in the air on purpose.
    const std::map<std::string, Vector3> places{{"floor", {0, 0.42f, -40}},      {"wall", {0, 0.42f, -38}},
                                                {"other wall", {0, 0.42f, -42}}, {"ceiling", {0, 4.82f, -40}},
                                                {"stone", {0, 4.82f, -40}},      {"balcony", {4, 8, -40}}};
    FindsBuilding(places);
    // Compares each piece with where it was built, lowered by its entry in `ways`, or by nothing
    // if it has none. Pieces that are deleted at the moment are skipped, so one check serves
    // before and after.
    const auto expectLower = [&](const std::map<std::string, float>& ways, const char* when) {
        for (const auto& [name, place] : places)
            if (maker.ann.Ask([&] { return bool(FindByName(name)); })) {
                const float way = ways.contains(name) ? ways.at(name) : 0;
                EXPECT_LT(Distance(Place(name), place - Vector3::Up * way), 0.02f) << name << " " << when;
            }
    };
    const std::string undo = "hold LeftControl \n tap Z \n release LeftControl \n wait 0.3",
                      redo = "hold LeftControl \n tap Y \n release LeftControl \n wait 0.3";
    // The walls stood on the floor and come down by its 0.42, and the ceiling and the stone on it
    // come down with them. The balcony has no entry: nothing ever held it, so it stays at 8.
    const std::map<std::string, float> byFloor{
        {"wall", 0.42f}, {"other wall", 0.42f}, {"ceiling", 0.42f}, {"stone", 0.42f}};
    Deletes("floor");
    expectLower(byFloor, "without the floor");
    maker.Does(undo);
    expectLower({}, "with the floor again");
    maker.Does(redo);
    expectLower(byFloor, "once more");
    maker.ann.game.Do([] { DeletedThings::instance->BringBack(); });
    maker.Does("wait 0.3 \n expect count floor is 1");
    expectLower({}, "after the floor was brought back");

    // The ceiling still rests on the second wall. Only without both does it come down, by 4.82 -
    // 0.84 = 3.98, to lie on the floor: 0.42 for the floor and another 0.42 for its own thickness.
    // The stone on it comes down as far.
    Deletes("wall");
    expectLower({}, "on one wall");
    Deletes("other wall");
    expectLower({{"ceiling", 3.98f}, {"stone", 3.98f}}, "on no wall");
    maker.Does(undo + " \n " + undo);
    expectLower({}, "with both walls again");
}

TEST_F(PiecesByMouse, ComeDownWithTheLastThatHoldsThemAtTheirSides) {
    // Four ceilings in a row between two walls, with more on them; two on one wall; a platform in the air.
    const std::map<std::string, Vector3> places{
        {"wall", {-6, 0, -40}},       {"other wall", {6, 0, -40}},    {"first", {-6, 4.4f, -40}},
        {"second", {-2, 4.4f, -40}},  {"third", {2, 4.4f, -40}},      {"last", {6, 4.4f, -40}},
        {"stone", {2, 4.4f, -40}},    {"upper wall", {0, 4.4f, -40}}, {"free", {-2, 9, -40}},
        {"beside free", {2, 9, -40}}, {"back wall", {-6, 0, -55}},    {"roof", {-6, 4.4f, -55}},
        {"eaves", {-2, 4.4f, -55}}};
    FindsBuilding(places);
    maker.Finds("beam", "Station beam", {-2, 4.4f, -38});
    maker.Finds("side wall", "Station wall", {6, 0, -55});
    maker.Finds("hull", "Station roof", {6, 4, -55});
    maker.Finds("dome", "Station dome", {10, 4, -55});
    const std::vector<const char*> row{"beam", "first", "second", "third", "stone", "upper wall", "last"};
    const auto expectRow = [&](bool isUp, const char* when) {
        // The height of 4.3 lies just below the 4.4 at which the row is built, so it tells whether
        // a piece is still up without saying where it would come to rest.
        for (const char* name : row)
            EXPECT_EQ(Place(name).y > 4.3f, isUp) << name << " " << when;
    };
    // Nothing holds these two platforms from below, so what goes isn't what has held the other
    // one. It stays, unlike the eaves, whose neighbour did rest on a wall.
    Deletes("free");
    EXPECT_EQ(Place("beside free").y, 9) << "whoever replaces a part keeps the others";
    Deletes("roof");
    EXPECT_LT(Place("eaves").y, 1);
    Deletes("side wall");
    EXPECT_LT(Place("dome").y, 1);
    // One wall is enough for the whole row, also for what is far from it. After the second is gone
    // nothing in the row has a way to the ground any more, and all of it comes down.
    Deletes("wall");
    expectRow(true, "on one wall");
    Deletes("other wall");
    expectRow(false, "on no wall");
    maker.Does("hold LeftControl \n tap Z \n wait 0.3 \n tap Z \n release LeftControl \n wait 0.3");
    expectRow(true, "with both walls again");
}

TEST_F(PiecesByMouse, HangOnlyFromWhatTheyTouchHoweverTheyAreTurned) {
    // Boxes along the axes of the land would overlap around all three ceilings.
    const std::vector<const char*> ceilings{"ceiling", "joined", "apart"};
    // Turned by 45 degrees, a tile touches the next one when their middles are 4 apart along the
    // slant: 2.83 along x and 2.83 along z. "joined" is there, while "apart" is at 3.3 and 3.3,
    // which is 4.67 and leaves a gap of 0.67.
    FindsBuilding({{"wall", {0, 0, -40}},
                   {"ceiling", {0, 4.4f, -40}},
                   {"joined", {2.83f, 4.4f, -37.17f}},
                   {"apart", {-3.3f, 4.4f, -43.3f}}});
    maker.ann.game.Do([&] {
        for (const char* name : ceilings) {
            const Ref<EditorActor> thing = FindByName(name)->Get<EditorActor>();
            MapThing turned = thing->Thing();
            turned.actor.Rotation.y = 45;
            // The turn comes after placing and before the wall is deleted, since what holds what
            // is judged by how the pieces lie then.
            thing->Change(turned);
        }
    });
    Deletes("wall");
    for (const char* name : ceilings)
        EXPECT_EQ(Place(name).y > 4.3f, name == std::string("apart")) << name;
}

TEST_F(PiecesByMouse, StayWhereSomebodyTookThemWhenTheirFloorIsBroughtBack) {
    const Vector3 later{12, 0, -40};
    maker.Finds("floor", "Station floor", {0, 0.42f, -40});
    maker.Finds("stone", "Stone 1", {0, 0.42f, -40});
    Selects("floor");
    maker.Does("tap Delete \n wait 0.3 \n expect count floor is 0");
    maker.ann.game.Do([&] {
        const Ref<EditorActor> stone = FindByName("stone")->Get<EditorActor>();
        ASSERT_TRUE(stone->BeginCarry());
        // Moves the stone by hand after it had come down with the floor. The deletion remembers
        // that the stone once stood higher, but bringing the floor back must not undo what
        // somebody has done since.
        stone->transform.SetPosition(WorldEditor::instance->table->transform.PointToWorld(later));
        stone->EndCarry(true);
        DeletedThings::instance->BringBack();
    });
    maker.Does("wait 0.3 \n expect count floor is 1");
    EXPECT_LT(Distance(Place("stone"), later), 0.02f);
}

TEST_F(PiecesByMouse, ComeDownWhenTheirFloorIsTakenAway) {
    const Vector3 place{0, 0.42f, -38};
    maker.Finds("floor", "Station floor", {0, 0.42f, -40});
    maker.Finds("wall", "Station wall", place);
    Drags("floor", {12, 0, 10});
    ASSERT_GT(Place("floor").x, 8);
    EXPECT_LT(Distance(Place("wall"), {0, 0, -38}), 0.02f);
    // The drag of the floor and the coming down of the wall are one step: a single Ctrl+Z puts
    // both back.
    maker.Does("hold LeftControl \n tap Z \n release LeftControl \n wait 0.3");
    EXPECT_LT(Distance(Place("floor"), {0, 0.42f, -40}), 0.02f);
    EXPECT_LT(Distance(Place("wall"), place), 0.02f);
}

TEST_F(PiecesByMouse, StandOnTopOfWhatGrowsBelowThem) {
    const float top = 0.42f;
    maker.Finds("floor", "Station floor", {0, top, -40});
    maker.Finds("wall", "Station wall", {0, top, -40});
    maker.Finds("rock", "Crag 2", {20, 0, -40});
    // Asked at x 20.5, where the agave stands, and anew each time, because the surface there rises
    // when the rock grows.
    const auto topOfRock = [&] {
        return maker.ann.Ask([] { return WorldEditor::instance->table->TopAt({20.5f, 0, -40})->y; });
    };
    const float before = topOfRock();
    maker.Finds("agave", "Agave", {20.5f, before, -40});
    for (const char* foot : {"floor", "rock"}) {
        Selects(foot);
        maker.Does("press Size/Value \n wait 0.3 \n type 2 \n tap Enter \n wait 0.3");
    }
    // At size 2 the floor is twice as thick, so the wall stands at 0.84. On the rock the new
    // height follows from its shape and is asked of the table.
    EXPECT_NEAR(Place("wall").y, 2 * top, 0.05f);
    ASSERT_GT(topOfRock(), before + 0.5f);
    EXPECT_NEAR(Place("agave").y, topOfRock(), 0.05f);
    maker.Does("hold LeftControl \n tap Z \n wait 0.3 \n tap Z \n release LeftControl \n wait 0.3");
    EXPECT_NEAR(Place("wall").y, top, 0.01f);
    EXPECT_NEAR(Place("agave").y, before, 0.01f);
}

TEST_F(PiecesByMouse, StayBelowThePlatformRightAboveWhatGrows) {
    const float top = 0.42f;
    maker.Finds("floor", "Station floor", {0, top, -40});
    maker.Finds("stone", "Stone 1", {0, top, -40});
    // With its middle beside the floor.
    maker.Finds("wall", "Station wall", {3.5f, top, -40});
    // Its underside is at 2 - 0.42 = 1.58. The floor grows to 3 * 0.42 = 1.26 and stays below
    // that, so what stands on the floor has to find 1.26 and not the top of the platform at 2.
    maker.Finds("platform", "Station floor", {0, 2, -40});
    maker.ann.game.Do([] {
        Company company(FindByName("floor")->Get<EditorActor>());
        company.Resize({1, 3, 1});
        company.LetGo();
    });
    maker.Does("wait 0.3");
    for (const char* name : {"stone", "wall"})
        EXPECT_NEAR(Place(name).y, 3 * top, 0.05f) << name;
}

TEST_F(PiecesByMouse, ComeDownWhenTheFloorBelowThemIsTakenBack) {
    // Added through the editor itself, so it is a step of this player's history, which undo below
    // takes back. The stone is put there by other means and isn't removed with it.
    const std::string floor =
        maker.ann.Ask([] { return WorldEditor::instance->Add("Station floor")->object.Name(); });
    maker.Does("wait 0.3");
    // Another player has put it there, so it isn't in this one's history.
    const Vector3 place = Place(floor);
    maker.Finds("stone", "Stone 1", place);
    const std::string undo = "hold LeftControl \n tap Z \n wait 0.3 \n release LeftControl";
    maker.Does(undo + " \n expect count " + floor + " is 0");
    EXPECT_NEAR(Place("stone").y, maker.GroundAt(place), 0.02f);
    // Redo brings back the floor and lifts the stone onto it again, to exactly where it stood.
    maker.Does("hold LeftControl \n tap Y \n wait 0.3 \n release LeftControl \n expect count " + floor +
               " is 1");
    EXPECT_LT(Distance(Place("stone"), place), 0.02f);
}

TEST_F(PiecesByMouse, StandInASlopeWithTheirLowerEdge) {
    maker.RaisesHill({30, 0, -40}, 0.4f);
    maker.Finds("wall", "Station wall", {-10, 0, -40});
    Drags("wall", {25, 0, 0});
    const Vector3 there = Place("wall");
    // The wall is 4 wide and arrives at x 15, so its lower edge is at x 13, further from the hill.
    // Its foot must be no higher than the ground there, or one could look below it, but it must
    // not sink out of sight either.
    const float low = maker.GroundAt(there - Vector3::Right * 2), middle = maker.GroundAt(there);
    ASSERT_GT(middle - low, 0.1f);
    EXPECT_LT(there.y, low + 0.02f);
    EXPECT_GT(there.y, middle - 2);
    // And on level ground as before.
    Drags("wall", {-30, 0, 15});
    EXPECT_NEAR(Place("wall").y, maker.GroundAt(Place("wall")), 0.05f);
}

TEST_F(PiecesByMouse, RiseWithTheGroundBelowThem) {
    const std::map<std::string, float> heights{
        {"Station floor", 0.42f}, {"Ancient floor", 0.45f}, {"Station grate", 0.3f}};
    for (const auto& [floor, height] : heights)
        maker.Finds(floor, floor, {15, height, -40});
    maker.RaisesHill({30, 0, -40}, 0.4f);
    const float ground = maker.GroundAt({15, 0, -40});
    ASSERT_GT(ground, 2);
    // The three floors differ in thickness, so each has its own height above the same ground. They
    // lie at one spot and must rise by the ground alone, not pile up on each other.
    for (const auto& [floor, height] : heights)
        EXPECT_NEAR(Place(floor).y, ground + height, 0.05f) << floor;
}

TEST_F(PiecesByMouse, ShowAllOfAFloorInASlope) {
    struct Case {
        const char* floor;
        float steepness, depth;
    };
    // Thick enough to hide its lower edge, too thin for that, and too thin for the slope.
    for (const auto& [floor, steepness, depth] :
         {Case{"Station floor", 0.05f, 0.1f}, Case{"Station floor", 0.14f, 0.09f},
          Case{"Ancient floor", 0.17f, 0.06f}, Case{"Station floor", 0.3f, 0}, Case{"Station roof", 0.1f, 0}})
        EXPECT_NEAR(maker.ann.Ask([&, floor = floor, steepness = steepness] {
            return DepthInSlope(Catalogue::instance->Find(floor)->thing.actor,
                                [&](Vector3 at) { return at.x * steepness; });
        }),
                    depth, 0.01f)
            << floor << " " << steepness;
}

TEST_F(PiecesByMouse, LeaveTheirSlopeForLevelGroundWithAllOfTheirGroup) {
    maker.RaisesHill({30, 0, -40}, 0.4f);
    const auto onGround = [&](float x, float z) { return Vector3{x, maker.GroundAt({x, 0, z}), z}; };
    const Vector3 middle = onGround(15, -40), low = onGround(13, -40);
    ASSERT_GT(middle.y - low.y, 0.3f);
    // Older maps have walls that stand on such a slope; now they are sunk into it.
    for (const float height : {middle.y, low.y}) {
        maker.Finds("wall", "Station wall", {15, height, -40});
        maker.Finds("agave", "Agave", onGround(15, -34));
        maker.Finds("far wall", "Station wall", onGround(15, -48) + Vector3::Up * (height - middle.y));
        Groups({"wall", "agave", "far wall"});
        // On level ground all three have to be at the height of the ground, so the depth that the
        // walls had in the slope is not carried along.
        Drags("wall", {-35, 0, 10});
        ASSERT_LT(Place("wall").x, -15);
        for (const char* name : {"wall", "agave", "far wall"})
            EXPECT_NEAR(Place(name).y, maker.GroundAt(Place(name)), 0.1f) << name << " from " << height;
        // All of them back into the slope, where a wall alone would be as deep.
        Drags("wall", {35, 0, -10});
        // Back in the slope each wall sinks to the ground at its own lower edge, 2 to the left of
        // its middle, while the agave stands on the ground right below it.
        EXPECT_NEAR(Place("wall").y, low.y, 0.15f);
        EXPECT_NEAR(Place("far wall").y, maker.GroundAt(Place("far wall") - Vector3::Right * 2), 0.15f);
        EXPECT_NEAR(Place("agave").y, maker.GroundAt(Place("agave")), 0.1f);
        maker.ann.game.Do([] { FindByName("wall")->Get<EditorActor>()->Group().Delete(); });
    }
}

TEST_F(ThingsByMouse, StandWithAllOfTheirFootInASlopeIfTheyAreLarge) {
    struct Case {
        const char* thing;
        float steepness, depth;
    };
    // Feet that are deep in the ground anyway bear a slighter slope.
    for (const auto& [thing, steepness, depth] :
         {Case{"Stone arch", 0.3f, 4}, Case{"Stone arch", 0.1f, 0}, Case{"Stone arch", 0, 0},
          Case{"Ice arch", 0.1f, 0}, Case{"Butte", 0.1f, 0}})
        EXPECT_NEAR(maker.ann.Ask([&, thing = thing, steepness = steepness] {
            return DepthInSlope(Catalogue::instance->Find(thing)->thing.actor,
                                [&](Vector3 at) { return at.x * steepness; });
        }),
                    depth, 0.5f)
            << thing << " " << steepness;
    // Either foot may be the lower one.
    for (const float steepness : {-0.1f, 0.1f})
        EXPECT_GT(maker.ann.Ask([&] {
            // Unturned, this arch needs no depth on a slope of 0.1. Turned by 90 degrees its feet
            // lie along the slope and differ in height, so it does. Both signs are tried, as each
            // makes another foot the lower one.
            MapRecords::WorldActor arch = Catalogue::instance->Find("Ice arch")->thing.actor;
            arch.Rotation.y = 90;
            return DepthInSlope(arch, [&](Vector3 at) { return at.x * steepness - 23; });
        }),
                  1.5f);
    // Also when the slope comes later, and goes again.
    maker.Finds("arch", "Stone arch", {15, 0, -40});
    maker.RaisesHill({20, 0, -40}, 0.4f);
    const float low = maker.GroundAt({-7, 0, -40});
    // The ground below the middle of the arch is more than 4 above that at x -7, near its lower
    // foot. The arch must follow the lower foot, or that foot would hang in the air.
    ASSERT_GT(maker.GroundAt({15, 0, -40}), low + 4);
    EXPECT_LT(Place("arch").y, low + 3);
    // Raising the hill was the last step of the history, so this takes the land back to flat. The
    // arch has to come up out of its depth again, to 0.
    maker.ann.game.Do([] { Deeds::instance->TakeBackLast(); });
    maker.Does("wait 1.5");
    EXPECT_NEAR(Place("arch").y, 0, 0.05f);
}

TEST_F(PiecesByMouse, StandInTheSlopeBelowThemHoweverItIsShaped) {
    maker.Finds("first", "Station wall", {15, 0, -40});
    maker.RaisesHill({30, 0, -40}, 0.4f);
    const float low = maker.GroundAt({13, 0, -40});
    ASSERT_GT(maker.GroundAt({15, 0, -40}) - low, 0.3f);
    EXPECT_NEAR(Place("first").y, low, 0.15f);
    // Works out where a wall would stand at x 17, z -30 while the hill is there, and puts the
    // second wall there. So one wall was sunk by the hill as it rose and the other was already
    // built sunk, and both must stand at 0 once the hill is gone.
    const Vector3 inSlope = maker.ann.Ask([] {
        MapRecords::WorldActor wall = FindByName("first")->Get<EditorActor>()->Thing().actor;
        wall.Position = *WorldEditor::instance->table->GroundAt({17, 0, -30});
        return StandingPlace(wall);
    });
    maker.Finds("second", "Station wall", inSlope);
    maker.ann.game.Do([] { Deeds::instance->TakeBackLast(); });
    maker.Does("wait 1.5");
    ASSERT_NEAR(maker.GroundAt({15, 0, -40}), 0, 0.01f);
    for (const char* name : {"first", "second"})
        EXPECT_NEAR(Place(name).y, 0, 0.05f) << name;
}

TEST_F(PiecesByMouse, StayOneBuildingHoweverTheLandBelowThemIsShaped) {
    constexpr float Floor = 0.42f;
    struct Thing {
        std::string id;
        Vector3 place;
    };
    // What touches counts as one building: rooms, walls, roof, a plant on the floor and the rock
    // at x -2.2, right beside the floor that ends at -2. Their heights relative to each other must
    // stay, also that of the leaf at 0.1, which doesn't stand at the height of the floor.
    const std::map<std::string, Thing> building{
        {"room", {"Station floor", {0, Floor, -40}}},    {"porch", {"Station floor", {4, Floor, -40}}},
        {"back", {"Station wall", {0, Floor, -42}}},     {"front", {"Station door", {0, Floor, -38}}},
        {"leaf", {"Station door leaf", {0, 0.1f, -38}}}, {"roof", {"Station roof", {0, Floor + 4, -40}}},
        {"agave", {"Agave", {1, Floor, -40}}},           {"rock at its wall", {"Stone 1", {-2.2f, 0, -40}}},
    };
    const std::map<std::string, Thing> others{
        {"rock of its group", {"Stone 1", {-12, 0, -40}}},
        {"free rock", {"Stone 1", {8, 0, -37}}},
    };
    for (const auto& things : {building, others})
        for (const auto& [name, thing] : things)
            maker.Finds(name, thing.id, thing.place);
    // The group includes a rock at x -12, away from the house. Being grouped doesn't make it part
    // of the building, so it follows its own ground.
    Groups({"room", "rock at its wall", "rock of its group"});
    maker.Finds("in the air", "Station floor", {-20, 9, -40});
    // Takes the rise of the room as the measure and expects the same of the whole building within
    // 0.002. The other rocks are compared with the ground at their own places, and the floor in
    // the air must not move. It returns the rise for the tests below.
    const auto rise = [&] {
        const float rise = Place("room").y - Floor;
        for (const auto& [name, thing] : building)
            EXPECT_NEAR(Place(name).y, thing.place.y + rise, 0.002f) << name;
        for (const auto& [name, thing] : others)
            EXPECT_NEAR(Place(name).y, maker.GroundAt(thing.place), 0.1f) << name;
        EXPECT_EQ(Place("in the air").y, 9);
        return rise;
    };
    const auto undo = [&] {
        maker.ann.game.Do([] { Deeds::instance->TakeBackLast(); });
        maker.Does("wait 1.5");
    };
    // Most of it stands beside this hill, and within the next.
    maker.RaisesHill({12, 0, -40}, 0.1f);
    maker.Does("wait 0.5");
    const float before = rise();
    EXPECT_LT(std::abs(before), 0.5f);
    maker.RaisesHill({3, 0, -40}, 0.3f);
    maker.Does("wait 0.5");
    EXPECT_GT(rise(), 2);
    // Somebody builds on, and takes the hills back.
    maker.Finds("lamp", "Station lamp", Place("porch"));
    undo();
    EXPECT_NEAR(rise(), before, 0.002f);
    EXPECT_NEAR(Place("lamp").y, Place("porch").y, 0.002f);
    undo();
    EXPECT_NEAR(rise(), 0, 0.002f);
}

TEST_F(PiecesByMouse, AreTwoBuildingsThoughASmallerLandHasBroughtThemTogether) {
    maker.ResizesLand(3);
    const Vector3 hill{80, 0, -150};
    maker.RaisesHill(hill, 0.03f);
    // The two floors are 12 apart along x and lie at different heights, so on the large land they
    // are two buildings.
    const std::map<std::string, Vector3> floors{{"high", hill + Vector3::Up * (maker.GroundAt(hill) + 0.2f)},
                                                {"low", {68, 0.42f, -150}}};
    ASSERT_GT(floors.at("high").y, 3);
    FindsBuilding(floors);
    maker.ResizesLand(1);
    // Shrinking the land moves them to less than 4 apart, which is closer than two floors side by
    // side. If that made them one building, they would come back with a shared height instead of
    // each at its own place.
    EXPECT_LT(Distance(Place("high").Flat(), Place("low").Flat()), 4);
    maker.ResizesLand(3);
    for (const auto& [name, place] : floors)
        EXPECT_LT(Distance(Place(name), place), 0.01f) << name;
}

TEST_F(PiecesByMouse, StayOneHouseOnLandsOfAllSizes) {
    maker.ResizesLand(3);
    const Vector3 gate = maker.ann.Ask([] { return LastGate()->Thing().actor.Position; }).Flat();
    // Far out, across the edge of the next smaller land, and at the edge of what stays around a gate.
    for (const Vector3 middle : {Vector3{60, 0, -150}, Vector3{10, 0, 90}, gate + Vector3{0, 0, -25}}) {
        std::map<std::string, Vector3> house{{"floor", {0, 0.42f, -4}},
                                             {"middle floor", {0, 0.42f, 0}},
                                             {"last floor", {0, 0.42f, 4}},
                                             {"wall", {2, 0.42f, 4}},
                                             {"ceiling", {0, 4.82f, -4}}};
        for (auto& [name, place] : house)
            place += middle;
        FindsBuilding(house);
        // Measures how far the first floor has been moved and expects the same of each other piece
        // within 0.005, so the house is moved but never stretched. It returns the length of the
        // way, which must be about 0 once the land is at its first size again.
        const auto way = [&] {
            const Vector3 way = Place("floor") - house.at("floor");
            for (const auto& [name, place] : house)
                EXPECT_LT(Distance(Place(name), place + way), 0.005f) << name << " at " << middle.z;
            return way.Length();
        };
        maker.ResizesLand(2);
        way();
        maker.ResizesLand(1);
        way();
        // Somebody builds on.
        house["new wall"] = house.at("wall") + Vector3{0, 0, -4};
        // The new wall is put beside where the old one is now, on the small land, while `house`
        // gets the place that it should have on the large one. The way back has to bring it there
        // with the rest.
        maker.Finds("new wall", "Station wall", Place("wall") + Vector3{0, 0, -4});
        maker.ResizesLand(3);
        EXPECT_LT(way(), 0.01f) << middle.z;
        maker.ResizesLand(1);
        way();
        maker.ResizesLand(3);
        // And outwards, where the smaller land had no room left.
        house["outer floor"] = middle + Vector3{0, 0.42f, 8};
        maker.Finds("outer floor", "Station floor", house["outer floor"]);
        maker.ResizesLand(2);
        // `Limits` has two numbers for the land, the second of which bounds z. The outer floor
        // must be within it on the land of size 2, though it was added beyond the rest of the
        // house.
        EXPECT_LE(std::abs(Place("outer floor").z), MapRecords::WorldTerrain{.size = 2}.Limits().y);
        maker.ResizesLand(3);
        maker.ann.game.Do([&] {
            for (const auto& [name, place] : house)
                network->Destroy(*FindByName(name));
        });
    }
}

TEST_F(PiecesByMouse, ComeBackOntoTheGroundThatWasShapedSince) {
    // By another player, so that it isn't what this one takes back.
    const auto raiseGround = [&] {
        // Shapes the ground directly and in small steps. `ToSheet` turns the place on the land
        // into the one that `Touch` takes.
        maker.ann.game.Do([] {
            GroundDraft& ground = *GroundDraft::instance;
            for (int touch = 0; touch < 20; ++touch)
                ground.Touch({.place = ground.ToSheet({0, 0, -40}), .radius = 0.5f, .force = 0.003f});
        });
        maker.Does("wait 1.5");
    };
    const std::map<std::string, Vector3> places{{"floor", {0, 0.42f, -40}},      {"wall", {0, 0.42f, -38}},
                                                {"other wall", {0, 0.42f, -42}}, {"ceiling", {0, 4.82f, -40}},
                                                {"stone", {5, 0, -40}},          {"balcony", {-12, 20, -40}}};
    FindsBuilding(places);
    const auto placesNow = [&] {
        std::map<std::string, Vector3> now;
        for (const auto& [name, place] : places)
            now[name] = Place(name);
        return now;
    };
    const auto expectRise = [&](const std::map<std::string, Vector3>& before, const std::string& when) {
        // Takes the rise from "other wall", which neither loop deletes or moves, so it has simply
        // followed the ground. The balcony is at 20 in the air and has no ground to follow, hence
        // 0 for it.
        const float rise = Place("other wall").y - before.at("other wall").y;
        EXPECT_GT(rise, 0.5f);
        for (const auto& [name, place] : before) {
            const float wanted = name == "balcony" ? 0 : rise;
            EXPECT_LT(Distance(Place(name), place + Vector3::Up * wanted), name == "stone" ? 0.3f : 0.05f)
                << name << " " << when;
        }
    };
    for (const char* name : {"floor", "wall", "ceiling", "stone", "balcony"}) {
        // Read anew in each round, because the ground has risen once more each time and the pieces
        // with it.
        const std::map<std::string, Vector3> before = placesNow();
        Deletes(name);
        raiseGround();
        maker.ann.game.Do([] { DeletedThings::instance->BringBack(); });
        maker.Does("wait 0.3");
        expectRise(before, std::string("without ") + name);
    }
    for (const char* name : {"wall", "ceiling", "stone", "balcony"}) {
        const std::map<std::string, Vector3> before = placesNow();
        maker.ann.game.Do([&] {
            Company company(FindByName(name)->Get<EditorActor>());
            Company::Place there = Company::Place::Of(company.Leader()->transform);
            // The place of a company is in the room, so a way of 20 and 10 on the land has to be
            // turned into one of the room before it is added.
            there.position += WorldEditor::instance->table->transform.VectorToWorld({20, 0, 10});
            company.MoveTo(there);
            company.LetGo();
        });
        maker.Does("wait 0.3");
        ASSERT_GT(Place(name).x, before.at(name).x + 10);
        raiseGround();
        maker.Does("hold LeftControl \n tap Z \n release LeftControl \n wait 0.3");
        expectRise(before, std::string("after somebody moved ") + name);
    }
}

TEST_F(ThingsByMouse, StandOnTheGroundThatRoseWhileTheyWereInAHand) {
    const Vector3 place{5, 0, -60};
    maker.Finds("stone", "Stone 1", place);
    // Held during the whole change of the land, so the stone isn't lifted along with the ground.
    // It is never moved, and is let go where it was; only then does it have to find the new
    // height.
    maker.ann.game.Do([] { ASSERT_TRUE(FindByName("stone")->Get<EditorActor>()->BeginCarry()); });
    maker.RaisesHill(place, 0.1f);
    maker.Does("wait 1");
    maker.ann.game.Do([] { FindByName("stone")->Get<EditorActor>()->EndCarry(false); });
    maker.Does("wait 1.5");
    ASSERT_GT(maker.GroundAt(place), 3);
    EXPECT_NEAR(Place("stone").y, maker.GroundAt(place), 0.1f);
}

TEST_F(PiecesByMouse, StayAsHighAsTheirMakerHasLiftedThem) {
    maker.Finds("wall", "Station wall", {0, 0.8f, -40});
    // The wall hangs at 0.8 above level ground with nothing below it, so that height was chosen.
    // Moving it along the ground keeps it.
    Drags("wall", {6, 0, 0});
    EXPECT_LT(Distance(Place("wall"), {6, 0.8f, -40}), 0.1f);

    // Who joins nothing may also put things beside each other high up.
    maker.ann.game.Do([] { EditorOptions::instance->Set(&EditorOptions::Record::snapObjects, false); });
    maker.Finds("balcony", "Station floor", {0, 8, -25});
    maker.Finds("other balcony", "Station floor", {4, 8, -25});
    // With joining switched on, a move of 1.5 would be drawn back to the neighbour, as an earlier
    // test shows. Switched off, the floor stays where it was put, also at its height of 8.
    Drags("balcony", {-1.5f, 0, 0});
    EXPECT_LT(Distance(Place("balcony"), {-1.5f, 8, -25}), 0.1f);
}

TEST_F(PiecesByMouse, KeepTheirHouseOnItsFeetWhicheverOfThemItIsSizedBy) {
    const float floor = 0.42f;
    const std::string types = "press Size/Value \n wait 0.3 \n type ";
    // Once on the ground and once with its feet 5 above it. Sizing must keep the feet where they
    // are in both cases, so the expected heights are `lift` plus the size times the height within
    // the house.
    for (const float lift : {0.0f, 5.0f}) {
        const std::vector<std::string> house = FindsHouse("house", {3, floor + lift, -40});
        std::vector<Vector3> places;
        for (const std::string& name : house)
            places.push_back(Place(name));
        for (const auto& [touched, next] :
             std::map<std::string, std::string>{{"house roof", "house floor"},
                                                {"house floor", "house roof"},
                                                {"house left wall", "house door"}}) {
            for (const float size : {0.5f, 1.5f}) {
                Selects(touched);
                maker.Does(types + Plain(size) + " \n tap Enter \n wait 0.3");
                // At size 0.5 the floor is at `lift` + 0.21 and the roof at `lift` + 4.42 * 0.5 =
                // 2.21. The two floors have to lie evenly around x 3, so their x add up to 6 at
                // each size.
                EXPECT_NEAR(Place("house floor").y, lift + floor * size, 0.02f) << touched << " " << size;
                EXPECT_NEAR(Place("house roof").y, lift + (floor + 4) * size, 0.02f)
                    << touched << " " << size;
                EXPECT_NEAR(Place("house floor").x + Place("house other floor").x, 6, 0.05f) << touched;
            }
            // The own size is asked for through another piece than the one that was sized, so the
            // way back must not depend on which of them is selected.
            Selects(next);
            maker.Does("press \"Actions/Own size\" \n wait 0.3");
            for (std::size_t i = 0; i < house.size(); ++i)
                EXPECT_LT(Distance(Place(house[i]), places[i]), 0.02f) << house[i] << " by " << touched;
        }
        maker.ann.game.Do([] { FindByName("house floor")->Get<EditorActor>()->Group().Delete(); });
        maker.Does("wait 0.3");
    }
}

TEST_F(PiecesByMouse, GrowInTheHandWithTheirHouseOnTheGround) {
    FindsHouse("house", {3, 0.42f, -40});
    for (const std::string touched : {"house roof", "house wall"}) {
        const float before = Size("house floor");
        maker.Does(
            "aim " + maker.ann.Ask([&] { return InRoom(Place(touched) + Vector3::Up * 2); }) +
            " \n hold MouseLeft \n wait 0.1 \n hold MouseMiddle \n wheel -5 \n wait 0.3 \n release MouseLeft"
            " \n release MouseMiddle \n wait 0.3");
        EXPECT_LT(Size("house floor"), before * 0.8f) << touched;
        EXPECT_NEAR(Place("house floor").y, 0.42f * Size("house floor"), 0.05f) << touched;
    }
}

TEST_F(PiecesByMouse, MayAllStandOnLevelGround) {
    maker.ann.game.Do([] {
        for (const Catalogue::Entry& entry : Catalogue::instance->entries) {
            MapRecords::WorldActor piece = entry.thing.actor;
            piece.Position = {0, 0, -40};
            // First put at a point of level ground and then moved to where the editor itself says
            // that it stands. The two functions have to agree for each piece of the catalogue.
            piece.Position = StandingPlace(piece);
            if (IsPiece(piece)) {
                EXPECT_TRUE(MayStandThere(piece)) << piece.AddressableId;
                // 10 lower, it is below the ground, and that must be refused. Without this half a
                // check that lets everything through would pass.
                piece.Position.y -= 10;
                EXPECT_FALSE(MayStandThere(piece)) << piece.AddressableId;
            }
        }
    });
}

TEST_F(PiecesByMouse, JoinNothingThatPullsTheirHouseIntoTheGroundOrOffIt) {
    const float floor = 0.42f;
    // The roofs of a small house are as near to the one floor as those of a large one to the other.
    for (const auto& [size, height] : {std::pair{0.5f, floor}, std::pair{1.0f, 6.0f}}) {
        maker.Finds("neighbour", "Station floor", {20, height, -40});
        FindsHouse("house", {0, floor, -40});
        Selects("house roof");
        maker.Does("press Size/Value \n wait 0.3 \n type " + Plain(size) + " \n tap Enter \n wait 0.3");
        maker.ann.game.Do([] { EditorSelection::instance->Clear(); });
        // The neighbour begins at x 18. The roof reaches 2 * size to the side, so at 18 - 2.5 *
        // size a gap of half the size is left, which is close enough to join. Joining would pull
        // the small house down from 2.21 to 0.42, or lift the large one from 4.42 to 6.
        const Vector3 roof = Place("house other roof"), there{18 - 2.5f * size, roof.y, -40};
        maker.Does(maker.ann.Ask([&] { return "drag " + InRoom(roof) + " " + InRoom(there); }) +
                   " \n wait 0.3");
        EXPECT_LT((Place("house other roof") - there).Flat().Length(), 1) << size;
        EXPECT_NEAR(Place("house other floor").y, floor * size, 0.05f) << size;
        maker.ann.game.Do([] {
            FindByName("house floor")->Get<EditorActor>()->Group().Delete();
            network->Destroy(*FindByName("neighbour"));
        });
        maker.Does("wait 0.3");
    }
}

TEST_F(PiecesByMouse, JoinNothingThatPullsThemIntoTheGroundOrOffIt) {
    for (const float height : {-2.3f, 1.8f}) {
        maker.Finds("neighbour", "Station wall", {0, height, -40});
        maker.Finds("wall", "Station wall", {4, 0, -25});
        // The wall arrives at x 4, right where it would join the neighbour's side. The neighbour
        // is 2.3 too low or 1.8 too high, so the wall may stand beside it but has to keep its foot
        // at 0.
        Drags("wall", {0, 0, -15});
        EXPECT_LT(Distance(Place("wall"), {4, 0, -40}), 0.5f) << height;
        EXPECT_NEAR(Place("wall").y, 0, 0.05f) << height;
        maker.ann.game.Do([] {
            for (const char* name : {"neighbour", "wall"})
                network->Destroy(*FindByName(name));
        });
    }
}

TEST_F(ThingsByMouse, AreTakenWhereTheyAreSeen) {
    maker.Finds("arch", "Gate", {0, 0, -40});
    maker.Finds("zone", "KillVolume", {20, 0, -40});
    // The stone stands in the very middle of the zone. Pointing at it must choose the stone,
    // though the zone is in front of it, and the zone is chosen only where one points at its side.
    maker.Finds("stone", "Stone 1", {20, 0, -40});
    // By a post, within a zone, and by the zone's side.
    maker.Does("tap F \n wait 2 \n click -0.08,0.87,2.8 \n wait 0.3");
    EXPECT_EQ(Chosen(), "arch");
    maker.Does("tap MouseRight \n wait 0.2 \n click stone \n wait 0.3");
    EXPECT_EQ(Chosen(), "stone");
    maker.Does("tap MouseRight \n wait 0.2 \n click 0.33,0.85,2.88 \n wait 0.3");
    EXPECT_EQ(Chosen(), "zone");
}

TEST_F(ThingsByMouse, AreNotTakenThroughAHill) {
    maker.Finds("stone", "Stone 1", {25, 0, -50});
    const std::string fromTable = "aim stone \n wait 0.3 \n tap MouseLeft \n wait 0.3";
    // Chooses the stone along this line first, which shows that nothing is in the way yet. The
    // same script is played again after the hill, when the only difference is the ground between
    // eye and stone.
    maker.Does("tap E \n wait 0.7 \n" + fromTable);
    EXPECT_EQ(Chosen(), "stone");
    maker.ann.game.Do([] {
        EditorSelection::instance->Clear();
        const Vector2 before = GroundDraft::instance->ToSheet({22, 0, -65});
        for (int touch = 0; touch < 12; ++touch)
            GroundDraft::instance->Touch(
                {.kind = GroundDab::Kind::Raise, .place = before, .radius = 0.08f, .force = 0.05f});
    });
    maker.Does(fromTable);
    EXPECT_TRUE(maker.ann.Ask([] { return !EditorSelection::instance->Last(); }));
}

TEST_F(ThingsByMouse, LeaveTheMultitoolInTheHandThatPointsAtThem) {
    maker.Finds("stone", "Stone 1", {25, 0, -50});
    const auto heightOfHand = [&] {
        return maker.ann.Ask([] {
            const ZelvorPlayerController& rig = *ZelvorPlayerController::instance;
            // The height of the hand as seen from the eyes, so movements of the head or body don't
            // count. It has to be the same over bare land and over a thing, or the tool would be
            // lowered whenever it points at one.
            return rig.centerEyeAnchor->transform.PointToLocal(rig.MainHand()->transform.Position()).y;
        });
    };
    maker.DoesInMenu("press Ground \n wait 0.3 \n press Tools/Raise \n press Tools/Select");
    maker.Does("aim -0.3,0.8,2.6 \n wait 1");
    ASSERT_TRUE(maker.ann.Ask([] { return ZelvorPlayerController::instance->HoldsMultitool(); }));
    const float before = heightOfHand();
    maker.Does("aim stone \n wait 0.5");
    EXPECT_TRUE(maker.ann.Ask([] { return TableMouse::instance && TableMouse::instance->IsOverThing(); }));
    EXPECT_NEAR(heightOfHand(), before, 0.05f);
}

TEST_F(ThingsByMouse, JoinOnlyWhenTheBoxIsAroundAllOfThem) {
    maker.Finds("first", "Stone 1", {0, 0, -40});
    maker.Finds("second", "Stone 1", {0, 0, -46});
    maker.Finds("station", "Polar station", {10, 0, -40});
    const auto sizeOfGroup = [&] {
        return maker.ann.Ask([] { return FindByName("first")->Get<EditorActor>()->Group().size(); });
    };
    // The box goes around both stones and only part of the station, so a group of two is right.
    // Three would mean that touching the box is enough.
    maker.Does("tap F \n wait 2 \n drag -0.1,0.8,2.5 0.24,0.8,3.1 \n wait 0.3");
    EXPECT_EQ(sizeOfGroup(), 2u);
    // Escape lets go of them first, and leaves the view after that.
    const auto isFromAbove = [&] {
        return maker.ann.Ask([] { return (*FPSController::active)->IsFromAbove(); });
    };
    // The first Escape clears the selection and keeps the view from above, the second leaves the
    // view. Both are checked after the first press, because one press must not do both.
    maker.Does("tap Escape \n wait 0.3");
    EXPECT_TRUE(maker.ann.Ask([] { return !EditorSelection::instance->Last(); }));
    EXPECT_TRUE(isFromAbove());
    maker.Does("tap Escape \n wait 0.3");
    EXPECT_FALSE(isFromAbove());
}

TEST_F(ThingsByMouse, AreOneGroupForTheBoxTheCardAndTheOutlines) {
    maker.Finds("first", "Stone 1", {0, 0, -40});
    maker.Finds("second", "Agave", {0, 0, -46}, 1.2f);
    const auto selected = [&] {
        return maker.ann.Ask([] { return EditorSelection::instance->Things().size(); });
    };
    const auto shownSize = [&] {
        return maker.ann.Ask([] { return FindControl("Size/Value")->object.Get<TextField>()->Get(); });
    };
    const std::string box = "drag -0.1,0.8,2.5 0.24,0.8,3.1 \n wait 0.3 \n",
                      undo = "hold LeftControl \n tap Z \n release LeftControl \n wait 0.3 \n";
    maker.Does("tap F \n wait 2 \n" + box);
    EXPECT_EQ(selected(), 2u);
    // The card shows the largest size in the group, 1.2 and not 1, and shows the same whichever of
    // the two is selected.
    EXPECT_EQ(shownSize(), "1.2");
    // Chosen by either of them, it is as large.
    for (const char* name : {"first", "second"}) {
        Selects(name);
        EXPECT_EQ(shownSize(), "1.2");
    }
    // It is deleted and back, and the box is around a group.
    maker.Does("tap Y \n wait 0.3 \n" + undo + "tap Escape \n wait 0.3 \n" + box);
    EXPECT_EQ(selected(), 2u);
    maker.Does(undo);
    EXPECT_EQ(selected(), 1u) << "the box has changed nothing, so the grouping was taken back";
    maker.Does("hold LeftControl \n tap Y \n release LeftControl \n wait 0.3");
    EXPECT_EQ(selected(), 2u);

    // With one thing more they are a larger group.
    maker.Finds("third", "Stone 1", {0, 0, -43});
    // The stone between them is inside the same box and isn't in the group yet, so the group grows
    // from two to three.
    maker.Does("tap Escape \n wait 0.3 \n" + box);
    EXPECT_EQ(selected(), 3u);

    // The button between them is left out, but not without a word.
    maker.Does(
        "tap Escape \n wait 0.3 \n drag -0.1,0.8,2.65 0.24,0.8,3.1 \n wait 0.3 \n"
        "expect shown \"Can’t join a group: Start button\"");
    EXPECT_EQ(selected(), 3u);
}

TEST_F(ThingsByMouse, GrowEvenlyWithAZoneInTheirGroup) {
    maker.Finds("stone", "Stone 1", {0, 0, -40});
    maker.Finds("zone", "NavVolume", {0, 0, -43});
    Groups({"stone", "zone"});
    const MapRecords::WorldActor before = maker.Actor("zone");
    maker.Does("tap F \n wait 2");
    float growth = 1;
    for (const char* chosen : {"zone", "stone"}) {
        Selects(chosen);
        maker.Does("press Size/Larger \n wait 0.3");
        // Growth adds up over the two rounds, 1.25 and then 1.5625, whichever of the two was
        // selected. The zone is compared on all three axes, as its own scale isn't even, and each
        // axis has to grow by the same factor.
        growth *= 1.25f;
        EXPECT_NEAR(Size("stone"), growth, 0.001f) << chosen;
        EXPECT_LT(Distance(maker.Actor("zone").Scale, before.Scale * growth), 0.01f) << chosen;
    }
    maker.Does("press Size/Value \n wait 0.3 \n type 2 \n tap Enter \n wait 0.3");
    EXPECT_NEAR(Size("stone"), 2, 0.001f) << "it is the size of the thing, not of the zone";
}

TEST_F(ThingsByMouse, HaveRoomForAllTheirKeysInEveryLanguage) {
    maker.Finds("stone", "Stone 1", {0, 0, -40});
    Selects("stone");
    // Two changes of size of which one is taken back leave something to undo and something to
    // redo. Then each strip is measured in turn: the tap of Escape at the end of the first round
    // clears the selection and brings the second strip.
    maker.Does(
        "tap F \n wait 2 \n press Size/Larger \n wait 0.3 \n press Size/Larger \n wait 0.3 \n"
        "hold LeftControl \n tap Z \n release LeftControl");
    for (const char* strip : {"Selected", "Overseeing"}) {
        maker.Does("wait 0.3");
        maker.ann.game.Do([&] {
            const SceneObject& hints = FindFirst<EditorKeyHints>()->object;
            EXPECT_TRUE(hints.FindChild(strip)->IsActive());
            // Counts down, so that language 0 is set when the loop ends and the next round begins
            // with it. No text may overflow, and the strip as a whole has to be narrower than its
            // canvas.
            for (int language = 10; language >= 0; --language) {
                LocalizationManager::instance->SetLanguage(language);
                EXPECT_EQ(Overflowing(hints), std::vector<std::string>()) << language;
                EXPECT_LT(hints.FindChild(strip)->Get<Box>()->Extent().x, hints.Get<Canvas>()->Extent().x)
                    << language;
            }
        });
        maker.Does("tap Escape");
    }
}

TEST_F(ThingsByMouse, ReturnInTheOrderInWhichTheirMakerChangedThem) {
    const Vector3 first{0, 0, -40}, second{12, 0, -40};
    maker.Finds("first", "Stone 1", first);
    maker.Finds("second", "Stone 1", second);
    // Three steps follow each other: the first stone is moved, then deleted, then the second is
    // moved. Undo has to return them strictly in reverse, so the first stone comes back where it
    // had been moved to, and only the last undo brings it to its first place.
    maker.Does("tap F \n wait 2 \n drag first -0.3,0.8,3.2 \n wait 0.3");
    ASSERT_GT(Distance(Place("first"), first), 5);
    maker.Does("tap Y \n wait 0.3 \n expect count first is 0 \n drag second 0.4,0.8,3.3 \n wait 0.3");
    ASSERT_GT(Distance(Place("second"), second), 5);
    const std::string undo = "hold LeftControl \n tap Z \n release LeftControl \n wait 0.3 \n";
    maker.Does(undo + "expect count first is 0");
    EXPECT_LT(Distance(Place("second"), second), 0.01f);
    maker.Does(undo + "expect count first is 1");
    EXPECT_GT(Distance(Place("first"), first), 5);
    maker.Does(undo);
    EXPECT_LT(Distance(Place("first"), first), 0.01f);
}

TEST_F(ThingsByMouse, JoinAGroupAgainWhenTheOtherHalfWasAPlace) {
    maker.Finds("stone", "Stone 1", {0, 0, -40});
    maker.ann.game.Do([] {
        EditorActor& stone = *FindByName("stone")->Get<EditorActor>();
        MapThing alone = stone.Thing();
        // No other thing has this group's name, so the stone is alone though it carries one. Such
        // a stone has to be free to join others.
        alone.actor.groupUID = "lost";
        stone.Change(alone);
        EXPECT_TRUE(stone.Group().MayJoin());
    });
}

TEST_P(ThingsOfEditor, LieOnTheGroundAlsoOnTheGrid) {
    maker.ann.game.Do([] {
        EditorOptions::instance->Set(&EditorOptions::Record::snapToGrid, true);
        // A slope of some height.
        for (int touch = 0; touch < 20; ++touch)
            GroundDraft::instance->Touch({.place = {0.4f, 1.7f}, .radius = 0.3f, .force = 0.01f});
    });
    // Near the player for a hand that has to reach it, and further away for the mouse. Both give
    // the rock a place that it must have left at the end.
    const float before = maker.hasHeadset ? -75 : -40;
    maker.Finds("rock", "Crag 2", {5, 0, before});
    if (maker.hasHeadset) {
        maker.Does("walk 0.3,0,1.2 0.3");
        maker.Touches("rock");
        maker.Does(
            "hold RightGrip \n wait 0.3 \n reach 0.25,1.2,2.1 right \n wait 0.3 \n release RightGrip \n"
            "wait 0.5");
    } else {
        maker.Does("tap F \n wait 2 \n drag rock 0.25,0.9,3.1 \n wait 0.5");
    }
    const Vector3 place = Place("rock");
    // The grid has steps of 5, so the remainder of x and z by 5 has to be 0. The height isn't on
    // the grid: it follows the slope, into which the rock may sink by up to 1.5.
    EXPECT_NEAR(std::remainder(place.x, 5), 0, 0.01f);
    EXPECT_NEAR(std::remainder(place.z, 5), 0, 0.01f);
    EXPECT_NE(place.z, before);
    // It sinks into the slope.
    EXPECT_LT(place.y, maker.GroundAt(place) + 0.1f);
    EXPECT_GT(place.y, maker.GroundAt(place) - 1.5f);
}

TEST(NestsOfMaps, AllBeginTheMatchUnlessTheRulesSayOtherwise) {
    MapMaker maker;
    maker.OpensFlatMap(GameType::Conquer);
    const auto rule = [&] {
        return maker.ann.Ask(
            [] { return MapDraft::instance->Map().gameplayParameters.extraInitialSpawners; });
    };
    const auto adds = [&] {
        maker.ann.game.Do([] { WorldEditor::instance->Add("Editor_EnemySpawner"); });
        maker.Does("wait 0.3");
    };
    // Read from the map rather than assumed, since the kind of game decides with what number it
    // begins.
    const int before = rule();
    adds();
    EXPECT_EQ(rule(), before + 1);
    // Adding the nest and raising the number are one step, so one undo takes back both.
    maker.ann.game.Do([] { Deeds::instance->TakeBackLast(); });
    maker.Does("wait 0.3");
    EXPECT_EQ(rule(), before);
    // Here the maker has set the number to 0 on purpose. A further nest must not raise it then,
    // unlike above, where the rule had not been touched.
    maker.ann.game.Do([] { MapDraft::instance->Change("gameplayParameters/extraInitialSpawners", 0); });
    adds();
    EXPECT_EQ(rule(), 0);
}

// Runs each `TEST_P` once by mouse and once with a headset. The last argument names the runs, so a
// failure tells which gear it was.
INSTANTIATE_TEST_SUITE_P(ByEach, ThingsOfEditor, testing::Values(Story::Gear::Mouse, Story::Gear::Headset),
                         [](const auto& gear) {
                             return gear.param == Story::Gear::Mouse ? "Mouse" : "Headset";
                         });

TEST_F(ThingsByHand, AreGivenNumbersWithKeysAboveTheLand) {
    maker.Finds("stone", "Stone 1", {30, 0, 0});
    maker.Does("walk 1.15,0,3 0.1 \n look stone");
    Selects("stone");
    maker.Does("press Size/Value \n wait 0.5");
    maker.ann.game.Do([] {
        const Ref<Keyboard> keys = FindFirst<Keyboard>();
        ASSERT_TRUE(keys);
        const Vector3 eyes = ZelvorPlayerController::instance->centerEyeAnchor->transform.Position();
        const Canvas& panel = *keys->object.GetAbove<Canvas>();
        const MapTable& table = *WorldEditor::instance->table;
        for (const float side : {-0.5f, 0.0f, 0.5f}) {
            // Three points along the lower edge of the keys, at the left, in the middle and at the
            // right, since the extent is the whole width and height. The lower edge is where land
            // would cover the keys first.
            const Vector3 key =
                panel.transform.PointToWorld({side * panel.Extent().x, panel.Extent().y * -0.5f, 0});
            // The line from the eyes through the key either misses the land or meets it behind the
            // key. The point found is on the land, so it is turned into one of the room before the
            // distances are compared.
            const std::optional<Vector3> land = table.SurfaceAlong(eyes, (key - eyes).Normalized());
            EXPECT_TRUE(!land || Distance(table.transform.PointToWorld(*land), eyes) > Distance(key, eyes));
        }
    });
}

TEST_F(ThingsByMouse, SayNothingThatHoldsForOneKindOfDoorsOnly) {
    maker.Finds("door", "Spaceship_Wall_Int_Door_Animated", {5, 0, -75});
    maker.Finds("large door", "P_E_Gate_Full_01", {15, 0, -75});
    maker.Does("tap F \n wait 2");
    const std::string saysWhen = "expect shown \"once you play the map\"";
    Selects("door");
    // `Plays` returns whether the script went through, so the same line can be expected to fail
    // below, once a door of another kind is in the group.
    EXPECT_TRUE(maker.ann.Plays(saysWhen));
    Groups({"door", "large door"});
    EXPECT_FALSE(maker.ann.Plays(saysWhen));
}

TEST_F(ThingsByHand, KeepTheButtonWhereAHandPointsAtItWhenTheirPanelSaysNo) {
    maker.Finds("stone", "Stone 1", {5, 0, -75});
    maker.Does("look stone");
    Selects("stone");
    maker.Does("wait 0.5 \n aim Size/Value right \n wait 0.5");
    const auto place = [&] { return maker.ann.Ask([] { return FindControlPlace("Size/Value").point; }); };
    const Vector2 before = place();
    // Shows the refusal without a gesture, so the hand stays exactly where it points. Neither the
    // line that appears nor its going away, which the wait of 4 is for, may shift the button below
    // the hand.
    maker.ann.game.Do([] { SayNo("ThingIsLocked"); });
    maker.Does("wait 0.5 \n expect shown \"It is locked in place.\"");
    EXPECT_LT((place() - before).Length(), 1);
    maker.Does("wait 4");
    EXPECT_LT((place() - before).Length(), 1) << "after the line has gone";
}

TEST_F(ThingsByHand, LeaveNothingInTheAir) {
    maker.Finds("first", "Stone 1", {5, 0, -75});
    maker.Finds("second", "Agave", {12, 0, -75});
    Groups({"first", "second"});
    maker.ann.game.Do([] { EditorOptions::instance->Set(&EditorOptions::Record::fastClone, true); });
    const auto things = [&] { return maker.ann.Ask([] { return FindAll<EditorActor>(); }); };
    const std::size_t before = things().size();
    maker.Touches("first");
    maker.Does(
        "hold RightGrip \n wait 0.3 \n reach 0.1,1.3,2.1 right \n wait 0.3 \n tap RightTrigger \n wait 0.3");
    // One pull of the trigger while the hand holds the group copies both of its things. What is
    // recorded for them is on the ground, also while the hand is in the air.
    ASSERT_EQ(things().size(), before + 2);
    maker.ann.game.Do([] {
        for (const Ref<EditorActor>& thing : FindAll<EditorActor>())
            if (thing->Thing().actor.Type == "Prop") {
                EXPECT_NEAR(thing->Thing().actor.Position.y, 0, 0.2f) << thing->object.Name();
            }
    });
    // Somebody deletes what the hand holds: the other is free again, and on the ground.
    maker.ann.game.Do([] { network->Destroy(*FindByName("first")); });
    maker.Does("wait 0.5 \n release RightGrip \n wait 0.3");
    maker.ann.game.Do([] {
        const EditorActor& left = *FindByName("second")->Get<EditorActor>();
        EXPECT_FALSE(left.IsCarried());
        EXPECT_NEAR(left.Thing().actor.Position.y, 0, 0.5f);
    });
}

TEST_F(ThingsByHand, LeaveTheirGroupOnTheGroundWhenTheyComeOutOfIt) {
    // The rock begins 3 below the ground. When it is put down on level ground it comes up by 3,
    // and the stone, which already stood at 0, must not be lifted by the same amount.
    maker.Finds("rock", "Crag 1", {5, -3, -75});
    maker.Finds("stone", "Stone 1", {-8, 0, -75});
    Groups({"rock", "stone"});
    maker.Touches("rock");
    maker.Does(
        "hold RightGrip \n wait 0.3 \n reach 0.3,1.1,2 right \n wait 0.3 \n release RightGrip \n wait 0.5");
    EXPECT_GT(Distance(Place("rock"), {5, -3, -75}), 1);
    EXPECT_NEAR(Place("rock").y, 0, 0.2f);
    EXPECT_NEAR(Place("stone").y, 0, 0.2f);
}

TEST_F(ThingsByHand, JoinNoPorchThatDrawsTheirHouseIntoTheGround) {
    const float floor = 0.42f;
    maker.Finds("porch", "Station floor", {15, floor, -77});
    FindsHouse("house", {0, floor, -77});
    maker.Touches("\"house other roof\"");
    // Beside the porch, as low as that.
    maker.Does(
        "hold RightGrip \n wait 0.3 \n reach 0.21,0.82,2.07 right \n wait 0.3 \n release RightGrip \n "
        "wait 0.5");
    EXPECT_GT(Place("house floor").x, 5);
    EXPECT_NEAR(Place("house floor").y, floor, 0.05f);
    // Their walls meet it at its own height.
    maker.Touches("\"house right wall\"");
    maker.Does(
        "hold RightGrip \n wait 0.3 \n reach 0.25,0.75,2.07 right \n wait 0.3 \n release RightGrip \n "
        "wait 0.5");
    // The porch reaches from x 13 to 17, so a wall on its near edge stands at 13. This join is
    // allowed, because the height of both is the same and the house stays on the ground.
    EXPECT_LT(Distance(Place("house right wall"), {13, floor, -77}), 0.05f);
}

TEST_F(ThingsByHand, BecomeAGroupWithinAZoneAndBehindAPanel) {
    maker.Finds("zone", "KillVolume", {8, 0, -75});
    maker.Finds("stone", "Stone 1", {5, 0, -75});
    maker.Finds("agave", "Agave", {11, 0, -75});
    maker.Does("tap LeftLower \n wait 0.5 \n look stone \n hand right 0.1,-0.1,0.4 \n wait 1.2");
    // The trigger stays held over the whole stroke, and what the hand touches until it is released
    // becomes the group. The stroke begins inside the zone, which isn't touched by that, so the
    // zone's group stays empty.
    maker.Does("hold RightTrigger \n wait 0.4");
    maker.Touches("stone");
    // Its panel has opened where the hand passes.
    Selects("stone");
    maker.Does("aim \"Thing panel\" right \n wait 0.3");
    maker.Touches("agave");
    maker.Does("release RightTrigger \n wait 0.5");
    EXPECT_NE(maker.Actor("stone").groupUID, "");
    EXPECT_EQ(maker.Actor("agave").groupUID, maker.Actor("stone").groupUID);
    EXPECT_EQ(maker.Actor("zone").groupUID, "");
}

TEST_F(ThingsByHand, BecomeAGroupWhereTheyAreTouched) {
    maker.Finds("arch", "Gate", {0, 0, -75});
    maker.Finds("stone", "Stone 1", {11, 0, -75});
    maker.Does("tap LeftLower \n wait 0.5 \n look stone \n hand right 0.1,-0.1,0.4 \n wait 1.2");
    maker.Does("hold RightTrigger \n wait 0.4");
    // Touches a part of the gate, not its foot. The thing to which the part belongs has to join
    // the group.
    maker.Touches("Lintel");
    maker.Touches("stone");
    maker.Does("release RightTrigger \n wait 0.5");
    EXPECT_NE(maker.Actor("arch").groupUID, "");
    EXPECT_EQ(maker.Actor("stone").groupUID, maker.Actor("arch").groupUID);
    // The next stroke chooses that group, and whatever else it touches joins it.
    maker.Finds("agave", "Agave", {7, 0, -75});
    // In the first round the stroke touches only the stone, and the two of its group are selected.
    // In the second the agave is touched too and makes it three. The selection is cleared before
    // each, so the number comes from this stroke alone.
    for (const std::size_t touched : {2u, 3u}) {
        maker.ann.game.Do([] { EditorSelection::instance->Clear(); });
        maker.Does("hand right 0.1,-0.1,0.4 \n wait 1.2 \n hold RightTrigger \n wait 0.4");
        maker.Touches("stone");
        if (touched > 2)
            maker.Touches("agave");
        maker.Does("release RightTrigger \n wait 0.5");
        EXPECT_EQ(maker.ann.Ask([] { return EditorSelection::instance->Things().size(); }), touched);
    }
    EXPECT_EQ(maker.Actor("agave").groupUID, maker.Actor("arch").groupUID);
}

TEST_F(ThingsByHand, BecomeAGroupHoweverSoonTheHandPullsInTheAir) {
    maker.Finds("stone", "Stone 1", {5, 0, -75});
    maker.Finds("agave", "Agave", {11, 0, -75});
    maker.Finds("rock", "Crag 1", {18, 0, -75});
    const std::string begins = "tap LeftLower \n look stone \n",
                      putsDown =
                          "touch rock right \n hold RightTrigger \n wait 0.3 \n"
                          "reach 0.45,1.1,2 right \n wait 0.5 \n release RightTrigger \n";
    // Two things may come right before the pull: the change of mode, or putting a rock down. Only
    // the first script taps LeftLower, as a second tap would leave the mode again. No wait stands
    // between these steps and the pull, which is what the test is about.
    for (const std::string& before : {begins, putsDown}) {
        maker.Does(before + "hand right 0.1,-0.1,0.4 0,0,0 0.2 \n hold RightTrigger \n wait 0.4");
        maker.Touches("stone");
        maker.Touches("agave");
        maker.Does("release RightTrigger \n wait 0.5");
        EXPECT_NE(maker.Actor("stone").groupUID, "") << before;
        EXPECT_EQ(maker.Actor("agave").groupUID, maker.Actor("stone").groupUID) << before;
        EXPECT_LT(Distance(Place("stone"), {5, 0, -75}), 0.1f) << before;
        // Breaks the group, so the second round starts with single things again and its group
        // can't be a remainder of the first.
        maker.ann.game.Do([] { FindByName("stone")->Get<EditorActor>()->Group().Break(); });
        maker.Does("wait 1.2");
    }
    EXPECT_GT(Distance(Place("rock"), {18, 0, -75}), 1) << "the hand had put it down";
}

TEST_F(ThingsByHand, StandOnTheirFloorWhicheverOfThemTheHandTakes) {
    maker.RaisesHill({33, 0, -55}, 0.4f);
    const Vector3 start{4, 0, -77};
    struct Case {
        std::string held, mode, button;
    };
    // Only in precision mode a hand tells a floor from the gate on it.
    const std::string changesMode = "tap LeftLower \n wait 0.3";
    // The mode carries over from case to case. The first tap switches precision on, the second
    // case leaves it on, and the third switches it off again, so the order of the cases matters.
    for (const auto& [held, mode, button] :
         {Case{"floor", changesMode, "RightTrigger"}, Case{"gate", "", "RightTrigger"},
          Case{"stone", changesMode, "RightGrip"}}) {
        maker.Finds("floor", "Ancient floor", start);
        maker.ann.game.Do([&] {
            EditorActor& floor = *FindByName("floor")->Get<EditorActor>();
            MapThing standing = floor.Thing();
            // Sinks the floor to where it stands by itself before the others are put on it, so the
            // top that is read next is the right one.
            standing.actor.Position = StandingPlace(standing.actor);
            floor.Change(standing);
        });
        maker.Does("wait 0.3");
        const Vector3 top = maker.ann.Ask([&] { return *WorldEditor::instance->table->TopAt(start); });
        ASSERT_GT(top.y, 0.1f);
        maker.Finds("gate", "Ancient gate", top);
        maker.Finds("stone", "Stone 1", top + Vector3{1.4f, 0, 1.6f});
        Groups({"floor", "gate", "stone"});
        // The heights of gate and stone above the floor. Whichever of the three the hand holds,
        // these must be the same afterwards, though the group has moved from level ground onto the
        // slope.
        const float gate = Place("gate").y - Place("floor").y, stone = Place("stone").y - Place("floor").y;

        maker.Does(mode);
        maker.Touches(held);
        maker.Does("hold " + button + " \n wait 0.3");
        ASSERT_EQ(Chosen(), held);
        maker.Does("reach 0.45,1.1,2 right \n wait 0.5 \n release " + button + " \n wait 0.5");
        const Vector3 there = Place("floor");
        ASSERT_GT(there.x, 15) << held;
        // Where the floor would stand by itself at its new place. It may be up to 0.3 higher than
        // that with things on it, but hardly lower.
        const float standing = maker.ann.Ask([&] {
            MapRecords::WorldActor floor = FindByName("floor")->Get<EditorActor>()->Thing().actor;
            floor.Position = *WorldEditor::instance->table->GroundAt(there);
            return StandingPlace(floor).y;
        });
        // Higher where the slope would cover what stands on it.
        EXPECT_GT(there.y, standing - 0.1f) << held;
        EXPECT_LT(there.y, standing + 0.3f) << held;
        EXPECT_NEAR(Place("gate").y - there.y, gate, 0.05f) << held;
        EXPECT_NEAR(Place("stone").y - there.y, stone, 0.05f) << held;
        maker.ann.game.Do([] { FindByName("floor")->Get<EditorActor>()->Group().Delete(); });
        maker.Does("wait 0.5");
    }
}

TEST(ThingsOfTwoMakers, StayWithWhoeverTookThemFirst) {
    MapMaker maker(Story::Gear::Headset);
    maker.OpensFlatMap(GameType::Defense, [](const std::string& uid) { EditOwnMapTogether(uid); });
    const Vector3 place{5, 0, -75};
    maker.Finds("rock", "Crag 2", place);
    Story::Player& ben = maker.story.Add("Ben", Story::Gear::Headset);
    ASSERT_TRUE(ben.Plays("press Editor \n press \"Tabs/Open now\" \n press Ann \n" +
                          MapMaker::ArrivesInEditor + "walk 0.3,0,1.2 0.3"));
    // Asks in the game of the given player, so the two answers can differ. Ann must see that she
    // holds the rock and Ben must see that he doesn't, although he has closed his hand on it.
    const auto isHeldBy = [](Story::Player& player) {
        return player.Ask([] { return bool(FindByName("rock")->Get<VRInteractableItem>()->heldBy); });
    };
    maker.Does("walk 0.3,0,1.2 0.3");
    maker.Touches("rock");
    maker.Does("hold RightGrip \n wait 0.5 \n reach 0.1,1.1,2 right \n wait 0.5");
    ASSERT_TRUE(isHeldBy(maker.ann));
    ASSERT_TRUE(
        ben.Plays("touch rock right \n hold RightGrip \n wait 0.5 \n reach 0.4,1.2,1.8 right \n wait 1"));
    EXPECT_TRUE(isHeldBy(maker.ann));
    EXPECT_FALSE(isHeldBy(ben));
    maker.Does("release RightGrip \n wait 0.5");
    ASSERT_TRUE(ben.Plays("release RightGrip \n wait 0.5"));
    // Compares what both see, and not only what is recorded: the visible part of the rock has to
    // be at the same place in both games after both hands have let go.
    const auto seen = [](Story::Player& player) {
        return player.Ask([] { return FindByName("rock")->FindChild("Look")->transform.Position(); });
    };
    EXPECT_GT(Distance(maker.Actor("rock").Position, place), 1);
    EXPECT_LT(Distance(seen(maker.ann), seen(ben)), 0.001f);
}

TEST_F(ThingsByHand, StayWhenAHandOnlyChoosesThem) {
    const Vector3 place{5, 0, -75};
    maker.Finds("rock", "Crag 2", place);
    maker.Touches("rock");
    maker.Does(
        "hold RightGrip \n wait 0.5 \n reach 0.3,1.1,2 right \n wait 0.5 \n release RightGrip \n wait 1");
    const Vector3 moved = Place("rock");
    EXPECT_GT(Distance(moved, place), 1);
    maker.Does("press Head/Close \n wait 0.2");
    maker.Touches("rock");
    maker.Does("hold RightGrip \n wait 0.2 \n release RightGrip \n wait 0.5");
    EXPECT_EQ(Chosen(), "rock");
    // Compared exactly, because a short grip without movement must change nothing at all. The Undo
    // that follows then takes back the move before it, which shows that choosing left no step in
    // the history.
    EXPECT_EQ(Place("rock"), moved);
    maker.Does("press Actions/Undo \n wait 0.3");
    EXPECT_LT(Distance(Place("rock"), place), 0.05f);
}

TEST_F(ThingsByHand, AreChosenByThePullThatDrawsTheTool) {
    maker.Finds("rock", "Crag 2", {5, 0, -40});
    const auto holdsTool = [&] {
        return maker.ann.Ask([] { return ZelvorPlayerController::instance->HoldsMultitool(); });
    };
    ASSERT_FALSE(holdsTool());
    maker.Does("tap RightTrigger 0.3 \n wait 0.3");
    ASSERT_TRUE(holdsTool());
    // The hand stays as it is when the tool points at the rock.
    maker.Does("aim rock right \n wait 0.3");
    // Puts the tool away while the hand keeps pointing at the rock. The single pull that follows
    // has to draw the tool and choose the rock at once, instead of being used up by the drawing.
    maker.ann.game.Do([] { ZelvorPlayerController::instance->PutAwayHeldItem(); });
    maker.Does("wait 0.3");
    ASSERT_FALSE(holdsTool());
    maker.Does("tap RightTrigger 0.3 \n wait 0.3");
    EXPECT_EQ(Chosen(), "rock");
}

TEST_F(ThingsByHand, ComeAlongWithTheToolThatPointsAtThem) {
    maker.Finds("rock", "Crag 2", {5, 0, -40});
    const auto holdsTool = [&] {
        return maker.ann.Ask([] { return ZelvorPlayerController::instance->HoldsMultitool(); });
    };
    maker.Does(MapMaker::OpensMenu + "hand left -0.4,-0.5,0.2");
    // Takes the rock with the tool from a distance and points elsewhere before letting go. The
    // tool has to stay in the hand through all of it.
    const auto drags = [&](const std::string& to) {
        const Vector3 before = Place("rock");
        maker.Does("aim rock right \n wait 0.3 \n hold RightGrip \n wait 0.6 \n aim " + to +
                   " right \n wait 0.4 \n release RightGrip \n wait 0.4");
        EXPECT_GT(Distance(Place("rock"), before), 3);
        EXPECT_NEAR(Place("rock").y, 0, 0.3f);
        EXPECT_TRUE(holdsTool());
    };
    drags("0.4,0.8,3");
    drags("-0.1,0.8,3");

    // What was just added goes there too, whatever lies in the way.
    maker.Does("tap RightLower \n wait 0.5");
    const std::string stone = maker.Adds("Stone 1");
    // The stone was just added and waits for a place. Pointing at the rock and pulling puts the
    // stone there, and must not choose the rock instead.
    maker.Does(MapMaker::OpensMenu + "hand left -0.4,-0.5,0.2 \n aim rock right \n wait 0.3 \n" +
               "tap RightTrigger \n wait 0.4");
    EXPECT_EQ(Chosen(), stone);
    EXPECT_LT((Place(stone) - Place("rock")).Flat().Length(), 5);

    // Fine work takes empty hands, for as long as it lasts.
    for (int time = 0; time < 2; ++time) {
        maker.Does("tap LeftLower \n wait 0.5");
        EXPECT_FALSE(holdsTool());
        maker.Does("tap LeftLower \n wait 0.5");
        EXPECT_TRUE(holdsTool());
    }
}

TEST_F(ThingsByHand, ComeBackAfterTheyWereDeleted) {
    const Vector3 first{5, 0, -75}, second{-8, 0, -70};
    maker.Finds("first", "Stone 1", first);
    maker.Finds("second", "Agave", second);
    for (const char* name : {"first", "second"}) {
        Selects(name);
        maker.Does("press Actions/Delete \n wait 0.3 \n expect count " + std::string(name) + " is 0");
    }
    // The last one deleted is offered first: the agave comes back while the stone is still gone,
    // and the next press brings the stone.
    maker.Does("press \"Bring back\" \n wait 0.3 \n expect count second is 1 \n expect count first is 0");
    maker.Does("press \"Bring back\" \n wait 0.3 \n expect count first is 1");
    EXPECT_LT(Distance(Place("first"), first), 0.01f);
    EXPECT_LT(Distance(Place("second"), second), 0.01f);

    // A group comes back whole, and the offer says so.
    Groups({"first", "second"});
    Selects("first");
    maker.Does(
        "expect shown \"Agave + 1\" \n press Actions/Delete \n wait 0.3 \n expect shown \"Agave + 1\" \n"
        "press \"Bring back\" \n wait 0.3 \n"
        "expect count first is 1 \n expect count second is 1");

    // It doesn't go on offering what one doesn't want.
    const auto isPanelOpen = [&] {
        return maker.ann.Ask([] { return FindByPath("/Thing panel/Canvas")->IsActive(); });
    };
    maker.Does("press Actions/Delete \n wait 0.3");
    EXPECT_TRUE(isPanelOpen());
    // The offer alone keeps the panel open after a deletion. Closing it ends the offer, and with
    // nothing selected the panel has to go as well.
    maker.Does("press Deleted/Head/Close \n wait 0.3");
    EXPECT_FALSE(isPanelOpen());
}

TEST_F(ThingsByHand, StandOnTheGroundOnceTheirFloorIsGone) {
    const Vector3 place{1, 0.42f, -75};
    maker.Finds("floor", "Station floor", {0, 0.42f, -75});
    maker.Finds("stone", "Stone 1", place);
    Selects("floor");
    maker.Does("press Actions/Delete \n wait 0.3 \n expect count floor is 0");
    EXPECT_NEAR(Place("stone").y, 0, 0.02f);
    maker.Does("press \"Bring back\" \n wait 0.3 \n expect count floor is 1");
    EXPECT_LT(Distance(Place("stone"), place), 0.02f);
    // The same again by hand: the floor is carried away instead of deleted, and the stone comes
    // down as before. One Undo returns both.
    maker.Touches("floor");
    maker.Does(
        "hold RightGrip \n wait 0.5 \n reach 0.3,1.1,2 right \n wait 0.5 \n release RightGrip \n wait 1");
    ASSERT_GT(Distance(Place("floor"), {0, 0.42f, -75}), 5);
    EXPECT_NEAR(Place("stone").y, 0, 0.02f);
    maker.Does("press Actions/Undo \n wait 0.3");
    EXPECT_LT(Distance(Place("stone"), place), 0.02f);
}

TEST_F(ThingsByHand, ComeBackBesideWhatHadToStay) {
    maker.Finds("stone", "Stone 1", {6, 0, -40});
    SelectsGroupWithGate("stone");
    maker.Does("wait 0.3 \n press Actions/Delete \n wait 0.3 \n expect count stone is 0");
    maker.Does("press \"Bring back\" \n wait 0.3 \n expect count stone is 1");
}

TEST_F(ThingsByHand, GoToEachPlaceOfTheLandWhenTheyWereJustAdded) {
    for (const char* place : {"0.5,0.8,2.6", "0.6,0.8,3.4", "-0.4,0.8,3", "0.1,0.8,4.2"}) {
        // A new stone for each place, because a stone waits for its place only once. Each must
        // leave the spot where it was added, however near or far the hand points.
        const std::string stone = maker.Adds("Stone 1");
        const Vector3 added = Place(stone);
        maker.Does(std::string("aim ") + place + " right \n wait 0.3 \n tap RightTrigger \n wait 0.4");
        EXPECT_GT(Distance(Place(stone), added), 1) << place;
    }
}

TEST_F(ThingsByHand, LieAcrossTheWallsOfARoomWithoutBeingJoined) {
    maker.ann.game.Do([] { EditorOptions::instance->Set(&EditorOptions::Record::snapObjects, false); });
    maker.Finds("floor", "Station floor", {0, 0.42f, -75});
    for (const float turn : {0, 90, 180, 270})
        maker.ann.game.Do([&] {
            MapThing wall = Catalogue::instance->Find("Station wall")->thing;
            // Four walls around the middle of the floor, each 2 from it: the vector to the first
            // is turned by 90 degrees at a time, and the wall with it.
            wall.actor.Position = Vector3{0, 0.42f, -75} + Quaternion::Euler(0, turn, 0) * Vector3{0, 0, 2};
            wall.actor.Rotation.y = turn;
            WorldEditor::instance->Place(wall);
        });
    struct Case {
        const char* piece;
        Vector3 hand;
        float height;
    };
    for (const auto& [piece, hand, height] :
         {Case{"Station roof", {0.3f, 5.5f, -74.6f}, 4.42f}, Case{"Station floor", {0.3f, 4, -74.6f}, 4.84f},
          Case{"Station floor", {0.3f, 1, -74.6f}, 0.84f}, Case{"Station roof", {0, 6, -70.5f}, 0},
          Case{"Stone 1", {0.3f, 5.5f, -74.6f}, 0.42f}}) {
        maker.Finds("piece", piece, {-12, 0, -75});
        EXPECT_NEAR(maker.ann.Ask([&, hand = hand] {
            const Ref<EditorActor> thing = FindByName("piece")->Get<EditorActor>();
            const Transform& table = WorldEditor::instance->table->transform;
            Company company(thing);
            const Company::Place rest =
                company.AtRest({table.PointToWorld(hand), {}, thing->transform.WorldScale()});
            // Only asks where the piece would come to rest and lets go without putting it there,
            // so the piece stays where it was until it is destroyed.
            company.LetGo(false);
            return table.PointToLocal(rest.position).y;
        }),
                    height, 0.03f)
            << piece << " from " << hand.y;
        maker.ann.game.Do([] { network->Destroy(*FindByName("piece")); });
    }
}

TEST_F(ThingsByHand, JoinWhereTheHandPointsToWhenTheyWereJustAdded) {
    const float floor = 0.42f;
    maker.Finds("floor", "Station floor", {0, floor, -40});
    maker.Finds("wall", "Station wall", {0, floor, -42});
    struct Case {
        const char* piece;
        bool joins;
        Vector3 pointed, place;
    };
    for (const auto& [piece, joins, pointed, place] :
         {Case{"Station floor", true, {3.77f, 0, -40.2f}, {4, floor, -40}},
          Case{"Station wall", true, {2.6f, 0, -40.3f}, {2, floor, -40}},
          Case{"Station roof", true, {0, floor + 4, -41.8f}, {0, floor + 4, -40}},
          Case{"Station floor", false, {5, 0, -40.2f}, {5, floor, -40.2f}}}) {
        SCOPED_TRACE(piece);
        const std::string thing = maker.ann.Ask([&, piece = piece, joins = joins] {
            // Set before the thing is added, because the place is shown from then on, and what is
            // shown has to follow the same choice as the press.
            EditorOptions::instance->Set(&EditorOptions::Record::snapObjects, joins);
            return WorldEditor::instance->Add(piece)->object.Name();
        });
        maker.Does("wait 0.3 \n aim " + maker.ann.Ask([&] { return InRoom(pointed); }) +
                   " right \n wait 0.3");
        // Where the ring is before the press. It has to agree with where the thing then goes, so
        // that the player isn't surprised, also when the piece is drawn to another.
        const Vector3 shown = maker.ann.Ask([] {
            return WorldEditor::instance->table->transform.PointToLocal(
                FindFirst<PointedPlace>()->ring->transform.Position());
        });
        maker.Does("tap RightTrigger \n wait 0.4");
        EXPECT_LT(Distance(Place(thing), place), joins ? 0.02f : 0.5f);
        EXPECT_LT((shown - Place(thing)).Flat().Length(), joins ? 0.02f : 0.5f);
        maker.ann.game.Do([&] { network->Destroy(*FindByName(thing)); });
    }
}

TEST_F(ThingsByHand, StayWhereTheHandLeavesThemForTheMenu) {
    maker.Finds("rock", "Crag 2", {5, 0, -75});
    maker.Touches("rock");
    // The menu opens while the hand still holds the rock, and the grip is released behind it. That
    // release must count, or the rock would follow the hand again when the menu closes.
    maker.Does("hold RightGrip \n wait 0.5 \n reach 0.3,1.1,2 right \n wait 0.5 \n" + MapMaker::OpensMenu +
               "release RightGrip \n wait 0.5");
    const Vector3 left = Place("rock");
    maker.Does("tap RightLower \n wait 0.5 \n reach 0,1.1,1.8 right \n wait 0.5");
    EXPECT_EQ(Place("rock"), left);
    EXPECT_FALSE(maker.ann.Ask([] { return FindByName("rock")->Get<EditorActor>()->IsCarried(); }));
}

TEST_F(ThingsByHand, KeepTheirNewSizeBesideTheLand) {
    const Vector3 place{5, 0, -75};
    maker.Finds("rock", "Crag 2", place);
    maker.Touches("rock");
    // The hands start 0.1 apart, the left one closes its trigger and moves to 0.25 apart, which
    // enlarges the rock. Then the rock is let go beside the land: it returns to its place but
    // keeps the new size.
    maker.Does(
        "hold RightGrip \n wait 0.5 \n hand right 0.1,-0.3,0.5 \n hand left 0,-0.3,0.5 \n hold LeftTrigger \n"
        "wait 0.3 \n hand left -0.15,-0.3,0.5 \n wait 0.3 \n release LeftTrigger \n hand left -0.4,-0.5,0.2 "
        "\n"
        "reach 0.3,1,1 right \n wait 0.3 \n release RightGrip \n wait 0.5");
    EXPECT_LT(Distance(Place("rock"), place), 0.1f);
    EXPECT_GT(Size("rock"), 1.2f);
}

TEST_F(ThingsByMouse, LetWhoeverPutsAHeadsetOnWalk) {
    maker.Does("tap F \n wait 1 \n wear headset \n wait 1");
    // The view from above comes before the headset is put on, so whatever it does to walking by
    // keys must not be left behind for the headset.
    EXPECT_TRUE(maker.ann.Ask([] { return ZelvorPlayerController::instance->translationEnabled; }));
}

TEST_F(ThingsByHand, AreSeenFromBesideTheTableAgainAfterTheLandWasPulledNear) {
    const auto eyes = [&] {
        return maker.ann.Ask(
            [] { return ZelvorPlayerController::instance->centerEyeAnchor->transform.Position(); });
    };
    const Vector3 before = eyes();
    maker.Does("tap LeftLower \n wait 0.5");
    // Each pull draws the land towards the player, and three of them move the eyes by more than 1.
    // Without that the way back to the table would prove nothing.
    for (int pull = 0; pull < 3; ++pull)
        maker.Does(
            "hand right 0.2,-0.2,0.6 \n hold RightGrip \n wait 0.1 \n hand right 0.2,-0.5,0 0,0,0 0.3 \n"
            "release RightGrip \n wait 0.2");
    ASSERT_GT(Distance(eyes(), before), 1);
    maker.Does("tap LeftLower \n wait 0.5");
    EXPECT_NEAR(eyes().y, before.y, 0.05f);
    EXPECT_TRUE(maker.ann.Ask([] { return PlatformSizeController::instance->IsAtTable(); }));
}

TEST_F(ThingsByHand, AreSeenFromTheHeightThatTheirMakerChooses) {
    const auto eyes = [&] {
        return maker.ann.Ask(
            [] { return ZelvorPlayerController::instance->centerEyeAnchor->transform.Position().y; });
    };
    const float before = eyes();
    const std::string open = "press Settings \n press \"Body/Tabs/Others\" \n wait 0.3 \n";
    maker.DoesInMenu(open +
                     "press \"Your height\" right \n wait 0.5 \n press \"Your height\" right \n wait 0.5");
    // Two presses raise the eyes by 0.5, so each is worth 0.25. Two presses the other way have to
    // end at the first height again.
    EXPECT_NEAR(eyes(), before + 0.5f, 0.06f);
    maker.DoesInMenu(open +
                     "press \"Your height\" left \n wait 0.5 \n press \"Your height\" left \n wait 0.5");
    EXPECT_NEAR(eyes(), before, 0.06f);
}

}  // namespace
