/*
 * Plays several games of one Story in this process and measures the host's frames while a guest
 * creates, kills, calls or writes as much as it can. In the benchmarks with such a guest, a round
 * empties the frame times and the gap gathered so far, lets the guest act, runs the peers and
 * reads both again. HonestPair supplies the gap: its two players keep changing a property, and
 * each counts the frames in which it saw no change from the other. Rows go to stdout as they are
 * ready, and the worst figures become counters.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <array>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <optional>
#include <utility>

#include "bench/PlayedMatch.h"
#include "engine/content/Content.h"
#include "engine/content/Templates.h"
#include "engine/network/MadeByMaster.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Drawn.h"
#include "game/actors/LivingActors.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/sessions/CorePhotonLauncher.h"

// What guests can make the host do: create each template that they may, a hundred times, and take each call
// that anybody may send, as fast as it comes through. "Gap" is for how long the host and an honest guest
// heard nothing of each other meanwhile, though both spoke all the time.

namespace {

constexpr int Copies = 100;

// What has to be passed to Client().Create along with the template's name. `views` counts the
// views of the whole tree, inactive ones too.
struct Kind {
    std::string name;
    int views = 1;
    bool outlivesOwner = false, isFree = false;
};

// Needs a current game, so it is handed to Ask, which runs it in that of a player.
std::vector<Kind> KindsOfGuests() {
    std::vector<Kind> kinds;
    for (const auto& [name, file] : Game::Current()->content.Templates()) {
        const Ref<SceneObject> original = Template(name);
        const Ref<NetworkView> view = original ? original->Get<NetworkView>() : nullptr;
        // The view has to be on the root object and still have the id 0, and the root must not be
        // marked as MadeByMaster.
        if (view && view->id == 0 && !original->Get<MadeByMaster>())
            kinds.push_back({name, int(original->GetAllBelow<NetworkView>(Inactive::Include).size()),
                             view->outlivesOwner, view->isFree});
    }
    return kinds;
}

struct Frames {
    double median = 0, longest = 0;
};

/// In milliseconds, since the last call.
Frames FramesOf(Story& story, Story::Player& player) {
    std::vector<float> frames = story.peers.TakeFrames(player.game);
    std::ranges::sort(frames);
    // Needs at least one frame since the last call, as an empty list has neither a middle nor an
    // end. Of 45 frames, the median is the one at index 22.
    return {frames[frames.size() / 2] * 1000.0, frames.back() * 1000.0};
}

Frames FramesOf(Story& story, Story::Player& player, float seconds) {
    // Throws away the frames before, so that only those of the coming `seconds` count. The peers
    // run without the HonestPair here, so this time adds nothing to its gap.
    story.peers.TakeFrames(player.game);
    story.peers.Run(seconds);
    return FramesOf(story, player);
}

/// The host and a guest who only play.
class HonestPair {
public:
    HonestPair(Story& story, Story::Player& host, Story::Player& guest)
        : story(story), sides{Side{host}, Side{guest}} {}

    void Run(float seconds) {
        // A call with 1 / 90.0f makes exactly one step, on which the floods below rely to act once
        // a frame.
        for (float left = seconds; left > 0; left -= Frame) {
            // Less often than players may change something about themselves.
            if (++beat % 3 == 0)
                for (const Side& side : sides)
                    side.player.game.Do([&] { network->Client().SetMyProperties({{"beat", beat}}); });
            story.peers.Run(Frame);
            for (Side& side : sides)
                side.Listen();
        }
    }
    /// In seconds, since the last call.
    double TakeGap() {
        // Takes the worse of both sides and starts `longest` anew, but leaves `silence` running: a
        // gap that is still open goes on counting in the next measurement. 18 silent frames make
        // 0.2 seconds. Even with prompt delivery two frames pass between beats, which shows as
        // 0.02.
        int gap = 0;
        for (Side& side : sides)
            gap = std::max(gap, std::exchange(side.longest, 0));
        return gap * Frame;
    }

private:
    static constexpr float Frame = 1 / 90.0f;

    struct Side {
        Story::Player& player;
        // The last beat heard, the frames since it changed, and the most such frames since
        // TakeGap.
        int heard = 0, silence = 0, longest = 0;

        void Listen() {
            // Stays 0 if the other has no beat yet or is gone from the room, and a lasting 0
            // counts as silence too.
            int now = 0;
            player.game.Do([&] {
                // Skips the player itself, whose own beat would hide any gap. The measured guest
                // sets no "beat", so what is found belongs to the partner.
                for (const auto& [number, other] : network->Room().Players())
                    if (const auto found = other.properties.find("beat");
                        found != other.properties.end() && number != network->Room().Me().number)
                        now = std::get<int>(found->second);
            });
            // Stores the new beat and compares the old one with it. With 6 heard before, another 6
            // lengthens the silence, and a 9 ends it.
            silence = std::exchange(heard, now) == now ? silence + 1 : 0;
            longest = std::max(longest, silence);
        }
    };

    Story& story;
    Side sides[2];
    int beat = 0;
};

/// Ann's match, with an honest guest, and with one who does what is measured.
struct VisitedMatch {
    // The order of the members matters, as they are initialized from top to bottom: the story
    // first, then Ann's room, then Ben, and Cat last, when the pair is made.
    Story story;
    Story::Player &host = story.Host("Ann"), &guest = story.Join("Ben", "Ann");
    HonestPair pair{story, host, story.Join("Cat", "Ann")};

    // Lets the beats get going before anything is measured.
    VisitedMatch() { pair.Run(2); }
};

void GuestObjects(benchmark::State& state) {
    VisitedMatch match;
    auto& [story, host, guest, pair] = match;
    // Names a single template to measure; without it, each kind has its turn.
    const char* only = std::getenv("KELTARS_TEMPLATE");
    double worst = 0;
    for ([[maybe_unused]] auto round : state) {
        std::printf("%-32s %9s %9s %9s %6s %7s\n", "a hundred of", "before ms", "after ms", "worst ms",
                    "gap s", "errors");
        for (const Kind& kind : host.Ask(&KindsOfGuests)) {
            if (only && kind.name != only)
                continue;
            const Frames before = FramesOf(story, host, 0.5f);
            // The log keeps counting through the whole match, so a row shows the difference to
            // this.
            const int errors = host.game.Get().log.Count(LogLevel::Error);
            std::vector<int> made;
            // Ten rows of ten, three apart, from (-15, 1, 0) to (12, 1, 27). The numbers that
            // Create returns are kept to destroy the copies later.
            guest.game.Do([&] {
                for (int i = 0; i < Copies; ++i)
                    made.push_back(
                        network->Client().Create({.views = kind.views,
                                                  .templateName = kind.name,
                                                  .position = {float(i % 10) * 3 - 15, 1, float(i / 10) * 3},
                                                  .owner = network->Room().Me().number,
                                                  .outlivesOwner = kind.outlivesOwner,
                                                  .isFree = kind.isFree}));
            });
            // The guest has asked for its objects but the peers have not run since, so `coming`
            // holds the frames in which they reach the host.
            story.peers.TakeFrames(host.game);
            pair.TakeGap();
            pair.Run(2);
            const Frames coming = FramesOf(story, host);
            // What the copies cost once they are there, apart from the shock of their coming.
            const Frames after = FramesOf(story, host, 0.5f);
            std::printf("%-32s %9.2f %9.2f %9.1f %6.2f %7d\n", kind.name.c_str(), before.median, after.median,
                        coming.longest, pair.TakeGap(), host.game.Get().log.Count(LogLevel::Error) - errors);
            std::fflush(stdout);
            // Compares medians, so a single long frame shows in the table but not in this counter.
            // It starts from 0, so a host that got faster does not turn it negative.
            worst = std::max(worst, after.median - before.median);
            guest.game.Do([&] {
                for (const int view : made)
                    network->Client().Destroy(view);
            });
            // The service lets a guest create so many, and then some in each second.
            story.peers.Run(6);
        }
    }
    state.counters["worst_ms"] = worst;
}
// The body has its own fixed spans of game time, so one iteration does, and the time reported is
// that of the whole table.
BENCHMARK(GuestObjects)->Iterations(1)->Unit(benchmark::kSecond);

/// As many of each structure with a gun as the service lets a guest have, set to work for their side; and as
/// many again after leaving them behind.
void GuestBases(benchmark::State& state) {
    constexpr int Most = 450;
    VisitedMatch match;
    auto& [story, host, first, pair] = match;
    // A pointer, since Dan takes Ben's place in the second visit and a reference could not be
    // turned to him.
    Story::Player* guest = &first;
    const std::string name = std::array{"Turret", "SAM", "Tower", "BunkerTower"}[std::size_t(state.range(0))];
    state.SetLabel(name);
    const std::vector<Kind> kinds = host.Ask(&KindsOfGuests);
    // The iterator is used as it comes, so each of the four names has to be among the kinds that
    // guests may create.
    const Kind& kind = *std::ranges::find(kinds, name, &Kind::name);
    const Frames before = FramesOf(story, host, 0.5f);
    double longest = 0, gap = 0;
    for ([[maybe_unused]] auto round : state)
        for (int visit = 0; visit < 2; ++visit) {
            // Ben leaves and Dan joins as a new player, who can create his own share beside
            // whatever stayed behind. The gap and the frames of this change are dropped right
            // after.
            if (visit > 0) {
                guest->game.Do([] { CorePhotonLauncher::LeaveSession(); });
                pair.Run(3);
                guest = &story.Join("Dan", "Ann");
            }
            pair.TakeGap();
            story.peers.TakeFrames(host.game);
            // Fifteen rows of thirty, with x from -45 to 42 and z from -45 to 39 in steps of 6.
            // The second visit is moved by 3 and so stands between the rows of the first.
            guest->game.Do([&] {
                for (int i = 0; i < Most; ++i) {
                    const int view = network->Client().Create(
                        {.views = kind.views,
                         .templateName = name,
                         .position = {float(i % 30) * 3 - 45, 0, float(i / 30) * 6 - 45 + float(visit) * 3},
                         .owner = network->Room().Me().number,
                         .outlivesOwner = kind.outlivesOwner,
                         .isFree = kind.isFree});
                    // Runs in the guest's game, so MyTeam is the guest's side.
                    GameControllerBase::instance->SetStructureParameters(GameControllerBase::MyTeam(), view);
                }
            });
            pair.Run(8);
            // Must be read in each visit, because the next one throws the gathered frames away.
            longest = std::max(longest, FramesOf(story, host).longest);
            gap = std::max(gap, pair.TakeGap());
        }
    state.counters["before_ms"] = before.median;
    // Measured after both visits, with whatever is still standing by then.
    state.counters["after_ms"] = FramesOf(story, host, 1).median;
    state.counters["worst_ms"] = longest;
    state.counters["gap_s"] = gap;
    // Counts the structures that the host knows, whoever made them, so it can include some of the
    // match itself.
    state.counters["left"] = host.Ask([&] {
        return double(std::ranges::count_if(livingActors->All(), [](const auto& actor) {
            return actor->actorType == ZelvorActor::ActorType::Structure;
        }));
    });
}
BENCHMARK(GuestBases)->DenseRange(0, 3)->Iterations(1)->Unit(benchmark::kSecond);

/// A guest's army falls as soon as it stands, again and again: what the dead leave lies on every peer.
void GuestDead(benchmark::State& state) {
    VisitedMatch match;
    auto& [story, host, guest, pair] = match;
    const char* only = std::getenv("KELTARS_TEMPLATE");
    double worst = 0;
    for ([[maybe_unused]] auto round : state) {
        std::printf("%-32s %9s %9s %9s %6s %7s\n", "falling", "before ms", "median ms", "worst ms", "gap s",
                    "objects");
        for (const char* kind : {"CombatDroid", "Drone", "Tank", "Mech", "RideableWalker", "RideableDropship",
                                 "Turret", "Tower", "TeamBeacon", "ProximityMine"}) {
            // Goes through a string_view, since comparing two `const char*` would compare
            // addresses.
            if (only && std::string_view(kind) != only)
                continue;
            const Frames before = FramesOf(story, host, 0.5f);
            std::vector<Ref<SceneObject>> standing;
            pair.TakeGap();
            story.peers.TakeFrames(host.game);
            std::size_t most = 0;
            // Fifty rounds of a tenth of a second make 500 objects of a kind in about five
            // seconds. Each round strikes down the ten of the round before, then sets up ten new
            // ones, whose rows repeat after ten rounds.
            for (int tenth = 0; tenth < 50; ++tenth) {
                guest.game.Do([&] {
                    // An object may be gone by now or have no ZelvorActor, and is then passed
                    // over.
                    for (const Ref<SceneObject>& object : standing)
                        if (const Ref<ZelvorActor> actor = object ? object->Get<ZelvorActor>() : nullptr)
                            actor->TakeDamage(1'000'000, DamageType::KillVolume, 0, actor->object, nullptr);
                    standing.clear();
                    for (int i = 0; i < 10; ++i)
                        standing.push_back(
                            network->Create(kind, {float(i) * 4 - 20, 0.5f, float(tenth % 10) * 4 - 20}, {}));
                });
                pair.Run(0.1f);
                // Asked in each round, since remains may vanish again and the count at the end
                // could miss the peak.
                most = std::max(most, host.Ask([] { return FindAll<Drawn>().size(); }));
            }
            const Frames frames = FramesOf(story, host);
            std::printf("%-32s %9.2f %9.2f %9.1f %6.2f %7zu\n", kind, before.median, frames.median,
                        frames.longest, pair.TakeGap(), most);
            std::fflush(stdout);
            // Takes the longest single frame, unlike GuestObjects, which compares medians.
            worst = std::max(worst, frames.longest);
            pair.Run(8);
        }
    }
    state.counters["worst_ms"] = worst;
}
BENCHMARK(GuestDead)->Iterations(1)->Unit(benchmark::kSecond);

/// One of each class and method that anybody may call, or only the owner, on what is there in a match.
struct OpenCall {
    std::string name;
    int view;
    // Points into the class's own list of methods, which has to stay in place as long as the calls
    // are used.
    const Method* method;
};

// Has to run in the game of the player who will call, since From::Owner is judged by that player's
// number.
std::vector<OpenCall> OpenCalls(From who) {
    std::vector<OpenCall> calls;
    for (const Ref<NetworkView>& view : FindAll<NetworkView>()) {
        if (who == From::Owner && view->Owner() != network->Room().Me().number)
            continue;
        for (const Ref<Component>& component : view->object.Components())
            for (const Method& method : component->Class().Methods()) {
                const std::string name = component->Class().Name() + "." + method.name;
                // The name of class and method is the key, so of many tanks only the first view
                // found gets an entry for a method that they share.
                if (method.remote == who && std::ranges::count(calls, name, &OpenCall::name) == 0)
                    calls.push_back({name, view->id, &method});
            }
    }
    return calls;
}

/// Something that an honest player might mean, another one each time.
std::optional<ValueList> ArgumentsFor(const Method& method, int turn) {
    // Moves on with each turn, along x first: turn 60 gives (-30, 0, -29) and turn 61 gives (-29,
    // 0, -29).
    const Vector3 place{float(turn % 60) - 30, 0, float(turn / 60 % 60) - 30};
    const std::vector<Value> all{
        Value(),      Value(turn % 3), Value(place),       Value(ValueList{place, -place}),
        Value(true),  Value(1.5f),     Value("Desert"),    Value(Quaternion::Identity),
        ValueTable{}, ValueList{},     ValueList{1, 2, 3}, ValueList{"Desert"}};
    // The parameters are one text with commas between them: "a, b" has one comma and so two
    // parameters, and an empty text has none.
    const auto count = std::size_t(std::ranges::count(method.parameters, ',')) + !method.parameters.empty();
    // Four parameters already mean 12 * 12 * 12 * 12 = 20,736 combinations to try, and this is
    // done anew in each frame. Five would be twelve times that.
    if (count > 4)
        return {};
    ValueList arguments(count);
    std::size_t combinations = 1;
    for (std::size_t i = 0; i < count; ++i)
        combinations *= all.size();
    std::optional<ValueList> found;
    Fit best = Fit::No;
    // Reads `number` as digits to the base of 12, the first argument being the lowest. With two
    // parameters, 14 gives the digits 2 and 1, which are `place` and `turn % 3`. Without
    // parameters there is one combination, the empty list.
    for (std::size_t number = 0; number < combinations; ++number) {
        std::size_t left = number;
        for (Value& argument : arguments) {
            argument = all[left % all.size()];
            left /= all.size();
        }
        // A none fits every reference, and is the least that one can say.
        if (const Fit fit = method.fit(arguments); fit > best) {
            // Only a better fit replaces the one found, so among equals the earliest stays. If
            // none is above Fit::No, the result is empty and the caller sends nothing.
            best = fit;
            found = arguments;
        }
    }
    return found;
}

/// What a guest's calls cost the host, sent as fast as the room service takes them: many at once, then a
/// flood.
void GuestCalls(benchmark::State& state) {
    VisitedMatch match;
    auto& [story, host, guest, pair] = match;
    const From who = state.range(0) == 0 ? From::Anyone : From::Owner;
    // Gives the guest things of its own, as calls of the owner need views that belong to it. For
    // these, a copy of each kind that guests may create is added.
    std::vector<std::string> own{"Mech", "Tank", "Bunker", "RideableTank", "Turret", "AK2_Rifle"};
    if (who == From::Owner)
        for (const Kind& kind : guest.Ask(&KindsOfGuests))
            own.push_back(kind.name);
    guest.game.Do([&] {
        for (int i = 0; i < std::ssize(own); ++i)
            network->Create(own[std::size_t(i)], {float(i % 20) * 4 - 40, 0, float(i / 20) * 4}, {});
    });
    story.peers.Run(3);
    // Compared with the end of "Class.method", so the name of a method alone picks it in each
    // class that has it.
    const char* only = std::getenv("KELTARS_CALL");
    double worst = 0;
    for ([[maybe_unused]] auto round : state) {
        std::printf("%-56s %9s %9s %6s %9s\n", "floods of", "median ms", "worst ms", "gap s", "errors");
        for (const OpenCall& call : guest.Ask([&] { return OpenCalls(who); })) {
            if (only && !call.name.ends_with(only))
                continue;
            const int errors = host.game.Get().log.Count(LogLevel::Error);
            story.peers.TakeFrames(host.game);
            pair.TakeGap();
            int turn = 0;
            // About two seconds: 4,000 calls in the first frame and 15 in each of the other 179,
            // together 6,685.
            for (int frame = 0; frame < 180; ++frame) {
                guest.game.Do([&] {
                    // Chosen once a frame and repeated in all its calls, since trying the
                    // combinations is dear. Without fitting arguments the frames still run and the
                    // row shows an idle host.
                    const std::optional<ValueList> arguments = ArgumentsFor(*call.method, ++turn);
                    for (int i = 0; arguments && i < (frame == 0 ? 4000 : 15); ++i)
                        network->Client().CallOthers(call.view, call.method->name, *arguments);
                });
                pair.Run(1 / 90.0f);
            }
            const Frames frames = FramesOf(story, host);
            std::printf("%-56s %9.2f %9.1f %6.2f %9d\n", call.name.c_str(), frames.median, frames.longest,
                        pair.TakeGap(), host.game.Get().log.Count(LogLevel::Error) - errors);
            std::fflush(stdout);
            worst = std::max(worst, frames.longest);
            pair.Run(6);
        }
    }
    state.counters["worst_ms"] = worst;
}
BENCHMARK(GuestCalls)->ArgName("owner")->Arg(0)->Arg(1)->Iterations(1)->Unit(benchmark::kSecond);

/// What a guest writes about itself and the room, which is neither an object nor a call.
void GuestWords(benchmark::State& state) {
    // `say` uses the network of the current game, so it has to be called within the guest's Do.
    struct Word {
        const char* name;
        std::function<void(int turn)> say;
    };
    // Switches between two values from turn to turn, so that each write is a change and not a
    // repetition.
    const auto own = [](const char* name, Value one, Value other) {
        return [=](int turn) { network->Client().SetMyProperties({{name, turn % 2 == 0 ? one : other}}); };
    };
    const auto room = [](const char* name, Value one, Value other) {
        return [=](int turn) { network->Client().SetRoomProperties({{name, turn % 2 == 0 ? one : other}}); };
    };
    // The first entry says nothing and gives the figures of an undisturbed room to compare the
    // others with.
    const std::vector<Word> words{
        {"nothing", [](int) {}},
        {"names", [](int turn) { network->Client().SetNick("Ben" + std::to_string(turn)); }},
        {"what nobody knows", own("x", 1, 2)},
        {"bodies", own("Avatar", "Avatar2", "Avatar3")},
        {"heads", own("AvatarHead", "1", "2")},
        {"teams", own("Team", 0, 1)},
        {"health", own("Health", 50, 60)},
        {"a room's x", room("x", 1, 2)},
        {"a room's next map", room("NextMap", "aaa", "bbb")},
        {"a room's map", room("MapUID", "aaa", "bbb")},
        {"a room's name", room("PlayerName", "Nobody", "Somebody")},
        {"owners",
         [](int) {
             // Claims each free view that the guest knows, whoever has it at the time.
             for (const Ref<NetworkView>& view : FindAll<NetworkView>())
                 if (view->isFree)
                     network->Client().SetOwner(view->id, network->Room().Me().number);
         }},
    };
    const bool isInLobby = state.range(0) != 0;
    Story story;
    Story::Player& host = isInLobby ? story.Add("Ann") : story.Host("Ann");
    if (isInLobby)
        Need(host.Plays(Story::IntoOwnLobby));
    // The return type is spelled out because a plain lambda would return a copy of the player
    // instead of the one in the story.
    const auto join = [&](const char* name) -> Story::Player& {
        Story::Player& guest = isInLobby ? story.Add(name) : story.Join(name, "Ann");
        if (isInLobby)
            Need(guest.Plays("press \"Join a game\" \n press Ann \n until scene is Lobby"));
        return guest;
    };
    Story::Player& guest = join("Ben");
    // Made by hand instead of by VisitedMatch, which can only host a match and not a lobby.
    HonestPair pair(story, host, join("Cat"));
    pair.Run(3);
    double worst = 0;
    for ([[maybe_unused]] auto round : state) {
        std::printf("%-32s %9s %9s %6s %7s\n", "floods of", "median ms", "worst ms", "gap s", "errors");
        for (const Word& word : words) {
            const int errors = host.game.Get().log.Count(LogLevel::Error);
            story.peers.TakeFrames(host.game);
            pair.TakeGap();
            // `turn` goes on from frame to frame: 1,000 words at first and 179 after, so the last
            // name is "Ben1179".
            for (int frame = 0, turn = 0; frame < 180; ++frame) {
                guest.game.Do([&] {
                    // What the service takes at once, and then in the long run.
                    for (int i = 0; i < (frame == 0 ? 1000 : 1); ++i)
                        word.say(++turn);
                });
                pair.Run(1 / 90.0f);
            }
            const Frames frames = FramesOf(story, host);
            std::printf("%-32s %9.2f %9.1f %6.2f %7d\n", word.name, frames.median, frames.longest,
                        pair.TakeGap(), host.game.Get().log.Count(LogLevel::Error) - errors);
            std::fflush(stdout);
            worst = std::max(worst, frames.longest);
            // Until all has come through, and as much may come at once again.
            story.peers.Run(20);
        }
    }
    state.counters["worst_ms"] = worst;
}
BENCHMARK(GuestWords)->ArgName("lobby")->Arg(0)->Arg(1)->Iterations(1)->Unit(benchmark::kSecond);

/// The median frame of a host alone, with others in the room who just stand there, and beside as many games
/// in this process that have rooms of their own: what they take from the processor's caches is no fault of
/// rooms.
void InARoom(benchmark::State& state) {
    Story story;
    Story::Player& host = story.Host("Ann");
    for (int guest = 0; guest < state.range(0); ++guest)
        story.Join("Guest " + std::to_string(guest + 1), "Ann");
    for (int other = 0; other < state.range(1); ++other)
        story.Host("Other " + std::to_string(other + 1));
    // Keeps the joining and loading out of the frames that are measured.
    story.peers.Run(5);
    Frames frames;
    for ([[maybe_unused]] auto round : state)
        frames = FramesOf(story, host, 20);
    state.counters["median_ms"] = frames.median;
    state.counters["longest_ms"] = frames.longest;
}
// Five runs: no guests beside 0, 1 or 3 other games, then 1 or 3 guests without others. Runs with
// equal sums, such as 3 others and 3 guests, have as many games in the process and can be
// compared.
BENCHMARK(InARoom)
    ->ArgNames({"guests", "others"})
    ->ArgsProduct({{0}, {0, 1, 3}})
    ->ArgsProduct({{1, 3}, {0}})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

}  // namespace
