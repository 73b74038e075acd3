#pragma once

#include "engine/panels/DropDown.h"
#include "engine/panels/TextField.h"

/// Lets the player choose a region, or type the address of a server.
class RegionPicker : public Component {
public:
    static void Describe(ClassOf<RegionPicker>& it);

    Ref<DropDown> regions;
    /// Shown for a server of one's own.
    Ref<TextField> address;

private:
    void OnCreated() override;
    void OnEnabled() override;

    void Show();
    void Choose(int index);
    void TakeAddress(const std::string& typed);
};
