/*
 * Looks through the guarded actors once a second and creates a copy of the template below each
 * living one that has no sign yet. Each copy then writes its actor's name and health anew in every
 * late frame.
 */
#include "game/command_ui/hud/GuardedSign.h"

#include "engine/objects/Create.h"
#include "engine/panels/Bar.h"
#include "engine/panels/Text.h"
#include "game/actors/ZelvorActor.h"
#include "game/actors/visuals/FloatingSign.h"
#include "game/command_ui/hud/Guarded.h"
#include "game/command_ui/hud/MatchNews.h"
#include "game/command_ui/hud/TargetUI.h"

void GuardedSign::Describe(ClassOf<GuardedSign>& it) {
    it.Field("name", &GuardedSign::name);
    it.Field("health", &GuardedSign::health);
}

void GuardedSign::OnLateFrame() {
    // Works only below an actor, which is where HangUp creates it.
    const ZelvorActor& actor = *ZelvorActor::Of(object);
    name->SetText(NameOfGuarded(actor));
    ShowHealthOn(*health, actor);
}

void GuardedSigns::Describe(ClassOf<GuardedSigns>& it) {
    it.Field("sign", &GuardedSigns::sign);
}

void GuardedSigns::OnFirstFrame() {
    constexpr float SecondsBetweenLooks = 1;
    Repeat(SecondsBetweenLooks, SecondsBetweenLooks, &GuardedSigns::HangUp);
}

void GuardedSigns::HangUp() {
    // The search takes in inactive objects, so a sign that is merely hidden still keeps a second
    // one from being hung.
    for (const Ref<ZelvorActor>& actor : GuardedActors())
        if (!actor->IsDead && !actor->object.GetBelow<FloatingSign>(Inactive::Include) &&
            !actor->object.GetBelow<TargetUI>(Inactive::Include))
            Create(*sign, {.parent = actor->object});
}
