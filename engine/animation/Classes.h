#pragma once

class ClassList;

/// What moves bodies: skeletons, animators, and all that bends limbs and turns guns.
void AddAnimationClasses(ClassList& classes);
