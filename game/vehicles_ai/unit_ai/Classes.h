/*
 * Forward-declares ClassList, so that whoever includes this needs no engine header.
 */
#pragma once

class ClassList;

void AddUnitAiClasses(ClassList& classes);
