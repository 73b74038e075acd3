#include "weather.glsl"

// Bends a plant, shades its foot and sets it off from its neighbours.
void grow(inout MaterialVertexInputs material) {
    vec4 wind = materialParams.weather[1], build = materialParams.weather[2];
    float cover = material.color.a / 0.98;
    float height = max(material.color.a > 0.99 ? mesh_position.y : cover * cover * 16.0, 0.0) * build.y;
    vec2 place = material.worldPosition.xz + frameUniforms.worldOffset.xz;
    float phase = wind.z - dot(place, wind.xy) / (length(wind.xy) + 1e-5) * wind.w;
    float gust = 0.35 + 0.25 * sin(phase * 0.3) + 0.3 * sin(phase * 0.5 + place.x * 0.4) + 0.1 * sin(phase * 1.7 + place.y * 3.0);
    float bend = mix(height, height * height, build.x);
    material.worldPosition.xz += wind.xy * (gust * min(bend, 2.0) * 0.5);

    place *= build.w * 0.3;
    float patchy = sin(place.x + 2.0 * sin(place.y * 0.8)) * sin(place.y * 1.1) * build.z;
    float shade = 1.0 - 0.35 * materialParams.weather[3].x * saturate(1.0 - height * 3.0);
    material.color = vec4(material.color.rgb * (1.0 + patchy * vec3(0.2, 0.12, -0.05)) * shade, 1.0);
}
