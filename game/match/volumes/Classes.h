#pragma once

class ClassList;

/// Places of a level that do something to the player.
void AddVolumeClasses(ClassList& classes);
