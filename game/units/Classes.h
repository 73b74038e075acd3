#pragma once

class ClassList;

/// Whatever fights by itself.
void AddUnitClasses(ClassList& classes);
