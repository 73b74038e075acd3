/*
 * Declares the function that registers the flame components.
 */
#pragma once

class ClassList;

void AddFlameClasses(ClassList& classes);
