/*
 * Plays small scenes and checks what listening components are told, and in which order. A Watcher
 * writes down beginnings and ends and counts what lies between, and the fixture adds a way to make
 * triggers. The tests build a scene inside game.Do, let time pass with game.Run and compare the
 * stories, or the heights where things should fall through. They cover solids and triggers, ends
 * without a further step, listeners that destroy things while being told, and colliders that
 * change their kind.
 */
#include "engine/objects/Find.h"
#include "engine/physics/CapsuleCollider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/MeshCollider.h"
#include "engine/physics/PhysicsWorld.h"

using testing::Contains;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

namespace {

/// Notes each beginning and end, and does something at the first.
class Watcher : public Component, public ContactListener {
public:
    static void Describe(ClassOf<Watcher>&) {}

    std::vector<std::string> story;
    // Counts continuations of both kinds, one for each step and each thing that goes on touching.
    int stays = 0;
    // From the latest solid touch; triggers leave these alone.
    Vector3 impulse, normal;
    // Runs once, at the first beginning of either kind.
    std::function<void(const Contact&)> atFirst;

    void OnTouch(const Contact& contact) override {
        impulse = contact.impulse;
        // There is a first point because Contacts drops pairs without any before a solid touch can
        // begin.
        normal = contact.points.front().normal;
        Begin("touched ", contact);
    }
    void OnTouching(const Contact&) override { ++stays; }
    void OnPart(const Contact& contact) override { Note("left ", contact); }
    void OnEnter(const Contact& contact) override { Begin("met ", contact); }
    void OnStay(const Contact&) override { ++stays; }
    void OnLeave(const Contact& contact) override { Note("lost ", contact); }

private:
    // The object is the owner of the other collider, not necessarily the one the collider sits on.
    void Note(const char* what, const Contact& contact) { story.push_back(what + contact.object->Name()); }
    void Begin(const char* what, const Contact& contact) {
        Note(what, contact);
        // The function is taken out of the member before it runs, so it can't run twice and lives
        // on even if the deed destroys this Watcher.
        if (atFirst)
            std::exchange(atFirst, nullptr)(contact);
    }
};

class ContactsOfThings : public PhysicsWorld {
protected:
    static Ref<SceneObject> Trigger(Vector3 place, Vector3 size = Vector3::One,
                                    std::string name = "Trigger") {
        const Ref<SceneObject> trigger = Block(place, size, std::move(name));
        trigger->Get<Collider>()->SetTrigger(true);
        return trigger;
    }
};

TEST_F(ContactsOfThings, BothSidesHearOfATouchWithItsImpulse) {
    Ref<Watcher> ground, crate, part;
    game.Do([&] {
        ground = Ground()->Add<Watcher>();
        const Ref<RigidBody> body = Crate({0, 2, 0});
        body->SetMass(3);
        crate = body->object.Add<Watcher>();
        // A part of the body with a collider of its own, above the ground.
        part = Block({0, 3, 0}, Vector3::One * 0.5f, "Part")->Add<Watcher>();
        // The part's collider now belongs to the crate's body, but it doesn't reach the ground, so
        // its own Watcher has nothing to tell.
        part->object.SetParent(crate->object);
    });
    game.Run(2);
    game.Do([&] {
        EXPECT_THAT(ground->story, ElementsAre("touched Crate"));
        EXPECT_THAT(crate->story, ElementsAre("touched Ground"));
        EXPECT_THAT(part->story, IsEmpty());
        // It fell 1.5 metres, and both parts weigh as one.
        EXPECT_NEAR(crate->impulse.y, 3 * std::sqrt(2 * 9.81f * 1.5f), 1.5f);
        // One impulse seen from both ends: about 16.3 upwards for the crate and as much downwards
        // for the ground.
        EXPECT_NEAR(ground->impulse.y, -crate->impulse.y, 1e-4f);
        // Normals point towards the listener's own side, which is up for a crate lying on the
        // ground.
        EXPECT_NEAR(crate->normal.y, 1, 1e-3f);
        // The fall takes about 0.55 of the two seconds, and the rest is continuation.
        EXPECT_GT(ground->stays, 20);
        // Lifted out of reach in one go, so the end comes from the contact missing in the next
        // steps.
        crate->transform.SetPosition({0, 50, 0});
    });
    game.Run(0.1f);
    EXPECT_THAT(ground->story, ElementsAre("touched Crate", "left Crate"));
}

TEST_F(ContactsOfThings, TriggersNoticeAnythingWithABody) {
    Ref<Watcher> still, moving;
    Ref<SceneObject> hand;
    game.Do([&] {
        still = Trigger({0, 5, 0}, {2, 2, 2}, "Gate")->Add<Watcher>();
        Block({0, 5, -0.9f}, {3, 0.1f, 0.1f}, "Frame");  // still things don't notice each other
        // This trigger has a body of its own, so it does notice still things once it is moved
        // there.
        moving = Trigger({50, 5, 0}, {2, 2, 2}, "Aura")->Add<Watcher>();
        moving->object.Add<RigidBody>()->SetKinematic(true);
        hand = CreateEmpty("Hand", {.position = Vector3{-10, 5, 0}});
        hand->Add<RigidBody>()->SetKinematic(true);
        // The collider sits on a child, yet the story names Hand, where the body is.
        CreateEmpty("Palm", {.parent = hand})->Add<CapsuleCollider>();
        hand->FindChild("Palm")->transform.SetLocalPosition({});
        // It falls through a corner of the gate, so it comes and goes while the hand stays inside.
        Crate({0.9f, 9, 0.9f});
    });
    const auto move = [&](const Ref<SceneObject>& object, Vector3 place) {
        game.Do([&] { object->transform.SetPosition(place); });
        game.Run(0.1f);
    };
    move(hand, {0, 5, 0});
    EXPECT_THAT(still->story, ElementsAre("met Hand"));
    game.Run(3);  // both rest, and are still there
    // The crate falls 2.5 metres to the top of the gate and has left it after 5.5, well within the
    // three seconds.
    EXPECT_THAT(still->story, ElementsAre("met Hand", "met Crate", "lost Crate"));
    EXPECT_GT(still->stays, 150);
    move(hand, {-10, 5, 0});
    EXPECT_THAT(still->story, Contains("lost Hand"));
    move(moving->object, {0, 5, 0});
    // Both are met at the same place, and which comes first doesn't matter. The hand has been
    // moved away by then.
    EXPECT_THAT(moving->story, UnorderedElementsAre("met Gate", "met Frame"));
}

TEST_F(ContactsOfThings, TheEndComesWithDestructionAndSwitchingOff) {
    Ref<Watcher> gate, guest;
    game.Do([&] { gate = Trigger({}, {2, 2, 2}, "Gate")->Add<Watcher>(); });
    // The last of these switches off the gate's own collider and nothing switches it on again, so
    // it has to stay last.
    const std::function<void()> ends[] = {[&] { guest->object.Destroy(); },
                                          [&] { guest->object.SetActive(false); },
                                          [&] { guest->object.Get<Collider>()->SetEnabled(false); },
                                          [&] { guest->object.Get<Collider>()->Destroy(); },
                                          [&] { gate->object.Get<Collider>()->SetEnabled(false); }};
    for (const auto& end : ends) {
        game.Do([&] {
            const Ref<RigidBody> body = Crate({}, Vector3::One, "Guest");
            body->useGravity = false;
            guest = body->object.Add<Watcher>();
        });
        game.Run(0.1f);
        game.Do([&] {
            EXPECT_THAT(gate->story, ElementsAre("met Guest"));
            end();
            // The end is heard within end() itself, without another step. Emptying the story
            // readies it for the next round.
            EXPECT_THAT(std::exchange(gate->story, {}), ElementsAre("met Guest", "lost Guest"));
            // The first deed has destroyed the guest already, while the others leave its object
            // behind.
            if (guest)
                guest->object.Destroy();
        });
        game.Run(0.1f);
        // The end was told above and must not come a second time with the next steps.
        EXPECT_THAT(gate->story, IsEmpty());
    }
}

// There is nothing to compare here: the test passes when the steps get through each deed without a
// crash.
TEST_F(ContactsOfThings, ListenersMayDestroyWhateverTheyLike) {
    const std::function<void(const Contact&)> deeds[] = {
        [](const Contact& contact) { contact.object->Destroy(); },
        [](const Contact& contact) { contact.own.object.Destroy(); },
        [](const Contact& contact) { contact.own.Destroy(); },
        [](const Contact& contact) {
            // Takes away both sides of the touch being told and everything around them, then adds
            // a new crate in the middle of it.
            for (const Ref<Collider>& collider : FindAll<Collider>())
                collider->object.Destroy();
            Crate(contact.own.transform.Position());
        }};
    for (const auto& deed : deeds) {
        game.Do([&] {
            Ground()->Add<Watcher>();
            Trigger({0, 0.5f, 0}, {20, 1, 20})->Add<Watcher>();
            // Crates of size 1 at a spacing of 0.9 overlap their neighbours by 0.1, so touches
            // with crates, ground and trigger come together.
            for (int i = 0; i < 5; ++i)
                Crate({static_cast<float>(i) * 0.9f, 0.5f, 0})->object.Add<Watcher>()->atFirst = deed;
        });
        game.Run(0.2f);
        game.Do([&] {
            // Inactive ones are included, so that nothing is left over for the next deed.
            for (const Ref<Collider>& collider : FindAll<Collider>(Inactive::Include))
                collider->object.Destroy();
        });
    }
}

TEST_F(ContactsOfThings, DisabledListenersHearNothing) {
    Ref<Watcher> gate;
    game.Do([&] {
        gate = Trigger({}, {2, 2, 2})->Add<Watcher>();
        gate->SetEnabled(false);
        // Without gravity the crate stays inside the gate through both runs.
        Crate({})->useGravity = false;
    });
    game.Run(0.2f);
    EXPECT_THAT(gate->story, IsEmpty());
    game.Do([&] { gate->SetEnabled(true); });
    game.Run(0.2f);
    // The crate was there all along, but the gate hadn't been told, so switching it on brings the
    // beginning and not a continuation.
    EXPECT_THAT(gate->story, ElementsAre("met Crate"));
}

TEST_F(ContactsOfThings, LayersAndPairsPassThroughEachOther) {
    Ref<RigidBody> layered, paired, other;
    Ref<SceneObject> ground;
    game.Do([&] {
        ground = Ground();
        layered = Crate({-3, 0.5f, 0}), paired = Crate({0, 0.5f, 0}), other = Crate({3, 0.5f, 0});
        layered->object.layer = 11;
    });
    game.Run(4);  // asleep
    // Above 0 a crate still lies on the ground, and below it has fallen through.
    const auto heights = [&] {
        return std::vector<bool>{layered->transform.Position().y > 0, paired->transform.Position().y > 0,
                                 other->transform.Position().y > 0};
    };
    // The crates are asleep by now, so the change has to reach bodies at rest too.
    game.Do([&] { physics->IgnoreLayers(0, 11); });
    game.Run(1);
    EXPECT_THAT(heights(), ElementsAre(false, true, true));
    game.Do([&] {
        ground->Get<Collider>()->Ignore(*paired->object.Get<Collider>());
        // With the layers meeting again, the first crate is lifted back above the ground to land
        // on it, and now the ignored pair alone falls through.
        physics->IgnoreLayers(0, 11, false);
        layered->transform.SetPosition({-3, 2, 0});
    });
    game.Run(2);
    EXPECT_THAT(heights(), ElementsAre(true, false, true));
}

TEST_F(ContactsOfThings, ANewTriggerNoticesWhatRestsInIt) {
    // Kinematic and in place for a whole second, so the meeting can only come from the arrival of
    // the trigger.
    game.Do([&] { Crate({0, 5, 0})->SetKinematic(true); });
    game.Run(1);
    Ref<Watcher> gate;
    game.Do([&] { gate = Trigger({0, 5, 0}, {2, 2, 2}, "Gate")->Add<Watcher>(); });
    game.Run(0.1f);
    EXPECT_THAT(gate->story, ElementsAre("met Crate"));
}

TEST_F(ContactsOfThings, ASolidThatBecomesATriggerLetsGo) {
    Ref<Watcher> plate;
    Ref<RigidBody> crate;
    game.Do([&] {
        plate = Block({}, {4, 0.2f, 4}, "Plate")->Add<Watcher>();
        crate = Crate({0, 0.6f, 0});
    });
    game.Run(4);
    // This ends the solid touch and begins one of triggers, and the crate sinks through the plate.
    game.Do([&] { plate->object.Get<Collider>()->SetTrigger(true); });
    game.Run(1);
    EXPECT_LT(crate->transform.Position().y, -1);
    EXPECT_THAT(plate->story, ElementsAre("touched Crate", "left Crate", "met Crate", "lost Crate"));
}

}  // namespace
