#include "corner.glsl"
#include "weather.glsl"

void materialVertex(inout MaterialVertexInputs material) {
    vec3 sun;
    // The ragged rim of the snow reaches a little below 0, so none is far below that.
    // Without drifts that the wind has shaped, it lies deep everywhere.
    float snow = materialParams.weather[0].x > 0.0 ? driftOn(normalize(material.worldNormal), material.color.a, 0.25) : -1.0;
    // It hides the colour of the rock.
    material.color.rgb = mix(material.color.rgb, vec3(1.0), saturate(0.2 + snow * 3.0));
    lightCorner(material, sun, material.air);
    material.sun = vec4(sun, snow);
    material.inShadowMap = inShadowMapAbove(material.worldPosition.xyz, normalize(material.worldNormal));
}
