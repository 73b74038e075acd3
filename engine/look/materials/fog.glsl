// Takes the place of the library's fog, which has one colour for half the sky and ignores cover. This one has
// the colour of the horizon behind it, so that far land melts into the sky.
vec4 inFog(vec4 colour, vec3 view) {
    if (frameUniforms.fogDensity <= 0.0)
        return colour;
    float rise = abs(view.y) < 0.001 ? 0.001 : view.y;
    float density = frameUniforms.fogDensity * (1.0 - exp(min(-frameUniforms.fogHeightFalloff * rise, 40.0))) / rise;
    float share = 1.0 - exp2(-density * length(view));
    vec3 way = normalize(view);
    vec3 behind = textureLod(light_iblSpecular, vec3(way.x, max(way.y, 0.0) * 0.5 + 0.12, way.z), 2.0).rgb;
    vec3 air = behind * frameUniforms.fogColor * frameUniforms.iblLuminance;
    return vec4(mix(colour.rgb, air * colour.a, share), colour.a);
}

#define fog(colour, view) inFog(colour, view)
