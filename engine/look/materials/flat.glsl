#include "shown.glsl"

// The colour as a screen shows it, with its cover.
vec4 painted() {
    vec4 map = texture(materialParams_colourMap, getUV0() * materialParams.placing.xy + materialParams.placing.zw);
#if defined(PLAIN)
    map *= vec4(sqrt(getColor().rgb), getColor().a);
#else
    map *= getColor();
#endif
    return vec4(shownOf(map.rgb), map.a) * materialParams.colour;
}
