/*
 * Declares the one call that registers the pool components.
 */
#pragma once

class ClassList;

void AddPoolClasses(ClassList& classes);
