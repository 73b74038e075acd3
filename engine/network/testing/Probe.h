/*
 * Gives network tests a component that records the calls, states and hooks that reach it, and
 * peers whose content is made of it. The constructor of `ProbedPeers` writes templates and scenes
 * before a game is added. Tests then create objects with `CreateIn`, look up their probes by view
 * id, and compare what was noted.
 */
#pragma once

#include <gmock/gmock.h>

#include "engine/animation/Classes.h"
#include "engine/content/Scenes.h"
#include "engine/network/Classes.h"
#include "engine/network/Network.h"
#include "engine/network/testing/TestPeers.h"
#include "engine/objects/Find.h"
#include "engine/physics/Classes.h"

/// Takes every kind of call, and notes down what happens to it.
class Probe : public Component, public Streamed {
public:
    // `Private` alone is registered without `Remote`. It still leaves a note, so a test can see
    // whether it has run.
    static void Describe(ClassOf<Probe>& it) {
        it.Remote("Say", &Probe::Say, From::Anyone);
        it.Remote("Steer", &Probe::Steer, From::Owner);
        it.Remote("Rule", &Probe::Rule, From::Master);
        it.Remote("Count", &Probe::Count, From::Anyone);
        it.Remote("Point", &Probe::Point, From::Anyone);
        it.Remote("Choose", &Probe::Choose, From::Anyone);
        it.Method("Private", &Probe::Private);
    }

    void Say(const std::string& text) {
        // The caller is asked for while the call runs: "hi" from player 2 becomes "hi from 2".
        notes.push_back(text + " from " + std::to_string(network->Caller().player));
    }
    void Steer() { notes.push_back("steered"); }
    void Rule() { notes.push_back("ruled"); }
    void Count(int number) { numbers.push_back(number); }
    void Point(Ref<NetworkPlayer> who, Ref<SceneObject> what) {
        player = who;
        target = what;
    }
    // Goes into the same list as the numbers of `Count`, so the order between the two is kept.
    void Choose(OwnedBy choice) { numbers.push_back(static_cast<int>(choice)); }
    void Private() { notes.push_back("private"); }

    void WriteState(ValueList& state) override { state.push_back(level); }
    void ReadState(StateReader& state) override {
        // `Read` throws when the value is missing or doesn't fit. Then `level` stays as it was and
        // the state isn't counted.
        level = state.Read<int>();
        ++statesRead;
    }
    bool IsUrgent() const override { return isUrgent; }

    /// Of the hooks, and of the calls with what had run by then.
    std::vector<std::string> hooks, notes;
    std::vector<int> numbers;
    Ref<NetworkPlayer> player;
    Ref<SceneObject> target;
    int level = 0, statesRead = 0;
    bool isUrgent = false;

private:
    void OnCreated() override {
        // Relies on a view beside the probe; the content below always puts the two on the same
        // object.
        const Ref<NetworkView> view = object.Get<NetworkView>();
        hooks.push_back("created by " + std::to_string(view->Owner()) + " with " +
                        std::to_string(view->CreationData().size()));
    }
    void OnNetworkCreated(const ValueList& data) override {
        // Notes only the first value, which has to be a text: `std::get` throws on another kind.
        hooks.push_back(data.empty() ? "no data" : std::get<std::string>(data[0]));
    }
    void OnFirstFrame() override {
        // One "steered" and two numbers give "first frame after 3 calls". `Point` adds to neither
        // list, so it isn't counted.
        hooks.push_back("first frame after " + std::to_string(notes.size() + numbers.size()) + " calls");
    }
};

/// Peers with a few scenes and templates full of probes.
class ProbedPeers : public TestPeers {
public:
    explicit ProbedPeers(Line line = Line::InProcess) : TestPeers(Classes(), "", line) {
        // `view` goes right behind "observed", so it is either empty or starts with a comma. The
        // result has no braces around it, which lets a name or children stand beside the
        // components.
        const auto probe = [](const std::string& view) {
            return R"("components": {"Probe": {}, "NetworkView": {"observed": ["."])" + view + "}}";
        };
        Write("templates/Avatar.json",
              "{" + probe("") + R"(, "children": [{"name": "Gun", )" + probe("") + "}]}");
        Write("templates/Tank.json", "{" + probe(R"(, "outlivesOwner": true)") + "}");
        Write("templates/Ball.json", "{" + probe(R"(, "isFree": true)") + "}");
        Write("templates/Stone.json", "{}");
        // Ends inside the open list of objects: Menu only closes it, Yard adds two more first.
        const std::string loader = R"({"objects": [{"name": "Loader", )" + probe(R"(, "id": 1)") + "}";
        Write("scenes/Menu.json", loader + "]}");
        Write("scenes/Yard.json", loader + R"(, {"name": "Gate", )" + probe(R"(, "id": 101)") +
                                      R"(}, {"name": "Cellar", "active": false, )" + probe(R"(, "id": 100)") +
                                      "}]}");
    }

private:
    // Static, because it makes an argument for the base class before this object's own members
    // exist.
    static ClassList Classes() {
        ClassList classes;
        AddAnimationClasses(classes);
        AddNetworkClasses(classes);
        AddPhysicsClasses(classes);
        classes.Add<Probe>();
        return classes;
    }
};

/// In the current game; none when there is no such view.
inline Ref<Probe> ProbeOf(int view) {
    const Ref<NetworkView> found = NetworkView::Find(view);
    return found ? found->object.Get<Probe>() : nullptr;
}

/// Returns the id of its view.
inline int CreateIn(TestGame& game, const std::string& name, OwnedBy owner = OwnedBy::Me,
                    const ValueList& data = {}) {
    int id = 0;
    // The template needs a view on its topmost object, whose id is read at once. Stone has none.
    game.Do([&] { id = network->Create(name, {1, 2, 3}, {}, owner, data)->Get<NetworkView>()->id; });
    return id;
}

inline std::vector<int> ViewsIn(TestGame& game) {
    std::vector<int> ids;
    game.Do([&] {
        // Without `Inactive::Include`, views such as that of Cellar, whose object starts inactive,
        // would be left out.
        for (const Ref<NetworkView>& view : FindAll<NetworkView>(Inactive::Include))
            ids.push_back(view->id);
    });
    return ids;
}
