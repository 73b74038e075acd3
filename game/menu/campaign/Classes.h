/*
 * Offers one call that registers the campaign menu's component classes.
 */
#pragma once

class ClassList;

void AddCampaignMenuClasses(ClassList& classes);
