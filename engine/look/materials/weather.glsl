// The four entries of `weather` are those of Weathering.cpp: snow, wind, the plant's build, its leaves.

float snowOn(vec3 normal, vec3 place) {
    vec4 snow = materialParams.weather[0];
    float drifts = sin(place.x * 2.3 + 2.0 * sin(place.z * 1.7)) * sin(place.z * 2.9 + place.y * 3.1) * 0.03;
    return saturate(saturate((normal.y * snow.w + snow.y - 1.5 + drifts) * 9.0 * snow.z + 0.5) * snow.x);
}

// How deep a bare rock lies under snow: that lasts in drifts even where a face is steep, but hardly at its edges, where the
// corners' cover ends. `uneven` from -1 to 1 tells where. There is none below 0.
float driftOn(vec3 normal, float cover, float uneven) {
    vec4 snow = materialParams.weather[0];
    return (normal.y * snow.w + snow.y - 1.5) * 1.7 + uneven * 0.42 + min(cover * 2.5, 1.0) * 0.5 + snow.x - 1.42;
}

const vec3 SnowColour = vec3(0.78, 0.83, 0.9);
