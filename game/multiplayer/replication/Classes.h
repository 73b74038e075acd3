/*
 * Declares the function that registers this folder's component classes.
 */
#pragma once

class ClassList;

void AddReplicationClasses(ClassList& classes);
