// How much of this pixel a sign covers. The atlas has distances from outlines; how fast they change tells the
// size of a pixel there. They can't change faster than the place in it does; it only looks so where another
// sign begins. Nor slower: on both sides of a thin stroke they are the same, and it would vanish.
float coverOfSign() {
    float distance = texture(materialParams_atlas, getUV0()).r;
    vec2 place = getUV0() * materialParams.steepness;
    vec2 across = dFdx(place);
    vec2 down = dFdy(place);
    float least = max(min(length(across), length(down)), 0.0001);
    float most = max(length(vec4(across, down)), least);
    float pixel = clamp(length(vec2(dFdx(distance), dFdy(distance))), least, most);
    return clamp((distance - 0.5) / pixel + 0.5, 0.0, 1.0);
}
