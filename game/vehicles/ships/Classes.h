/*
 * Declares the one call that registers all the ship components.
 */
#pragma once

class ClassList;

void AddShipClasses(ClassList& classes);
