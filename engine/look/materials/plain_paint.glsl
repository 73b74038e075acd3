#include "toned.glsl"
#include "sunlit.glsl"

// What the screen shows of a surface with its colour map.
vec4 painted(vec3 glow) {
    vec4 light = getColor();
#if defined(HAS_SHADOWING) && defined(HAS_DIRECTIONAL_LIGHTING)
    light.rgb += variable_sun.rgb * sunlit(variable_inShadowMap);
#endif
    vec4 own = mapped(texture(materialParams_colourMap, getUV0())) * light;
    return vec4(toned(own.rgb + glow + variable_air.rgb), own.a);
}

// Of its glow map.
#define glowHere() (mapped(texture(materialParams_glowMap, getUV0())).rgb * materialParams.glow * (getExposure() * (1.0 - variable_air.a)))

// The library would show nothing but the shadows.
#undef HAS_DIRECTIONAL_LIGHTING
#undef HAS_SHADOW_MULTIPLIER

#define fog(colour, view) (colour)
