#include "engine/models/ModelAsset.h"

#include <map>

#include "engine/PerGame.h"
#include "engine/content/Content.h"
#include "engine/models/RigFile.h"

namespace {

PerGame<std::map<std::string, std::shared_ptr<const Rig>>> rigs;

}  // namespace

std::shared_ptr<const Rig> RigOf(const ModelAsset& model) {
    std::shared_ptr<const Rig>& rig = (*rigs)[model.name];
    if (!rig)
        rig = std::make_shared<const Rig>(ReadRigFile(Game::Current()->content.PathOf(model.File())));
    return rig;
}
