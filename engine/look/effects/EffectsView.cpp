#include "engine/look/effects/EffectsView.h"

#include <filament/Material.h>

#include <cmath>

#include "decal.mat.h"
#include "engine/effects/Particles.h"
#include "engine/effects/Trail.h"
#include "engine/effects/WorldLine.h"
#include "engine/objects/Find.h"
#include "sprite.mat.h"
#include "star.mat.h"

namespace {

template <class T>
std::vector<Ref<T>> Shown(const Sight& sight) {
    std::vector<Ref<T>> all = FindAll<T>();
    std::erase_if(all, [&](const Ref<T>& one) { return !one->IsOn() || !sight.Shows(one->object.layer); });
    return all;
}

}  // namespace

EffectsView::EffectsView(Renderer& renderer)
    : engine(renderer.Library()),
      world(renderer.World()),
      pictures(engine, renderer.IsPlain()),
      floating(engine, world, SpriteCode.Load(engine, renderer.IsPlain())),
      decals(engine, world, DecalCode.Load(engine, renderer.IsPlain())),
      starMaterial(StarCode.Load(engine, renderer.IsPlain())) {
    pictures.GiveTo(floating.Paint());
    pictures.GiveTo(decals.Paint());
}

void EffectsView::Prepare(const Sight& sight) {
    if (sight.eye > 0)
        return;
    PrepareSprites(sight);
    PrepareDecals(sight);
    PrepareStars(sight);
}

void EffectsView::PrepareSprites(const Sight& sight) {
    const double now = Game::Current()->clock.Now();
    Matrix viewer = sight.place;
    viewer.origin = sight.head.value_or(viewer.origin);
    sprites.Begin(viewer, sight.quality.isPlain);
    for (const Ref<Particles>& particles : Shown<Particles>(sight))
        if (!particles->Alive().empty())
            sprites.Add(*particles, pictures.SheetOf(particles->picture));
    for (const Ref<Trail>& trail : Shown<Trail>(sight)) {
        const double laid = trail->tile > 0 ? trail->Travelled() / trail->tile : 0;
        sprites.Add(*trail, trail->Points(), trail->transform.Up(), now * trail->scroll + laid,
                    pictures.SheetOf(trail->picture).number);
    }
    for (const Ref<WorldLine>& line : Shown<WorldLine>(sight))
        sprites.Add(*line, line->PointsInWorld(), line->transform.Up(), now * line->scroll,
                    pictures.SheetOf(line->picture).number);

    std::vector<Sprites::Band> bands;
    floating.Load(sprites.Sorted(bands));
    for (const Sprites::Band& band : bands)
        floating.Show(band.first, band.count, viewer.Point({0, 0, band.depth}));
}

void EffectsView::PrepareDecals(const Sight& sight) {
    for (const Ref<Decal>& decal : Shown<Decal>(sight))
        decals.Add(*decal, pictures.SheetOf(decal->picture).number);
    decals.Show(sight.place.origin);
}

void EffectsView::PrepareStars(const Sight& sight) {
    // Those that this picture doesn't show stay on the card for the next one that does.
    std::erase_if(stars, [](const auto& entry) { return entry.first.use_count() == 1; });
    for (const auto& [list, view] : stars)
        view->Hide();
    for (const Ref<StarField>& field : Shown<StarField>(sight)) {
        if (field->Stars()->empty())
            continue;
        std::unique_ptr<StarsView>& view = stars[field->Stars()];
        if (!view)
            view = std::make_unique<StarsView>(engine, world, *starMaterial, *field->Stars(),
                                               StarsView::Turn::Sky);
        view->Show(*field, sight.height);
    }
}
