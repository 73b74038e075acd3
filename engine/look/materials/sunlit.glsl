// How much of the sun reaches a place of a plain picture.
#if defined(HAS_SHADOWING) && defined(HAS_DIRECTIONAL_LIGHTING)
float sunlitAt(float x, float y, float depth) {
    return texture(light_shadowMap, vec4(x, y, 0.0, depth));
}

// The map mixes four of its pixels at once. A low sun draws those out into long teeth, so this mixes four such
// mixes, at places and with weights by which nine pixels fade into each other.
float sunlit(vec4 inShadowMap) {
    vec3 place = inShadowMap.xyz / inShadowMap.w;
    float depth = saturate(place.z), size = float(textureSize(light_shadowMap, 0).x);
    vec2 onMap = place.xy * size + 0.5, pixel = floor(onMap), past = onMap - pixel;
    vec2 lowShare = 3.0 - 2.0 * past, highShare = 1.0 + 2.0 * past;
    vec2 low = (pixel - 1.5 + (2.0 - past) / lowShare) / size, high = (pixel + 0.5 + past / highShare) / size;
    float lit = lowShare.y * (lowShare.x * sunlitAt(low.x, low.y, depth) + highShare.x * sunlitAt(high.x, low.y, depth)) +
                highShare.y * (lowShare.x * sunlitAt(low.x, high.y, depth) + highShare.x * sunlitAt(high.x, high.y, depth));
    return (frameUniforms.directionalShadows & 1u) != 0u ? lit / 16.0 : 1.0;
}
#else
#define sunlit(inShadowMap) 1.0
#endif
