/*
 * Carries purchases and research to all players and applies them on each machine. Upgrade sends
 * NetworkUpgrade; every receiver checks it, counts down by itself in CountDown, and Finish passes
 * the entry to ApplyUpgrade of the derived class. Research that TakeResearch finds is sent as
 * NetworkResearch, and ApplyGlobalUpgrade turns an id into damage or health. Full health is worked
 * out only where the object is owned, and shared from there. Newcomers are told what is done,
 * researched and still running.
 */
#include "game/actors/upgrades/UpgradeController.h"

#include <algorithm>

#include "engine/maths/Numbers.h"
#include "engine/network/Network.h"
#include "engine/rooms/Views.h"
#include "game/actors/AskMatch.h"
#include "game/actors/MayCaller.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/upgrades/Research.h"
#include "game/actors/upgrades/VisualUpgradeController.h"
#include "game/actors/visuals/ActorHealthBar.h"
#include "game/command_ui/multitool/Selection.h"
#include "game/foundation/settings/AppSettings.h"
#include "game/foundation/tables/ArmoryUpgradesConfiguration.h"
#include "game/player/ZelvorPlayerController.h"

namespace {

/// The lasting tech that spares units the armory.
constexpr int FieldWorkshopTech = 3;

template <class T>
bool IsAmong(const std::vector<T>& list, T entry) {
    return std::ranges::find(list, entry) != list.end();
}

}  // namespace

void UpgradeController::UpgradeData::Describe(ClassOf<UpgradeData>& it) {
    it.Field("upgradeType", &UpgradeData::upgradeType);
    it.Field("needsArmory", &UpgradeData::needsArmory);
    it.Field("needsResearch", &UpgradeData::needsResearch);
    it.Field("specialUpgradeID", &UpgradeData::specialUpgradeID);
    it.Field("seconsToUpgrade", &UpgradeData::seconsToUpgrade);
    it.Field("text", &UpgradeData::text);
    it.Field("gain", &UpgradeData::gain);
    it.Field("description", &UpgradeData::description);
    it.Field("sprite", &UpgradeData::sprite);
    it.Field("cost", &UpgradeData::cost);
    it.Field("level", &UpgradeData::level);
    it.Field("statMultiplier", &UpgradeData::statMultiplier);
}

void UpgradeController::Describe(ClassOf<UpgradeController>& it) {
    it.Field("upgrades", &UpgradeController::upgrades);
    it.Field("globalUpgrades", &UpgradeController::globalUpgrades);
    it.Event("upgradeCompleted", &UpgradeController::upgradeCompleted);
    // Open to anyone, so that others than the owner can upgrade too; NetworkUpgrade therefore asks
    // MayCaller::Help itself. The other three are taken from the owner alone.
    it.Remote("NetworkUpgrade", &UpgradeController::NetworkUpgrade, From::Anyone);
    it.Remote("NetworkResearch", &UpgradeController::NetworkResearch, From::Owner);
    it.Remote("NetworkUpgradesDone", &UpgradeController::NetworkUpgradesDone, From::Owner);
    it.Remote("NetworkUpgradeRunning", &UpgradeController::NetworkUpgradeRunning, From::Owner);
}

void UpgradeController::OnCreated() {
    actor = object.Get<ZelvorActor>();
}

void UpgradeController::OnFirstFrame() {
    // Has to be read before TakeResearch below, which can raise StartingHealth. UpdateFullHealth
    // starts from this value each time.
    initialHealth = actor->StartingHealth;
    allowSpecialUpgrade = actor->actorType == ZelvorActor::ActorType::Bot &&
                          IsAmong(AppSettings::instance->unlockedTech, FieldWorkshopTech);
    network->PlayerInScene.Add(*this, &UpgradeController::TellNewcomer);
    AskMatch::ListenToResearch(*this, [this] { TakeResearch(); });
    // Catches up on research that was completed before this object began to listen.
    TakeResearch();
}

// ---- What is on offer

std::vector<UpgradeController::UpgradeData> UpgradeController::Offers() const {
    std::vector<UpgradeData> offers;
    // With levels, every kind of the current level is open until one is finished; from then on
    // only that kind goes on. Without levels, IsRuledOut decides.
    for (const UpgradeData& data : upgrades)
        if (data.level == level &&
            (HasLevels() ? done.empty() || data.upgradeType == upgrade : !IsRuledOut(data.upgradeType)) &&
            (!data.needsResearch || IsAmong(AppSettings::instance->unlockedTech, data.specialUpgradeID)))
            offers.push_back(data);
    return offers;
}

bool UpgradeController::IsLocked(const UpgradeData& offer) {
    // Missing armory research locks an offer but leaves it in Offers, whereas a missing tech under
    // needsResearch keeps it out.
    return offer.needsArmory && !IsAmong(AskMatch::Researched(), offer.specialUpgradeID);
}

const UpgradeController::UpgradeData* UpgradeController::SearchUpgrade(const std::string& upgradeType) const {
    // The text comes over the network. Turning the value back into its name rejects any text that
    // does not match a kind exactly.
    const UpgradeList kind = ValueOf<UpgradeList>(upgradeType);
    return NameOf(kind) == upgradeType ? Find(kind) : nullptr;
}

const UpgradeController::UpgradeData* UpgradeController::Find(UpgradeList kind) const {
    // Looks at the current level only, so the same kind gives another entry, or null, once Finish
    // has raised the level. The result points into upgrades and lasts only while that list is left
    // as it is.
    const auto found = std::ranges::find_if(
        upgrades, [&](const UpgradeData& data) { return data.upgradeType == kind && data.level == level; });
    return found == upgrades.end() || (!HasLevels() && IsRuledOut(kind)) ? nullptr : &*found;
}

bool UpgradeController::IsTaken(UpgradeList kind) const {
    return IsAmong(done, kind) || std::ranges::count(countdowns, kind, &Countdown::kind) > 0;
}

// ---- Upgrades

void UpgradeController::Upgrade(const std::string& upgradeType) {
    Call(To::All, &UpgradeController::NetworkUpgrade, upgradeType);
}

void UpgradeController::NetworkUpgrade(std::string upgradeType) {
    if (const UpgradeData* data = SearchUpgrade(upgradeType); data && MayCaller::Help(*actor))
        Begin(data->upgradeType, 0);
}

void UpgradeController::Begin(UpgradeList kind, float elapsed) {
    const UpgradeData* data = Find(kind);
    if (!data || actor->IsDead || countdowns.size() >= upgrades.size())
        return;
    hasUpgrade = true;
    if (!IsAmong(appliedUpgrades, data->specialUpgradeID))
        appliedUpgrades.push_back(data->specialUpgradeID);
    countdowns.push_back({kind, data->seconsToUpgrade, elapsed});
    // One routine serves all countdowns. A purchase while it runs only adds an entry.
    if (!std::exchange(isUpgrading, true))
        Start(CountDown());
}

Routine UpgradeController::CountDown() {
    const Ref<ActorHealthBar> bar = object.GetBelow<ActorHealthBar>(Inactive::Include);
    while (isUpgrading) {
        co_await NextFrame();
        std::vector<UpgradeList> finished;
        for (Countdown& countdown : countdowns)
            if ((countdown.elapsed += FrameTime()) >= countdown.seconds)
                finished.push_back(countdown.kind);
        // Erased before Find is asked below. For the droid, a kind still in countdowns counts as
        // taken, so Find would return null and the finished upgrade would be lost.
        std::erase_if(countdowns,
                      [&](const Countdown& one) { return actor->IsDead || one.elapsed >= one.seconds; });
        isUpgrading = !countdowns.empty();
        if (bar)
            bar->ShowProgress(isUpgrading ? std::optional(countdowns[0].elapsed / countdowns[0].seconds)
                                          : std::nullopt);
        // A listener may buy the next one, which starts a routine of its own.
        const bool goesOn = isUpgrading;
        // Asked anew for each kind, since finishing one may destroy this object through ReplaceBy,
        // or raise the level at which Find looks for the next.
        for (const UpgradeList kind : finished)
            if (Exists() && !actor->IsDead && Find(kind)) {
                Celebrate();
                Finish(kind);
            }
        // By now isUpgrading may be true again through a new routine. If this one went on beside
        // it, each frame would count twice.
        if (!goesOn)
            co_return;
    }
}

void UpgradeController::Finish(UpgradeList kind) {
    const UpgradeData* data = Find(kind);
    if (!data)
        return;
    upgrade = kind;
    done.push_back(kind);
    if (const Ref<VisualUpgradeController> looks = object.Get<VisualUpgradeController>())
        looks->ApplyUpgrade(kind, level);
    // Only after the looks were given the level that was bought. ApplyUpgrade still gets that
    // level's entry, because data was found before.
    if (HasLevels())
        ++level;
    ApplyUpgrade(*data);
    // Raised last, so that listeners find done, level and the offers up to date.
    upgradeCompleted.Raise();
}

void UpgradeController::Celebrate() {
    actor->SoundArrival();
    // Each machine runs its own countdown and comes through here; without this test each would
    // create an effect.
    if (IsMine())
        network->Create("MaterializeSFX", transform.Position(), transform.Rotation());
}

void UpgradeController::ReplaceBy(const std::string& templateName, float turn) {
    if (!IsMine())
        return;
    const Ref<SceneObject> successor = network->Create(
        templateName, transform.Position(), Quaternion::AngleAxis(turn, Vector3::Up) * transform.Rotation(),
        actor->ownerId == 0 ? OwnedBy::Room : OwnedBy::Me);
    const Ref<ZelvorActor> structure = successor->Get<ZelvorActor>();
    structure->actorSupply = actor->actorSupply;
    structure->ownerBotId = actor->ownerBotId;
    // Carries the first maker through repeated replacements; 0 means none was noted yet, and the
    // creator is then taken from the id.
    structure->firstMaker = actor->firstMaker != 0 ? actor->firstMaker : CreatorOf(actor->id);
    AskMatch::SetUpStructure(*structure, actor->teamId);
    // An open menu on the old structure moves to its successor before the old one is destroyed.
    if (const Ref<ZelvorPlayerController> rig = ZelvorPlayerController::instance;
        rig && rig->contextualUIOpen && IsAmong(Selection::Members(), actor))
        Selection::Show({structure});
    network->Destroy(object);
}

// ---- Research and health

void UpgradeController::TakeResearch() {
    // Research is a player's own, so each machine answers only for what its player owns, and not
    // for what a bot holds.
    if (actor->ownerId != network->Room().Me().number || actor->ownerBotId >= 0)
        return;
    for (const int id : AskMatch::Researched())
        if (IsAmong(globalUpgrades, id) && !IsAmong(appliedResearch, id))
            Call(To::All, &UpgradeController::NetworkResearch, id);
}

// Takes the largest multiplier of each sort, not the sum: 0.25 and 0.5 make 0.5, in whatever order
// they came. Ids without a row, or not in globalUpgrades, are passed over.
UpgradeController::Gain UpgradeController::GainFrom(const std::vector<int>& research) const {
    Gain gain;
    for (const int id : research) {
        const auto* row = AppSettings::instance->GetUpgradeById(id);
        if (!row || !IsAmong(globalUpgrades, id))
            continue;
        // A higher level takes the place of those before.
        if (Research::RaisesDamage(id))
            gain.damage = std::max(gain.damage, row->multiplier);
        if (Research::RaisesHealth(id))
            gain.health = std::max(gain.health, row->multiplier);
    }
    return gain;
}

void UpgradeController::ApplyGlobalUpgrade(int ability) {
    // An id that is already applied is dropped, so hearing of the same research twice does no
    // harm.
    if (!AppSettings::instance->GetUpgradeById(ability) || !IsAmong(globalUpgrades, ability) ||
        IsAmong(appliedResearch, ability))
        return;
    appliedResearch.push_back(ability);
    if (Research::RaisesDamage(ability))
        ApplyDamageResearch(GainFrom(appliedResearch).damage);
    if (Research::RaisesHealth(ability))
        UpdateFullHealth(1);
}

void UpgradeController::MultiplyHealth(int factor) {
    // Callers pass a truncated multiplier, and 0.5 would arrive as 0; the lower bound of 1 keeps
    // that from wiping out the health.
    armour *= std::max(factor, 1);
    UpdateFullHealth(std::max(factor, 1));
}

void UpgradeController::UpdateFullHealth(int currentFactor) {
    // The others' countdowns end a little later, when they have long been told.
    if (!IsMine() || actor->IsDead)
        return;
    // Has to be read before StartingHealth changes, or a whole actor would look damaged.
    const bool wasWhole = actor->CurrentHealth == actor->StartingHealth;
    const float researched = GainFrom(appliedResearch).health * float(initialHealth);
    // Research adds to the initial health and armour multiplies the sum: 100 with a share of 0.5
    // and armour 2 gives 300. A damaged actor's current health grows by the purchase's factor
    // alone, so 40 becomes 80 when armour doubles, and stays 40 after research.
    actor->StartingHealth = (initialHealth + Truncate(researched)) * armour;
    actor->CurrentHealth = wasWhole ? actor->StartingHealth : actor->CurrentHealth * currentFactor;
    actor->ShareState();
    actor->RestoreHealthEvent.Raise();
}

// ---- Newcomers

void UpgradeController::TellNewcomer(int player) {
    if (!IsMine() || player == network->Room().Me().number)
        return;
    // What is done goes first: the newcomer's Begin looks for a running kind at its own level, and
    // only finished upgrades raise that.
    if (!done.empty() || !appliedResearch.empty())
        Call(Receivers::Player(player), &UpgradeController::NetworkUpgradesDone, done, appliedResearch);
    for (const Countdown& countdown : countdowns)
        Call(Receivers::Player(player), &UpgradeController::NetworkUpgradeRunning, countdown.kind,
             countdown.elapsed);
}

void UpgradeController::NetworkUpgradesDone(std::vector<UpgradeList> kinds, std::vector<int> research) {
    // Skips as many as are done here already: with one done and three sent, the last two are
    // finished, at once and without the arrival effect.
    for (std::size_t i = done.size(); i < kinds.size(); ++i)
        if (const UpgradeData* data = Find(kinds[i])) {
            hasUpgrade = true;
            appliedUpgrades.push_back(data->specialUpgradeID);
            Finish(kinds[i]);
        }
    for (const int id : research)
        ApplyGlobalUpgrade(id);
}

// Takes up a countdown where the owner's stands: with 4 of 10 seconds elapsed, 6 remain here.
void UpgradeController::NetworkUpgradeRunning(UpgradeList kind, float elapsed) {
    // One that was bought as this player came has been heard of already.
    if (std::ranges::find(countdowns, kind, &Countdown::kind) == countdowns.end())
        Begin(kind, elapsed > 0 ? elapsed : 0);
}
