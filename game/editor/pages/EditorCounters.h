#pragma once

#include "engine/objects/Component.h"

class Bar;
class Text;

/// How much of what a map may hold is used up: its things and their triangles.
class EditorCounters : public Component {
public:
    static void Describe(ClassOf<EditorCounters>& it);

    // ---- Set by the template
    Ref<Text> things, triangles;
    Ref<Bar> thingsBar, trianglesBar;

private:
    void OnEnabled() override { Refresh(); }
    void OnFrame() override;

    void Refresh();

    double nextRefresh = 0;
    /// Of the `MapDraft`.
    int changesShown = 0;
};
