// The depth in metres at which water hides as much as its material says.
#define USUAL_DEPTH 0.5

// A mesh that knows how deep its water is tells that by its first coordinate: from a quarter of a metre above the water
// to 1.25 m below.
float depthTold(float share) {
    return share > 0.0 ? share * 1.5 - 0.25 : USUAL_DEPTH;
}
