/*
 * Lets a caller register the driving classes without including their headers.
 */
#pragma once

class ClassList;

void AddDrivingClasses(ClassList& classes);
