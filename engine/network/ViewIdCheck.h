#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

class NetworkView;
class SceneObject;

/// Logs views of scene files whose ids the room could not tell apart, or would take for something else.
class ViewIdCheck {
public:
    /// To be called for one scene after the other.
    void Check(const std::string& scene, const std::vector<std::unique_ptr<SceneObject>>& objects);

private:
    struct Holder {
        std::string scene, path;
    };

    /// Empty when nothing is wrong.
    std::string FindProblem(const std::string& scene, const NetworkView& view) const;

    std::map<int, Holder> holders;
};
