/*
 * Declares the registration function; `ClassList` is only forward-declared, as a reference
 * suffices.
 */
#pragma once

class ClassList;

void AddSavingClasses(ClassList& classes);
