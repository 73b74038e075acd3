/*
 * Looks up hand poses by name in a table that is read from JSON when it is first needed. Later
 * calls search the same vector, and callers keep pointers into it, so it must not grow or be
 * replaced once it is filled.
 */
#include "game/player/hands/HandPoses.h"

#include <stdexcept>

#include "engine/Game.h"
#include "engine/PerGame.h"
#include "engine/content/Content.h"
#include "game/foundation/utilities/ReadTable.h"

namespace {

struct HandPoseTable {
    std::vector<NamedHandPose> poses;

    static void Describe(ClassOf<HandPoseTable>& it) { it.Field("poses", &HandPoseTable::poses); }
};

PerGame<HandPoseTable> handPoseTable;

}  // namespace

void NamedHandPose::Describe(ClassOf<NamedHandPose>& it) {
    it.Inherits<HandPose>();
    it.Field("name", &NamedHandPose::name);
    it.Field("pulled", &NamedHandPose::pulled);
}

const NamedHandPose* NamedHandPose::Find(std::string_view name) {
    std::vector<NamedHandPose>& poses = handPoseTable->poses;
    if (poses.empty()) {
        const std::string text = Game::Current()->content.ReadText({"tables/hand_poses.json"});
        poses = ReadTable<HandPoseTable>(text, "table of hand poses").poses;
    }
    // Both "LeftHand_HandOpen" and "HandOpen" lead to the row HandOpen.
    for (const std::string_view side : {"LeftHand_", "RightHand_"})
        if (name.starts_with(side))
            name.remove_prefix(side.size());
    const auto found = std::ranges::find(poses, name, &NamedHandPose::name);
    // Open and Closed dereference the result unchecked, so a missing row of theirs has to throw
    // here.
    if (found == poses.end() && (name == "HandOpen" || name == "HandClosed"))
        throw std::runtime_error("the table of hand poses needs a row " + std::string(name));
    return found == poses.end() ? nullptr : &*found;
}
