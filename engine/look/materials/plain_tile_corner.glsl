#include "corner.glsl"
#include "weather.glsl"

void materialVertex(inout MaterialVertexInputs material) {
    vec3 sun;
    lightCorner(material, sun, material.air);
    material.sun = vec4(sun, snowOn(normalize(material.worldNormal), material.worldPosition.xyz + frameUniforms.worldOffset));
    vec3 lift = normalize(material.worldNormal) * 0.1 + frameUniforms.lightDirection * 0.2;
    material.inShadowMap = frameUniforms.lightFromWorldMatrix[0] * vec4(material.worldPosition.xyz + lift, 1.0);
}
