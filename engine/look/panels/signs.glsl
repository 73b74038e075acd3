// How much of this pixel a sign covers. The atlas has distances from outlines; how fast they change tells the
// size of a pixel there. They can't change faster than the place in it does; it only looks so where another
// sign begins.
float coverOfSign() {
    float distance = texture(materialParams_atlas, getUV0()).r;
    vec2 place = getUV0() * materialParams.steepness;
    float most = length(vec4(dFdx(place), dFdy(place)));
    float pixel = min(length(vec2(dFdx(distance), dFdy(distance))), most);
    return clamp((distance - 0.5) / max(pixel, 0.0001) + 0.5, 0.0, 1.0);
}
