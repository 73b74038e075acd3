/*
 * Declares the one call that adds the progression menu's components to a class list.
 */
#pragma once

class ClassList;

void AddProgressionMenuClasses(ClassList& classes);
