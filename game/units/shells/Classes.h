/*
 * Declares the function that registers the shell components.
 */
#pragma once

class ClassList;

void AddShellClasses(ClassList& classes);
