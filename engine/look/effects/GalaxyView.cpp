#include "engine/look/effects/GalaxyView.h"

#include <filament/Material.h>
#include <filament/MaterialInstance.h>
#include <filament/TextureSampler.h>

#include <utility>

#include "air.mat.h"
#include "engine/look/CardNumbers.h"
#include "engine/objects/Find.h"
#include "galaxy.mat.h"
#include "gas.mat.h"
#include "globe.mat.h"

namespace {

/// Of the mesh of the air, in radii of the globe in it.
constexpr float AirRadius = 1.2f;

constexpr std::size_t MostPlainStars = 2500;

constexpr Textures::Holds Colours = Textures::Holds::Colours, Numbers = Textures::Holds::Numbers;

template <class T>
std::vector<Ref<T>> AllInSight(const Sight& sight) {
    std::vector<Ref<T>> all = FindAll<T>();
    std::erase_if(all, [&](const Ref<T>& one) { return !one->IsOn() || !sight.Shows(one->object.layer); });
    return all;
}

}  // namespace

void GalaxyView::ShownGlobe::Hide() {
    ground.figure->SetShown(false);
    air.figure->SetShown(false);
}

void GalaxyView::ShownGalaxy::Hide() {
    gas.figure->SetShown(false);
    if (stars)
        stars->Hide();
}

GalaxyView::GalaxyView(Renderer& renderer)
    : store(renderer),
      globeMaterial(GlobeCode.Load(store.engine, store.isPlain)),
      airMaterial(AirCode.Load(store.engine, store.isPlain)),
      gasMaterial(GasCode.Load(store.engine, store.isPlain)),
      starMaterial(GalaxyCode.Load(store.engine, store.isPlain)) {}

void GalaxyView::Prepare(const Sight& sight) {
    if (sight.eye > 0)
        return;
    const std::vector<Ref<Globe>> worlds = AllInSight<Globe>(sight);
    while (globes.size() < worlds.size())
        globes.push_back({Make(Solid::Sphere, *globeMaterial, Outfit::Turn::Usual),
                          Make(Solid::Sphere, *airMaterial, Outfit::Turn::Usual)});
    bool mayLoad = true;
    for (std::size_t i = 0; i < globes.size(); ++i)
        if (i < worlds.size() && HasMapsOf(*worlds[i], mayLoad))
            Show(globes[i], *worlds[i]);
        else
            globes[i].Hide();
    hasDrawn = true;

    const std::vector<Ref<SpiralGalaxy>> spirals = AllInSight<SpiralGalaxy>(sight);
    while (galaxies.size() < spirals.size())
        galaxies.push_back({.gas = Make(Solid::Plane, *gasMaterial, Outfit::Turn::Backdrop)});
    for (std::size_t i = 0; i < galaxies.size(); ++i)
        if (i < spirals.size())
            Show(galaxies[i], *spirals[i]);
        else
            galaxies[i].Hide();

    // Those that are only hidden come back at once.
    if (!globes.empty() && FindAll<Globe>(Inactive::Include).empty()) {
        globes.clear();
        store.Tidy();
    }
}

bool GalaxyView::HasMapsOf(const Globe& globe, bool& mayLoad) {
    bool isNew = false, isRead = true;
    for (const TextureAsset* map : {&globe.colourMap, &globe.surfaceMap, &globe.slopeMap})
        if (map->IsNone())
            return false;
        else if (const SideTask<Image>* reading =
                     store.textures.Expect(*map, map == &globe.colourMap ? Colours : Numbers)) {
            isNew = true;
            isRead = isRead && reading->IsDone();
        }
    if (!isNew || !hasDrawn)
        return true;
    return isRead && std::exchange(mayLoad, false);
}

GalaxyView::Body GalaxyView::Make(Solid solid, filament::Material& material, Outfit::Turn turn) {
    const std::shared_ptr<LoadedPaint> paint(
        new LoadedPaint{.share = {store.budget, 1}, .mix = Own(store.engine, material.createInstance())});
    return {paint,
            std::make_unique<Figure>(
                store, store.MeshOf(solid),
                Outfit{.paints = {paint}, .castsShadows = false, .receivesShadows = false, .turn = turn})};
}

void GalaxyView::Show(ShownGlobe& shown, const Globe& globe) {
    GiveMaps(shown.ground, {{"colourMap", globe.colourMap, Colours},
                            {"surfaceMap", globe.surfaceMap, Numbers},
                            {"slopeMap", globe.slopeMap, Numbers}});
    const auto sun = Floats(ToCard(globe.lightFrom.Normalized()));
    filament::MaterialInstance& ground = *shown.ground.paint->mix;
    ground.setParameter("sun", sun);
    ground.setParameter("lights", Floats(LightOf(globe.lights)));
    ground.setParameter("clouds", globe.clouds);
    ground.setParameter("roughness", globe.roughness);
    filament::MaterialInstance& air = *shown.air.paint->mix;
    air.setParameter("sun", sun);
    air.setParameter("colour", Floats(LightOf(globe.air)));

    // The mesh is one metre wide.
    const Matrix place = globe.transform.World();
    for (const auto& [body, size] : {std::pair(&shown.ground, 2.0f), std::pair(&shown.air, 2 * AirRadius)}) {
        body->figure->SetPlace({place.right * size, place.up * size, place.forward * size, place.origin});
        body->figure->SetShown(true);
    }
}

void GalaxyView::Show(ShownGalaxy& shown, SpiralGalaxy& galaxy) {
    if (std::exchange(shown.list, galaxy.Stars()) != galaxy.Stars()) {
        std::vector<Star> stars = *galaxy.Stars();
        // Without a card, points cost as much as surfaces.
        if (store.isPlain && stars.size() > MostPlainStars)
            stars.resize(MostPlainStars);
        shown.stars = stars.empty() ? nullptr
                                    : std::make_unique<StarsView>(store.engine, store.world, *starMaterial,
                                                                  stars, StarsView::Turn::Galaxy);
    }
    if (shown.stars)
        shown.stars->Show(galaxy);
    shown.gas.figure->SetShown(!galaxy.gas.IsNone());
    if (galaxy.gas.IsNone())
        return;
    GiveMaps(shown.gas, {{"colourMap", galaxy.gas, Colours}});
    shown.gas.paint->mix->setParameter("cover", galaxy.gasCover);
    const Matrix place = galaxy.transform.World();
    shown.gas.figure->SetPlace({place.right * 2, place.up, place.forward * 2, place.origin});
}

void GalaxyView::GiveMaps(const Body& body, std::initializer_list<Map> maps) {
    using Sampler = filament::TextureSampler;
    body.paint->textures.clear();
    for (const Map& map : maps) {
        body.paint->textures.push_back(store.textures.Of(map.asset, map.holds));
        body.paint->mix->setParameter(map.name, body.paint->textures.back().get(),
                                      {store.isPlain ? Sampler::MinFilter::LINEAR_MIPMAP_NEAREST
                                                     : Sampler::MinFilter::LINEAR_MIPMAP_LINEAR,
                                       Sampler::MagFilter::LINEAR});
    }
}
