// A surface looks for its shadow a little above itself, so that it does not shade itself. The library takes
// one height for all cascades, from the size of the whole level; on a large one that is metres, and shadows
// vanish. This takes the size of a pixel of the shadow map, right here.
#if defined(HAS_SHADOWING) && defined(HAS_DIRECTIONAL_LIGHTING)
vec3 placeInShadowMap(uint cascade) {
    mat4 toMap = frameUniforms.lightFromWorldMatrix[cascade];
    mat4 rows = transpose(toMap);
    vec4 onMap = toMap * vec4(getWorldPosition(), 1.0);
    vec2 place = onMap.xy / onMap.w;
    float perMetre = min(length(rows[0].xyz - place.x * rows[3].xyz), length(rows[1].xyz - place.y * rows[3].xyz));
    float pixel = abs(onMap.w) / (perMetre * float(textureSize(light_shadowMap, 0).x));

    vec3 normal = getWorldGeometricNormalVector();
    float facing = saturate(dot(normal, frameUniforms.lightDirection));
    vec3 lift = normal * sqrt(1.0 - facing * facing) * 0.9 + frameUniforms.lightDirection;
    onMap += toMap * vec4(lift * pixel, 0.0);
    return onMap.xyz / onMap.w;
}

#define getCascadeLightSpacePosition(cascade) placeInShadowMap(cascade)
#endif

// The library says only of spot lamps whether they throw shadows. The others keep what the lamp before them had,
// and go dark in its shadow. This says no wherever it reads a lamp's kind.
#if defined(HAS_SHADOWING) && defined(HAS_DYNAMIC_LIGHTING)
#define floatBitsToUint(bits) (light.castsShadows = false, light.contactShadows = false, floatBitsToUint(bits))
#endif
