#pragma once

#include "engine/objects/SceneObject.h"

class Switch;
class Text;

/// On the editor's map page: who may play and copy the map, and whether the web service has it.
class SharingUI : public Component {
public:
    static void Describe(ClassOf<SharingUI>& it);

    // ---- Set by the template
    Ref<Switch> published, allowOthersEdit;
    Ref<Text> place;

private:
    void OnCreated() override;
    void OnFirstFrame() override;
    void OnEnabled() override { Show(); }
    void OnFrame() override;

    void Show();
    void AskForAll();
    void AskForCopies();

    bool hadChanges = false;
};
