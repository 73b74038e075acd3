/*
 * Answers a script's questions about the running game as text. A table ties each name to a
 * function; `FactQuestion` looks it up once when it is made and keeps the pointer, so each
 * `Answer` reads the game afresh. `FactCondition` splits a relation and a wanted value off the end
 * of the words and compares that value with the answer. Wrong words throw at construction, so a
 * script's mistakes show before the condition is first tested.
 */
#include "game/scripted/Facts.h"

#include <algorithm>
#include <stdexcept>

#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "engine/text/NumberText.h"
#include "game/actors/ZelvorCharacter.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/travel/LoadingCompositorManager.h"
#include "game/match/GameControllerBase.h"
#include "game/multiplayer/replication/Properties.h"
#include "game/player/ZelvorPlayerController.h"
#include "game/scripted/Senses.h"
#include "game/scripted/Thing.h"
#include "game/tutorials/Lessons.h"

namespace {

using About = const std::string&;

// As it is no number, it fails each comparison by size, yet a script can ask for it with `is
// none`.
constexpr const char* NoAnswer = "none";

std::string Told(double number) {
    return Plain(std::round(number * 100) / 100);
}

std::string ToldPlace(Vector3 place) {
    return Told(place.x) + "," + Told(place.y) + "," + Told(place.z);
}

std::string HealthOf(const Ref<ZelvorActor>& actor) {
    return actor ? Told(actor->CurrentHealth) : NoAnswer;
}

// Null without a match or without its wave manager. When it is not null the hub exists too, which
// the minerals rely on.
Ref<WaveManager> WaveDirector() {
    return GameControllerBase::instance ? GameControllerBase::instance->waveManager : nullptr;
}

// An empty `about` means that the fact takes no further word; `FactQuestion` checks the number of
// words by it.
struct Fact {
    /// With what has to follow it.
    std::string_view name, about;
    // A plain pointer, so the lambdas of the table can't capture anything and have to look up what
    // they need at each call.
    std::string (*ask)(About);
};

// Names have to differ, because the search takes the first match. Minerals are rounded down, so
// 99.9 counts as 99, and waves are counted from 1, so index 0 is told as 1.
const Fact facts[] = {
    {"scene", "",
     [](About) -> std::string {
         const Ref<LoadingCompositorManager> screen = LoadingCompositorManager::instance;
         return screen && screen->IsVisible() ? "loading" : Game::Current()->scenes.Active().Name();
     }},
    {"time", "", [](About) { return Told(Game::Current()->clock.RealNow()); }},
    {"state", "", [](About) { return std::string(NameOf(AppSettings::instance->gameState)); }},
    {"duration", "",
     [](About) {
         const Ref<GameControllerBase> hub = GameControllerBase::instance;
         return hub ? Told(hub->gameDuration) : NoAnswer;
     }},
    {"health", "",
     [](About) {
         const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
         return HealthOf(rig ? rig->myCharacter : nullptr);
     }},
    {"minerals", "",
     [](About) {
         return WaveDirector() ? Told(std::floor(GameControllerBase::instance->purse.minerals)) : NoAnswer;
     }},
    {"wave", "",
     [](About) { return WaveDirector() ? Told(WaveDirector()->currentWaveIndex + 1) : NoAnswer; }},
    {"kills", "", [](About) { return Told(PlayerKeys::Kills.Of(network->Room().Me()).value_or(0)); }},
    {"deaths", "", [](About) { return Told(PlayerKeys::Deaths.Of(network->Room().Me()).value_or(0)); }},
    {"experience", "", [](About) { return Told(AppSettings::instance->totalExpPoints); }},
    {"players", "", [](About) { return std::to_string(network->Room().Players().size()); }},
    {"master", "", [](About) { return Told(network->Room().IsMaster()); }},
    {"place", "", [](About) { return ToldPlace(Senses::Feet()); }},
    {"lesson", "", [](About) { return Lessons::instance ? Told(Lessons::instance->currentStep) : NoAnswer; }},
    {"shown", "TEXT", [](About words) { return Told(Senses::Reads(words)); }},
    {"count", "THING", [](About name) { return std::to_string(Thing(name).All().size()); }},
    {"distance", "THING",
     [](About name) {
         const std::optional<Vector3> point = Thing(name).Point();
         return point ? Told((*point - Senses::Feet()).Flat().Length()) : NoAnswer;
     }},
    {"health-of", "THING",
     [](About name) {
         const Ref<SceneObject> object = Thing(name).Object();
         return HealthOf(object ? object->GetAbove<ZelvorActor>() : nullptr);
     }},
    {"place-of", "THING",
     [](About name) {
         const std::optional<Vector3> point = Thing(name).Point();
         return point ? ToldPlace(*point) : NoAnswer;
     }},
};

// In `count Turret > 2` the last word but one is the relation. The size is checked first, which
// also keeps the index from going below zero.
bool HasRelation(const std::vector<std::string>& words) {
    constexpr std::string_view relations[] = {"is", "isnt", "<", "<=", ">", ">="};
    return words.size() >= 3 && std::ranges::count(relations, words[words.size() - 2]);
}

}  // namespace

FactQuestion::FactQuestion(const std::vector<std::string>& words) {
    const std::string name = words.empty() ? "" : words.front();
    // An empty list of words becomes an empty name, which no fact has, so it throws here like an
    // unknown one.
    const auto fact = std::ranges::find(facts, name, &Fact::name);
    if (fact == std::end(facts))
        throw std::invalid_argument("There is no fact \"" + name + "\".");
    if (words.size() != (fact->about.empty() ? 1 : 2))
        throw std::invalid_argument("Write: " + name + " " + std::string(fact->about));
    ask = fact->ask;
    about = words.size() > 1 ? words[1] : "";
    text = about.empty() ? name : name + " " + about;
}

std::vector<std::string> FactQuestion::Forms() {
    std::vector<std::string> forms;
    for (const Fact& fact : facts)
        forms.push_back(std::string(fact.name) + " " + std::string(fact.about));
    return forms;
}

// The question gets the words without relation and value, so `health-of Base > 50` asks only
// `health-of Base`. It checks them itself and throws for an unknown fact.
FactCondition::FactCondition(const std::vector<std::string>& words)
    : question({words.begin(), words.end() - (HasRelation(words) ? 2 : 0)}) {
    // The defaults `>` and `0` then stay, so `master` holds when the answer is 1 and fails on 0 or
    // "none".
    if (!HasRelation(words))
        return;
    relation = words[words.size() - 2];
    wanted = words.back();
    // `is` and `isnt` compare text and take any word. For the others this check is what lets
    // `Holds` read the limit without testing it again.
    if (!relation.starts_with("is") && !ReadFloat(wanted))
        throw std::invalid_argument(relation + " needs a number, not \"" + wanted + "\".");
}

bool FactCondition::Holds() const {
    const std::string answer = question.Answer();
    // For `isnt` the right side is false, so the condition holds exactly when the texts differ.
    // Numbers must be written just as the answer writes them.
    if (relation.starts_with("is"))
        return (answer == wanted) == (relation == "is");
    const std::optional<float> number = ReadFloat(answer);
    if (!number)
        return false;
    const float limit = *ReadFloat(wanted);
    if (*number == limit)
        return relation.ends_with('=');
    // Equal numbers are dealt with above, so only the direction is left: 3 against 5 is true for
    // `<` and `<=`, and false for `>` and `>=`.
    return (*number < limit) == relation.starts_with('<');
}
