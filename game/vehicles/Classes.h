/*
 * Lets a caller register the vehicle components without including their headers.
 */
#pragma once

class ClassList;

void AddVehicleClasses(ClassList& classes);
