/*
 * Names the fields of GlobeLook for content; Globe inherits this description, so a field added
 * here reaches it as well.
 */
#include "engine/effects/Globe.h"

void GlobeLook::Describe(ClassOf<GlobeLook>& it) {
    it.Field("colourMap", &GlobeLook::colourMap);
    it.Field("surfaceMap", &GlobeLook::surfaceMap);
    it.Field("slopeMap", &GlobeLook::slopeMap);
    it.Field("lights", &GlobeLook::lights);
    it.Field("clouds", &GlobeLook::clouds);
    it.Field("roughness", &GlobeLook::roughness);
    it.Field("air", &GlobeLook::air);
    it.Field("lightFrom", &GlobeLook::lightFrom);
}
