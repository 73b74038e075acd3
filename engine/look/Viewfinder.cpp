#include "engine/look/Viewfinder.h"

#include <filament/Camera.h>
#include <filament/View.h>
#include <filament/Viewport.h>

#include <algorithm>
#include <bit>

#include "engine/look/CardNumbers.h"
#include "engine/look/SkyDome.h"

using filament::View;

Viewfinder::Viewfinder(filament::Engine& engine, filament::Scene& scene)
    : engine(engine), eye(engine), camera(*engine.createCamera(eye)), view(Own(engine, engine.createView())) {
    view->setScene(&scene);
    view->setCamera(&camera);
}

Viewfinder::~Viewfinder() {
    view = nullptr;
    engine.destroyCameraComponent(eye);
}

View& Viewfinder::Aim(const Sight& sight, const Air& air, filament::ColorGrading* grading,
                      filament::RenderTarget* target) {
    const bool isClear = sight.lens.background == Lens::Background::None;
    view->setViewport({0, 0, std::uint32_t(sight.width), std::uint32_t(sight.height)});
    view->setRenderTarget(target);
    view->setColorGrading(grading);
    view->setPostProcessingEnabled(grading != nullptr);
    view->setVisibleLayers(SkyDome::SkyLayer | SkyDome::ClearLayer,
                           isClear ? SkyDome::ClearLayer : SkyDome::SkyLayer);
    view->setBlendMode(isClear ? View::BlendMode::TRANSLUCENT : View::BlendMode::OPAQUE);
    SetCamera(sight, air.exposure);
    view->setDithering(isClear ? View::Dithering::NONE : View::Dithering::TEMPORAL);
    Quality quality = sight.quality;
    if (isClear)  // the library can't both enlarge a picture and lay it over another
        quality.resolution = 1;
    if (!grading)
        quality = {.antialiasing = 0,
                   .shadows = std::min(quality.shadows, Quality::Shadows::Low),
                   .occlusion = false};
    SetQuality(quality);
    SetAir(air, quality);
    return *view;
}

void Viewfinder::SetCamera(const Sight& sight, float exposure) {
    using Projection = filament::Camera::Projection;
    const Lens& lens = sight.lens;
    const bool isFlat = lens.orthographicSize > 0;
    const double scale = isFlat ? 1 : lens.nearest;
    camera.setProjection(isFlat ? Projection::ORTHO : Projection::PERSPECTIVE, sight.left * scale,
                         sight.right * scale, sight.bottom * scale, sight.top * scale, lens.nearest,
                         lens.farthest);
    // The library spreads its shadow maps as far as the far plane that it is told, and shadows blur and
    // vanish with the real one. What lies beyond is drawn all the same.
    const float shadowsEnd =
        std::max(std::min(sight.quality.ShadowReach(), lens.farthest), lens.nearest * 2);
    camera.setCustomProjection(camera.getProjectionMatrix(), camera.getCullingProjectionMatrix(),
                               lens.nearest, isFlat ? lens.farthest : shadowsEnd);
    // The library sorts lamps by the parts of the picture that they reach. For what is farther than it was
    // told, it would read the lamps of some former picture, which shows as squares of light.
    view->setDynamicLightingOptions(5, std::max(lens.farthest, 10.0f));
    // The library's cameras look along -z.
    const Matrix& place = sight.place;
    camera.setModelMatrix(PlaceOnCard({-place.right, place.up, -place.forward, place.origin}));
    camera.setExposure(1, 1.2f * std::exp2(exposure), 100);
}

void Viewfinder::SetQuality(const Quality& quality) {
    view->setSampleCount(std::uint8_t(std::bit_floor(unsigned(std::clamp(quality.antialiasing, 1, 8)))));
    // Where edges are smooth by their samples, smoothing by looks would only smear letters.
    const bool needsSmoothing = quality.antialiasing > 0 && quality.antialiasing < 4;
    view->setAntiAliasing(needsSmoothing ? View::AntiAliasing::FXAA : View::AntiAliasing::NONE);
    view->setShadowingEnabled(quality.shadows != Quality::Shadows::None);

    View::DynamicResolutionOptions resolution;
    resolution.enabled = quality.resolution < 1;
    resolution.minScale = resolution.maxScale = std::clamp(quality.resolution, 0.25f, 1.0f);
    view->setDynamicResolutionOptions(resolution);
}

void Viewfinder::SetAir(const Air& air, const Quality& quality) {
    View::FogOptions fog;
    fog.enabled = air.fog > 0;
    fog.density = air.fog;
    fog.height = air.fogHeight;
    fog.heightFalloff = air.fogThinning;
    // Outdoors it has the colour of the sky as that is seen, however much light is taken from there.
    fog.color = filament::LinearColor(air.IsIndoors() ? 1 : 1 / std::max(air.ambientLight, 1e-3f));
    fog.fogColorFromIbl = true;
    // For toned.glsl.
    fog.inScatteringStart = air.contrast;
    fog.inScatteringSize = air.saturation;
    view->setFogOptions(fog);

    View::AmbientOcclusionOptions corners;
    corners.enabled = quality.occlusion && air.occlusion > 0;
    corners.radius = 0.5f;
    corners.intensity = air.occlusion;
    // Without these, faces seen at a slant shade themselves in a woven pattern.
    corners.bias = 0.005f;
    corners.minHorizonAngleRad = 0.2f;
    // With a narrower filter, inner edges look stitched from near.
    corners.lowPassFilter = View::QualityLevel::HIGH;
    // Only then does its picture also say how far off things are, which water.mat reads.
    corners.upsampling = View::QualityLevel::HIGH;
    view->setAmbientOcclusionOptions(corners);

    View::BloomOptions bloom;
    // Without any, the library finishes its pictures in a way that some drivers turn into garbage.
    bloom.enabled = true;
    bloom.strength = air.bloom;
    if (!quality.wideBloom || air.bloom <= 0) {
        bloom.resolution = 90;
        bloom.levels = 3;
    }
    view->setBloomOptions(bloom);
}
