#include "game/menu/NameNeeded.h"

#include "game/online/opponents/Nick.h"

void NameNeeded::OnEnabled() {
    if (HasName())
        object.SetActive(false);
}

void NameNeeded::OnFrame() {
    if (!HasName())
        return;
    object.SetActive(false);
    Chosen.Raise();
}
