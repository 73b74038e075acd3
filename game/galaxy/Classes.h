#pragma once

class ClassList;

/// The campaign that all players fight together.
void AddGalaxyClasses(ClassList& classes);
