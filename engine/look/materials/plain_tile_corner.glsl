#include "corner.glsl"
#include "weather.glsl"

void materialVertex(inout MaterialVertexInputs material) {
    vec3 sun;
    float cover = material.color.a;
    lightCorner(material, sun, material.air);
    // The ragged rim of the snow reaches a little below 0, so none is far below that.
    // Without drifts that the wind has shaped, it lies deep everywhere.
    float snow = materialParams.weather[0].x > 0.0 ? driftOn(normalize(material.worldNormal), cover, 0.35) : -1.0;
    material.sun = vec4(sun, snow);
    material.inShadowMap = inShadowMapAbove(material.worldPosition.xyz, normalize(material.worldNormal));
}
