#include "engine/look/effects/EffectsView.h"

#include <filament/Material.h>

#include <cmath>

#include "decal.mat.h"
#include "engine/effects/Decal.h"
#include "engine/effects/Particles.h"
#include "engine/effects/Trail.h"
#include "engine/effects/WorldLine.h"
#include "engine/look/Upload.h"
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

void AddPatches(const Decal& decal, int sheet, std::vector<Patch>& patches, std::vector<Quaternion>& frames) {
    const std::span<const Decal::Corner> corners = decal.Corners();
    const int side = int(std::lround(std::sqrt(corners.size())));
    const EffectLook look = decal.LookNow();
    const Quaternion turn = decal.transform.Rotation();
    const auto cornerAt = [&](int column, int row) {
        const Decal::Corner& corner = corners[row * side + column];
        frames.push_back(Quaternion::FromTo(Vector3::Forward, ToCard(turn * corner.normal)));
        return PatchCorner{ToCard(decal.transform.PointToWorld(corner.position)),
                           Vector2{float(side - 1 - column), float(row)} / float(side - 1),
                           look.colour * Colour{1, 1, 1, corner.isOnSurface ? 1.0f : 0.0f},
                           float(sheet),
                           look.glow,
                           look.covers,
                           decal.roughness};
    };
    for (int row = 1; row < side; ++row)
        for (int column = 1; column < side; ++column)
            if (decal.ShowsSquare(column - 1, row - 1))
                patches.push_back({cornerAt(column - 1, row - 1), cornerAt(column, row - 1),
                                   cornerAt(column, row), cornerAt(column - 1, row)});
}

}  // namespace

EffectsView::EffectsView(Renderer& renderer)
    : engine(renderer.Library()),
      world(renderer.World()),
      pictures(engine),
      floating(engine, world, SpriteCode.Load(engine, renderer.IsPlain()), PatchBuffer::Kind::Floating),
      lying(engine, world, DecalCode.Load(engine, renderer.IsPlain()), PatchBuffer::Kind::Lying),
      starMaterial(StarCode.Load(engine, renderer.IsPlain())) {
    pictures.GiveTo(floating.Paint());
    pictures.GiveTo(lying.Paint());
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
    sprites.Begin(viewer);
    for (const Ref<Particles>& particles : Shown<Particles>(sight))
        if (!particles->Alive().empty())
            sprites.Add(*particles, pictures.SheetOf(particles->picture));
    for (const Ref<Trail>& trail : Shown<Trail>(sight)) {
        const double laid = trail->tile > 0 ? trail->Travelled() / trail->tile : 0;
        sprites.Add(*trail, trail->Points(), trail->transform.Up(), now * trail->scroll + laid,
                    pictures.SheetOf(trail->picture));
    }
    for (const Ref<WorldLine>& line : Shown<WorldLine>(sight))
        sprites.Add(*line, line->PointsInWorld(), line->transform.Up(), now * line->scroll,
                    pictures.SheetOf(line->picture));

    std::vector<Sprites::Band> bands;
    floating.Load(sprites.Sorted(bands));
    for (const Sprites::Band& band : bands)
        floating.Show(band.first, band.count, viewer.Point({0, 0, band.depth}));
}

void EffectsView::PrepareDecals(const Sight& sight) {
    std::vector<Patch> patches;
    std::vector<Quaternion> frames;
    for (const Ref<Decal>& decal : Shown<Decal>(sight))
        AddPatches(*decal, pictures.SheetOf(decal->picture), patches, frames);
    const std::size_t count = patches.size();
    lying.Load(std::move(patches), std::move(frames));
    if (count > 0)
        lying.Show(0, count, sight.place.origin);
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
            view = std::make_unique<StarsView>(engine, world, *starMaterial, *field->Stars());
        view->Show(*field, sight.height);
    }
}
