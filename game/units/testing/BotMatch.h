/*
 * Sets up a match between bots, runs it second by second and gathers figures about it. The
 * constructor leaves the match started; Hurry can then be called, and Play steps the peers and
 * calls Watch after each second. All of it works on one Outcome, which keeps growing from one Play
 * to the next.
 */
#pragma once

#include <map>

#include "engine/objects/Find.h"
#include "game/actors/LivingActors.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/bots/BotController.h"
#include "game/bots/BotPurse.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/utilities/Dice.h"
#include "game/match/GameControllerBase.h"
#include "game/testing/Story.h"
#include "game/units/TalvecAISystem.h"

/// A match of bots, with a player who only watches and whom nobody sees.
class BotMatch {
public:
    struct Outcome {
        bool hasEnded = false, hasWatchersSideWon = false;
        int seconds = 0, kills = 0, returns = 0, mostUnits = 0;
        /// Of bots, by team.
        std::map<int, int> deaths;
        /// Seconds for which a living bot has neither fought nor got anywhere.
        int longestStill = 0;
    };

    BotMatch(const std::string& level, const std::string& mode, int bots = 4, int seed = 1)
        : watcher(story.Add("Ann", Story::Gear::Mouse, level)) {
        watcher.game.Do([&] {
            *dice = Random(seed);
            // Turning off the filling with bots leaves just those that the loop below adds, so
            // their number is the one asked for.
            AppSettings::instance->PrepareSoloMatch(level);
            AppSettings::instance->SetGameConfig(mode);
            AppSettings::instance->fillPvPWithBots = false;
        });
        story.peers.Run(2);
        for (int bot = 0; bot < bots; ++bot) {
            watcher.game.Do([] { GameControllerBase::instance->AddBot(); });
            story.peers.Run(0.3f);
        }
        story.peers.Run(2);
        watcher.game.Do([this] {
            // The listeners go on the bots that exist now, so all must have been added before.
            // They hold this object's address, so it has to stay in place while the match runs.
            for (const Ref<BotController>& bot : FindAll<BotController>())
                bot->myCharacter->RespawnEvent.Listen([this] { ++outcome.returns; });
            GameControllerBase::instance->StartGameBase();
        });
    }

    /// Each buys a droid at once.
    void Hurry() {
        watcher.game.Do([] {
            for (const Ref<BotPurse>& purse : FindAll<BotPurse>())
                purse->SpawnNewUnit("CombatDroid");
        });
    }

    /// Until the match is over, but no longer than this.
    Outcome Play(int seconds) {
        // The limit counts from the start of the match, not from this call: Play(60) and then
        // Play(90) runs only 30 seconds more.
        for (; outcome.seconds < seconds && !outcome.hasEnded; ++outcome.seconds) {
            watcher.game.Do([] {
                ZelvorCharacter::Local()->isInvisible = ZelvorCharacter::Local()->isIndestructible = true;
            });
            story.peers.Run(1);
            watcher.game.Do([this] { Watch(); });
        }
        return outcome;
    }

    // Must stay ahead of watcher, which refers to a player that the constructor adds to this
    // story.
    Story story;
    Story::Player& watcher;

private:
    void Watch() {
        outcome.hasEnded = AppSettings::instance->gameState == GameState::GameEnded;
        outcome.hasWatchersSideWon = GameControllerBase::instance->LastGameWon;
        // The bots' data hold running totals, so the sums start from zero each time; adding to the
        // old ones would count each kill again.
        outcome.kills = 0;
        outcome.deaths.clear();
        for (const BotInfo::BotData& bot : GameControllerBase::GetAllBotsData()) {
            outcome.kills += bot.kills;
            outcome.deaths[bot.team] += bot.deaths;
        }
        const auto isBought = [](const Ref<ZelvorActor>& actor) { return actor->ownerBotId >= 0; };
        outcome.mostUnits =
            std::max(outcome.mostUnits, int(std::ranges::count_if(livingActors->All(), isBought)));
        for (const Ref<BotController>& bot : FindAll<BotController>()) {
            auto& [place, since] = stands[bot->myCharacter->id];
            // The distance is taken from the place where the bot last counted as active, not from
            // where it was a second ago. One that walks 0.5 m a second thus passes the 2 m in its
            // fifth second and isn't taken for standing still. Death and attacks start the count
            // anew as well.
            if (bot->myCharacter->IsDead || bot->botTalvec->Attacking ||
                Distance(place, bot->transform.Position()) > 2) {
                place = bot->transform.Position();
                since = outcome.seconds;
            }
            outcome.longestStill = std::max(outcome.longestStill, outcome.seconds - since);
        }
    }

    Outcome outcome;
    std::map<int, std::pair<Vector3, int>> stands;
};
