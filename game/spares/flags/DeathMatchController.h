#pragma once

#include <string>

#include "engine/objects/SceneObject.h"

/// For two players in one real room: Return, or both buttons of a controller, puts each on their sync point,
/// so that their worlds agree; a guest puts only itself there. The scene has a "Player1Sync" for the master
/// and a "Player2Sync". Kept for the older flag game.
class DeathMatchController : public Component {
public:
    static void Describe(ClassOf<DeathMatchController>& it);

    void CalibrateScene();
    /// As the master, for the whole room.
    void OpenScene(const std::string& sceneName);

private:
    void OnFrame() override;
    void CalibrateSceneBase();
};
