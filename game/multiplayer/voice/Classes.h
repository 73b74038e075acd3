/*
 * Declares the function that adds the voice components to a class list.
 */
#pragma once

class ClassList;

void AddVoiceControlClasses(ClassList& classes);
