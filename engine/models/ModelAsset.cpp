/*
 * Keeps one shared rig for each model name, read on the first `RigOf` or ahead of it by a task
 * that `ExpectRig` began.
 */
#include "engine/models/ModelAsset.h"

#include <map>

#include "engine/PerGame.h"
#include "engine/content/Content.h"
#include "engine/models/ExpectRig.h"
#include "engine/models/RigFile.h"
#include "engine/time/SideTask.h"

namespace {

PerGame<std::map<std::string, std::shared_ptr<const Rig>>> rigs;
PerGame<std::map<std::string, SideTask<Rig>>> expectedRigs;

}  // namespace

std::shared_ptr<const Rig> RigOf(const ModelAsset& model) {
    // When reading throws, the entry stays empty and the next call reads again.
    std::shared_ptr<const Rig>& rig = (*rigs)[model.name];
    if (!rig) {
        auto expected = expectedRigs->extract(model.name);
        rig = std::make_shared<const Rig>(
            expected ? expected.mapped().Take() : ReadRigFile(Game::Current()->content.PathOf(model.File())));
    }
    return rig;
}

void ExpectRig(const ModelAsset& model) {
    // The path is worked out here, before the task starts, so the task needs no current game.
    if (!rigs->contains(model.name) && !expectedRigs->contains(model.name))
        expectedRigs->emplace(
            model.name, [path = Game::Current()->content.PathOf(model.File())] { return ReadRigFile(path); });
}
