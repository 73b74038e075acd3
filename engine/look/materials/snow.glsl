// Snow at arm's length, which needs no map. Places are in metres.

float diceOf(ivec3 cell) {
    uvec3 mixed = uvec3(cell) * uvec3(1597334673u, 3812015801u, 2798796415u);
    return float(((mixed.x ^ mixed.y ^ mixed.z) * 1597334673u) >> 8u) / 16777216.0;
}

// Soft lumps as wide as 1: how high they are, from -1 to 1, and how they rise.
vec4 lumpsAt(vec3 place) {
    ivec3 cell = ivec3(floor(place));
    vec3 past = fract(place), share = past * past * (3.0 - 2.0 * past), rise = 6.0 * past * (1.0 - past);
    vec4 low = vec4(diceOf(cell), diceOf(cell + ivec3(1, 0, 0)), diceOf(cell + ivec3(0, 1, 0)), diceOf(cell + ivec3(1, 1, 0)));
    cell.z++;
    vec4 high = vec4(diceOf(cell), diceOf(cell + ivec3(1, 0, 0)), diceOf(cell + ivec3(0, 1, 0)), diceOf(cell + ivec3(1, 1, 0)));
    vec4 middle = mix(low, high, share.z), apart = high - low;
    vec2 row = mix(middle.xz, middle.yw, share.x), rowApart = mix(apart.xz, apart.yw, share.x);
    vec3 slope = vec3(mix(middle.y - middle.x, middle.w - middle.z, share.y), row.y - row.x, mix(rowApart.x, rowApart.y, share.y));
    return vec4(slope * rise, mix(row.x, row.y, share.y)) * 2.0 - vec4(0.0, 0.0, 0.0, 1.0);
}

// What the wind left, crumbs on it, and the grains of both, which from so many metres away may be too fine to show.
vec4 snowAt(vec3 world, float far) {
    return lumpsAt(world * vec3(5.0, 9.0, 5.0)) * 0.45 + lumpsAt(world.zxy * 31.0).yzxw * 0.3 + lumpsAt(world.yzx * 140.0).zxyw * (0.25 * saturate(2.2 - far));
}

// Some grains face just so that they mirror the light.
float sparkleAt(vec3 world, vec3 view) {
    ivec3 grain = ivec3(floor(world * 260.0));
    float turned = fract(diceOf(grain) * 61.0 + dot(view, vec3(3.1, 4.7, 3.7)));
    return diceOf(grain.zxy) > 0.93 ? smoothstep(0.8, 1.0, turned) : 0.0;
}
