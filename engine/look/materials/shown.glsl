// The finished picture has its light compressed, its contrast and its saturation changed, as an eye would.
// Panels and other flat things keep their colours whatever the air is like, so this does the opposite, last
// step first. The numbers were fitted to the renderer's pictures.
vec3 lightOf(vec3 shown, float contrast, float saturation) {
    vec3 light = mix(shown / 12.92, pow((shown + 0.055) / 1.055, vec3(2.4)), step(0.04045, shown));
    light = mat3(0.6393, 0.0577, 0.0076, 0.3180, 0.9316, 0.0774, 0.0427, 0.0107, 0.9150) * light;
    light = clamp(light, 0.0, 0.9);
    vec3 a = 3.3400 - 3.5139 * light;
    vec3 b = 0.1377 - 0.9562 * light;
    light = (sqrt(b * b + 4.0 * a * light) - b) / (2.0 * a);
    light = mat3(1.8005, -0.1619, -0.0377, -0.7062, 1.1745, -0.1756, -0.0943, -0.0125, 1.2133) * light;
    float grey = dot(light, vec3(0.2126, 0.7152, 0.0722));
    light = max(mix(vec3(grey), light, 1.0 / saturation), 0.0);
    return 0.18 * pow(light / 0.18, vec3(1.0 / contrast));
}

// The same for two greys, at far less cost: they need no mixing.
vec2 lightsOfGreys(vec2 shown, float contrast) {
    vec2 light = min(mix(shown / 12.92, pow((shown + 0.055) / 1.055, vec2(2.4)), step(0.04045, shown)), 0.9);
    vec2 a = 3.3400 - 3.5139 * light;
    vec2 b = 0.1377 - 0.9562 * light;
    light = max(sqrt(b * b + 4.0 * a * light) - b, 0.0) / (2.0 * a);
    return 0.18 * pow(light / 0.18, vec2(1.0 / contrast));
}

// For the contrast and saturation that most scenes have.
vec3 flatLightOf(vec3 shown) {
#if defined(PLAIN)
    return shown;
#else
    return lightOf(shown, 1.12, 1.15);
#endif
}

// Maps give amounts of light; this is how a screen would show them. Those of plain pictures are so already.
vec3 shownOf(vec3 light) {
#if defined(PLAIN)
    return light;
#else
    return mix(light * 12.92, 1.055 * pow(light, vec3(1.0 / 2.4)) - 0.055, step(0.0031308, light));
#endif
}

// What is flat is a sign for the player, and no fog covers it.
#define fog(colour, view) (colour)
