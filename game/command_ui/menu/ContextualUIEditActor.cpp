#include "game/command_ui/menu/ContextualUIEditActor.h"

#include "engine/classes/ClassOf.h"

void ContextualUIEditActor::Describe(ClassOf<ContextualUIEditActor>&) {
    // TODO
}

void ContextualUIEditActor::SetActorInfo(Ref<ZelvorActor>) {
    // TODO
}

void ContextualUIEditActor::SetMultiSelectInfo() {
    // TODO
}

void ContextualUIEditActor::Choose(Mode) {
    // TODO
}

void ContextualUIEditActor::ShowOrder(std::optional<Mode>) {
    // TODO
}

ContextualUIEditActor::Mode ContextualUIEditActor::PreferredOrder() {
    return {};  // TODO
}

void ContextualUIEditActor::OnSelectedDestination() {
    // TODO
}

void ContextualUIEditActor::Repair() {
    // TODO
}

void ContextualUIEditActor::Recycle() {
    // TODO
}

void ContextualUIEditActor::FollowMe() {
    // TODO
}

void ContextualUIEditActor::UseSpecialAbility() {
    // TODO
}

void ContextualUIEditActor::StopBarrage() {
    // TODO
}

void ContextualUIEditActor::SetAttackGroup(int) {
    // TODO
}

void ContextualUIEditActor::Back() {
    // TODO
}

void ContextualUIEditActor::CloseSelection() {
    // TODO
}

void ContextualUIEditActor::OnFrame() {
    // TODO
}

void ContextualUIEditActor::Fill() {
    // TODO
}

void ContextualUIEditActor::ShowActions() {
    // TODO
}

void ContextualUIEditActor::Prepare(Mode) {
    // TODO
}

void ContextualUIEditActor::HelpPlayer(ZelvorActor&) {
    // TODO
}
