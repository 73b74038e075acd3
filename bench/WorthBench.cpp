/*
 * Weighs the game's balance rather than its speed: what each benchmark finds goes into the
 * counters of its state. One is registered for each row of a table before main begins. Damage is
 * read from the health that a Turret on the aliens' team loses, staying power from fights in which
 * aliens come ever faster. Every measurement builds a Ground, a whole game with its own data
 * folder, so nothing is carried from one to the next. The game's objects are touched inside
 * game.Do, and time passes between those calls through Run.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <cmath>

#include "bench/Battlefield.h"
#include "engine/Game.h"
#include "engine/content/Templates.h"
#include "engine/data/TemporaryFolder.h"
#include "engine/network/Network.h"
#include "engine/objects/Create.h"
#include "engine/paths/Paths.h"
#include "game/Classes.h"
#include "game/actors/ZelvorStructure.h"
#include "game/actors/upgrades/UpgradeController.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/StructuresConfiguration.h"
#include "game/foundation/utilities/Dice.h"
#include "game/units/TalvecAIEventsManager.h"

// What minerals buy in a match: the damage that a thing does a second, near and far, what it takes, and how
// many aliens fall before 2,000 minerals of it do, alone against a swarm that grows, and against one that
// flies.

namespace {

using Kind = UpgradeController::UpgradeList;

constexpr float Purse = 2000;

// What is bought: `original` names both the template and the entry with its cost. With `levels` at
// 0 the upgrade is neither bought nor paid for, so its default value has no effect then.
struct Offer {
    const char *name, *original;
    Kind upgrade = Kind::FasterTurnRateL1;
    int levels = 0;
};

constexpr Offer Offers[]{{"Turret", "Turret"},
                         {"Turret, fire rate 1", "Turret", Kind::FasterFireRateL1, 1},
                         {"Turret, fire rate 3", "Turret", Kind::FasterFireRateL1, 3},
                         {"Turret, rapid gun 1", "Turret", Kind::FasterTurnRateL1, 1},
                         {"Turret, rapid gun 3", "Turret", Kind::FasterTurnRateL1, 3},
                         {"Turret, range 3", "Turret", Kind::LongerRangeL1, 3},
                         {"Turret, armour 3", "Turret", Kind::ReinforcedArmorL1, 3},
                         {"SAM", "SAM"},
                         {"CombatDroid", "CombatDroid"},
                         {"CombatDroid, armour", "CombatDroid", Kind::TalvecArmour, 1},
                         {"CombatDroid, flamer", "CombatDroid", Kind::TalvecFlamer, 1},
                         {"CombatDroid, AK5", "CombatDroid", Kind::TalvecAK5, 1},
                         {"TRepeater", "TRepeater"},
                         {"Drone", "Drone"},
                         {"Tank", "Tank"},
                         {"Mech", "Mech"}};

/// Flat, and in a room of its own.
class Ground {
public:
    Ground() {
        game.clock.physicsStep = 0.006f;
        game.Do([] {
            Paths::instance->waitsForTiles = false;
            Create(*Template("Managers"));
            Create(*Template("Proving ground"));
            network->PlayOffline();
        });
        // Half a second of frames lets what was just created start up before anything is bought or
        // measured.
        Run(0.5f);
    }
    // Steps whole frames until the time is used up, so it can last up to a frame longer than
    // asked. Zero or less runs none.
    void Run(float seconds) {
        for (; seconds > 0; seconds -= FrameTime)
            game.Step(FrameTime);
    }
    // Has to be called within game.Do, as it creates objects in the running game. Only some actors
    // have a `talvecRef`, hence the test before the flag is set.
    Ref<ZelvorActor> Add(const std::string& original, Vector3 place, Vector3 facing) {
        const Ref<ZelvorActor> actor =
            network->Create(original, place, Quaternion::Look(facing))->Get<ZelvorActor>();
        if (actor->talvecRef)
            actor->talvecRef->activeBeforeStart = true;
        return actor;
    }
    /// For the players' side, ready to fight.
    Ref<ZelvorActor> Buy(const Offer& offer, Vector3 place) {
        // Opens game.Do by itself and runs frames between its levels, so callers use it outside of
        // their own Do.
        Ref<ZelvorActor> actor;
        game.Do([&] {
            actor = Add(offer.original, place, Vector3::Forward);
            if (const Ref<ZelvorStructure> structure = actor->object.Get<ZelvorStructure>())
                structure->ActivateStructure();
        });
        // The same upgrade is asked for once a level. Each is cut to 0.01 s and then given 0.1 s,
        // so that one is done before the next is asked for. Three levels add at least 0.3 s to the
        // game's time.
        for (int level = 0; level < offer.levels; ++level) {
            game.Do([&] {
                UpgradeController& upgrades = *actor->object.Get<UpgradeController>();
                for (UpgradeController::UpgradeData& data : upgrades.upgrades)
                    data.seconsToUpgrade = 0.01f;
                upgrades.Upgrade(std::string(NameOf(offer.upgrade)));
            });
            Run(0.1f);
        }
        return actor;
    }

    // Declared before the game, which is given its path: the folder is there first and goes last.
    TemporaryFolder data;
    Game game{{.classes = AllClasses(), .contentFolder = CONTENT_FOLDER, .dataFolder = data.Path()}};
};

/// With its upgrades.
float PriceOf(const Offer& offer) {
    // Needs a running game, since the settings and the templates are read from it. Levels count
    // from 0, so an offer with 3 adds the costs of levels 0, 1 and 2 of its own kind of upgrade to
    // the price of the thing itself.
    float price = float(AppSettings::instance->structuresConfig.FindByName(offer.original)->cost);
    if (offer.levels > 0)
        for (const auto& data : Template(offer.original)->Get<UpgradeController>()->upgrades)
            if (data.upgradeType == offer.upgrade && data.level < offer.levels)
                price += data.cost;
    return price;
}

// The thing stands at the origin and its target so many metres ahead, facing it. After 4 s to turn
// and begin, the health lost in 16 s is divided by them: a loss of 800 gives 50.
double DamageASecond(const Offer& offer, float distance) {
    // So much health that the target outlasts the measurement: only 50,000 a second would fell it
    // within the 20 s.
    constexpr int Plenty = 1000000;
    constexpr float Seconds = 16;
    Ground ground;
    Ref<ZelvorActor> target;
    ground.Buy(offer, {});
    ground.game.Do([&] {
        // The SAM gets a target 8 m up, the others one on the ground. Comparing with a std::string
        // compares the letters; two plain pointers would only compare addresses.
        const bool mustFly = offer.original == std::string("SAM");
        target = ground.Add("Turret", {0, mustFly ? 8.0f : 0, distance}, -Vector3::Forward);
        target->teamId = ZelvorActor::AlienTeam;
        target->CurrentHealth = target->StartingHealth = Plenty;
    });
    ground.Run(4);
    // Holds the health at first, and after the second reading what was lost of it.
    int before = 0;
    ground.game.Do([&] { before = target->CurrentHealth; });
    ground.Run(Seconds);
    ground.game.Do([&] { before -= target->CurrentHealth; });
    return before / Seconds;
}

using Swarm = std::vector<const char*>;

/// How many aliens fall before all of it does.
double Held(const Offer& offer, const Swarm& swarm, int seed, double& seconds) {
    // Buys a row for the purse, sends aliens at it until the whole row is dead or 400 s are over,
    // and returns how many aliens died. The time it held is added to `seconds`, so a caller can
    // sum several fights.
    constexpr float Longest = 400, Front = 50, Gap = 5;
    Ground ground;
    std::vector<Ref<ZelvorActor>> bought, aliens;
    int count = 0;
    ground.game.Do([&] {
        *dice = Random(std::uint64_t(seed));
        // Rounded to the nearest count, so the sum spent only comes close to the purse: at a price
        // of 300 it is 7 pieces for 2,100. A price above 4,000 would give none, and the fight
        // would end in its first round.
        count = int(std::round(Purse / PriceOf(offer)));
    });
    // Centred on x = 0: three pieces stand at -5, 0 and 5, and the aliens start 80 m ahead of
    // them.
    for (int i = 0; i < count; ++i)
        bought.push_back(ground.Buy(offer, {(float(i) - float(count - 1) / 2) * Gap, 0, -20}));
    float time = 0, due = 0;
    // A reference can be empty once its object is gone, which counts as dead too.
    const auto isDead = [](const Ref<ZelvorActor>& actor) { return !actor || actor->IsDead; };
    int sent = 0;
    for (bool isOver = false; !isOver && time < Longest; time += 0.25f) {
        ground.game.Do([&] {
            // `due` gathers fractions of an alien, and each whole one is sent. The rate starts at
            // 0.4 a second, about one in 2.5 s, and grows by one a second with each minute: 1.4
            // after the first, 4.4 after four.
            for (due += 0.25f * (0.4f + time / 60); due >= 1; --due) {
                const Vector3 place{dice->Float(-Front, Front), 0, 60};
                // `sent` walks through the swarm again and again, so its list sets the mixture: a
                // name that stands there three times in six makes up half of the aliens.
                const Ref<ZelvorActor> alien =
                    ground.Add(swarm[sent++ % swarm.size()], place, -Vector3::Forward);
                alien->talvecRef->StartingMovementState = alien->talvecRef->CurrentMovementState =
                    UnitTuning::MovementState::Run;
                // The aliens close in on the row as they run: one that starts at x = 45 heads for
                // 15.
                alien->talvecRef->TalvecEventsManagerComponent->SetDestinationPosition({place.x / 3, 0, -20});
                aliens.push_back(alien);
            }
            isOver = std::ranges::all_of(bought, isDead);
        });
        ground.Run(0.25f);
    }
    // Counted after the last quarter of a second has run, so aliens that fall in it belong to the
    // result. Those still alive don't.
    double fallen = 0;
    ground.game.Do([&] { fallen = double(std::ranges::count_if(aliens, isDead)); });
    seconds += time;
    return fallen;
}

// Averages the fights over two seeds, as one run of the dice could favour an offer. "held, s"
// comes from the mixed swarm alone; the time against the flying one is summed apart so that it
// doesn't mix in.
void Worth(benchmark::State& state, const Offer& offer) {
    constexpr int Seeds = 2;
    const Swarm Mixed{"BugModel2AI", "BugModel2AI", "SmallScorpion", "BugModel2AI", "Insect", "Arack"};
    const Swarm Flying{"Insect", "Insect", "Insect", "Drackmahre"};
    for (auto _ : state) {
        state.counters["at 8 m"] = DamageASecond(offer, 8);
        state.counters["at 22 m"] = DamageASecond(offer, 22);
        state.counters["at 29 m"] = DamageASecond(offer, 29);
        double fallen = 0, flyers = 0, seconds = 0, inTheAir = 0;
        for (int seed = 1; seed <= Seeds; ++seed) {
            fallen += Held(offer, Mixed, seed, seconds);
            flyers += Held(offer, Flying, seed, inTheAir);
        }
        state.counters["fallen"] = fallen / Seeds;
        state.counters["held, s"] = seconds / Seeds;
        state.counters["flyers"] = flyers / Seeds;
    }
    // Price and health need a running game as well, so one more is made for them, after the
    // measured loop.
    Ground ground;
    ground.game.Do([&] { state.counters["price"] = PriceOf(offer); });
    const Ref<ZelvorActor> one = ground.Buy(offer, {});
    ground.game.Do([&] { state.counters["health"] = one->CurrentHealth; });
}

// Its initialiser does the registering. A single iteration is enough, since each plays through
// whole fights.
const bool areListed = [] {
    for (const Offer& offer : Offers)
        benchmark::RegisterBenchmark((std::string("Long/Worth/") + offer.name).c_str(), Worth, offer)
            ->Iterations(1)
            ->Unit(benchmark::kSecond);
    return true;
}();

}  // namespace
