#include "shown.glsl"

// The colour as a screen shows it, with its cover.
vec4 painted() {
    vec4 map = texture(materialParams_colourMap, getUV0() * materialParams.placing.xy + materialParams.placing.zw) * getColor();
    return vec4(shownOf(map.rgb), map.a) * materialParams.colour;
}
