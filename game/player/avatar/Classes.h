#pragma once

class ClassList;

/// How players and bots look.
void AddBodyClasses(ClassList& classes);
