#pragma once

#include "engine/objects/SceneObject.h"

/// The grid of a `CreateDecalMesh`.
struct DecalVariables {
    static void Describe(ClassOf<DecalVariables>& it) {
        it.Field("decalVerticesX", &DecalVariables::decalVerticesX);
        it.Field("decalVerticesY", &DecalVariables::decalVerticesY);
        it.Field("decalWidth", &DecalVariables::decalWidth);
        it.Field("decalHeight", &DecalVariables::decalHeight);
        it.Field("randomizeRotation", &DecalVariables::randomizeRotation);
        it.Field("minRotationDegrees", &DecalVariables::minRotationDegrees);
        it.Field("maxRotationDegrees", &DecalVariables::maxRotationDegrees);
        it.Field("maxVariance", &DecalVariables::maxVariance);
        it.Field("lockPlane", &DecalVariables::lockPlane);
    }

    /// Corners along each side; the larger number counts for both.
    int decalVerticesX = 12, decalVerticesY = 12;
    float decalWidth = 1, decalHeight = 1;
    bool randomizeRotation = false;
    float minRotationDegrees = 0, maxRotationDegrees = 360;
    /// It tears at steps that are higher than this; with 0 it never does.
    float maxVariance = 1;
    /// It is cast along the ray, instead of straight onto the surface that this has met.
    bool lockPlane = false;
};
