#pragma once

#include <memory>
#include <unordered_map>
#include <vector>

#include "engine/System.h"
#include "engine/look/Renderer.h"
#include "engine/objects/Transform.h"
#include "engine/scenery/Visible.h"

class Camera;

/// Shows the game in which it is made: its models, shapes, lamps, sun and surroundings, as they are at the
/// end of each frame. Both the game and the renderer must outlive it.
class SceneView : public System, public Visible::Viewer {
public:
    explicit SceneView(Renderer& renderer);
    ~SceneView() override;

    /// The size of the renderer's window, in which every frame is drawn; 0 draws none.
    int width = 0;
    int height = 0;

    /// Drawn with the scene, in this order: panels.
    std::vector<std::unique_ptr<Layer>> layers;

    /// What a camera sees at this very moment.
    Image Picture(const Camera& camera, int width, int height);

    void Appear(Visible& visible) override;
    void Vanish(Visible& visible) override;
    void Present() override;

private:
    class Likeness;
    template <class Look>
    class LikenessOf;

    void Update();
    void UpdateSky();

    Renderer& renderer;
    std::vector<TransformWatch*> moved;
    std::unordered_map<const Visible*, std::unique_ptr<Likeness>> likenesses;
    // As the renderer has them; it begins with no direction, and so with another sun than any in a scene.
    SunLight sun;
    Vector3 sunDirection;
    Air air;
};
