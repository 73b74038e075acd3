/*
 * Has a host send made-up calls, properties and objects to a guest, and checks that the guest can
 * still play and that their savings stay within bounds. `MeetIn` brings the two together in one of
 * four places. `Poisoner` then learns in the guest's game what can be called, and acts in the
 * host's game with values drawn from a seed, so a failing number can be run again. A second test
 * sends two chosen lies instead of random ones, and knows exactly what may come of them.
 */
#include <gmock/gmock.h>

#include <limits>

#include "engine/content/Content.h"
#include "engine/content/Templates.h"
#include "engine/maths/Random.h"
#include "engine/network/NetworkView.h"
#include "engine/text/Strings.h"
#include "game/match/modes/TestModes.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"

namespace {

// A method together with the view it is called on. The pointer leads into the class's own list of
// methods, which has to outlive this.
struct RemoteCall {
    int view;
    const Method* method;
};

// Looks through every view, inactive ones too, and all components beside it. A method is listed
// once for each component that has it, so those of common things are drawn more often.
std::vector<RemoteCall> AllRemoteCalls() {
    std::vector<RemoteCall> calls;
    for (const Ref<NetworkView>& view : FindAll<NetworkView>(Inactive::Include))
        for (const Ref<Component>& component : view->object.Components())
            for (const Method& method : component->Class().Methods())
                if (method.remote)
                    calls.push_back({view->id, &method});
    return calls;
}

/// Makes up what no honest master sends.
class Poisoner {
public:
    Poisoner(std::uint64_t seed, Story::Player& guest) : random(seed), calls(guest.Ask(&AllRemoteCalls)) {
        guest.game.Do([this] {
            // The guest's number, though `Act` runs as the host: the constructor asks in the
            // guest's game, and `Write` needs to know whose properties to change.
            me = network->Room().Me().number;
            for (const auto& [name, file] : Game::Current()->content.Templates())
                templates.push_back(name);
        });
    }

    /// In the host's game.
    void Act() {
        try {
            // The upper bound is left out, so this gives 0 to 9: one act in ten writes a property,
            // one creates an object, and eight call a method.
            const int what = random.Int(0, 10);
            what == 0 ? Write() : what == 1 ? Conjure() : Call();
        } catch (const std::exception&) {
            // It can't even be sent.
        }
    }

private:
    template <class T>
    T AnyOf(std::initializer_list<T> values) {
        // With seven values the index runs from 0 to 6, as the upper bound is never drawn.
        return values.begin()[random.Int(0, int(values.size()))];
    }
    float Number() {
        using Limits = std::numeric_limits<float>;
        // Values at which sums and comparisons go astray. NaN in particular fails every
        // comparison, so a check such as `x < 0` lets it pass.
        return AnyOf({0.0f, -1.0f, 1e30f, -1e30f, 1e-30f, Limits::quiet_NaN(), Limits::infinity()});
    }
    int Whole() {
        using Limits = std::numeric_limits<int>;
        // Besides the limits, at which a sum overflows, there are small numbers that fit a player
        // or an index, and the number of a real view, so that some calls hit things that exist.
        return AnyOf({0, -1, 1, 2, 5, 1 << 20, Limits::max(), Limits::min(), random.Pick(calls).view});
    }
    std::string Words() {
        // Some of these name real things and get past a lookup, others are empty, malformed or
        // very long.
        return AnyOf<std::string>({"", "../../x", "<size=900>", "Desert", "Turret", "{}", "stages/-",
                                   "\xFF\xFE", std::string(60'000, 'W')});
    }
    /// As `Method::parameters` names it. For an enumeration or a thing it may fit.
    Value Any(const std::string& kind) {
        // A plain "list" draws a new kind for every entry, so one list can mix numbers and texts.
        // Otherwise the kind of the entries is what follows the first eight characters: "list of
        // int" would give "int".
        if (kind.starts_with("list")) {
            ValueList list;
            for (int count = AnyOf({0, 1, 2, 7, 500}); count > 0; --count)
                list.push_back(Any(kind == "list" ? AnyOf({"int", "text", "Vector3"}) : kind.substr(8)));
            return list;
        }
        // Two keys that the game reads, with whole numbers of any size, and one key that may be
        // anything.
        if (kind == "table")
            return ValueTable{{"Team", Whole()}, {"GatheredResources", Whole()}, {Words(), Number()}};
        if (kind == "Vector3")
            return Vector3{Number(), Number(), Number()};
        if (kind == "rotation")
            return Quaternion{Number(), Number(), Number(), Number()};
        // What is left over is an enumeration or a thing. It may get nothing, any whole number, a
        // small one from 0 to 11 that is likely to be a valid entry, or a text.
        return kind == "bool"    ? Value(random.Int(0, 2) == 1)
               : kind == "int"   ? Value(Whole())
               : kind == "float" ? Value(Number())
               : kind == "text"  ? Value(Words())
                                 : AnyOf({Value(), Value(Whole()), Value(random.Int(0, 12)), Value(Words())});
    }

    void Call() {
        const RemoteCall& call = random.Pick(calls);
        constexpr int MostTries = 50;
        // Arguments for an enumeration or a thing are a guess, so they are drawn anew until the
        // method could take them. After 50 misses this act does nothing.
        for (int tries = 0; tries < MostTries; ++tries) {
            ValueList arguments;
            for (const std::string& kind : Split(call.method->parameters, ','))
                if (!Trimmed(kind).empty())
                    arguments.push_back(Any(std::string(Trimmed(kind))));
            if (call.method->fit(arguments) != Fit::No)
                return network->Client().CallOthers(call.view, call.method->name, arguments);
        }
    }
    /// A property of the room or the guest.
    void Write() {
        const bool isOfRoom = random.Int(0, 2) == 0;
        std::vector<std::string> names;
        for (const auto& [name, value] :
             isOfRoom ? NetUtils::RoomProperties() : network->Room().FindPlayer(me)->properties)
            names.push_back(name);
        // Overwrites a property that is already there, with a kind chosen regardless of the
        // present one: a number may turn into a list.
        const ValueTable changes{{random.Pick(names), Any(AnyOf({"int", "float", "text", "list", "table"}))}};
        isOfRoom ? network->Client().SetRoomProperties(changes)
                 : network->Client().SetPlayerProperties(me, changes);
    }
    void Conjure() {
        const std::string name = random.Pick(templates);
        const Ref<SceneObject> original = Template(name);
        const Ref<NetworkView> view = original ? original->Get<NetworkView>() : nullptr;
        // Passes over templates without a view at the top, and those whose view already has a
        // number.
        if (!view || view->id != 0)
            return;
        // The count of views and both flags are those of the template, so the object is put
        // together as usual. Only its place, its owner, which is 0 or 1, and its two arguments are
        // invented.
        network->Client().Create(
            {.views = int(original->GetAllBelow<NetworkView>(Inactive::Include).size()),
             .templateName = name,
             .position = {random.Float(-30, 30), random.Float(-2, 9), random.Float(-30, 30)},
             .owner = random.Int(0, 2),
             .outlivesOwner = view->outlivesOwner,
             .isFree = view->isFree},
            ValueList{Any("text"), Any("int")});
    }

    Random random;
    std::vector<RemoteCall> calls;
    std::vector<std::string> templates;
    int me = 0;
};

// The test turns its parameter into one of these by `% 4`, so a new place needs that number
// changed as well.
enum class Place { Desert, Editor, Quarry, PlayersMap };

/// A host and a guest.
std::pair<Story::Player*, Story::Player*> MeetIn(Place place, Story& story) {
    if (place == Place::Desert) {
        Story::Player& ann = story.Host("Ann");
        return {&ann, &story.Join("Ben", "Ann")};
    }
    if (place == Place::Editor) {
        Story::Player &ann = story.Add("Ann"), &ben = story.Add("Ben");
        const std::string arrives = "\n until scene is WorldEditor \n until health > 0 \n wait 1";
        EXPECT_TRUE(
            ann.Plays("press Editor \n press \"New map/Others\" \n press \"New map/Create\"" + arrives));
        // Ben finds the map in the list under Ann's name, so she must have opened it before he
        // looks.
        EXPECT_TRUE(ben.Plays("press Editor \n press \"Tabs/Open now\" \n press Ann" + arrives));
        return {&ann, &ben};
    }
    const bool isBuilt = place == Place::PlayersMap;
    Story::Player& ann = isBuilt ? HostIn(story, "WorldBuilder", GameType::Survival, SampleMap(11))
                                 : HostIn(story, "Quarry", GameType::CaptureTheFlag);
    return {&ann, &JoinIn(story, "Ben", isBuilt ? "WorldBuilder" : "Quarry")};
}

class HostileHost : public testing::TestWithParam<int> {};

TEST_P(HostileHost, HarmsNeitherTheGameNorTheProgressOfGuests) {
    Story story;
    // Parameters 0 to 3 visit each place once, and a hundred visit each 25 times with other seeds.
    const Place place = Place(GetParam() % 4);
    const auto [ann, ben] = MeetIn(place, story);
    if (place != Place::Editor)
        ann->game.Do([] { TheHub().StartGameBase(); });
    Poisoner poisoner(std::uint64_t(GetParam()), *ben);
    // The guest may well leave during the bombardment, which is allowed. The rounds then stop, as
    // there is nobody left to send to.
    const auto isThere = [&] { return ann->Ask([] { return network->Room().Players().size() == 2; }); };
    // At most 60 rounds of ten acts, with 0.05 between them: 600 acts in 3.
    for (int round = 0; round < 60 && isThere(); ++round) {
        for (int act = 0; act < 10; ++act)
            ann->game.Do([&] { poisoner.Act(); });
        story.peers.Run(0.05f);
    }
    story.peers.Run(1);
    // The game is whole, and the evening goes on elsewhere.
    ben->game.Do([] { CorePhotonLauncher::LeaveSession(); });
    // Ben starts a game of his own from the menu. This fails if anything the host has sent still
    // holds up his game after leaving.
    EXPECT_TRUE(
        ben->Plays("until scene is MainMenu \n wait 1 \n press \"Custom game\" \n press Right/Play \n"
                   "until scene is Desert \n until health > 0"));
    ben->game.Do([] {
        const AppSettings& settings = *AppSettings::instance;
        EXPECT_GE(settings.totalMinerals, 0);
        EXPECT_LE(settings.totalMinerals, 100'000);
        EXPECT_GE(settings.totalExpPoints, 0);
        EXPECT_LE(settings.totalExpPoints, 20'000);
    });
    // What made no sense has done nothing but that.
    for (Story::Player* player : {ann, ben})
        player->game.TakeErrors();
}

INSTANTIATE_TEST_SUITE_P(Some, HostileHost, testing::Range(0, AskedForMany() ? 100 : 4));

TEST(HostileHosts, PayNoFortuneAndSendNobodyOutOfTheWorld) {
    Story story;
    Story::Player& ann = story.Host("Ann");
    Story::Player& ben = story.Join("Ben", "Ann");
    ann.game.Do([] { TheHub().StartGameBase(); });
    const int hub = ann.Ask([] { return TheHub().object.Get<NetworkView>()->id; });
    ann.game.Do([&] {
        network->Client().CallOthers(hub, "BringAlong", {Vector3{1e30f, 0, 0}});
        // Number 2 is Ben, who came second. He is said to have gathered two billion, which the end
        // of the match would turn into pay.
        network->Client().SetPlayerProperties(2, {PlayerKeys::GatheredResources.Is(2'000'000'000)});
    });
    story.peers.Run(1);
    // The call asked for a place 1e30 away, and he must still stand within 1000 of the origin.
    EXPECT_LT(ben.Ask(Senses::Feet).Length(), 1000);
    ann.game.Do([] { TheHub().SetGameEnded(true); });
    ASSERT_TRUE(ben.Plays("until state is GameEnded \n wait 1"));
    // Exactly the most that one match may bring, so the claim was cut down and not thrown away.
    EXPECT_EQ(ben.Ask([] { return AppSettings::instance->totalMinerals; }), 100'000);
    EXPECT_LE(ben.Ask([] { return AppSettings::instance->totalExpPoints; }), 20'000);
}

}  // namespace
