#include "corner.glsl"

void materialVertex(inout MaterialVertexInputs material) {
    vec3 sun;
    lightCorner(material, sun, material.air);
    material.color.rgb += sun;
    material.uv0 = material.uv0 * materialParams.placing.xy + materialParams.placing.zw;
}
