/*
 * Declares the call that registers the mounted-gun classes, with `ClassList` only named.
 */
#pragma once

class ClassList;

void AddMannedGunClasses(ClassList& classes);
