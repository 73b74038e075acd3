/*
 * Declares the function that adds the hive's classes to a list.
 */
#pragma once

class ClassList;

void AddHiveClasses(ClassList& classes);
