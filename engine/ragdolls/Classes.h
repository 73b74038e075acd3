#pragma once

class ClassList;

/// What joins bones and physics.
void AddRagdollClasses(ClassList& classes);
