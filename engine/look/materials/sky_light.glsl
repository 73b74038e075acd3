// What the sky gives to a surface that faces this way.
vec3 skyOn(vec3 normal) {
    vec3 light = frameUniforms.iblSH[0] + frameUniforms.iblSH[1] * normal.y + frameUniforms.iblSH[2] * normal.z +
                 frameUniforms.iblSH[3] * normal.x;
    return max(light, 0.0) * frameUniforms.iblLuminance;
}
