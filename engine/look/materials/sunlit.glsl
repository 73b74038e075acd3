// How much of the sun reaches a place of a plain picture.
#if defined(HAS_SHADOWING) && defined(HAS_DIRECTIONAL_LIGHTING)
float sunlitAt(float x, float y, float depth) {
    return texture(light_shadowMap, vec4(x, y, 0.0, depth));
}

// The map mixes four of its pixels at once. A low sun draws those out into long teeth, so this mixes four such
// mixes, at places and with weights by which nine pixels fade into each other. Two of them do away from edges.
// That is a loop and no branch, since a processor skips only what is left of a loop.
float sunlit(vec4 inShadowMap) {
    vec3 place = inShadowMap.xyz / inShadowMap.w;
    float depth = saturate(place.z), size = float(textureSize(light_shadowMap, 0).x);
    vec2 onMap = place.xy * size + 0.5, pixel = floor(onMap), past = onMap - pixel;
    vec2 lowShare = 3.0 - 2.0 * past, highShare = 1.0 + 2.0 * past;
    vec2 low = (pixel - 1.5 + (2.0 - past) / lowShare) / size, high = (pixel + 0.5 + past / highShare) / size;
    float lit = 1.0, sum = 0.0;
    uint rounds = (frameUniforms.directionalShadows & 1u) * 2u;
    for (uint i = 0u; i < rounds; i++) {
        float one = sunlitAt(low.x, low.y, depth), other = sunlitAt(high.x, high.y, depth);
        sum += lowShare.x * lowShare.y * one + highShare.x * highShare.y * other;
        lit = i == 0u ? one : sum / 16.0;
        if (one == other && one * (1.0 - one) == 0.0 && i == 0u)
            break;
        vec2 swapped = vec2(low.x, high.x), shares = vec2(lowShare.x, highShare.x);
        low.x = swapped.y;
        high.x = swapped.x;
        lowShare.x = shares.y;
        highShare.x = shares.x;
    }
    return lit;
}
#else
#define sunlit(inShadowMap) 1.0
#endif
