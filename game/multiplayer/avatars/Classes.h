/*
 * Declares the avatar registration call; ClassList is only forward-declared, keeping includes
 * light.
 */
#pragma once

class ClassList;

void AddAvatarClasses(ClassList& classes);
