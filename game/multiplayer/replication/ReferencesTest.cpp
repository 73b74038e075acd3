/*
 * Checks that references lead from objects to handles and back, that broken ones lead to nothing,
 * and what happens when two scenes share ids and paths. The tests start from the scene Yard,
 * loaded by the fixture, and work inside game.Do.
 */
#include <gmock/gmock.h>

#include "engine/content/Scenes.h"
#include "engine/network/NetworkView.h"
#include "engine/objects/Find.h"
#include "engine/testing/TestGame.h"
#include "game/Classes.h"
#include "game/multiplayer/replication/NetworkAttachment.h"
#include "game/multiplayer/replication/NetworkReference.h"

namespace {

class References : public testing::Test {
protected:
    References() {
        // Two objects are called Root and only the second has A, so a search for /Root/A/B must
        // not stop at the first. A and Gun are inactive to show that hidden objects are found too.
        game.Write("scenes/Yard.json", R"({"objects": [
            {"name": "Root", "children": [{"name": "Other"}]},
            {"name": "Root", "children": [{"name": "A", "children": [{"name": "B"}]}]},
            {"name": "Tank", "components": {"NetworkView": {"id": 101}}, "children": [
                {"name": "A", "active": false, "children": [{"name": "B"}]},
                {"name": "Gun", "active": false, "components": {"NetworkView": {"id": 102}}}]},
            {"name": "Rack", "components": {"NetworkAttachment": {"id": 7}}, "children": [
                {"name": "Box", "components": {"NetworkView": {"id": 103}}}]},
            {"name": "Hand", "components": {"PhotonViewLink": {"linkedView": "/Tank/Gun"}},
             "children": [{"name": "Finger"}]}]})");
        // Repeats attachment id 7 and the path /Root/Other of Yard, while /Root/New exists only
        // here.
        game.Write("scenes/Annex.json", R"({"objects": [
            {"name": "Root", "children": [{"name": "Other"}, {"name": "New"}]},
            {"name": "Copy", "components": {"NetworkAttachment": {"id": 7}}}]})");
        game.Do([] { Game::Current()->scenes.Load("Yard"); });
    }

    TestGame game{AllClasses()};
};

TEST_F(References, NameAnObjectByItsHandleAndLeadBackToIt) {
    // The object found is the one named, except for Finger: its link leads to Gun, so the way back
    // ends there.
    const struct {
        const char* object;
        NetworkReference reference;
        const char* found;
    } cases[] = {
        {"/Tank", {101}, "/Tank"},
        {"/Tank/Gun", {102}, "/Tank/Gun"},
        {"/Tank/A/B", {101, "A/B"}, "/Tank/A/B"},
        {"/Rack", {-7}, "/Rack"},
        {"/Rack/Box", {-7, "Box"}, "/Rack/Box"},
        {"/Hand/Finger", {102}, "/Tank/Gun"},
        {"/Root/A/B", {0, "/Root/A/B"}, "/Root/A/B"},
    };
    game.Do([&] {
        for (const auto& it : cases) {
            EXPECT_EQ(NetworkReference::FromObject(FindByPath(it.object)), it.reference) << it.object;
            EXPECT_EQ(NetUtils::GetPath(it.reference.FindObject()), it.found);
        }
        EXPECT_EQ(NetworkReference::FromIdAndPath(101, "").FindObject(), FindByPath("/Tank"));
        EXPECT_EQ(NetworkReference::FromTransform(nullptr).ToString(), "INVALID");
        EXPECT_EQ(cases[6].reference.ToString(), "/Root/A/B");
        EXPECT_THAT(cases[2].reference.ToString(), testing::StartsWith("A/B@101[/Tank"));
    });
}

TEST_F(References, LeadNowhereWithoutTheirHandleOrPath) {
    // Among these are a path without its leading slash, ids that nothing has, and a path that
    // breaks off below Tank, where A has no C. With 999 the path /Root would exist from the top,
    // but must not be tried.
    const NetworkReference lost[] = {{}, {0, ""}, {0, "Root"}, {999, "/Root"}, {-8}, {INT_MIN}, {101, "A/C"}};
    game.Do([&] {
        for (const NetworkReference& reference : lost) {
            EXPECT_FALSE(reference.FindObject()) << reference.ToString();
            EXPECT_TRUE(reference.FindComponents<Component>().empty());
        }
    });
}

TEST_F(References, AnAttachmentKeepsItsIdWhileItLivesAndTheFirstSceneWins) {
    game.Do([&] {
        Scenes& scenes = Game::Current()->scenes;
        scenes.Load("Annex", SceneMode::Add);
        // Copy asks for id 7 while Rack still holds it, so it is refused with this error and Rack
        // stays.
        EXPECT_THAT(game.TakeErrors(),
                    testing::ElementsAre("Duplicate ID, NetworkAttachment IDs must be unique!"));
        EXPECT_EQ(NetworkAttachment::Find(7)->object.Name(), "Rack");
        // Both scenes have this path and the one loaded first answers; the next check shows that
        // the later scene is still searched for what the first lacks.
        EXPECT_EQ(NetUtils::Find(nullptr, "/Root/Other")->GetScene()->Name(), "Yard");
        EXPECT_EQ(NetUtils::Find(nullptr, "/Root/New")->GetScene()->Name(), "Annex");

        // Loaded without SceneMode::Add, Annex replaces what was there. Rack is gone, so its id is
        // free for Copy.
        scenes.Load("Annex");
        EXPECT_EQ(NetworkAttachment::Find(7)->object.Name(), "Copy");
    });
}

TEST_F(References, ViewsAreSwitchedBelowAnObjectAlsoOnHiddenOnes) {
    game.Do([] {
        NetUtils::EnablePhotonView(*FindByPath("/Tank"), false);
        EXPECT_FALSE(NetworkView::Find(101)->IsEnabled());
        // Gun is inactive and still has to be reached. Box, with view 103, lies below Rack and not
        // Tank, so its view stays on.
        EXPECT_FALSE(NetworkView::Find(102)->IsEnabled());
        EXPECT_TRUE(NetworkView::Find(103)->IsEnabled());
    });
}

}  // namespace
