#include <gmock/gmock.h>

#include "engine/content/Scenes.h"
#include "engine/input/GameWindow.h"
#include "engine/input/Input.h"
#include "engine/input/ScriptedInput.h"
#include "engine/network/Network.h"
#include "engine/network/testing/TestPeers.h"
#include "engine/objects/Find.h"
#include "engine/panels/Panels.h"
#include "engine/panels/Text.h"
#include "engine/scenery/Camera.h"
#include "game/foundation/scripts/AutoDestroy.h"
#include "game/foundation/scripts/DemoReseter.h"
#include "game/foundation/scripts/Exit.h"
#include "game/foundation/scripts/FPSComponentEnabler.h"
#include "game/foundation/scripts/FollowWithOffset.h"
#include "game/foundation/scripts/HealthBar.h"
#include "game/foundation/scripts/MoveCylinder.h"
#include "game/foundation/scripts/QuitGame.h"
#include "game/foundation/scripts/ShowApplicationVersion.h"
#include "game/foundation/scripts/UIOptimizer.h"
#include "game/foundation/scripts/URLOpener.h"
#include "game/foundation/settings/Saved.h"
#include "game/interaction/VRInput.h"
#include "game/testing/ManagedGame.h"
#include "game/testing/StartedGame.h"

namespace {

MATCHER_P(IsAt, place, "") {
    *result_listener << arg.x << ", " << arg.y << ", " << arg.z;
    return (arg - place).Length() < 1e-3f;
}

TEST(Scripts, WhatTheRoomSharesIsDestroyedByItsOwnerOnly) {
    TestPeers peers(AllClasses());
    peers.Write("templates/Spark.json",
                R"({"components": {"NetworkView": {}, "AutoDestroy": {"SelfDestroyTime": 1}}})");
    TestGame &master = peers.AddInRoom("Ann"), &owner = peers.AddInRoom("Ben");
    const auto sparks = [](TestGame& game) {
        std::size_t count = 0;
        game.Do([&] { count = FindAll<AutoDestroy>().size(); });
        return count;
    };
    owner.Do([] { network->Create("Spark", {}, {})->Get<AutoDestroy>()->SelfDestroyTime = 2; });
    master.Do([] { Create(*Template("Spark")); });
    peers.Run(0.5f);
    EXPECT_EQ(sparks(master), 2);
    peers.Run(1);
    EXPECT_EQ(sparks(master), 1);
    peers.Run(1);
    EXPECT_EQ(sparks(master) + sparks(owner), 0);
}

TEST(Scripts, ObjectsHideThemselvesAtOnceOrInTheirFirstFrame) {
    TestGame game(AllClasses());
    game.Write("scenes/a.json",
               R"({"objects": [{"name": "At once", "components": {"DeactivateThisOnAwake": {}}},
                                               {"name": "Later", "components": {"disableOnStart": {}}}]})");
    game.Do([] {
        Game::Current()->scenes.Load("a");
        EXPECT_FALSE(FindByName("At once"));
        EXPECT_TRUE(FindByName("Later"));
    });
    game.Step();
    game.Do([] { EXPECT_FALSE(FindByName("Later")); });
}

TEST(Scripts, ExtrasAppearOnFastMachinesAndStay) {
    ManagedGame game;
    game.Start();
    game.Do([] {
        const Ref<SceneObject> extra = CreateEmpty("Extra");
        const Ref<FPSComponentEnabler> enabler = CreateEmpty("Enabler")->Add<FPSComponentEnabler>();
        extra->SetActive(false);
        enabler->toEnable = {extra};
        enabler->enableOverFPS = 60;
        for (const auto& [frameRate, isShown] : {std::pair{59, false}, {60, true}, {30, true}}) {
            Game::Current()->clock.pinnedFrameRate = frameRate;
            enabler->SetEnabled(false);
            enabler->SetEnabled(true);
            EXPECT_EQ(extra->IsActive(), isShown) << frameRate;
        }
    });
}

TEST(Scripts, AnEscapeThatWasHeldBeforeEndsTheGameOnlyByExit) {
    const auto window = std::make_shared<GameWindow>("Test", 64, 64);
    const auto player = std::make_shared<ScriptedInput>();
    TestGame game;
    game.Do([&] {
        *gameWindow = window;
        input->sources = {player};
    });
    player->Do({.seconds = 1, .hold = {Key::Escape}});
    game.Step();
    game.Do([] { CreateEmpty("Quit")->Add<QuitGame>(); });
    game.Step();
    EXPECT_FALSE(window->IsClosed());
    game.Do([] { CreateEmpty("Exit")->Add<Exit>(); });
    game.Step();
    EXPECT_TRUE(window->IsClosed());
}

TEST(Scripts, HoldingThePadStartsTheLevelAnewAndForgetsThePlayerOnlyForMakers) {
    const auto player = std::make_shared<ScriptedInput>();
    StartedGame game;
    game.Start();
    game.Do([&] {
        input->sources = {player};
        Saved::Write("totalMinerals", 5);
        CoreSceneLoader::instance->LoadSceneLoader("Desert");
    });
    ASSERT_TRUE(game.ArrivesIn("Desert"));

    for (const bool isDebug : {false, true}) {
        Ref<SceneObject> hand;
        game.Do([&] {
            AppSettings::instance->DebugMode = isDebug;
            hand = CreateEmpty("Hand");
            hand->Add<VRInput>();
            hand->Add<DemoReseter>();
        });
        player->Do({.at = 0.2f, .seconds = 4.8f, .hold = {Key::RightStick}});
        player->Do({.at = 5.2f, .seconds = 5.3f, .hold = {Key::RightStick}});
        game.Pass(10);
        EXPECT_TRUE(hand);
        game.Pass(3);
        EXPECT_FALSE(hand);
        EXPECT_TRUE(game.ArrivesIn("Desert"));
        EXPECT_EQ(game.Holds([] { return Saved::Has("totalMinerals"); }), !isDebug);
    }
}

TEST(Scripts, AFollowerStandsBeforeItsTargetOrAtIt) {
    TestGame game;
    Ref<FollowWithOffset> follower;
    game.Do([&] {
        follower = CreateEmpty("Follower")->Add<FollowWithOffset>();
        follower->target =
            CreateEmpty("Target", {.position = Vector3{0, 5, 0}, .rotation = Quaternion::Euler({0, 90, 0})});
        follower->followRotation = follower->followYRotation = true;
        follower->followDistance = 4;
        follower->offSet = {1, 3, 0};
    });
    game.Step();
    game.Do([&] {
        EXPECT_THAT(follower->transform.Position(), IsAt(Vector3{4, 2, 0}));
        follower->followPosition = true;
    });
    game.Step();
    game.Do([&] {
        EXPECT_THAT(follower->transform.Position(), IsAt(Vector3{1, 8, 0}));
        EXPECT_THAT(follower->transform.Forward(), IsAt(Vector3{-0.8f, 0.6f, 0}));
    });
}

TEST(Scripts, PropsGoBackAndBarsFaceTheViewer) {
    TestGame game;
    Ref<SceneObject> cart, prop;
    game.Do([&] {
        cart = CreateEmpty("Cart");
        prop = CreateEmpty("Prop", {.parent = cart, .position = Vector3{1, 0, 0}});
        prop->Add<MoveCylinder>();
    });
    game.Step();
    game.Do([&] {
        prop->transform.SetPosition({9, 9, 9});
        cart->transform.SetRotation(Quaternion::Euler({0, 180, 0}));
        prop->Send("Reset");
        EXPECT_THAT(prop->transform.Position(), IsAt(Vector3{-1, 0, 0}));
        EXPECT_THAT(prop->transform.Forward(), IsAt(Vector3{0, 0, 1}));

        CreateEmpty("Eye", {.position = Vector3{-1, 3, -4}})->Add<Camera>();
        prop->Add<HealthBar>()->AlignCamera();
        EXPECT_THAT(prop->transform.Forward(), IsAt(Vector3{0, -0.6f, 0.8f}));
        EXPECT_THAT(prop->transform.Up(), IsAt(Vector3{0, 0.8f, 0.6f}));
    });
}

TEST(Scripts, TheVersionIsShownAndOnlyPagesOfTheWebAreOpened) {
    ManagedGame game;
    game.Start([](AppSettings& build) { build.CurrentVersion = "2.3.4"; });
    Ref<Text> label;
    game.Do([&] {
        label = CreateEmpty("Label")->Add<Text>();
        label->object.Add<ShowApplicationVersion>();
    });
    game.Step();
    std::string logged;
    game.Do([&] {
        EXPECT_EQ(label->Get(), "Build 2.3.4");
        Game::Current()->log.Written.Listen([&](const LogEntry& entry) { logged = entry.text; });
        label->object.Add<URLOpener>()->OpenURL("file:///nothing");
    });
    EXPECT_THAT(logged, testing::HasSubstr("no page of the web"));
    game.Restart();
}

TEST(Scripts, AFlattenedPanelKeepsItsLook) {
    WholeGame game;
    std::map<std::string, Vector3> places;
    Ref<SceneObject> panel;
    game.Do([&] {
        panel = Create(*Template("Wall panel"));
        const auto add = [](const char* name, Ref<SceneObject> parent, bool isMarked) {
            const Ref<SceneObject> element = Create(*Template("Button"), {.parent = parent});
            element->SetName(name);
            element->SetTag(isMarked ? "Test" : "");
            return element;
        };
        add("a", add("C", panel, true), true);
        add("B", add("Holder", panel, false), true);
        panel->Add<UIOptimizer>()->waitSeconds = 1;
    });
    game.Run(0.9f);
    game.Do([&] {
        Panels::Current().Update();
        for (const char* name : {"a", "B", "C", "Holder"})
            places[name] = FindByName(name)->transform.Position();
    });
    game.Run(0.2f);
    game.Do([&] {
        Panels::Current().Update();
        std::vector<std::string> order;
        for (const Ref<SceneObject>& child : panel->Children()) {
            order.push_back(child->Name());
            EXPECT_THAT(child->transform.Position(), IsAt(places[child->Name()])) << child->Name();
        }
        EXPECT_THAT(order, testing::ElementsAre("Holder", "a", "B", "C"));
    });
}

}  // namespace
