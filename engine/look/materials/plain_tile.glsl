#include "toned.glsl"
#include "weather.glsl"
#include "sunlit.glsl"
#include "grain.glsl"
#include "sides.glsl"

// What glows, such as ice, is smooth between its cracks: the faint noise of its map would look like leather.
#if defined(SHINES)
const float Smoothness = 1.7;
#else
const float Smoothness = 0.0;
#endif

void material(inout MaterialInputs material) {
    prepareMaterial(material);
    vec3 world = (getWorldPosition() + getWorldOffset()) * vec3(-1.0, 1.0, 1.0);
    vec3 slant = abs(vertex_worldNormal);
    float rise = vertex_worldNormal.y / length(slant);
    bool isSide = abs(rise) < 0.64;
    vec2 place = isSide ? sideOf(world, slant.x > slant.z) : world.xz;
    place = place * materialParams.placing.xy + materialParams.placing.zw + asideOnLedges(isSide ? rise : 0.0);
    // One loop reads the map and its grain, and asks last, since a processor goes through a whole round even to see that
    // there is none. Between two levels of the map, both would be read.
    float far = 1.0 / gl_FragCoord.w, near = nearness(far) * materialParams.grain;
    float blur = max(blurOfGrain(far, materialParams.placing.x), Smoothness);
    vec2 size = vec2(textureSize(materialParams_colourMap, 0)), right = dFdx(place) * size, above = dFdy(place) * size;
    float level = floor(0.5 * log2(max(max(dot(right, right), dot(above, above)), 1e-6)) + 0.5), here = 0.0, around = 0.0;
    vec2 spot = place;
    vec3 own = vec3(0.0);
    uint i = 0u, rounds = near > 0.0 ? 3u : 1u;
    do {
        vec3 found = textureLod(materialParams_colourMap, spot, level).rgb;
        own = i == 0u ? mapped(vec4(found, 1.0)).rgb : own;
        here = around;
        around = found.g;
        spot = i == 0u ? place * Finer : spot - AsideOfGrain;
        level = i == 0u ? blur : max(blur, 0.0) + 3.0;
        i++;
    } while (i < rounds);
    float tone = near > 0.0 ? mix(1.0, toneBetween(here, around), near) : 1.0;
    own *= tone * tone;
    // Between rock and snow runs a ragged line, which follows the beds of the rock.
    float ragged = abs(fract(place.y * 3.0 + place.x * 0.6 + own.g * 1.5) - 0.5);
    float snow = saturate(variable_sun.a * 7.0 + ragged * 7.0 - 1.75);
    own = mix(own, SnowColour * (tone * (0.88 + 0.25 * own.g)) / max(materialParams.colour.rgb, 0.05), snow * 0.93);
    vec3 light = own * (getColor().rgb + variable_sun.rgb * sunlit(variable_inShadowMap));
#if defined(SHINES)
    light += mapped(texture(materialParams_glowMap, place)).rgb * materialParams.glow * (getExposure() * tone);
#endif
    light += variable_air.rgb;
    material.baseColor = vec4(toned(light), 1.0);
}

// The library would show nothing but the shadows.
#undef HAS_DIRECTIONAL_LIGHTING
#undef HAS_SHADOW_MULTIPLIER

#define fog(colour, view) (colour)
