#include "corner.glsl"

void materialVertex(inout MaterialVertexInputs material) {
    vec3 sun;
    lightCorner(material, sun, material.air);
#if defined(HAS_SHADOWING) && defined(HAS_DIRECTIONAL_LIGHTING)
    material.sun = vec4(sun, 0.0);
    material.inShadowMap = inShadowMapAbove(material.worldPosition.xyz, normalize(material.worldNormal));
#else
    material.color.rgb += sun;
#endif
    material.uv0 = material.uv0 * materialParams.placing.xy + materialParams.placing.zw;
}
