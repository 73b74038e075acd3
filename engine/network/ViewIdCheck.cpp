/*
 * Compares the id of each view with its range and with the ids noted before it, and logs the first
 * problem found. Of two views with the same id, the later one is reported.
 */
#include "engine/network/ViewIdCheck.h"

#include "engine/log/Log.h"
#include "engine/network/NetworkView.h"
#include "engine/rooms/Views.h"

void ViewIdCheck::Check(const std::string& scene, const std::vector<std::unique_ptr<SceneObject>>& objects) {
    for (const auto& object : objects)
        for (const Ref<NetworkView>& view : object->GetAllBelow<NetworkView>(Inactive::Include)) {
            if (const std::string problem = FindProblem(scene, *view); !problem.empty())
                LogError("Scene " + scene + ", " + view->Path() + ": " + problem);
            // Noted even after a problem, in place of the former holder: a third view with this id
            // is told of the second.
            holders[view->id] = {scene, view->object.Path()};
        }
}

std::string ViewIdCheck::FindProblem(const std::string& scene, const NetworkView& view) const {
    if (view.id <= 0 || !IsFromScene(view.id))
        return "give it an id from 1 to 65535";
    if (view.isFree != IsFreeInScene(view.id))
        return "views that are free have ids from 32768, all others below";
    const auto holder = holders.find(view.id);
    // Id 1 may be in Menu and again in Yard, but not twice in one scene.
    if (holder == holders.end() || (IsInEveryScene(view.id) && holder->second.scene != scene))
        return "";
    return "the id " + std::to_string(view.id) + " is taken by " + holder->second.path + " in " +
           holder->second.scene;
}
