/*
 * Turns the current game into pictures for the window, for textures that cameras fill, for a
 * headset's eyes and for single images. Update brings the store, the likenesses and the heavens up
 * to date, SightOf makes a Sight of a camera, and the renderer draws it with what AllLayers lists.
 * Present does this for a frame, textures before the window, and a DrawEyes after it needs no
 * Update of its own. The sights stay behind for HasSeen; those of the eyes join them at the next
 * Present.
 */
#include "engine/look/SceneView.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <utility>

#include "engine/content/Scenes.h"
#include "engine/log/Log.h"
#include "engine/look/Likenesses.h"
#include "engine/models/ExpectRig.h"
#include "engine/objects/Contain.h"
#include "engine/objects/Find.h"
#include "engine/scenery/Camera.h"
#include "engine/scenery/Preload.h"

namespace {

/// For a frame without a camera: no things, and screen panels on black.
Sight Darkness(int width, int height) {
    Sight sight = Sight::Through({.background = Lens::Background::Colour}, {}, width, height);
    sight.layers = 0;
    return sight;
}

/// Of a frame that is shown; none when it has to be complete.
std::optional<std::chrono::milliseconds> ShareForLoading(bool isFelt) {
    constexpr std::chrono::milliseconds BehindLoadingScreen(10), InSight(3);
    // Asked first, so with spread loading the frame in which the loading screen appears gets 3 ms,
    // though it is covered already; the covered ones after it get 10 ms.
    if (isFelt)
        return InSight;
    return gameScreen->isCovered ? std::optional(BehindLoadingScreen) : std::nullopt;
}

}  // namespace

SceneView::SceneView(Renderer& renderer)
    : renderer(renderer),
      store(std::make_unique<Store>(renderer)),
      likenesses(std::make_unique<Likenesses>(*store)) {
    gameScreen->photographer = this;
    *LatePictures::instance = this;
}

SceneView::~SceneView() {
    // Another view may have registered itself since, and its entry must survive this one's end.
    if (gameScreen->photographer == this)
        gameScreen->photographer = nullptr;
    if (*LatePictures::instance == this)
        *LatePictures::instance = nullptr;
}

void SceneView::Present() {
    if (width > 0 && height > 0) {
        gameScreen->width = width;
        gameScreen->height = height;
    }
    Update(For::Frame);
    isFollowed = true;
    gameScreen->isComplete = store->IsComplete() || !gameScreen->isCovered;
    gameScreen->missing = store->Missing();
    // DrawEyes comes after Present, so these are the eyes of the frame before; the targets and the
    // window are added below. Emptying eyeSights keeps old eyes from counting on when the headset
    // stops.
    sights = std::exchange(eyeSights, {});
    try {
        DrawTargets();
        DrawWindow();
        trouble.clear();
    } catch (const std::exception& error) {
        // The exchange stores the new text and gives back the old one, so only a change is logged.
        // A frame that succeeds clears it, and the same error is then logged again.
        if (std::exchange(trouble, error.what()) != error.what())
            LogError("The frame can't be drawn. " + trouble);
    }
    if (sights.empty())  // no frame has taken the changes to the card, and they must not pile up
        store->engine.flushAndWait();
}

void SceneView::Update(For use) {
    // The frame that closes the loading screen would be felt, too, if it took longer than those before it.
    const bool isHidden = std::exchange(wasCovered, gameScreen->isCovered) && gameScreen->isCovered;
    // With spread loading, covered states of no, yes, yes, no over four frames are felt, felt,
    // hidden, felt.
    const bool isFelt = use == For::Frame && gameScreen->spreadsLoading && !isHidden;
    store->BeginFrame(use == For::Frame ? ShareForLoading(isFelt) : std::nullopt);
    FollowPreload();
    likenesses->Update(use == For::Frame);
    store->textures.Update();
    store->paints.FollowClimate();
    // The old ones do until the loading screen goes.
    const bool areFirst = scene.empty();
    // The name in scene stays empty until a first scene is complete, so until then the sky waits
    // neither for time nor for room.
    if (areFirst || store->HasTime())
        if (const std::optional<Heavens> now = heavens.Now(
                store->enoughForSky,
                [&](const SideTask<Image>& picture) { return areFirst || store->CanTake(picture); })) {
            const Heavens::Sun& sun = now->suns.front();
            // Kept until the heavens give something new, and copied into each Sight by SightOf.
            // Zero stands for a sun that casts no shadows or has no strength.
            sunlight = sun.shadows && sun.strength > 0 ? -sun.toward : Vector3::Zero;
            renderer.SetHeavens(*now, isFelt);
        }
    // What the old scene and the new one both show stays on the card.
    if (const std::string& now = Game::Current()->scenes.Active().Name();
        now != scene && store->IsComplete()) {
        // Set only once the store is complete, so an unfinished scene puts Tidy off to a later
        // Update instead of losing it.
        scene = now;
        store->Tidy();
    }
}

// Works over many frames: the search yields names of models, which wait in toPreload until their
// meshes are there, and preloaded then holds on to these for as long as the Preload and its
// templates stay the same.
void SceneView::FollowPreload() {
    const Ref<Preload> now = FindFirst<Preload>();
    if (!now) {
        // It may have gone with its scene before all was loaded.
        preloadSearch.reset();
        toPreload.clear();
        return preloaded.clear();
    }
    if (now != preload || now->templates != preloadedTemplates) {
        preload = now;
        preloadedTemplates = now->templates;
        preloaded.clear();
        toPreload.clear();
        preloadSearch.emplace(*now);
    }
    while (preloadSearch && !preloadSearch->IsDone()) {
        for (const std::string& model : preloadSearch->Next()) {
            toPreload.insert(model);
            store->Expect({model});
        }
        // Asked after a step, not before it, so the search gets on by one step even in a frame
        // that has no time left.
        if (!store->HasTime())
            break;
    }
    std::erase_if(toPreload, [&](const std::string& model) {
        // Stays true if an error cuts the loading short, which takes the model off the list
        // instead of trying it again in every frame. A mesh that is merely not there yet sets it
        // to false.
        bool isDone = true;
        Contain(*now, "loading a model", [&] {
            const std::shared_ptr<const LoadedMesh> loaded = store->MeshOf(ModelAsset{model});
            if (loaded)
                preloaded.push_back(loaded);
            if (loaded && loaded->bones.size() > 1)
                ExpectRig({model});
            isDone = bool(loaded);
        });
        return isDone;
    });
}

void SceneView::DrawTargets() {
    std::vector<Ref<Camera>> cameras = FindAll<Camera>();
    std::erase_if(cameras, [](const Ref<Camera>& camera) { return !camera->IsOn() || !camera->target; });
    // A camera that shows another's texture needs the higher order to see this frame's picture in
    // it. Equal orders keep the sequence in which they were found.
    std::ranges::stable_sort(cameras, {}, [](const Ref<Camera>& camera) { return camera->order; });
    for (const Ref<Camera>& camera : cameras) {
        LiveTexture& target = *camera->target;
        // The reference holds only until the next emplace_back, which may move the vector's
        // contents.
        const Sight& sight =
            sights.emplace_back(ForFrames(SightOf(*camera, target.Width(), target.Height())));
        renderer.DrawInto(*store->textures.Of(camera->target, Textures::Holds::Colours), sight, AllLayers());
        target.WasDrawn();
    }
}

void SceneView::DrawWindow() {
    if (width <= 0 || height <= 0)
        return;
    std::vector<Sight> shown;
    for (const Ref<Camera>& camera : Camera::AllFor(Camera::Output::Window))
        shown.push_back(ForFrames(SightOf(*camera, width, height)));
    // Something has to cover the last frame's picture first. A single camera without a background
    // thus becomes the second of two sights, over black.
    if (shown.empty() || shown.front().lens.background == Lens::Background::None)
        shown.insert(shown.begin(), ForFrames(Darkness(width, height)));
    // With several cameras, the screen's panels belong to the last one alone, so they appear once
    // and on top.
    for (Sight& sight : shown)
        sight.isScreen = &sight == &shown.back();
    if (renderer.Draw(shown, AllLayers())) {
        limit.Count(
            std::chrono::duration<double>(std::chrono::steady_clock::now().time_since_epoch()).count());
        ++gameScreen->drawnFrames;
    }
    sights.insert(sights.end(), shown.begin(), shown.end());
}

void SceneView::DrawEyes(std::span<const EyePicture> eyes) {
    // Present's Update serves one call. A second call before the next Present follows the game
    // itself.
    if (!std::exchange(isFollowed, false))
        Update(For::Frame);
    const std::vector<Ref<Camera>> cameras = Camera::AllFor(Camera::Output::Headset);
    try {
        DrawEyes(eyes, cameras.empty() ? nullptr : cameras.front());
        eyeTrouble.clear();
    } catch (const std::invalid_argument& error) {  // of the camera; it must not cost the player his headset
        if (std::exchange(eyeTrouble, error.what()) != error.what())
            LogError("The headset's picture can't be drawn. " + eyeTrouble);
        DrawEyes(eyes, nullptr);
    }
}

void SceneView::DrawEyes(std::span<const EyePicture> eyes, const Ref<Camera>& camera) {
    const Ref<SceneObject> rig = camera ? camera->object.Parent() : nullptr;
    const Matrix floor = rig ? rig->transform.World() : Matrix();
    std::vector<Renderer::Eye> drawn;
    // Also drops what a failed attempt with the camera left, before the attempt in black.
    eyeSights.clear();
    for (const EyePicture& eye : eyes) {
        Sight sight =
            ForFrames(camera ? SightOf(*camera, eye.width, eye.height) : Darkness(eye.width, eye.height));
        const Quaternion turn = rig ? rig->transform.Rotation() * eye.rotation : eye.rotation;
        // The floor's scale moves the eye but is kept out of its place; the lens takes it up
        // below.
        sight.place = Matrix::Place(floor.Point(eye.position), turn, Vector3::One);
        // A giant's metres are longer.
        const float scale = std::max(floor.up.Length(), 1e-3f);
        // On a floor of scale 4, the nearest and farthest distances grow fourfold and that of
        // shadows twofold. At 0.25 only the nearest shrinks, to a quarter. The lower bound keeps a
        // floor without height from making it zero.
        sight.lens.nearest *= scale;
        sight.lens.farthest *= std::max(scale, 1.0f);
        sight.quality.shadowDistance *= std::sqrt(std::max(scale, 1.0f));
        sight.lens.orthographicSize = 0;
        sight.left = eye.left;
        sight.right = eye.right;
        sight.bottom = eye.bottom;
        sight.top = eye.top;
        sight.isScreen = false;
        // The same point for all eyes: with two at x -0.03 and 0.03 it lies at 0.
        sight.head = floor.Point((eyes.front().position + eyes.back().position) / 2);
        sight.eye = int(drawn.size());
        drawn.push_back({eye.texture, sight});
        eyeSights.push_back(sight);
    }
    renderer.DrawEyes(drawn, AllLayers());
}

Image SceneView::Picture(const Camera& camera, int width, int height) {
    return renderer.Picture(SightOfPicture(camera, width, height), AllLayers());
}

std::future<Image> SceneView::Expose(const Camera& camera, int width, int height) {
    return renderer.Expose(SightOfPicture(camera, width, height), AllLayers());
}

Sight SceneView::SightOfPicture(const Camera& camera, int width, int height) {
    Update(For::Picture);
    if (sights.empty())  // no frame has filled the monitors in it yet
        DrawTargets();
    Sight sight = SightOf(camera, width, height);
    // Single pictures keep full resolution, whatever the player has set for frames, and skip
    // ForFrames.
    sight.quality.resolution = 1;
    return sight;
}

std::size_t SceneView::CountTriangles(const Camera& camera, int width, int height) {
    Update(For::Picture);
    const Sight sight = SightOf(camera, width, height);
    likenesses->Prepare(sight);
    return likenesses->TrianglesIn(sight);
}

std::optional<Image> SceneView::Fetch(const LiveTexture& texture) {
    const LoadedTexture loaded = store->textures.Find(texture);
    return loaded ? renderer.Read(*loaded) : std::optional<Image>();
}

bool SceneView::HasSeen(const Drawn& drawn) const {
    // Before anything has been drawn nothing can be ruled out, so the answer is yes.
    return sights.empty() ||
           std::ranges::any_of(sights, [&](const Sight& sight) { return likenesses->IsIn(drawn, sight); });
}

Sight SceneView::SightOf(const Camera& camera, int width, int height) const {
    using Output = Camera::Output;
    const Matrix place =
        Matrix::Place(camera.transform.Position(), camera.transform.Rotation(), Vector3::One);
    Sight sight = Sight::Through(camera, place, width, height);
    sight.layers = camera.SeenLayers();
    // Matters for single pictures, which show panels if the camera would show them in the window.
    // DrawWindow and DrawEyes set it anew.
    sight.isScreen = (camera.output == Output::Everywhere || camera.output == Output::Window) &&
                     camera.IsOn() && !camera.target && camera.background != Lens::Background::None;
    sight.quality = gameScreen->quality;
    if (renderer.IsPlain())
        sight.quality.MakePlain();
    // As the last Update left it, so Update has to come first.
    sight.sunlight = sunlight;
    sight.held = camera.held;
    sight.heldNearness = camera.heldNearness;
    return sight;
}

Sight SceneView::ForFrames(Sight sight) const {
    if (sight.quality.sparesProcessor && renderer.IsSlow())
        sight.quality = limit.For(sight.quality);
    return sight;
}

std::vector<Layer*> SceneView::AllLayers() const {
    // Likenesses come before the panels and effects. The pointers are borrowed, for one call of
    // the renderer.
    std::vector<Layer*> all{likenesses.get()};
    for (const std::unique_ptr<Layer>& layer : layers)
        all.push_back(layer.get());
    return all;
}
