/*
 * Declares the function that registers the unit debug components.
 */
#pragma once

class ClassList;

void AddUnitDebugClasses(ClassList& classes);
