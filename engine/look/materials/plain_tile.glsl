#include "toned.glsl"
#include "weather.glsl"
#include "sunlit.glsl"

// At arm's length the same map, far finer, shows what a wall is made of. From farther away nothing more is read.
float grainAt(vec2 place) {
    const float Finer = 7.3, PixelWidth = 0.002, Reach = 4.6;
    if (gl_FragCoord.w * Reach < 1.0)  // deeper than that
        return 1.0;
    float far = length(getWorldPosition() - getWorldCameraPosition()), near = saturate(1.3 - far / 3.5);
    if (near <= 0.0)
        return 1.0;
    float blur = log2(far * PixelWidth * Finer * abs(materialParams.placing.x) * float(textureSize(materialParams_colourMap, 0).x));
    float tone = textureLod(materialParams_colourMap, place.yx * Finer, blur).g;
    return mix(1.0, clamp(tone / max(textureLod(materialParams_colourMap, vec2(0.5), 16.0).g, 0.01), 0.5, 1.4), near * 0.8);
}

void material(inout MaterialInputs material) {
    prepareMaterial(material);
    vec3 world = (getWorldPosition() + getWorldOffset()) * vec3(-1.0, 1.0, 1.0);
    vec3 slant = abs(vertex_worldNormal);
    vec2 place = slant.y > 0.64 * length(slant) ? world.xz : slant.x > slant.z ? world.zy : world.xy;
    place = place * materialParams.placing.xy + materialParams.placing.zw;
    vec3 own = mix(mapped(texture(materialParams_colourMap, place)).rgb, SnowColour / max(materialParams.colour.rgb, 0.05), variable_sun.a) * grainAt(place);
    vec3 light = own * (getColor().rgb + variable_sun.rgb * sunlit(variable_inShadowMap));
#if defined(SHINES)
    light += mapped(texture(materialParams_glowMap, place)).rgb * materialParams.glow * getExposure();
#endif
    light += variable_air.rgb;
    material.baseColor = vec4(toned(light), 1.0);
}

// The library would show nothing but the shadows.
#undef HAS_DIRECTIONAL_LIGHTING
#undef HAS_SHADOW_MULTIPLIER

#define fog(colour, view) (colour)
