#pragma once

class ClassList;

/// Vehicles, and whatever plays by itself.
void AddVehicleAndAiClasses(ClassList& classes);
