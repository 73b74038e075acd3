/*
 * Declares the function that registers the session classes with a ClassList.
 */
#pragma once

class ClassList;

void AddSessionClasses(ClassList& classes);
