// At arm's length the same map, far finer, shows what a thing is made of.
const float Finer = 7.3;

// From 4.5 m on, there is none.
float nearness(float metres) {
    return saturate(1.3 - metres / 3.5);
}

// How much too fine that map would be for the pixels, in levels of its copies.
float blurOfGrain(float metres, float scale) {
    const float PixelWidth = 0.0015;
    return log2(metres * PixelWidth * Finer * abs(scale) * float(textureSize(materialParams_colourMap, 0).x));
}

// What is paler or darker than around it, and more so than the map has it, since that is made for afar.
float toneBetween(float here, float around) {
    const float Strength = 5.0, Most = 0.42;
    float apart = (here / max(around, 0.04) - 1.0) * Strength;
    return 1.0 + apart / (1.0 + abs(apart) / Most);
}

// Looking around a little lower makes edges catch light from above.
const vec2 AsideOfGrain = vec2(0.0, 0.004);

float toneOfGrain(vec2 place, float blur) {
    float here = textureLod(materialParams_colourMap, place, blur).g;
    return toneBetween(here, textureLod(materialParams_colourMap, place - AsideOfGrain, max(blur, 0.0) + 3.0).g);
}
