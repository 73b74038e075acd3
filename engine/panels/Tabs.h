#pragma once

#include <string>
#include <vector>

#include "engine/panels/Button.h"

/// Shows one page of several; the button of each is lit while it is open.
class Tabs : public PanelPart {
public:
    static void Describe(ClassOf<Tabs>& it);

    struct Page {
        static void Describe(ClassOf<Page>& it);

        Ref<Button> tab;
        Ref<SceneObject> page;
    };

    /// Another page was opened, by the player or by code.
    Event<int> Changed;

    void Open(int page);
    /// By the name of the page's object; logs when there is none.
    void Open(const std::string& page);
    /// The page on which that object stands, however deep.
    void OpenPageWith(Ref<SceneObject> part);
    int Index() const { return index; }

private:
    void OnCreated() override;
    void Show() const;

    std::vector<Page> pages;
    int index = 0;
};
