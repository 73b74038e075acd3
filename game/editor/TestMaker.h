/*
 * Gives editor tests one player, Ann, and short calls with which she builds a map. Some work by
 * script, pressing, aiming and holding as a player would; others act directly in her game, which
 * skips the menus, and wait a little afterwards. A map has to be open before things, land or
 * ground are touched, so BeginsMap or OpensFlatMap comes first.
 */
#pragma once

#include <functional>
#include <stdexcept>
#include <string>

#include "engine/objects/Find.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/MapTable.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/beginning/NewMap.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorSelection.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/testing/Story.h"
#include "game/world/map/MapFolder.h"

/// Makes maps by mouse, or with a headset.
class MapMaker {
public:
    // The reference ann points into story, so story has to stay declared before it.
    explicit MapMaker(Story::Gear gear = Story::Gear::Mouse)
        : hasHeadset(gear == Story::Gear::Headset), ann(story.Add("Ann", gear)) {}

    /// Throws when it can't be done, and says why.
    void Does(const std::string& script) {
        // An exception also stops helpers that return a value, where a fatal assertion of the test
        // library could not be used.
        if (const testing::AssertionResult result = ann.Plays(script); !result)
            throw std::runtime_error(result.message());
    }
    void BeginsMap(const std::string& name) {
        // With a headset the name is ended by enter; with the mouse the script goes straight on to
        // Create.
        Does("press Editor \n press \"New map/Name\" \n wait 0.5 \n type \"" + name +
             "\" \n headset: press enter \n wait 0.5 \n press \"New map/Create\" \n" + ArrivesInEditor);
    }
    /// One that is flat and bare.
    void OpensFlatMap(GameType mode = GameType::Defense,
                      const std::function<void(const std::string&)>& open = EditOwnMap) {
        ann.game.Do([&] {
            // The record is written straight into the map's folder and opened from there, without
            // the page for new maps. What is passed as open decides whether others may join.
            const MapRecords::World map = NewMap(mode, "Valley", "Desert");
            PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
            open(map.UID);
        });
        Does(ArrivesInEditor);
    }
    /// On pages of the menu, which is put away afterwards.
    void DoesInMenu(const std::string& script) {
        Does(OpensMenu + script + "\n headset: tap RightLower \n headset: hand left -0.4,-0.5,0.2 \n" +
             "mouse: tap E \n wait 0.5");
    }
    void UsesTool(const std::string& tool, const std::string& from, const std::string& to) {
        // The tool is chosen first and the menu put away. Then the trigger or button stays held
        // from one place to the other, which makes it one stroke.
        DoesInMenu("press Ground \n wait 0.3 \n press \"" + tool + "\"");
        Does("aim " + from + " \n headset: hold RightTrigger \n mouse: hold MouseLeft \n wait 0.5 \n aim " +
             to + "\n wait 0.3 \n headset: release RightTrigger \n mouse: release MouseLeft \n wait 0.3");
    }
    /// From the page of things. Returns the name of its object.
    std::string Adds(const std::string& card) {
        DoesInMenu("press Things \n wait 0.3 \n press \"At hand/" + card + "\" \n wait 0.4");
        // Relies on the new thing being the one selected last.
        return ann.Ask([] { return EditorSelection::instance->Last()->object.Name(); });
    }
    /// At a place of the played world, with that name.
    void Finds(const std::string& name, const std::string& id, Vector3 place, float growth = 1) {
        ann.game.Do([&] {
            // Works on a copy, so the growth doesn't change what the catalogue holds. The UID
            // becomes the name by which FindByName finds the object.
            MapThing thing = Catalogue::instance->Find(id)->thing;
            thing.actor.UID = name;
            thing.actor.Position = place;
            thing.actor.Scale *= growth;
            WorldEditor::instance->Place(thing);
        });
        Does("wait 0.2");
    }
    void ResizesLand(int size) {
        ann.game.Do([&] { MapDraft::instance->Change("terrain/size", size); });
        Does("wait 1");
    }
    void RaisesHill(Vector3 place, float radius) {
        ann.game.Do([&] {
            GroundDraft& ground = *GroundDraft::instance;
            // Twenty light touches add up at one place. EndStroke makes them one stroke.
            for (int touch = 0; touch < 20; ++touch)
                ground.Touch({.place = ground.ToSheet(place), .radius = radius, .force = 0.01f});
            ground.EndStroke();
        });
        Does("wait 1");
    }
    float GroundAt(Vector3 place) {
        // The place must lie over the ground, as the result is used unchecked.
        return ann.Ask([&] { return GroundDraft::instance->table->GroundAt(place)->y; });
    }
    void Touches(const std::string& name) { Does("touch " + name + " right"); }
    MapRecords::WorldActor Actor(const std::string& name) {
        return ann.Ask([&] { return FindByName(name)->Get<EditorActor>()->Thing().actor; });
    }

    static inline const std::string ArrivesInEditor =
        "until scene is WorldEditor \n until health > 0 \n wait 0.5 \n";
    // The headset has to bring the left hand into view before the tap; the mouse needs a key
    // alone.
    static inline const std::string OpensMenu =
        "headset: hand left -0.12,-0.25,0.38 -30,20,0 \n headset: tap RightLower \n mouse: tap E \n wait 0.7 "
        "\n";

    const bool hasHeadset;
    Story story;
    Story::Player& ann;
};
