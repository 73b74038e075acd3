/*
 * Declares the function that adds the strategist's classes to a list.
 */
#pragma once

class ClassList;

void AddStrategistClasses(ClassList& classes);
