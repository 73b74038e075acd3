/*
 * Declares the function that adds the order components to a class list.
 */
#pragma once

class ClassList;

void AddOrderClasses(ClassList& classes);
