#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <span>
#include <string>

#include "engine/data/Image.h"
#include "engine/look/Eye.h"
#include "engine/look/Layer.h"
#include "engine/maths/Matrix.h"
#include "engine/models/Mesh.h"
#include "engine/scenery/Air.h"
#include "engine/scenery/Lens.h"
#include "engine/scenery/Lights.h"
#include "engine/scenery/Surface.h"

namespace filament {
class Engine;
class Scene;
}  // namespace filament

/// Draws a world of things and lamps under one sky, into a window or as a picture.
///
/// Things stay until they are removed. All colours are given by their brightness on a screen.
class Renderer {
public:
    /// Draws pictures only. `models` is the folder of the model files. Throws where no graphics exist.
    explicit Renderer(std::filesystem::path models);
    /// Draws into a window too; it is given by its system's handle (X11: its number) and must outlive this.
    /// Who has textures of his own to be drawn into, such as a headset, gives the graphics context they are
    /// in (X11: a GLXContext).
    Renderer(std::filesystem::path models, void* window, void* sharedContext = nullptr);
    ~Renderer();

    /// One thing or lamp of the drawn world.
    enum class Thing : std::uint32_t { None };

    /// The accent colours all that the model calls so: it tells whose side a thing is on. The file is read
    /// when the first thing asks for it; throws if it is missing or damaged.
    Thing AddModel(const std::string& name, Colour accent);
    Thing AddSolid(Solid solid, const Surface& surface);
    Thing AddMesh(const Mesh& mesh);
    Thing AddLamp(const LampLight& lamp);

    void SetPlace(Thing thing, const Matrix& place);
    void SetShown(Thing thing, bool shown);
    void Remove(Thing thing);

    /// There is one sun; strength 0 puts it out.
    void SetSun(const SunLight& sun, Vector3 direction);
    /// A new sky costs some milliseconds; the other values cost nothing, and may change in every frame.
    void SetAir(const Air& air);

    using Layers = std::span<const std::unique_ptr<Layer>>;
    /// Shows the world in the window, as seen from a place. A frame may be left out when drawing falls
    /// behind.
    void Draw(const Lens& lens, const Matrix& place, int width, int height, Layers layers = {});
    Image Picture(const Lens& lens, const Matrix& place, int width, int height, Layers layers = {});
    /// Draws what both eyes see into their textures, which are complete when this returns. The lens tells
    /// only how near and how far they see.
    void DrawEyes(const Lens& lens, std::span<const Eye> eyes, Layers layers = {});

    // For layers, which draw with the library itself.
    filament::Engine& Library() const;
    filament::Scene& World() const;

private:
    class Stage;
    std::unique_ptr<Stage> stage;
};
