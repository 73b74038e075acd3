/*
 * Lets a caller add the classes of all effects with one call.
 */
#pragma once

class ClassList;

void AddCinematicClasses(ClassList& classes);
