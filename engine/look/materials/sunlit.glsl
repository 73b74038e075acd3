// How much of the sun reaches a place of a plain picture.
#if defined(HAS_SHADOWING) && defined(HAS_DIRECTIONAL_LIGHTING)
float sunlitAt(float x, float y, float depth) {
    return texture(light_shadowMap, vec4(x, y, 0.0, depth));
}

// The map mixes four of its pixels at once. A low sun draws those out into long teeth, so this mixes four such
// mixes, at places and with weights by which nine pixels fade into each other. Two of them do away from edges: one
// pixel of the screen looks at the first two, its neighbour at the others, and each sees whether all agree.
// That is a loop and no branch, since a processor skips only what is left of a loop.
float sunlit(vec4 inShadowMap) {
    vec3 place = inShadowMap.xyz / inShadowMap.w;
    float depth = saturate(place.z), size = float(textureSize(light_shadowMap, 0).x);
    vec2 onMap = place.xy * size + 0.5, pixel = floor(onMap), past = onMap - pixel;
    vec2 lowShare = 3.0 - 2.0 * past, highShare = 1.0 + 2.0 * past;
    vec2 low = (pixel - 1.5 + (2.0 - past) / lowShare) / size, high = (pixel + 0.5 + past / highShare) / size;
    // Each a place and its weight.
    vec2 left = vec2(low.x, lowShare.x), right = vec2(high.x, highShare.x);
    vec2 first = vec2(low.y, lowShare.y), second = vec2(high.y, highShare.y);
    if ((int(gl_FragCoord.x) & 1) == 1) {
        vec2 swapped = left;
        left = right;
        right = swapped;
    }
    float lit = 1.0, sum = 0.0;
    uint rounds = (frameUniforms.directionalShadows & 1u) * 2u;
    for (uint i = 0u; i < rounds; i++) {
        float one = sunlitAt(left.x, first.x, depth), other = sunlitAt(right.x, second.x, depth), both = one + other;
        sum += left.y * first.y * one + right.y * second.y * other;
        lit = i == 0u ? one : sum / 16.0;
        if (both * (2.0 - both) == 0.0 && dFdx(both) == 0.0 && i == 0u)
            break;
        vec2 swapped = left;
        left = right;
        right = swapped;
    }
    return lit;
}
#else
#define sunlit(inShadowMap) 1.0
#endif
