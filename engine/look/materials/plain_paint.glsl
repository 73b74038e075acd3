#include "toned.glsl"

// What the screen shows of a surface with its colour map.
vec4 painted(vec3 glow) {
    vec4 own = mapped(texture(materialParams_colourMap, getUV0())) * getColor();
    return vec4(toned(own.rgb + glow + variable_air.rgb), own.a);
}

// Of its glow map.
#define glowHere() (mapped(texture(materialParams_glowMap, getUV0())).rgb * materialParams.glow * (getExposure() * (1.0 - variable_air.a)))
