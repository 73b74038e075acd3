#include "game/match/waves/WaveOmens.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "engine/objects/Create.h"
#include "engine/paths/Paths.h"
#include "game/foundation/PlaceRules.h"
#include "game/foundation/language/LocalizationUIText.h"
#include "game/foundation/settings/ModeTraits.h"
#include "game/match/GameControllerBase.h"
#include "game/match/WaveManager.h"

namespace {

// In metres. One looks around no farther than this for a sign, and reads two that hang closer as one.
constexpr float InView = 60, Apart = 15;

WaveManager& DirectorOfOmens() {
    return *GameControllerBase::instance->waveManager;
}

/// Of the director's attack groups, that which will bring most of the wave that is awaited. Before the first
/// one these are all that may; none while no wave is awaited, or when nobody knows.
std::vector<int> GroupsOfNextWave() {
    using State = WaveManager::Spawnstate;
    const WaveManager& director = DirectorOfOmens();
    const bool isFirst = director.state == State::GameStarting;
    if ((!isFirst && director.state != State::CoolDown) || director.waves.empty() ||
        !WaveManager::DoAliensCome() || PlaceRules::Here().hasLessons || ModeNow().isAgainstHive)
        return {};
    const int count = static_cast<int>(director.attackGroups.size());
    const Wave& next = director.CurrentWave();
    if (next.mainAttackOverride && next.mainAttackIndex >= 0 && !director.getClosestAttackGroup)
        return next.mainAttackIndex < count ? std::vector{next.mainAttackIndex} : std::vector<int>();
    std::vector<int> all(isFirst ? count : 0);
    std::iota(all.begin(), all.end(), 0);
    return all;
}

/// The last one of its way that is so far from the goal, or where the enemy begins.
Vector3 WhereItComesIntoView(Vector3 start, Vector3 goal) {
    constexpr float Step = 3;
    if (Distance(start, goal) <= InView)
        return start;
    const std::vector<Vector3> way = Paths::instance->Find(start, goal).corners;
    for (std::size_t corner = 1; corner < way.size(); ++corner) {
        const Vector3 leg = way[corner] - way[corner - 1];
        for (float along = 0; along < leg.Length(); along += Step)
            if (const Vector3 point = way[corner - 1] + leg.Normalized() * along;
                Distance(point, goal) <= InView)
                return point;
    }
    return start;
}

}  // namespace

void WaveOmens::Describe(ClassOf<WaveOmens>& it) {
    it.Field("sign", &WaveOmens::sign);
    it.Field("omens", &WaveOmens::omens);
}

void WaveOmens::OnFrame() {
    std::vector<int> groups;
    if (GameControllerBase::IsRunning())
        groups = GroupsOfNextWave();
    if (groups == awaited)
        return;
    Hide();
    awaited = std::move(groups);
    Show();
}

void WaveOmens::Hide() {
    for (const Ref<SceneObject>& one : std::exchange(shown, {}))
        if (one && omens.empty())
            one->Destroy();
        else if (one)
            one->SetActive(false);
}

void WaveOmens::Show() {
    constexpr float OverHeads = 3.5f;
    const WaveManager& director = DirectorOfOmens();
    const auto hangsNear = [&](Vector3 place) {
        return std::ranges::any_of(shown, [&](const Ref<SceneObject>& other) {
            return Distance(other->transform.Position(), place) < Apart;
        });
    };
    for (const int group : awaited) {
        if (!omens.empty()) {
            if (group < std::ssize(omens) && omens[group])
                shown.push_back(omens[group]);
            continue;
        }
        for (const Ref<SceneObject>& point : director.attackGroups[group].spawnPoint) {
            if (!sign || !point || !director.target)
                continue;
            const Vector3 place =
                WhereItComesIntoView(point->transform.Position(), director.target->transform.Position()) +
                Vector3::Up * OverHeads;
            if (!hangsNear(place))
                shown.push_back(Create(*sign, {.position = place}));
        }
    }
    // A part of nearly every wave comes by the other ways.
    const char* const words = awaited.size() == 1 ? "Main attack" : "Next wave";
    for (const Ref<SceneObject>& one : shown) {
        one->SetActive(true);
        if (const Ref<LocalizationUIText> title = one->GetBelow<LocalizationUIText>(Inactive::Include)) {
            title->key = words;
            title->TranslateText();
        }
    }
}
