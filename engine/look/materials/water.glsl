// The waves of the normal map run across each other in two sizes. `drift` has shifted each by now.
vec3 wavesAt(vec3 world) {
    vec2 place = world.xz * materialParams.waves.x;
    vec2 large = texture(materialParams_normalMap, place + materialParams.drift.xy).xy * 2.0 - 1.0;
    vec2 small = texture(materialParams_normalMap, place.yx * 3.3 + materialParams.drift.zw).yx * 2.0 - 1.0;
    vec2 slope = (large + small * 0.7) * materialParams.waves.y;
    return normalize(vec3(-slope.x, 1.0, slope.y));
}

// From afar waves hide each other's level backs, so that water never mirrors like glass.
float mirroringOf(float facing) {
    float past = 1.0 - facing;
    return 0.03 + 0.67 * past * past * past;
}

// Dimmed, since it would else be as white as the haze around a low sun.
vec3 skyMirroredTo(vec3 way) {
    vec3 sky = textureLod(light_iblSpecular, vec3(way.x, abs(way.y) + 0.05, way.z), 1.0).rgb * frameUniforms.iblLuminance;
    return sky / (1.0 + dot(sky, vec3(0.7)));
}

// Of what is below it. At a slant there is more water before that.
float coverOf(float cover, float facing, float depth) {
    return 1.0 - pow(1.0 - min(cover, 0.995), depth / USUAL_DEPTH / (0.3 + 0.7 * facing));
}

// Along the shore, and around all that stands in it, water laps in a bright seam. It comes and goes with the place,
// and ends softly on the dry side.
float edgeOf(float depth, vec3 world) {
    if (depth > 0.2)
        return 0.0;
    vec2 place = world.xz * 0.23 + materialParams.drift.xy;
    float lap = saturate(texture(materialParams_normalMap, place).x * 5.0 - 2.0);
    return 0.4 * lap * smoothstep(0.0, 0.03, depth) * (1.0 - smoothstep(0.03, 0.06 + 0.14 * lap, depth));
}

// The sun is a point on each wave that faces it.
float glintOf(vec3 way, vec3 sun) {
    float near = saturate(dot(way, sun));
    for (int i = 0; i < 8; i++)
        near *= near;
    return near * 0.15;
}
