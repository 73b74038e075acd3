// How much of the sun reaches a place of a plain picture.
float sunlit(vec4 inShadowMap) {
#if defined(HAS_SHADOWING) && defined(HAS_DIRECTIONAL_LIGHTING)
    vec3 place = inShadowMap.xyz / inShadowMap.w;
    float lit = texture(light_shadowMap, vec4(place.xy, 0.0, saturate(place.z)));
    return (frameUniforms.directionalShadows & 1u) != 0u ? lit : 1.0;
#else
    return 1.0;
#endif
}
