#pragma once

class ClassList;

/// Guns and their shots.
void AddGunClasses(ClassList& classes);
