#include "corner.glsl"
#include "weather.glsl"

void materialVertex(inout MaterialVertexInputs material) {
    vec3 sun;
    float cover = material.color.a;
    lightCorner(material, sun, material.air);
    material.sun = vec4(sun, driftOn(normalize(material.worldNormal), cover, 0.0));
    material.inShadowMap = inShadowMapAbove(material.worldPosition.xyz, normalize(material.worldNormal));
}
