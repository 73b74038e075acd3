#pragma once

class ClassList;

/// Gusts and storms.
void AddWeatherClasses(ClassList& classes);
