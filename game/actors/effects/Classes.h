#pragma once

class ClassList;

/// What acts on actors from outside.
void AddActorEffectClasses(ClassList& classes);
