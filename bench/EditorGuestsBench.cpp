/*
 * Lets a guest flood the host of an editor session with one kind of request and measures how the
 * host's frames suffer. The table of requests gives each kind a function that sends it and its
 * rough size, from which the benchmark works out how many fit into a frame. Host and guest are two
 * games of one story: the host opens a map, the guest joins it, and the frames counted are those
 * from the first request to a few seconds after the last.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <numeric>

#include "bench/FullMap.h"
#include "bench/PlayedMatch.h"
#include "engine/data/Image.h"
#include "engine/data/Records.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/beginning/NewMap.h"
#include "game/editor/draft/Deeds.h"
#include "game/editor/draft/MapCopies.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/draft/MapPart.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/ground/MapPhotos.h"
#include "game/editor/pages/Catalogue.h"
#include "game/editor/things/EditorActor.h"
#include "game/world/map/MapFolder.h"

// What a guest of the editor does to its host by sending one kind of request as fast as the room service
// takes it, also when the map has as many things as one may have.

namespace {

using Flood = std::function<void(int number)>;

// The component's object must have a NetworkView, as it is used without a check.
NetworkView& ViewOf(const Component& component) {
    return *component.object.Get<NetworkView>();
}

// Part is a path into the map and json the value wanted there, such as "terrain/size" and "3".
void AskForChange(const std::string& part, const std::string& json) {
    ViewOf(*MapDraft::instance).Call(To::Master, "AskForChange", {part, json, 0, 0, 0, 0});
}

// The places repeat after 70 numbers. Number 12 gives 2/10 and 5/7.
void Touch(GroundDab::Kind kind, int number) {
    GroundDraft::instance->Touch({.kind = kind,
                                  .place = {float(number % 10) / 10, float(number % 7) / 7},
                                  .radius = 0.3f,
                                  .force = 0.5f});
}

// There must be at least one thing, as the number is divided by their count: of five things,
// number 12 takes the one at index 2. The search is made anew on each call.
Ref<EditorActor> AnyThing(int number) {
    const std::vector<Ref<EditorActor>> things = FindAll<EditorActor>();
    return things.at(std::size_t(number) % things.size());
}

// The size only sets the pace of sending; nothing checks it against what goes out.
struct Request {
    const char* name;
    Flood send;
    /// Of about so many bytes.
    double bytes;
};

// The benchmark picks a request by its index here, so a new entry also needs a wider range where
// the benchmark is registered.
const std::vector<Request>& Requests() {
    using enum GroundDab::Kind;
    // Made once and before the list, which takes its size from it. Being static, it can be used by
    // the lambdas without a capture.
    static const std::string photo = Image(962, 607, {90, 20, 10}).ToJpeg();
    static const std::vector<Request> all{
        {"nothing", [](int) {}, 1000},
        {"a wave more",
         [](int) {
             // Asks for a copy of the first wave at the end of the list, which makes the map grow.
             AskForChange("stages/0/Waves/waves/-",
                          ReadPart(MapDraft::instance->Map(), "stages/0/Waves/waves/0"));
         },
         300},
        {"another size of the land",
         [](int number) { AskForChange("terrain/size", std::to_string(1 + number % 5)); }, 60},
        {"another biome",
         [](int number) { AskForChange("environment/biome", number % 2 == 0 ? "\"Snow\"" : "\"Desert\""); },
         60},
        {"a save after a change",
         [](int number) {
             // Each number gives a new title, so that there is a change to save each time.
             AskForChange("title", "\"" + std::to_string(number) + "\"");
             ViewOf(*WorldEditor::instance).Call(To::Master, "AskForSave");
         },
         100},
        {"the map", [](int) { ViewOf(*MapDraft::instance).Call(To::Master, "AskForMap"); }, 40},
        {"a thing elsewhere",
         [](int number) {
             // Takes the thing as it is and asks for a new x from 0 to 19, with the rest
             // unchanged.
             MapThing wanted = AnyThing(number)->Thing();
             wanted.actor.Position.x = float(number % 20);
             ViewOf(*AnyThing(number)).Call(To::Master, "AskForChange", {ToJson(wanted), 0});
         },
         500},
        {"a hill", [](int number) { Touch(Raise, number); }, 80},
        {"a hole", [](int number) { Touch(number % 2 == 0 ? Cut : MendAll, number); }, 80},
        {"a hill taken back",
         [](int number) {
             // The stroke is ended in between, so that each hill is raised and taken back within
             // one request.
             Touch(Raise, number);
             GroundDraft::instance->EndStroke();
             Deeds::instance->TakeBackLast();
         },
         160},
        {"the ground", [](int) { ViewOf(*GroundDraft::instance).Call(To::Master, "AskForGround"); }, 40},
        {"a photo", [](int) { ViewOf(*MapPhotos::instance).Call(To::Master, "AskForPhoto", {photo}); },
         double(photo.size())},
        {"the files", [](int) { ViewOf(*MapCopies::instance).Call(To::Master, "AskForCopy"); }, 40},
        {"a new thing and its end",
         [](int number) {
             // The number makes the UID a new one each time. Creating and destroying follow in the
             // same frame, so the things don't pile up.
             MapThing rock = Catalogue::instance->Find("Crag 2")->thing;
             rock.actor.UID = "rock" + std::to_string(number);
             network->Destroy(*network->Create("Editor thing", {}, {}, OwnedBy::Me, {ToJson(rock)}));
         },
         700}};
    return all;
}

/// For eight seconds; what is still to be done then counts, too.
void EditorGuests(benchmark::State& state) {
    constexpr float Seconds = 8, Afterwards = 4, FrameTime = 1 / 90.0f;
    constexpr double BytesPerSecond = 300'000, RequestsPerSecond = 3000;
    const Request& request = Requests().at(std::size_t(state.range(0)));
    state.SetLabel(request.name);
    Story story;
    Story::Player& host = story.Add("Ann");
    host.game.Do([&] {
        const MapRecords::World map = NewMap(GameType::Defense, "Valley", "Desert");
        // The map's file has to be in its place before the editor is opened on its UID.
        PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
        EditOwnMapTogether(state.range(1) ? KeepFullMap() : map.UID, "");
    });
    // The host must be in the editor first, or the guest wouldn't find the map among the open
    // ones.
    Need(host.Plays("until scene is WorldEditor \n until health > 0"));
    Story::Player& guest = story.Add("Ben");
    Need(
        guest.Plays("press Editor \n press \"Tabs/Open now\" \n press Ann \n until scene is WorldEditor \n"
                    "until health > 0 \n wait 5"));
    // Takes away the frames of loading and joining, whose result is dropped, so that the later
    // call gets those under load.
    story.peers.TakeFrames(host.game);
    // Whichever limit is lower holds. At 300 bytes the bytes allow 1000 a second, about 11.1 a
    // frame; at 40 bytes they would allow 7500, so the cap of 3000 holds, about 33.3 a frame.
    const double perFrame = std::min(BytesPerSecond / request.bytes, RequestsPerSecond) * FrameTime;
    for ([[maybe_unused]] auto round : state) {
        double due = 0;
        int number = 0;
        for (float time = 0; time < Seconds; time += FrameTime) {
            guest.game.Do([&] {
                // What is left below one stays in due for the next frame. At 11.1 a frame, most
                // frames send 11 and about one in nine sends 12; a large photo goes out only once
                // in several frames.
                for (due += perFrame; due >= 1; --due)
                    request.send(number++);
            });
            story.peers.Run(FrameTime);
        }
        // Nothing more is sent, but work that the host still has to catch up on shows in these
        // frames.
        story.peers.Run(Afterwards);
    }
    const std::vector<float> frames = story.peers.TakeFrames(host.game);
    // In its worst moment.
    constexpr std::ptrdiff_t Moment = 20;
    float slowest = 0;
    // Slides a window of 20 frames over all of them and keeps the longest sum. If the worst 20
    // took 0.5 s together, the rate shown is 40 frames/s, so one slow frame alone weighs less than
    // a lasting slowdown.
    for (auto first = frames.begin(); first + Moment <= frames.end(); ++first)
        slowest = std::max(slowest, std::accumulate(first, first + Moment, 0.0f));
    state.counters["frames/s"] = double(Moment) / double(slowest);
    // The single worst frame, which the window above evens out.
    state.counters["longest_ms"] = double(*std::ranges::max_element(frames)) * 1000;
    // Zero if the guest has lost its connection by then, in which case the other numbers stand for
    // less than the full load.
    state.counters["guest_is_there"] = guest.Ask([] { return network->Client().IsOnline(); });
}
// Fourteen requests, each with a new map and with a full one, make 28 rows. The range has to match
// the list of requests, as a larger index throws.
BENCHMARK(EditorGuests)
    ->ArgNames({"request", "full"})
    ->ArgsProduct({benchmark::CreateDenseRange(0, 13, 1), {0, 1}})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

}  // namespace
