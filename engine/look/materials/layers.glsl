// The shares of a ground's four layers. Each fills the hollows of the others first, so that the border between
// them is as fine as their reliefs, however coarse the weights are.
vec4 sharesOf(vec4 weights, vec4 heights) {
    vec4 shares = weights * (0.3 + heights);
    shares *= shares;
    shares.x += 1e-6;
    return shares / dot(shares, vec4(1.0));
}

// Four amounts of the layers' high colours and four of their deep ones, together; the roughness comes fourth.
vec4 coloursOf(vec4 high, vec4 deep) {
    return mat4(materialParams.highs[0], materialParams.highs[1], materialParams.highs[2], materialParams.highs[3]) * high +
           mat4(materialParams.lows[0], materialParams.lows[1], materialParams.lows[2], materialParams.lows[3]) * deep;
}

vec3 glowOf(vec4 shares, vec4 heights) {
    return coloursOf(vec4(0.0), shares * materialParams.glows * saturate(1.0 - 4.0 * heights)).rgb;
}
