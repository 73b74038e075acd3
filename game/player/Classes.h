/*
 * Declares how the player's classes get into a class list.
 */
#pragma once

class ClassList;

void AddPlayerClasses(ClassList& classes);
