/*
 * Declares the call that adds this folder's components to a ClassList.
 */
#pragma once

class ClassList;

void AddOpponentsClasses(ClassList& classes);
