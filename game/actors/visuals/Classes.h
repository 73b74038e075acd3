#pragma once

class ClassList;

/// What shows how an actor is doing.
void AddActorVisualClasses(ClassList& classes);
