// The library adds as much fog to what can be seen through as to a wall. This adds only the share that is
// covered; what lies behind has its own.
#if defined(HAS_FOG)
vec4 clearFog(vec4 colour, vec3 view) {
    vec3 air = fog(vec4(0.0, 0.0, 0.0, 1.0), view).rgb;
    return vec4(fog(vec4(colour.rgb, 1.0), view).rgb - air * (1.0 - colour.a), colour.a);
}
#define fog(colour, view) clearFog(colour, view)
#endif
