#include "toned.glsl"
#include "weather.glsl"
#include "sunlit.glsl"
#include "grain.glsl"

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
    vec2 place = slant.y > 0.64 * length(slant) ? world.xz : slant.x > slant.z ? world.zy : world.xy;
    place = place * materialParams.placing.xy + materialParams.placing.zw;
    vec3 own = mapped(texture(materialParams_colourMap, place)).rgb;
    // This is a loop, since a processor skips only what is left of one.
    float far = 1.0 / gl_FragCoord.w, near = nearness(far) * materialParams.grain, tone = 1.0;
    uint rounds = near > 0.0 ? 1u : 0u;
    for (uint i = 0u; i < rounds; i++)
        tone = mix(1.0, toneOfGrain(place * Finer, max(blurOfGrain(far, materialParams.placing.x), Smoothness)), near);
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
