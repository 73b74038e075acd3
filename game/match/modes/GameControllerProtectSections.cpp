/*
 * Builds a level at run time out of scenes joined end to end. AddSection picks a section and
 * creates its gate over the network, while TakeSections repeats another peer's picks from lists of
 * level indices and gate ids. Both go through NetworkLoadLevel, which appends to stages and
 * sectionLevels; its caller must then append to sectionBases, so that one index fits all three.
 */
#include <algorithm>

#include "engine/content/Scenes.h"
#include "engine/network/Network.h"
#include "engine/objects/Find.h"
#include "game/foundation/utilities/CoreUtils.h"
#include "game/foundation/utilities/FindIn.h"
#include "game/match/modes/GameControllerProtect.h"

namespace {

constexpr int FinalSection = -1;

}  // namespace

void GameControllerProtect::AddSection() {
    const bool isFinal = std::ssize(stages) == numStages - 1 && !finalLevel.empty();
    const int count = static_cast<int>(levels.size());
    NetworkLoadLevel(stages.empty() ? 0
                     : isFinal      ? FinalSection
                                    : CoreUtils::GetRandomExcluding(0, 0, count));

    // Rooms know nothing of added scenes, so what has a view is created for all.
    StageConfig& stage = *stages.back();
    // The scene's own base only marks the spot. It is read after NetworkLoadLevel has moved the
    // section into line, or the gate would stand where the scene itself had put it.
    const Transform& place = stage.mainBase->transform;
    stage.mainBase = network->Create("WarpGate", place.Position(), place.Rotation(), OwnedBy::Room);
    sectionBases.push_back(stage.mainBase->Get<NetworkView>()->id);
}

void GameControllerProtect::NetworkLoadLevel(int level) {
    const bool isListed =
        level == FinalSection ? !finalLevel.empty() : level >= 0 && level < std::ssize(levels);
    if (!isListed)
        throw std::runtime_error("The master names a section that this level does not list");
    const std::string& name = level == FinalSection ? finalLevel : levels[level];
    const std::vector<Ref<StageConfig>> before = FindAll<StageConfig>();
    Game::Current()->scenes.Load(name, SceneMode::Add);
    std::vector<Ref<StageConfig>> added = FindAll<StageConfig>();
    std::erase_if(added, [&](const Ref<StageConfig>& stage) { return Contains(before, stage); });
    if (added.empty() || !added.front()->mainBase)
        throw std::runtime_error("The section \"" + name + "\" needs a StageConfig with a mainBase");

    StageConfig& stage = *added.front();
    // Only the position is shifted, so that the new start lies on the previous end: an end at z 40
    // and a start at z 5 move the stage by 35.
    if (!stages.empty())
        stage.transform.SetPosition(stage.transform.Position() +
                                    stages.back()->endSnapPoint->transform.Position() -
                                    stage.startSnapPoint->transform.Position());
    stage.InitLevel();
    stages.push_back(stage);
    sectionLevels.push_back(level);
}

void GameControllerProtect::TakeSections(const std::vector<int>& theirLevels,
                                         const std::vector<int>& theirBases) {
    if (!dynamicLevels)
        return;
    // Sections that are already here are skipped, and the shortest of both lists and numStages
    // ends the loop.
    const std::size_t count = std::min({theirLevels.size(), theirBases.size(), std::size_t(numStages)});
    for (std::size_t next = stages.size(); next < count; ++next) {
        NetworkLoadLevel(theirLevels[next]);
        sectionBases.push_back(theirBases[next]);
        if (const Ref<ZelvorActor> gate = ZelvorActor::Find(theirBases[next]))
            stages.back()->mainBase = gate->object;
    }
}
