/*
 * Declares the one function that adds the alien components to a class list.
 */
#pragma once

class ClassList;

void AddAlienClasses(ClassList& classes);
