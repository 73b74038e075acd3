#include "game/command_ui/strategy/RTSViewController.h"

#include "engine/classes/ClassOf.h"

void RTSViewController::Describe(ClassOf<RTSViewController>&) {
    // TODO
}

void RTSViewController::OnEnabled() {
    // TODO
}

void RTSViewController::OnFrame() {
    // TODO
}

void RTSViewController::OnDisabled() {
    // TODO
}

void RTSViewController::Click(bool) {
    // TODO
}

void RTSViewController::UpdateSelectionBox(Vector2) {
    // TODO
}

void RTSViewController::ReleaseSelectionBox() {
    // TODO
}
