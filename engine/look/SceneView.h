#pragma once

#include <memory>
#include <set>
#include <span>
#include <string>
#include <vector>

#include "engine/System.h"
#include "engine/headset/EyePicture.h"
#include "engine/look/HeavensWatch.h"
#include "engine/look/ProcessorLimit.h"
#include "engine/look/Renderer.h"
#include "engine/scenery/GameScreen.h"
#include "engine/scenery/LatePictures.h"
#include "engine/scenery/ModelSearch.h"

class Likenesses;
class LoadedMesh;
class Preload;
class Store;

/// Shows the game in which it is made, as it is at the end of each frame, through its cameras. Both the game
/// and the renderer must outlive it.
class SceneView : public System, public GameScreen::Photographer, public LatePictures {
public:
    explicit SceneView(Renderer& renderer);
    ~SceneView() override;

    /// The size of the renderer's window, in which every frame is drawn; 0 draws none.
    int width = 0;
    int height = 0;

    /// Drawn with the scene, in this order: panels, effects.
    std::vector<std::unique_ptr<Layer>> layers;

    /// Paints what the headset's camera sees now; the eyes stand on the floor that its parent is. Without
    /// such a camera, or with one that is set wrongly, they see black.
    void DrawEyes(std::span<const EyePicture> eyes);

    Image Picture(const Camera& camera, int width, int height) override;
    std::future<Image> Expose(const Camera& camera, int width, int height) override;
    /// How many triangles of meshes such a picture shows, its shadows aside.
    std::size_t CountTriangles(const Camera& camera, int width, int height);
    std::optional<Image> Fetch(const LiveTexture& texture) override;
    bool HasSeen(const Drawn& drawn) const override;
    void Present() override;

private:
    /// One frame of many may leave some of what is new to the next ones; a single picture may not.
    enum class For { Frame, Picture };
    void Update(For use);
    void FollowPreload();
    void DrawTargets();
    void DrawWindow();
    void DrawEyes(std::span<const EyePicture> eyes, const Ref<Camera>& camera);
    Sight SightOfPicture(const Camera& camera, int width, int height);
    Sight SightOf(const Camera& camera, int width, int height) const;
    /// What is drawn in every frame has to be lighter without a graphics card.
    Sight ForFrames(Sight sight) const;
    std::vector<Layer*> AllLayers() const;

    Renderer& renderer;
    std::unique_ptr<Store> store;
    std::unique_ptr<Likenesses> likenesses;
    Ref<Preload> preload;
    /// What it has asked for, and its templates at that time.
    std::optional<ModelSearch> preloadSearch;
    std::set<std::string> toPreload;
    std::vector<std::shared_ptr<const LoadedMesh>> preloaded;
    std::vector<std::string> preloadedTemplates;
    HeavensWatch heavens;
    Vector3 sunlight;  // as `Sight` has it
    ProcessorLimit limit;
    std::string scene;
    /// Of the last frame.
    std::vector<Sight> sights, eyeSights;
    /// The window has been drawn, and the eyes see the same moment.
    bool isFollowed = false;
    bool wasCovered = false;
    /// They are not logged again while they last.
    std::string trouble, eyeTrouble;
};
