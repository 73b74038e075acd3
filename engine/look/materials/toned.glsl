// A plain picture is not finished afterwards, so its materials do here what `lightOf` in shown.glsl undoes.
// Contrast and saturation come in two numbers of the library's fog that ours has no use for.
vec3 toned(vec3 light) {
    // Roots stand in for powers, at a tenth of their cost.
    light *= 1.0 + 4.0 * (frameUniforms.fogInscatteringStart - 1.0) * (sqrt(sqrt(max(light, 0.0) / 0.18)) - 1.0);
    light = max(mix(vec3(dot(light, vec3(0.2126, 0.7152, 0.0722))), light, frameUniforms.fogInscatteringSize), 0.0);
    light = mat3(0.5889, 0.0815, 0.0301, 0.3615, 0.9028, 0.1419, 0.0495, 0.0156, 0.8280) * light;
    light = light * (3.3400 * light + 0.1377) / (light * (3.5139 * light + 0.9562) + 1.0);
    light = saturate(mat3(1.6142, -0.0999, -0.0050, -0.5453, 1.1082, -0.0892, -0.0690, -0.0083, 1.0942) * light);
    return 1.138 * sqrt(light) - 0.138 * light - 0.045 * (1.0 - light);
}

// The light of a colour from a map.
vec4 mapped(vec4 colour) {
#if defined(PLAIN)
    return vec4(colour.rgb * colour.rgb * (0.73 + 0.27 * colour.rgb), colour.a);
#else
    return colour;
#endif
}
