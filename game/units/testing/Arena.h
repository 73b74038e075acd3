#pragma once

#include <gtest/gtest.h>

#include "engine/content/Templates.h"
#include "engine/network/Network.h"
#include "engine/network/testing/TestPeers.h"
#include "engine/objects/Create.h"
#include "engine/paths/Agent.h"
#include "engine/paths/WalkArea.h"
#include "game/Classes.h"
#include "game/actors/orders/ControllableActor.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/units/TalvecAIEventsManager.h"

/// A room on a flat plain with ways for 40 m around the origin and 70 m ahead, in which a match is said to
/// run. `game` is its first player and master.
class ArenaRoom {
protected:
    ArenaRoom() : game(Join("Ann")) {}

    TestGame& Prepare() {
        TestGame& next = peers.Add();
        next.Do([] {
            Create(*Template("Managers"))->Persist();
            // Baking all of it would take longer than most tests.
            const Ref<SceneObject> ground = Template("Proving ground");
            for (const Ref<WalkArea>& area : ground->GetAll<WalkArea>()) {
                area->centre = {0, 0, 15};
                area->size = {88, 10, 110};
            }
            Create(*ground)->Persist();
            AppSettings::instance->gameState = GameState::GameInProgress;
        });
        return next;
    }
    TestGame& Join(const std::string& nick) {
        TestGame& next = Prepare();
        peers.EnterRoom(next, nick);
        return next;
    }

    /// The first player's.
    template <class T = TalvecAISystem>
    Ref<T> Spawn(const std::string& name, Vector3 place, OwnedBy owner = OwnedBy::Me) {
        Ref<T> made;
        game.Do([&] { made = network->Create(name, place, Quaternion::Identity, owner)->Get<T>(); });
        return made;
    }
    /// One that stands where it is and bears anything.
    Ref<TalvecAISystem> Dummy(const std::string& name, Vector3 place) {
        const Ref<TalvecAISystem> unit = Spawn(name, place);
        unit->isPosessed = true;
        unit->StartingHealth = unit->CurrentHealth = 100000;
        return unit;
    }
    /// That game's copy.
    template <class T>
    static Ref<T> In(TestGame& other, int id) {
        Ref<T> copy;
        other.Do([&] {
            if (const Ref<NetworkView> view = NetworkView::Find(id))
                copy = view->object.Get<T>();
        });
        return copy;
    }

    bool Sees(const std::function<bool()>& condition, float seconds = 20) {
        return peers.RunUntil(game, condition, seconds);
    }
    static float Apart(const Component& one, Vector3 place) {
        return (one.transform.Position() - place).Flat().Length();
    }
    static int Lost(const ZelvorActor& actor) { return actor.StartingHealth - actor.CurrentHealth; }

    TestPeers peers{AllClasses(), CONTENT_FOLDER};
    TestGame& game;
};

class Arena : public testing::Test, protected ArenaRoom {};
