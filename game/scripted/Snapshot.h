#pragma once

#include <memory>
#include <string>

class Renderer;
class SceneView;

/// Writes what the player sees now into a .png or .jpg file, also in a game that is not drawn otherwise.
/// Throws where there is no screen to draw with, or the file can't be written.
void WriteSnapshot(const std::string& file);

/// While it exists, snapshots find models and textures ready, and take a tenth of the time. It costs a
/// gigabyte and is brought up to date in every frame, so it is only for who takes many. It belongs to the
/// current game.
class SnapshotStudio {
public:
    SnapshotStudio();
    ~SnapshotStudio();

private:
    /// None in a game that is drawn anyway.
    std::unique_ptr<Renderer> renderer;
    std::unique_ptr<SceneView> view;
};
