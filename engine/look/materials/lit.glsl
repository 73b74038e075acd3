#include "fog.glsl"
#include "shadows.glsl"

// `finish` holds the shares of crevices, roughness and metal.
void finish(inout MaterialInputs material, vec2 place) {
    vec3 surface = texture(materialParams_surfaceMap, place).rgb;
    material.ambientOcclusion = mix(1.0, surface.r, materialParams.finish.x);
    material.roughness = surface.g * materialParams.finish.y;
    material.metallic = surface.b * materialParams.finish.z;
    material.emissive = vec4(texture(materialParams_glowMap, place).rgb * materialParams.glow, 1.0);
}

// Lays all maps on the mesh.
void paint(inout MaterialInputs material) {
    vec2 place = getUV0() * materialParams.placing.xy + materialParams.placing.zw;
    material.normal = texture(materialParams_normalMap, place).xyz * 2.0 - 1.0;
    prepareMaterial(material);
    material.baseColor = texture(materialParams_colourMap, place) * materialParams.colour * getColor();
    finish(material, place);
}
