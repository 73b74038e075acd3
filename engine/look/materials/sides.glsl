// Where the map of an upright face shows a place of the world.
vec2 sideOf(vec3 world, bool facesX) {
    vec2 place = facesX ? world.zy : world.xy;
    return vec2(place.x, place.y + materialParams.dip * (facesX ? world.x : world.z));
}

// By this share of its upward slant, a face has its map shifted: were its lines to run on over a ledge, that would look
// like glass.
const vec2 AsideOnLedges = vec2(0.9, 0.6);
