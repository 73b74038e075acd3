#include "engine/effects/Vista.h"

#include "engine/classes/ClassOf.h"

void Vista::Describe(ClassOf<Vista>& it) {
    it.Field("picture", &Vista::picture);
    it.Field("distance", &Vista::distance);
    it.Field("height", &Vista::height);
    it.Field("room", &Vista::room);
    it.Field("size", &Vista::size);
    it.Field("brightness", &Vista::brightness);
}
