#pragma once

class ClassList;

/// What has a side, an owner and health in a match.
void AddActorClasses(ClassList& classes);
