// The light of a plain picture, worked out for each corner of a mesh. The colour of a corner becomes the light
// that it gives back, the sun's aside; `sun` is that, and `air` the fog before it with its share.

#if defined(HAS_SKINNING_OR_MORPHING)
// Only the bone that holds a corner most moves it.
void beginCorner(out MaterialVertexInputs material) {
    material.color = mesh_color;
    material.uv0 = mesh_uv0;
    material.worldPosition = mulMat4x4Float3(getWorldFromModelMatrix(), mulBoneVertex(mesh_position.xyz, mesh_bone_indices.x * 4u));
}
#define initMaterialVertex(material) beginCorner(material)
#define skinNormal(normal, bones, shares) normal = mulBoneNormal(normal, bones.x * 4u)
#endif

#include "sky_light.glsl"

// Each has three entries: place and 1 / range², light, and a direction and number that give its cone. There is one
// at least, since a processor would go through the loop once more to see that it ends, were that asked first.
vec3 lampsOn(vec3 place, vec3 normal) {
    vec3 light = vec3(0.0);
    int i = 0;
    do {
        vec3 way = materialParams.lamps[i].xyz - place;
        float square = dot(way, way);
        float reach = square * materialParams.lamps[i].w;
        reach = saturate(1.0 - reach * reach);
        way *= inversesqrt(square + 1e-4);
        float cone = saturate(dot(way, materialParams.lamps[i + 2].xyz) + materialParams.lamps[i + 2].w);
        // A corner right beside a lamp would light its whole triangle.
        light += materialParams.lamps[i + 1].rgb * (saturate(dot(way, normal)) * reach * reach * cone / (square + 0.5));
        i += 3;
    } while (i < materialParams.lampCount * 3);
    return light * (frameUniforms.exposure / PI);
}

// Where to look for the shadow of a place: a little above it, so that it does not shade itself.
vec4 inShadowMapAbove(vec3 place, vec3 normal) {
    return frameUniforms.lightFromWorldMatrix[0] * vec4(place + normal * 0.1 + frameUniforms.lightDirection * 0.2, 1.0);
}

vec4 airBefore(vec3 view) {
    float rise = abs(view.y) < 0.001 ? 0.001 : view.y;
    float density = frameUniforms.fogDensity * (1.0 - exp(min(-frameUniforms.fogHeightFalloff * rise, 40.0))) / rise;
    float far = length(view);
    float share = 1.0 - exp2(-density * far);
    return vec4(skyOn(vec3(view.x, 0.5 * far, view.z) / far) * frameUniforms.fogColor * share, share);
}

void lightCorner(inout MaterialVertexInputs material, out vec3 sun, out vec4 air) {
    vec3 normal = normalize(material.worldNormal), place = material.worldPosition.xyz;
    air = airBefore(place - getWorldCameraPosition());
    vec4 own = material.color * materialParams.colour;
    own.rgb *= 1.0 - air.a;
    vec3 sunlight = frameUniforms.lightColorIntensity.rgb * (frameUniforms.lightColorIntensity.w / PI);
    float facing = saturate(dot(normal, frameUniforms.lightDirection));
    // The root stands in for the bumps and the gloss that catch a low sun.
    sun = own.rgb * sunlight * mix(facing, sqrt(facing), 0.3);
    // Whatever its colour, a surface mirrors some of the sky.
    air.rgb += frameUniforms.iblSH[0] * (frameUniforms.iblLuminance * 0.04 * (1.0 - air.a));
    material.color = vec4(own.rgb * (skyOn(normal) + lampsOn(place + frameUniforms.worldOffset, normal)), own.a);
}
