/*
 * Draws sights with the Filament library, either into a window or into textures that can be read
 * back as images. The stage owns what the library makes, and the public methods put its steps in
 * order: the heavens are set first, then a sight is prepared, a frame begun, the sight rendered
 * and the frame ended. Window frames and texture frames go through separate library renderers,
 * which share one scene, dome and light. Pictures come back through a callback that fulfils a
 * future, so whoever waits for one has to keep the library working meanwhile.
 */
#include "engine/look/Renderer.h"

#include <backend/PixelBufferDescriptor.h>
#include <filament/ColorGrading.h>
#include <filament/RenderTarget.h>
#include <filament/Renderer.h>
#include <filament/Scene.h>
#include <filament/SwapChain.h>
#include <filament/Texture.h>

#include <map>
#include <stdexcept>

#include "engine/look/Budget.h"
#include "engine/look/FarLight.h"
#include "engine/look/Graphics.h"
#include "engine/look/Screen.h"
#include "engine/look/SkyDome.h"
#include "engine/look/Viewfinder.h"

using filament::RenderTarget;
using filament::Texture;

namespace {

/// The library ends the whole program when it finds no screen or too old a driver, so look first.
std::shared_ptr<void> NeedScreen() {
    // The screen is opened before the version is asked for, and the caller keeps it open by
    // holding the pointer.
    std::shared_ptr<void> screen = OpenScreen();
    if (!screen)
        throw std::runtime_error(
            "There are no graphics: no screen can be reached. Start this on a desktop, or run it without "
            "pictures.");
    // The version is ten times the major number plus the minor one, so 33 is reported as 3.3. An
    // unknown version counts as 41 and passes.
    if (const int version = OpenGlVersion().value_or(41); version < 41)
        throw std::runtime_error("The game needs OpenGL 4.1, and this driver has " +
                                 std::to_string(version / 10) + "." + std::to_string(version % 10) +
                                 ". Update it, or set LIBGL_ALWAYS_SOFTWARE=1.");
    return screen;
}

/// Some seconds, in which a loading screen takes a third of the library's handles.
constexpr int MostFramesLeftOut = 300;

// Gives the builder and not the texture, so that `DrawEyes` can still import a foreign texture
// into it.
Texture::Builder FilmOf(const Sight& sight) {
    Texture::Builder builder;
    builder.width(std::uint32_t(sight.width))
        .height(std::uint32_t(sight.height))
        .format(Texture::InternalFormat::RGBA8)
        .usage(Texture::Usage::COLOR_ATTACHMENT | Texture::Usage::SAMPLEABLE);
    return builder;
}

}  // namespace

/// Everything that the renderer's library holds for us.
class Renderer::Stage {
public:
    Stage(void* window, void* sharedContext);

    /// Each keeps a viewfinder, since those take time to change their size and lens.
    enum class Use { Window, Texture, Eye };

    void Prepare(const Sight& sight, Layers layers);
    /// Opens a frame that can't be left out, and waits first if the card lags behind.
    void Begin(filament::SwapChain& film);
    // A frame must be open on the renderer that belongs to `use`. A null target draws into the
    // film of that frame.
    void Render(const Sight& sight, Layers layers, Use use, std::size_t number, RenderTarget* target);
    /// Closes the frame. What it drew comes later; a null target is its film.
    std::future<Image> Finish(RenderTarget* target, int width, int height);
    std::future<Image> Read(Texture& texture);
    Image Await(std::future<Image> picture);
    Owned<RenderTarget> TargetOf(Texture& texture);

    // The order of these members matters. The screen must be there before the library starts, and
    // as members go in reverse, all that is made with the engine is given back before the engine
    // itself, and the screen goes last.
    std::shared_ptr<void> screen = NeedScreen();
    std::shared_ptr<filament::Engine> library;
    filament::Engine& engine = *library;
    Budget budget{engine};
    Owned<filament::SwapChain> window;
    bool hasCard = HasGraphicsCard();
    /// The library needs a film for every frame, also when all goes into textures.
    Owned<filament::SwapChain> noFilm = Own(engine, engine.createSwapChain(1, 1));
    Owned<filament::Renderer> renderer = Own(engine, engine.createRenderer());
    /// Each leaves out a frame while its last but one is unfinished. If the window shared that count with
    /// textures, two of them would keep it from ever being drawn.
    Owned<filament::Renderer> windowRenderer = Own(engine, engine.createRenderer());
    Owned<filament::Scene> scene = Own(engine, engine.createScene());
    /// One after the other, up to now.
    int framesLeftOut = 0;
    // Stands before the dome, which reads it while it is made.
    bool isPlain = false;
    // Optional only so that `SetPlain` can replace it in place.
    std::optional<SkyDome> dome{std::in_place, engine, *scene, isPlain};
    FarLight light{engine, *scene};
    Owned<filament::ColorGrading> grading;
    // Filled on first use. The number is the place of the sight or eye in its list, so the second
    // sight of a window finds its own viewfinder again in the next frame.
    std::map<std::pair<Use, std::size_t>, Viewfinder> viewfinders;
    // Empty until `SetHeavens` is called, and again after a change between plain and not;
    // `Prepare` throws as long as it is.
    std::optional<Heavens> heavens;
    /// All of their light is there.
    bool isLit = false;
    /// By width and height.
    std::map<std::pair<std::uint32_t, std::uint32_t>, Owned<Texture>> depths;
};

// Without a handle `window` stays empty, which is how `Draw` and `IsSlow` tell that there are only
// pictures.
Renderer::Stage::Stage(void* handle, void* sharedContext)
    : library(&StartGraphics(sharedContext),
              [](filament::Engine* engine) { filament::Engine::destroy(engine); }),
      window(Own(engine, handle ? engine.createSwapChain(handle) : nullptr)) {
    renderer->setClearOptions({.clear = true});
    windowRenderer->setClearOptions({.clear = true});
}

// Dome, light and layers hold the state of one sight at a time, so this must run before each
// `Render` with the same sight.
void Renderer::Stage::Prepare(const Sight& sight, Layers layers) {
    if (!heavens)
        throw std::logic_error("The renderer needs its heavens before it can draw.");
    dome->SetBackground(sight);
    light.SetShadows(sight.quality.shadows);
    for (Layer* layer : layers)
        layer->Prepare(sight);
}

void Renderer::Stage::Begin(filament::SwapChain& film) {
    // Frames that pile up would use up the library's handles.
    if (!renderer->beginFrame(&film))
        engine.flushAndWait();
    budget.NextFrame();
}

void Renderer::Stage::Render(const Sight& sight, Layers layers, Use use, std::size_t number,
                             RenderTarget* target) {
    // A viewfinder is built only when its key is new; otherwise the arguments are left unused.
    Viewfinder& viewfinder = viewfinders.try_emplace({use, number}, engine, *scene).first->second;
    filament::Renderer& used = use == Use::Window ? *windowRenderer : *renderer;
    used.render(&viewfinder.Aim(sight, heavens->air, isPlain ? nullptr : grading.get(), target));
    // Layers draw over the finished sight, so this has to come after the render call and within
    // the same frame.
    if (sight.isScreen)
        for (Layer* layer : layers)
            layer->DrawOver(used);
}

// Needs a frame opened by `Begin`, as the library reads pixels only between the begin and the end
// of a frame. The copy lives on the heap until the callback has run, long after this has returned.
std::future<Image> Renderer::Stage::Finish(RenderTarget* target, int width, int height) {
    struct CardCopy {
        std::vector<Pixel> pixels;
        int width, height;
        std::promise<Image> picture;

        void Develop() {
            Image image(width, height);  // its rows go up, those of the card's copy go down
            // With a height of 32, row 0 of the image takes row 31 of the copy, and row 31 takes
            // row 0.
            for (int y = 0; y < height; y++)
                std::copy_n(&pixels[std::size_t(height - 1 - y) * width], width, &image.At(0, y));
            picture.set_value(std::move(image));
        }
    };
    auto copy = std::make_unique<CardCopy>(std::vector<Pixel>(std::size_t(width) * height), width, height);
    // The future must be taken here, since the copy belongs to the library from the release below
    // on and may be gone once it is developed.
    std::future<Image> picture = copy->picture.get_future();
    const auto done = [](void*, std::size_t, void* copy) {
        // Takes the copy back into a pointer that owns it, so that it is deleted after the picture
        // is handed over.
        std::unique_ptr<CardCopy>(static_cast<CardCopy*>(copy))->Develop();
    };
    // Arguments are evaluated in no fixed order, and `copy` is null after its release, so the
    // pixels are reached through this reference instead.
    std::vector<Pixel>& pixels = copy->pixels;
    Texture::PixelBufferDescriptor room(pixels.data(), pixels.size() * sizeof(Pixel), Texture::Format::RGBA,
                                        Texture::Type::UBYTE, done, copy.release());
    if (target)
        renderer->readPixels(target, 0, 0, std::uint32_t(width), std::uint32_t(height), std::move(room));
    else
        renderer->readPixels(0, 0, std::uint32_t(width), std::uint32_t(height), std::move(room));
    renderer->endFrame();
    return picture;
}

std::future<Image> Renderer::Stage::Read(Texture& texture) {
    const Owned<RenderTarget> target = TargetOf(texture);
    // Reading opens a frame of its own, so no other may be open on `renderer`.
    Begin(*noFilm);
    return Finish(target.get(), int(texture.getWidth()), int(texture.getHeight()));
}

// Waiting on the future alone could last forever, because the library hands over the copy only as
// it works off its commands. So this polls, and flushes until the picture is there.
Image Renderer::Stage::Await(std::future<Image> picture) {
    while (picture.wait_for(std::chrono::seconds(0)) != std::future_status::ready)
        engine.flushAndWait();
    return picture.get();
}

Owned<RenderTarget> Renderer::Stage::TargetOf(Texture& texture) {
    RenderTarget::Builder target;
    target.texture(RenderTarget::COLOR, &texture);
    // A plain picture goes straight into it, and not through the library's own textures.
    if (isPlain) {
        const auto width = std::uint32_t(texture.getWidth()), height = std::uint32_t(texture.getHeight());
        // Targets of the same size share one depth texture, which stays until the stage goes. The
        // lookup adds an empty entry for a new size, and the lines below fill it once.
        Owned<Texture>& depth = depths[{width, height}];
        if (!depth)
            depth = Own(engine, Texture::Builder()
                                    .width(width)
                                    .height(height)
                                    .format(Texture::InternalFormat::DEPTH24)
                                    .usage(Texture::Usage::DEPTH_ATTACHMENT)
                                    .build(engine));
        target.texture(RenderTarget::DEPTH, depth.get());
    }
    return Own(engine, target.build(engine));
}

Renderer::Renderer(void* window, void* sharedContext)
    : stage(std::make_unique<Stage>(window, sharedContext)) {}

// Stands here because the header knows `Stage` by name only, and deleting it needs the whole
// class.
Renderer::~Renderer() = default;

bool Renderer::HasCard() const {
    return stage->hasCard;
}

bool Renderer::IsSlow() const {
    return stage->window && !stage->hasCard;
}

// After a real change the heavens must be set again before anything is drawn. Forgetting them also
// makes `SetHeavens` build the grading anew and show the sky to the new dome.
void Renderer::SetPlain(bool isPlain) {
    if (std::exchange(stage->isPlain, isPlain) == isPlain)
        return;
    stage->dome.emplace(stage->engine, *stage->scene, isPlain);
    stage->heavens.reset();
}

bool Renderer::IsPlain() const {
    return stage->isPlain;
}

void Renderer::SetHeavens(const Heavens& heavens, bool mayWait) {
    // The same heavens are passed on again until all of their light is there, so a caller that may
    // wait has to keep calling this.
    if (stage->heavens == heavens && stage->isLit)
        return;
    const Air& air = heavens.air;
    const std::optional<Heavens> before = std::exchange(stage->heavens, heavens);
    // Only contrast and saturation go into the grading, so other changes of the sky keep the one
    // there is.
    if (!before || before->air.contrast != air.contrast || before->air.saturation != air.saturation)
        stage->grading = Own(stage->engine, filament::ColorGrading::Builder()
                                                .toneMapping(filament::ColorGrading::ToneMapping::ACES)
                                                .contrast(air.contrast)
                                                .saturation(air.saturation)
                                                .build(stage->engine));
    stage->dome->Show(heavens);
    stage->isLit = stage->light.Shine(heavens, mayWait);
}

// Needs at least one sight, since the first is prepared before the frame begins.
bool Renderer::Draw(std::span<const Sight> sights, Layers layers) {
    if (!stage->window)
        throw std::logic_error("This renderer draws pictures only. Give it a window when making it.");
    // Paints reach the card when the frame begins, so the first sight can't wait for that.
    stage->Prepare(sights.front(), layers);
    // When this is false no frame is open, so nothing may be rendered or ended. The count goes up
    // by one each time, and the library is waited for at 300, 600 and so on.
    if (!stage->windowRenderer->beginFrame(stage->window.get())) {
        // What was made and destroyed meanwhile must not pile up while the card stands still.
        if (++stage->framesLeftOut % MostFramesLeftOut == 0)
            stage->engine.flushAndWait();
        return false;
    }
    stage->framesLeftOut = 0;
    stage->budget.NextFrame();
    for (std::size_t i = 0; i < sights.size(); i++) {
        if (i > 0)
            stage->Prepare(sights[i], layers);
        stage->Render(sights[i], layers, Stage::Use::Window, i, nullptr);
    }
    stage->windowRenderer->endFrame();
    return true;
}

// Sights beside the screen go through a texture. Those of the screen get a film of their own size,
// because layers draw over the film of the frame; it must live until the picture has been awaited.
Image Renderer::Picture(const Sight& sight, Layers layers) {
    filament::Engine& engine = stage->engine;
    if (!sight.isScreen)
        return stage->Await(Expose(sight, layers));
    const Owned<filament::SwapChain> film =
        Own(engine, engine.createSwapChain(std::uint32_t(sight.width), std::uint32_t(sight.height)));
    stage->Prepare(sight, layers);
    stage->Begin(*film);
    stage->Render(sight, layers, Stage::Use::Texture, 0, nullptr);
    return stage->Await(stage->Finish(nullptr, sight.width, sight.height));
}

// Draws in one frame and reads in the next. The texture is given up here before the picture
// arrives, and the library carries out its commands in order, so the read still comes first.
std::future<Image> Renderer::Expose(const Sight& sight, Layers layers) {
    const Owned<Texture> texture = Own(stage->engine, FilmOf(sight).build(stage->engine));
    DrawInto(*texture, sight, layers);
    return stage->Read(*texture);
}

void Renderer::DrawInto(Texture& texture, const Sight& sight, Layers layers) {
    const Owned<RenderTarget> target = stage->TargetOf(texture);
    stage->Prepare(sight, layers);
    stage->Begin(*stage->noFilm);
    stage->Render(sight, layers, Stage::Use::Texture, 0, target.get());
    // The smaller levels are made from the new picture, so only after it is rendered.
    if (texture.getLevels() > 1)
        texture.generateMipmaps(stage->engine);
    stage->renderer->endFrame();
}

Image Renderer::Read(Texture& texture) {
    return stage->Await(stage->Read(texture));
}

void Renderer::DrawEyes(std::span<const Eye> eyes, Layers layers) {
    filament::Engine& engine = stage->engine;
    // These must stay until the flush at the end, when the card is done with them. As the targets
    // are declared last, they go before the textures that they point to.
    std::vector<Owned<Texture>> textures;
    std::vector<Owned<RenderTarget>> targets;
    for (std::size_t i = 0; i < eyes.size(); i++) {
        const Sight& sight = eyes[i].sight;
        textures.push_back(Own(engine, FilmOf(sight).import(std::intptr_t(eyes[i].texture)).build(engine)));
        targets.push_back(stage->TargetOf(*textures.back()));
        stage->Prepare(sight, layers);
        // All eyes share one frame, which begins only after the first eye is prepared, as in
        // `Draw`. Without eyes none is begun, and so none is ended.
        if (i == 0)
            stage->Begin(*stage->noFilm);
        stage->Render(sight, layers, Stage::Use::Eye, i, targets.back().get());
    }
    if (!eyes.empty())
        stage->renderer->endFrame();
    engine.flushAndWait();
}

filament::Engine& Renderer::Library() const {
    return stage->engine;
}

filament::Scene& Renderer::World() const {
    return *stage->scene;
}

Budget& Renderer::Handles() const {
    return stage->budget;
}
