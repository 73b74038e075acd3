/*
 * Lets two linked games edit one map at random over a bad network and checks that no work gets
 * lost. Before and after each deed the doer's view of the map is flattened into names and values,
 * and every difference goes into a history by name. In the end both games must show the same, and
 * each value must be one that its history allows. The time in `now` runs along with the deeds and
 * decides which changes count as made at once.
 */
#include <algorithm>
#include <cmath>
#include <functional>
#include <map>
#include <random>
#include <set>
#include <string>
#include <vector>

#include "engine/data/Records.h"
#include "engine/objects/Find.h"
#include "game/editor/EditorTravel.h"
#include "game/editor/WorldEditor.h"
#include "game/editor/beginning/NewMap.h"
#include "game/editor/draft/Deeds.h"
#include "game/editor/draft/MapDraft.h"
#include "game/editor/ground/GroundDraft.h"
#include "game/editor/script/WaveDifficulties.h"
#include "game/editor/things/Company.h"
#include "game/editor/things/EditorActor.h"
#include "game/editor/things/EditorOptions.h"
#include "game/editor/things/ThingGroup.h"
#include "game/foundation/settings/MatchSettings.h"
#include "game/testing/Story.h"
#include "game/world/map/MapFolder.h"

namespace {

/// All that the deeds below change, each by its name.
using Sight = std::map<std::string, std::string>;

// Flattens the map so that two states can be compared entry by entry. Settings and waves come from
// the given record, but things come from the scene, so this has to run inside the game of the
// player whose view is wanted.
Sight SightOf(const MapRecords::World& map) {
    Sight seen{{"title", map.title},
               {"main difficulty", map.mainDifficulty},
               {"fog", std::to_string(map.environment.fogDensity)},
               {"respawn time", std::to_string(map.gameplayParameters.respawnTime)}};
    const auto add = [&](const std::vector<Wave>& waves, const std::string& difficulty) {
        for (const Wave& wave : waves) {
            const std::string name = "wave " + wave.name + " of " + difficulty;
            // One that is there twice is another sight.
            seen[name] += "there";
            seen[name + ", enemies"] = std::to_string(wave.enemiesToSpawn);
            seen[name + ", health"] = std::to_string(wave.hpBonus);
        }
    };
    for (const MapRecords::WorldStage& stage : map.stages) {
        add(stage.Waves.waves, map.mainDifficulty);
        for (const WaveManagerConfig& other : stage.OtherDifficulties)
            add(other.waves, other.Difficulty);
    }
    for (const Ref<EditorActor>& one : FindAll<EditorActor>()) {
        const MapRecords::WorldActor& actor = one->Thing().actor;
        // AnyThing picks by the same rule, so what the deeds move, group or delete is also seen
        // here.
        if (actor.Type != "Prop")
            continue;
        seen["thing " + actor.UID] += "there";
        // Rounded to tenths, so that 1.23 and 1.18 both read 12 and tiny differences don't count.
        // Only x is looked at, the one direction in which MoveThing pushes.
        seen["thing " + actor.UID + ", place"] = std::to_string(std::lround(actor.Position.x * 10));
        seen["thing " + actor.UID + ", group"] = actor.groupUID;
    }
    return seen;
}

/// Ann and Ben do whatever comes to their minds, in an order that the seed decides.
///
/// Each deed changes something in the eyes of who does it. Then that stays, until another deed changes it;
/// only what two change in the same moment may become either, and what the host refuses is as it was.
class TwoMakers {
public:
    // The order matters: Ann's map must be open before Ben can join it, both of Ben's drafts must
    // be open before any deed, and the first sight is taken only after the network had time to
    // settle.
    explicit TwoMakers(unsigned seed) : dice(seed) {
        // Set before anybody joins, so that joining has to cope with it too.
        story.peers.Weather() = {.delay = 0.06f, .jitter = 0.05f, .loss = 0.05f};
        ann.game.Do([] {
            MapRecords::World map = NewMap(GameType::Survival, "Valley", "Desert");
            map.autoDifficulties = false;
            // The map has to be on the disk first, as the next call gets nothing but its UID.
            PlaceForOwnMap(map.UID)({{map.UID + ".txt", MapRecords::World::ToJSON(map)}});
            EditOwnMapTogether(map.UID, "");
        });
        const std::string arrives = "until scene is WorldEditor \n until health > 0 \n";
        EXPECT_TRUE(ann.Plays(arrives));
        EXPECT_TRUE(ben.Plays("press Editor \n press \"Tabs/Open now\" \n press Ann \n" + arrives));
        EXPECT_TRUE(
            ben.SeesOnDisk([] { return MapDraft::instance->IsOpen() && GroundDraft::instance->IsOpen(); }));
        for (Story::Player* player : {&ann, &ben}) {
            // A frame then takes 0.05 seconds, the unit of the pauses in Do.
            story.peers.SetFrameRate(player->game, 20);
            player->game.Do([&] {
                EditorOptions::instance->Set(&EditorOptions::Record::usesGravity, false);
                // Only the time is kept. Possible matches it with changes that Ben made shortly
                // before.
                MapDraft::instance->Outdated.Listen([this] { refusals.push_back(now); });
            });
        }
        // What Ann sees now begins each history. Its time of -10 lies more than a Moment before
        // the first deed, so it never counts as made at the same time.
        story.peers.Run(2);
        for (const auto& [name, value] : Seen(ann))
            past[name] = {{value}};
    }

    void Do(int steps) {
        // Stops at the first failure, as later deeds would only build on a state that is already
        // wrong.
        for (int step = 0; step < steps && !testing::Test::HasFailure(); ++step) {
            Story::Player& player = Roll(2) == 0 ? ann : ben;
            player.game.Do([&] { DoAny(&player == &ann); });
            // Often the next comes before the others know of this one.
            const float pause = float(Roll(4)) * 0.05f;
            // Between 0.05 and 0.2 seconds, often less than a message and its answer need, so that
            // deeds cross on their way.
            Wait(0.05f + pause);
            // The host may be busy. That is no time for those who wait.
            if (ben.Ask(IsAnswered))
                answered = now;
            // Runs the network but leaves `now` as it is. If `now` is 10 and Ben's last full
            // answer was at 9.4, no deed follows until he has one, so a slow host doesn't stretch
            // what counts as the same moment.
            while (answered < now - Moment / 2 && !ben.Ask(IsAnswered))
                story.peers.Run(0.05f);
        }
    }

    // Waits for Ben's open requests and then a little longer, so that the last news reaches both.
    // Only then can the two games be compared with each other and with the history.
    void ExpectAllIsThere() {
        EXPECT_TRUE(ben.Sees(IsAnswered, 100));
        story.peers.Run(3);
        const Sight seen = Seen(ann);
        EXPECT_EQ(Seen(ben), seen);
        const auto record = [] { return MapRecords::World::ToJSON(MapDraft::instance->Map()); };
        // The whole record as text also covers what SightOf leaves out.
        EXPECT_EQ(ben.Ask(record), ann.Ask(record));
        const auto ground = [] {
            const GroundSheet& sheet = GroundDraft::instance->Sheet();
            return sheet.Heights(GroundSheet::Left).ToPng() + sheet.Heights(GroundSheet::Right).ToPng();
        };
        // Not EXPECT_EQ, which would print the bytes of both pictures on a failure. The ground has
        // no entries in the history, so it only has to be equal.
        EXPECT_TRUE(ben.Ask(ground) == ann.Ask(ground));
        for (const auto& [name, changes] : past) {
            // A name that is gone counts as an empty value, just as DoAny notes it.
            const auto found = seen.find(name);
            const std::string value = found == seen.end() ? "" : found->second;
            // What was deleted has no number.
            if (const std::size_t comma = name.find(',');
                comma != name.npos && !seen.contains(name.substr(0, comma)))
                continue;
            const std::set<std::string> possible = Possible(name, changes);
            EXPECT_TRUE(possible.contains(value))
                << name << " is \"" << value << "\" instead of " << testing::PrintToString(possible) << "\n"
                << Told(changes);
        }
    }

private:
    // Compares addresses, not contents: while nothing waits for an answer, what is expected is the
    // host's map itself.
    static bool IsAnswered() { return &MapDraft::instance->Expected() == &MapDraft::instance->Map(); }
    // Moves the network and `now` together. Where the network is run directly, the time of the
    // deeds stands still.
    void Wait(float seconds) {
        story.peers.Run(seconds);
        now += seconds;
    }
    struct Change {
        std::string value;
        double time = -10;
        bool isAnns = false;
        std::string deed = "the beginning";
    };
    /// Longer than a message and its answer take.
    static constexpr double Moment = 1;

    // Takes the remainder itself, because the standard fixes the numbers of mt19937 but not those
    // of its distributions. So a seed gives the same rolls with any library. `sides` must be above
    // 0.
    int Roll(int sides) { return int(dice() % unsigned(sides)); }
    // No name comes twice in a run, so a new wave never continues the history of another.
    std::string NewName() { return std::to_string(++names); }
    // What is expected includes the player's own changes that the host hasn't answered yet.
    static Sight Seen(Story::Player& player) {
        return player.Ask([] { return SightOf(MapDraft::instance->Expected()); });
    }

    /// Or by both at once; or it came back to what this one had made of it.
    static bool IsBy(bool isAnn, const std::vector<Change>& changes) {
        // If Ben made the last change at 10.0, one by Ann at 9.4 is enough. One she made at 3.0
        // counts only if it gave the value that is there now.
        const Change& last = changes.back();
        return std::ranges::any_of(changes, [&](const Change& one) {
            return one.isAnns == isAnn && (one.time > last.time - Moment || one.value == last.value);
        });
    }
    /// The other one deletes the thing or wave in the same moment. Who brings it back knows nothing of this.
    bool IsAtEnd(const std::string& name, const Change& change) const {
        // For "thing 5, place" this finds the history of "thing 5". A name without a comma finds
        // its own.
        const auto whole = past.find(name.substr(0, name.find(',')));
        return whole != past.end() && std::ranges::any_of(whole->second, [&](const Change& one) {
                   return one.value.empty() && one.isAnns != change.isAnns &&
                          std::abs(one.time - change.time) < Moment;
               });
    }
    /// What it can be in the end.
    std::set<std::string> Possible(const std::string& name, const std::vector<Change>& changes) const {
        std::set<std::string> values;
        // Goes back from the newest change to the first that surely came through; nothing older
        // can show again. With Ben's "a" at 5.0, Ann's "b" at 9.8 and Ben's "c" at 10.0, "c" is
        // contested and "b" is not, so "c" and "b" are possible but "a" isn't.
        for (std::size_t place = changes.size(); place-- > 0;) {
            const Change& change = changes[place];
            values.insert(change.value);
            // Ann is the host, so only Ben's changes can be refused. The refusal comes up to a
            // Moment after the change.
            const bool wasRefused = !change.isAnns && std::ranges::any_of(refusals, [&](double time) {
                return time >= change.time && time <= change.time + Moment;
            });
            // Looking at earlier changes is enough: a later one close by is contested itself, and
            // so the walk has come past it to this one.
            const bool isContested =
                std::any_of(changes.begin(), changes.begin() + long(place), [&](auto& other) {
                    return other.isAnns != change.isAnns && other.time > change.time - Moment;
                });
            if (!wasRefused && !isContested && !IsAtEnd(name, change))
                break;
        }
        return values;
    }
    static std::string Told(const std::vector<Change>& changes) {
        std::string text;
        for (const Change& change : changes)
            text += std::to_string(change.time) + (change.isAnns ? " Ann, " : " Ben, ") + change.deed +
                    ": \"" + change.value + "\"\n";
        return text;
    }

    // Runs inside the game of the player who acts. Both sights are taken without a step of the
    // network between them, so each difference is the work of this deed alone.
    void DoAny(bool isAnn) {
        const Sight before = SightOf(MapDraft::instance->Expected());
        const auto& [name, deed] = deeds[std::size_t(Roll(int(deeds.size())))];
        deed();
        Sight after = SightOf(MapDraft::instance->Expected());
        // What has vanished gets an empty value, so that deleting shows up as a change like any
        // other.
        for (const auto& [what, value] : before)
            after.try_emplace(what);
        for (const auto& [what, value] : after) {
            const auto known = before.find(what);
            if (value == (known == before.end() ? "" : known->second))
                continue;
            std::vector<Change>& changes = past[what];
            // Only checked when the last change is more than a Moment old. With a fresh one, the
            // player may not have known of it yet.
            const bool isBack = name == "undo" || name == "redo";
            // Nobody takes back what somebody else has done.
            if (isBack && !changes.empty() && changes.back().time < now - Moment)
                EXPECT_TRUE(IsBy(isAnn, changes))
                    << now << (isAnn ? " Ann, " : " Ben, ") << name << ": " << what << "\n"
                    << Told(changes);
            // The name is new, so its history begins with an empty value. That way "not there"
            // remains possible if the host refuses what was added.
            if (changes.empty())
                changes.push_back({});
            changes.push_back({value, now, isAnn, name});
        }
    }

    // ---- The deeds

    struct WaveList {
        std::string part;
        std::vector<Wave> waves;
    };
    WaveList AnyWaves() {
        const MapRecords::World& map = MapDraft::instance->Expected();
        // Never goes beyond the first two stages, which makes both players meet at the same waves
        // more often. The map needs at least one stage.
        const std::size_t number = dice() % std::min<std::size_t>(map.stages.size(), 2);
        const MapRecords::WorldStage& stage = map.stages[number];
        const std::string part = "stages/" + std::to_string(number);
        // One roll more than there are other difficulties, and the highest stands for the main
        // one: with two others, 0 and 1 are those and 2 is the main list.
        const std::size_t other = dice() % (stage.OtherDifficulties.size() + 1);
        if (other == stage.OtherDifficulties.size())
            return {part + "/Waves/waves", stage.Waves.waves};
        return {part + "/OtherDifficulties/" + std::to_string(other) + "/waves",
                stage.OtherDifficulties[other].waves};
    }
    void AddWave() {
        // "-" appends, so the path holds however many waves the other player has added meanwhile.
        MapDraft::instance->Change(AnyWaves().part + "/-",
                                   Wave{.name = NewName(), .enemyTypes = {"Spider"}, .enemiesToSpawn = 1});
    }
    void ChangeWave() {
        const WaveList list = AnyWaves();
        if (list.waves.empty())
            return;
        const std::size_t place = dice() % list.waves.size();
        Wave wave = list.waves[place];
        if (Roll(2) == 0)
            wave.enemiesToSpawn = Roll(90) + 1;
        else
            wave.hpBonus = float(Roll(90));
        MapDraft::instance->Change(list.part + "/" + std::to_string(place), wave);
    }
    void RemoveWave() {
        // Asked once, as each call rolls again and the number of waves has to belong to the same
        // list as the path.
        const WaveList list = AnyWaves();
        if (!list.waves.empty())
            MapDraft::instance->Remove(list.part + "/" + std::to_string(dice() % list.waves.size()));
    }
    // May roll the one that is already set; DoAny then finds no difference and notes nothing.
    void ChangeDifficulty() { ChangeMainDifficulty(MatchSettings::DifficultyNames[std::size_t(Roll(4))]); }
    void ChangeSetting() {
        MapDraft& draft = *MapDraft::instance;
        switch (Roll(3)) {
            case 0:
                return draft.Change("title", "Valley " + NewName());
            case 1:
                return draft.Change("environment/fogDensity", float(Roll(100)) / 1000);
            default:
                return draft.Change("gameplayParameters/respawnTime", Roll(100) + 1);
        }
    }
    Ref<EditorActor> AnyThing() {
        std::vector<Ref<EditorActor>> things = FindAll<EditorActor>();
        std::erase_if(things, [](const Ref<EditorActor>& one) { return one->Thing().actor.Type != "Prop"; });
        // Both games have them in another order.
        std::ranges::sort(things, {}, [](const Ref<EditorActor>& one) { return one->Thing().id; });
        return things.empty() ? nullptr : things[dice() % things.size()];
    }
    void MoveThing() {
        const Ref<EditorActor> thing = AnyThing();
        if (!thing)
            return;
        Company company(thing);
        Company::Place place = Company::Place::Of(thing->transform);
        place.position.x += float(Roll(9) - 4) * 0.01f;
        company.MoveTo(place);
        company.LetGo();
    }
    void GroupThings() {
        // Both are null when there are no things, and the same one may come twice. Neither makes a
        // group.
        const Ref<EditorActor> one = AnyThing(), other = AnyThing();
        if (one && one != other)
            ThingGroup::Join({one, other});
    }
    void BreakGroup() {
        if (const Ref<EditorActor> thing = AnyThing(); thing && thing->Group().size() > 1)
            thing->Group().Break();
    }
    void DeleteThing() {
        // Deletes the whole group, so a single deed can put an end to several things in the
        // history. A group that gives a reason to stay is left alone.
        if (const Ref<EditorActor> thing = AnyThing(); thing && thing->Group().WhyItStays().empty())
            thing->Group().Delete();
    }
    void ShapeGround() {
        GroundDraft::instance->Touch(
            {.place = {float(Roll(10)) / 10, float(Roll(10)) / 10}, .radius = 0.05f, .force = 0.05f});
        // Ends the stroke at once, so that each of these deeds is a stroke of its own.
        GroundDraft::instance->EndStroke();
    }

    struct Deed {
        std::string name;
        std::function<void()> act;
    };
    // What stands here more often is rolled more often: undo has three chances in 16. DoAny knows
    // "undo" and "redo" by these names, so they must match.
    const std::vector<Deed> deeds{{"a wave", [this] { AddWave(); }},
                                  {"another wave", [this] { AddWave(); }},
                                  {"a number of a wave", [this] { ChangeWave(); }},
                                  {"no wave", [this] { RemoveWave(); }},
                                  {"the main difficulty", [this] { ChangeDifficulty(); }},
                                  {"a setting", [this] { ChangeSetting(); }},
                                  {"a thing", [] { WorldEditor::instance->Add("Stone 1"); }},
                                  {"its place", [this] { MoveThing(); }},
                                  {"a group", [this] { GroupThings(); }},
                                  {"no group", [this] { BreakGroup(); }},
                                  {"no thing", [this] { DeleteThing(); }},
                                  {"the ground", [this] { ShapeGround(); }},
                                  {"undo", [] { Deeds::instance->TakeBackLast(); }},
                                  {"undo", [] { Deeds::instance->TakeBackLast(); }},
                                  {"undo", [] { Deeds::instance->TakeBackLast(); }},
                                  {"redo", [] { Deeds::instance->DoAgain(); }}};

    std::mt19937 dice;
    int names = 0;
    double now = 0;
    /// When the host had last answered all that Ben had asked for.
    double answered = 0;
    // By the names of a Sight, oldest change first.
    std::map<std::string, std::vector<Change>> past;
    std::vector<double> refusals;

    // Declared after what its listeners write to, so it is destroyed before `refusals`. The two
    // players below are made from it, Ann first.
    Story story;
    Story::Player &ann = story.Add("Ann"), &ben = story.Add("Ben");
};

TEST(TwoMakers, KeepWhatNobodyHasDeletedWhateverTheyDoAndTakeBack) {
    constexpr int Steps = 150;
    // Others are tried with --gtest_random_seed.
    const auto seed = unsigned(1 + GTEST_FLAG_GET(random_seed));
    // Puts the seed into each failure message, so that the same run can be repeated. Without the
    // flag it is 1.
    SCOPED_TRACE("seed " + std::to_string(seed));
    TwoMakers makers(seed);
    makers.Do(Steps);
    makers.ExpectAllIsThere();
}

}  // namespace
