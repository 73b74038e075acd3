/*
 * Declares the one call that enters the tank components.
 */
#pragma once

class ClassList;

void AddTankClasses(ClassList& classes);
