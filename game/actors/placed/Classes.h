/*
 * Declares the one call that registers the components for placed objects.
 */
#pragma once

class ClassList;

void AddPlacedActorClasses(ClassList& classes);
