// Where the map of an upright face shows a place of the world.
vec2 sideOf(vec3 world, bool facesX) {
    vec2 place = facesX ? world.zy : world.xy;
    return vec2(place.x, place.y + materialParams.dip * (facesX ? world.x : world.z));
}

// How far a face has its map shifted for its upward slant: were its lines to run on over a ledge, that would look like
// glass. It goes in steps, since a shift that grows across a rounded face would draw the map out into streaks.
vec2 asideOnLedges(float rise) {
    return floor(rise * 3.0 + 0.5) * vec2(0.3, 0.2);
}
