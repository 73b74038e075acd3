/*
 * Works out what a paint of a mesh finally looks like. The setters only store into `values`, which
 * `Over` lays over the chosen material when asked, so it doesn't matter whether a value or the
 * material is set first.
 */
#include "engine/scenery/Drawn.h"

#include <algorithm>

#include "engine/scenery/GameScreen.h"
#include "engine/scenery/Materials.h"

void Repaint::Describe(ClassOf<Repaint>& it) {
    it.Field("paint", &Repaint::paint);
    it.Field("material", &Repaint::material);
}

Material Dress::Over(const Material& own, std::string_view paint) const {
    const auto repaint = std::ranges::find(paints, paint, &Repaint::paint);
    // `material` wins, then the first repaint of this name, then `own`, also when that repaint
    // names no material.
    const MaterialAsset& named = material.IsNone() && repaint != paints.end() ? repaint->material : material;
    // A copy, so this object's values don't reach the material that others wear.
    Material worn = named.IsNone() ? own : materials->Get(named);
    values.Apply(worn, paint);
    return worn;
}

void Drawn::Describe(ClassOf<Drawn>& it) {
    it.Field("material", &Drawn::material);
    it.Field("paints", &Drawn::paints);
    it.Field("values", &Drawn::values);
    it.Field("castsShadows", &Drawn::castsShadows);
    it.Field("receivesShadows", &Drawn::receivesShadows);
    it.Field("outline", &Drawn::outline);
    it.Field("outlineWidth", &Drawn::outlineWidth);
    it.Field("showsThroughWalls", &Drawn::showsThroughWalls);
}

void Drawn::SetFloat(std::string_view name, float value, std::string_view paint) {
    values.Set(name, value, paint);
}

void Drawn::SetColour(std::string_view name, Colour value, std::string_view paint) {
    values.Set(name, value, paint);
}

void Drawn::SetTexture(std::string_view name, const TextureAsset& value, std::string_view paint) {
    values.Set(name, value, paint);
}

bool Drawn::IsSeen() const {
    // What was switched off since the last frame doesn't count, even if it was in view then.
    return IsOn() && (!gameScreen->photographer || gameScreen->photographer->HasSeen(*this));
}
