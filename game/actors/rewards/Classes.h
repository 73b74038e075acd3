#pragma once

class ClassList;

/// What players shoot open, and the ships that bring it.
void AddRewardClasses(ClassList& classes);
