#include "engine/look/effects/VistasView.h"

#include <filament/Material.h>
#include <filament/MaterialInstance.h>
#include <filament/TextureSampler.h>

#include "engine/look/CardNumbers.h"
#include "engine/objects/Find.h"
#include "vista.mat.h"

VistasView::VistasView(Renderer& renderer)
    : store(renderer), material(VistaCode.Load(store.engine, store.isPlain)) {}

void VistasView::Prepare(const Sight& sight) {
    if (sight.eye > 0)
        return;
    std::size_t shown = 0;
    for (const Ref<Vista>& vista : FindAll<Vista>()) {
        if (!vista->IsOn() || !sight.Shows(vista->object.layer) || !HasPictureOf(*vista))
            continue;
        if (shown == openings.size())
            openings.push_back(Make());
        Show(openings[shown++], *vista);
    }
    for (std::size_t i = shown; i < openings.size(); ++i)
        openings[i].figure->SetShown(false);
    hasDrawn = true;

    // Those that are only hidden come back at once.
    if (!openings.empty() && FindAll<Vista>(Inactive::Include).empty()) {
        openings.clear();
        store.Tidy();
    }
}

bool VistasView::HasPictureOf(const Vista& vista) {
    if (vista.picture.IsNone())
        return false;
    const SideTask<Image>* reading = store.textures.Expect(vista.picture, Textures::Holds::Colours);
    return !reading || !hasDrawn || reading->IsDone();
}

VistasView::Opening VistasView::Make() {
    const std::shared_ptr<LoadedPaint> paint(
        new LoadedPaint{.share = {store.budget, 1}, .mix = Own(store.engine, material->createInstance())});
    return {paint, std::make_unique<Figure>(store, store.MeshOf(Solid::Card), Outfit{.paints = {paint}})};
}

void VistasView::Show(Opening& opening, const Vista& vista) {
    using Sampler = filament::TextureSampler;
    opening.paint->textures = {store.textures.Of(vista.picture, Textures::Holds::Colours)};
    filament::MaterialInstance& mix = *opening.paint->mix;
    mix.setParameter(
        "picture", opening.paint->textures.front().get(),
        {store.isPlain ? Sampler::MinFilter::LINEAR_MIPMAP_NEAREST : Sampler::MinFilter::LINEAR_MIPMAP_LINEAR,
         Sampler::MagFilter::LINEAR});

    const Matrix place = vista.transform.World();
    const Vector3 forward = place.forward.Normalized(), up = place.up.Normalized();
    mix.setParameter("right", Floats(ToCard(place.right.Normalized())));
    mix.setParameter("forward", Floats(ToCard(forward)));
    mix.setParameter("eye", Floats(ToCard(place.origin - forward * vista.distance + up * vista.height)));
    const Vector3 room = vista.room;
    mix.setParameter("nearCorner", Floats(Vector3(-room.x / 2, -vista.height, 0)));
    mix.setParameter("farCorner",
                     Floats(Vector3(room.x / 2, room.y - vista.height, vista.distance + room.z)));
    mix.setParameter("brightness", vista.brightness);
    opening.figure->SetPlace({place.right * vista.size.x, place.up * vista.size.y, place.forward,
                              place.origin + place.up * (vista.size.y / 2)});
    opening.figure->SetShown(true);
}
