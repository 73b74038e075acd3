/*
 * Declares the call that enters the prop classes in a list.
 */
#pragma once

class ClassList;

/// Triggers.
void AddPropClasses(ClassList& classes);
