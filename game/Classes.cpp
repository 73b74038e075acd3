/*
 * Builds the list of classes that a game is given, by handing one list to a function of each
 * engine and game module in turn. Each function adds to what the earlier ones have left there.
 * TrialGame in Main.cpp puts the result into the settings before it constructs its Game, so the
 * list has to be complete when this returns.
 */
#include "game/Classes.h"

#include "engine/animation/Classes.h"
#include "engine/effects/Classes.h"
#include "engine/input/Classes.h"
#include "engine/network/Classes.h"
#include "engine/panels/Classes.h"
#include "engine/paths/Classes.h"
#include "engine/physics/Classes.h"
#include "engine/pointing/Classes.h"
#include "engine/ragdolls/Classes.h"
#include "engine/scenery/Classes.h"
#include "engine/sound/Classes.h"
#include "engine/video/Classes.h"
#include "engine/voice/Classes.h"
#include "game/actors/Classes.h"
#include "game/bots/Classes.h"
#include "game/command_ui/Classes.h"
#include "game/editor/Classes.h"
#include "game/effects/Classes.h"
#include "game/foundation/Classes.h"
#include "game/foundation/platform/Classes.h"
#include "game/galaxy/Classes.h"
#include "game/gallery/Classes.h"
#include "game/interaction/Classes.h"
#include "game/match/Classes.h"
#include "game/menu/Classes.h"
#include "game/multiplayer/Classes.h"
#include "game/online/Classes.h"
#include "game/player/Classes.h"
#include "game/spares/Classes.h"
#include "game/tutorials/Classes.h"
#include "game/units/Classes.h"
#include "game/vehicles/Classes.h"
#include "game/weapons/Classes.h"
#include "game/world/Classes.h"

// Starts from an empty list at each call and keeps nothing between calls, so two games never share
// one. A module takes part only through its line below: including its header adds nothing.
ClassList AllClasses() {
    ClassList classes;
    // The engine's modules come first, down to the voice.
    AddAnimationClasses(classes);
    AddEffectClasses(classes);
    AddInputClasses(classes);
    AddNetworkClasses(classes);
    AddPanelClasses(classes);
    AddPathClasses(classes);
    AddPhysicsClasses(classes);
    AddPointingClasses(classes);
    AddRagdollClasses(classes);
    AddScenery(classes);
    AddSoundClasses(classes);
    AddVideoClasses(classes);
    AddVoiceClasses(classes);
    // From here on come the modules of the game itself, which find the engine's classes already in
    // the list.
    AddFoundationClasses(classes);
    AddGalaxyClasses(classes);
    AddCinematicClasses(classes);
    AddGalleryClasses(classes);
    AddBotClasses(classes);
    AddUnitClasses(classes);
    AddVehicleClasses(classes);
    AddCommandUiClasses(classes);
    AddActorClasses(classes);
    AddWorldClasses(classes);
    AddEditorClasses(classes);
    AddInteractionClasses(classes);
    AddWeaponClasses(classes);
    AddMatchClasses(classes);
    AddTutorialClasses(classes);
    AddMultiplayerClasses(classes);
    AddMenuClasses(classes);
    AddOnlineClasses(classes);
    AddPlatformClasses(classes);
    AddPlayerClasses(classes);
    AddSpares(classes);
    return classes;
}
