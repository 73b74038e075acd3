#pragma once

class ClassList;

/// What fits the player's height to the avatar's.
void AddCalibrationClasses(ClassList& classes);
