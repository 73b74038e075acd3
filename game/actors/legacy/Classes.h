/*
 * Declares the function that adds the legacy player class to a list.
 */
#pragma once

class ClassList;

void AddLegacyPlayerClasses(ClassList& classes);
