#include "corner.glsl"
#include "weather.glsl"

void materialVertex(inout MaterialVertexInputs material) {
    vec3 sun;
    lightCorner(material, sun, material.air);
    material.sun = vec4(sun, snowOn(normalize(material.worldNormal), material.worldPosition.xyz + frameUniforms.worldOffset));
    material.inShadowMap = inShadowMapAbove(material.worldPosition.xyz, normalize(material.worldNormal));
}
