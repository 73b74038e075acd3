#pragma once

class ClassList;

/// How a newcomer comes aboard, and the ways to the training hall.
void AddArrivalClasses(ClassList& classes);
