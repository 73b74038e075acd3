// The four entries of `weather` are those of Weathering.cpp: snow, wind, the plant's build, its leaves.

float snowOn(vec3 normal, vec3 place) {
    vec4 snow = materialParams.weather[0];
    float drifts = sin(place.x * 2.3 + 2.0 * sin(place.z * 1.7)) * sin(place.z * 2.9 + place.y * 3.1) * 0.03;
    return saturate(saturate((normal.y * snow.w + snow.y - 1.5 + drifts) * 9.0 * snow.z + 0.5) * snow.x);
}

const vec3 SnowColour = vec3(0.78, 0.83, 0.9);
