#pragma once

#include <map>

#include "game/actors/LivingActors.h"
#include "game/gallery/battle/Skirmish.h"
#include "game/units/testing/Arena.h"

/// Three games at 72, 90 and 120 frames a second fight the skirmish of all kinds, over a line with 100 ms of
/// round trip and 5 % loss. A fourth joins, and the master leaves. For a test, and for a bench.
class SharedBattle : ArenaRoom {
public:
    struct Outcome {
        /// Of any unit from one of its copies, in metres.
        float widestGap = 0;
        /// What the newcomer received.
        float bytesASecond = 0;
        /// Units that the master saw die.
        int deaths = 0;
        /// Units whose being there, health, side or kills differ between two peers at the end.
        int disputed = 0;
    };

    Outcome Fight(int units, float seconds) {
        peers.Weather() = {.delay = 0.05f, .loss = 0.05f};
        TestGame &bob = Join("Bob"), &cat = Join("Cat");
        peers.SetFrameRate(bob, 72);
        peers.SetFrameRate(cat, 120);
        const Ref<Skirmish> first = Spawn<Skirmish>("Skirmish", {}, OwnedBy::Room);
        const int id = first->object.Get<NetworkView>()->id;
        first->Resize(units);
        Watch(seconds * 0.45f, game, {&bob, &cat});

        TestGame& dan = Join("Dan");
        peers.Run(0.5f);
        Watch(seconds * 0.15f, game, {&bob, &cat, &dan});
        In<Skirmish>(bob, id)->Resize(units);
        const std::size_t bytesBefore = peers.BytesReceived(dan);
        peers.Remove(game);
        Watch(seconds * 0.4f, bob, {&cat, &dan});
        outcome.bytesASecond = static_cast<float>(peers.BytesReceived(dan) - bytesBefore) / (seconds * 0.4f);

        const Ref<Skirmish> second = In<Skirmish>(bob, id);
        bob.Do([&] { second->SetEnabled(false); });
        CeaseFire({&bob, &cat, &dan});
        for (TestGame* other : {&cat, &dan})
            outcome.disputed += Disputed(bob, *other);
        return outcome;
    }

private:
    using Units = std::map<int, Ref<TalvecAISystem>>;

    static Units LivingIn(TestGame& peer) {
        Units living;
        peer.Do([&] {
            for (const Ref<ZelvorActor>& actor : livingActors->All())
                if (actor->talvecRef)
                    living[actor->id] = actor->talvecRef;
        });
        return living;
    }

    void Watch(float seconds, TestGame& owner, const std::vector<TestGame*>& others) {
        constexpr float Step = 0.25f;
        for (float spent = 0; spent < seconds; spent += Step) {
            const Units before = LivingIn(owner);
            peers.Run(Step);
            for (const auto& [id, unit] : before)
                outcome.deaths += !unit || unit->IsDead;
            for (TestGame* other : others)
                for (const auto& [id, copy] : LivingIn(*other))
                    if (const auto unit = before.find(id);
                        unit != before.end() && unit->second && !unit->second->IsDead)
                        outcome.widestGap =
                            std::max(outcome.widestGap, Apart(*copy, unit->second->transform.Position()));
        }
    }

    /// Until all shells have landed and all fires are out. Bombs that burst meanwhile leave smaller ones.
    void CeaseFire(const std::vector<TestGame*>& all) {
        for (int second = 0; second < 12; ++second) {
            for (TestGame* peer : all)
                for (const auto& [id, unit] : LivingIn(*peer))
                    unit->isPosessed = true;
            peers.Run(1);
        }
    }

    static int Disputed(TestGame& one, TestGame& other) {
        const Units units = LivingIn(one), copies = LivingIn(other);
        const auto facts = [](const TalvecAISystem& unit) {
            return std::tuple(unit.CurrentHealth, unit.teamId, unit.actorKills);
        };
        int agreed = 0;
        for (const auto& [id, unit] : units)
            agreed += copies.contains(id) && facts(*copies.at(id)) == facts(*unit);
        return static_cast<int>(std::max(units.size(), copies.size())) - agreed;
    }

    Outcome outcome;
};
