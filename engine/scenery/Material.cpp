/*
 * Describes materials and ground layers field by field, and handles a reference to a material as a
 * name. Reading such a name also reads the file behind it, so mistakes in there come up along with
 * the field that uses it. Writing gives back the name alone, never the material's own fields.
 */
#include "engine/scenery/Material.h"

#include "engine/scenery/Materials.h"

void GroundLayer::Describe(ClassOf<GroundLayer>& it) {
    it.Field("relief", &GroundLayer::relief);
    it.Field("depth", &GroundLayer::depth);
    it.Field("colour", &GroundLayer::colour);
    it.Field("deepColour", &GroundLayer::deepColour);
    it.Field("roughness", &GroundLayer::roughness);
    it.Field("glow", &GroundLayer::glow);
}

// All fields of the struct are listed, and a new one needs its line here to be described. The
// entries of `layers` are described by `GroundLayer::Describe` above.
void Material::Describe(ClassOf<Material>& it) {
    it.Field("look", &Material::look);
    it.Field("bothSides", &Material::bothSides);
    it.Field("onTop", &Material::onTop);
    it.Field("hiddenAbove", &Material::hiddenAbove);
    it.Field("clearance", &Material::clearance);
    it.Field("colour", &Material::colour);
    it.Field("colourMap", &Material::colourMap);
    it.Field("roughness", &Material::roughness);
    it.Field("metal", &Material::metal);
    it.Field("surfaceMap", &Material::surfaceMap);
    it.Field("crevices", &Material::crevices);
    it.Field("normalMap", &Material::normalMap);
    it.Field("glow", &Material::glow);
    it.Field("glowColour", &Material::glowColour);
    it.Field("glowMap", &Material::glowMap);
    it.Field("tiling", &Material::tiling);
    it.Field("offset", &Material::offset);
    it.Field("repeats", &Material::repeats);
    it.Field("tileSize", &Material::tileSize);
    it.Field("dip", &Material::dip);
    it.Field("outdoors", &Material::outdoors);
    it.Field("layers", &Material::layers);
    it.Field("layerSize", &Material::layerSize);
    it.Field("weightMap", &Material::weightMap);
    it.Field("shadeMap", &Material::shadeMap);
    it.Field("rockSlope", &Material::rockSlope);
    it.Field("dissolve", &Material::dissolve);
    it.Field("dissolveColour", &Material::dissolveColour);
    it.Field("fill", &Material::fill);
    it.Field("emptyColour", &Material::emptyColour);
    it.Field("pieces", &Material::pieces);
}

// The name is stored before the file is looked for, so it is kept even when the file doesn't exist
// and that is reported.
void TypeFor<MaterialAsset>::Read(void* value, const Json& json, Reader& reader) const {
    MaterialAsset& asset = *static_cast<MaterialAsset*>(value);
    TypeOf<std::string>().Read(&asset.name, json, reader);
    // Naming no material is allowed and reports nothing.
    if (asset.IsNone())
        return;
    if (reader.HasFile(asset.File()))
        Materials::ReadFile(asset, reader);
    else
        reader.Report("there is no " + asset.File());
}

void TypeFor<MaterialAsset>::Write(const void* value, Json& json, const Writing& writing) const {
    TypeOf<std::string>().Write(&static_cast<const MaterialAsset*>(value)->name, json, writing);
}

// The casts check nothing: both pointers must be to living `MaterialAsset` objects, as `to` is
// assigned and not constructed.
void TypeFor<MaterialAsset>::Copy(void* to, const void* from) const {
    *static_cast<MaterialAsset*>(to) = *static_cast<const MaterialAsset*>(from);
}
