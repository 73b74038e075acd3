#include "toned.glsl"

// What the screen shows of a surface with its colour and glow maps.
vec4 painted() {
    vec4 own = mapped(texture(materialParams_colourMap, getUV0())) * getColor();
    vec3 glow = mapped(texture(materialParams_glowMap, getUV0())).rgb * materialParams.glow * (getExposure() * (1.0 - variable_air.a));
    return vec4(toned(own.rgb + glow + variable_air.rgb), own.a);
}
