/*
 * Registers benchmarks before main starts, each of which stages a scene, films it and reports how
 * much of it flashes. Most scenes are an Act: Register makes a day film and a night film of it,
 * which play the steps before, set the stage, and only then start the Film that shoots the steps
 * during. The gunner, the briefing and the end of the war play elsewhere than on the range, in a
 * Story of their own. Several scenes come in pairs, with and without their light, to tell what the
 * light itself adds.
 */
#include <benchmark/benchmark.h>

#include "bench/window/Film.h"
#include "engine/content/Templates.h"
#include "engine/effects/Flash.h"
#include "engine/effects/Particles.h"
#include "engine/effects/WorldLine.h"
#include "engine/objects/Create.h"
#include "engine/scenery/Drawn.h"
#include "engine/scenery/Lamp.h"
#include "engine/scenery/Sun.h"
#include "engine/scenery/Surroundings.h"
#include "game/actors/LivingActors.h"
#include "game/actors/turrets/TurretEffectsController.h"
#include "game/actors/turrets/VRTurretController.h"
#include "game/actors/visuals/BriefEffect.h"
#include "game/match/modes/TestModes.h"
#include "game/menu/campaign/AssistantController.h"
#include "game/units/testing/Riding.h"
#include "game/weapons/TestRange.h"
#include "game/weapons/units/UnitsWeaponController.h"

// What flashes before a player's eyes can make them ill. These are films of all that lights up, with the
// game's own clock. Each tells how much of what the eye sees at once flashes more than three times a second,
// in percent: of a third of the screen's sides, and of ten degrees in a headset. It must stay below 25. For a
// headset they also tell how often within a second ten degrees flash as a whole, which must be no more than
// three times. With KELTARS_FILMS=FOLDER the pictures are kept there.

namespace {

/// Metres to the right, up and ahead of the player.
Vector3 From(Vector3 way) {
    const Transform& rig = ZelvorPlayerController::instance->transform;
    // The heading is flattened, so a rig that leans doesn't lift or sink the place. From({}) is
    // the rig itself, and From({0, 0, 1}) - From({}) the way it faces.
    return rig.Position() + Quaternion::Look(rig.Forward().Flat()) * way;
}

/// As on a moonless night, where each light shows most.
void MakeNight() {
    // These are factors on what the scene has, so a second call would darken it further.
    for (const Ref<Sun>& sun : FindAll<Sun>())
        sun->strength *= 0.02f;
    for (const Ref<Surroundings>& air : FindAll<Surroundings>()) {
        air->skyLight *= 0.1f;
        air->ambientLight *= 0.2f;
    }
}

// The steps before are played but not filmed; those during are filmed, and the film lasts as long
// as they do. Stage runs once between the two, so it may rely on what the first steps did, such as
// a weapon being in the hand.
struct Act {
    std::string name;
    Story::Gear gear;
    std::string gun;
    std::string before, during;
    std::function<void()> stage = [] {};
    /// With each picture.
    std::function<void()> goesOn = [] {};
};

/// On the range, by day and by night.
void Register(const Act& act) {
    // The act is copied into each of the two films, as they run long after this call. Counters
    // kept within goesOn therefore start afresh by night.
    for (const bool isNight : {false, true})
        RegisterFilm(act.name + (isNight ? "/night" : "/day"),
                     [=](benchmark::State& state, const std::string& name) {
                         Range range(act.gear, act.gun);
                         if (!range.Plays(act.before))
                             throw std::runtime_error(range.player.scripted->Failure());
                         range.player.game.Do([&] {
                             if (isNight)
                                 MakeNight();
                             act.stage();
                         });
                         // Made only now, so that neither the first steps nor the staging are in
                         // the pictures.
                         Film film(range.player, name);
                         film.Shoot(act.during, act.goesOn);
                         film.Report(state);
                     });
}

// ---- In the hand

constexpr Story::Gear Mouse = Story::Gear::Mouse, Headset = Story::Gear::Headset;
const std::string HandsDown = "hand right 0.3,-0.7,0.1 \n hand left -0.3,-0.7,0.1 \n wait 0.3";

// Each round ends in a line break, so the result can be followed by further steps.
std::string Times(int count, const std::string& steps) {
    std::string all;
    for (int i = 0; i < count; ++i)
        all += steps + "\n";
    return all;
}

// Eight passes before the eyes at 0.12 seconds each, which is close to the one second that flashes
// are counted over.
const std::string Swings =
    Times(4, "hand right -0.3,-0.15,0.4 -30,-40,50 0.12 \n hand right 0.3,-0.15,0.4 -30,40,-50 0.12");

/// Steps that draw the weapon, and hold it there.
std::string TakenTo(const std::string& place) {
    // The grip isn't released here, so the weapon is still in the hand when the stage is set and
    // the filmed steps begin.
    return HandsDown + "\n reach \"Right bottom\" right \n hold RightGrip \n wait 0.1 \n hand right " +
           place + " 0,0,0 \n wait 0.3";
}

// The id serves both as the gun given to the range and as the first part of the film's name.
struct Weapon {
    const char* id;
    /// How its trigger is pulled; KEY is that of the gear.
    std::string use;
};

void RegisterWeapons() {
    // A use lasts a little over a second, so that a whole window of the count is filled: 1.15
    // seconds for a burst, and 6 * (0.1 + 0.1) = 1.2 for the shots.
    const std::string burst = "hold KEY \n wait 1.15 \n release KEY",
                      shots = Times(6, "tap KEY 0.1 \n wait 0.1");
    for (const auto& [id, use] :
         {Weapon{"AK2", shots},
          {"AK5", burst},
          {"AK6", burst},
          {"AK4", burst},
          {"KL228", shots},
          {"AK8", shots},
          {"AK9", shots},
          {"Flamethrower", burst},
          {"Gravity", burst},
          {"PlasmaBow", Times(3, "hold KEY \n wait 0.35 \n release KEY \n wait 0.05")},
          {"EnergyBlade", shots},
          {"Axe", shots}}) {
        const auto with = [&use](const std::string& key) {
            std::string steps = use;
            // The search starts over after each replacement, so it ends only because no key's name
            // contains KEY itself.
            for (std::size_t at; (at = steps.find("KEY")) != std::string::npos;)
                steps.replace(at, 3, key);
            return steps;
        };
        // Stage and goesOn are left out here and keep their defaults, which do nothing.
        Register({std::string(id) + "/screen", Mouse, id, "wait 0.3", with("MouseLeft")});
        // The id is a bare pointer, so one side must be a string for the texts to be compared. In
        // a headset the bow is drawn with the other hand, which the films further down do.
        if (id == std::string("PlasmaBow"))
            continue;
        // To the eye one lifts it with both hands.
        Register({std::string(id) + "/eye", Headset, id,
                  TakenTo("0,-0.1,0.3") + "\n hand left 0,-0.1,0.58 0,0,0 \n hold LeftGrip \n wait 0.3",
                  with("RightTrigger")});
        // The same trigger steps as at the eye, but with the weapon low and to the side and
        // without the left hand.
        Register({std::string(id) + "/hip", Headset, id, TakenTo("0.2,-0.4,0.3"), with("RightTrigger")});
    }
    // Whatever hands move passes before the eyes; a weapon's own light must add nothing to that.
    const std::string string = "0.02,-0.025,0.29", cheek = "0.1,-0.15,0";
    // Grips at the string, pulls to the cheek, lets go and returns: 0.05 + 0.2 + 0.05 + 0.1 = 0.4
    // seconds a draw, 1.2 for the three.
    const std::string draws =
        Times(3, "hold LeftGrip \n wait 0.05 \n hand left " + cheek +
                     " 0,0,0 0.2 \n release LeftGrip \n wait 0.05 \n hand left " + string + " 0,0,0 0.1");
    // The measure for the two films of the bow: the same draws, but no step takes a weapon.
    Register({"Bare hands/drawing", Headset, "AK5",
              HandsDown + "\n hand right 0,-0.1,0.45 \n hand left " + string, draws});
    const Act bow{"PlasmaBow/drawing", Headset, "PlasmaBow",
                  TakenTo("0,-0.1,0.45") + "\n hand left " + string, draws};
    Register(bow);
    // Only the name and the stage differ from the lit bow, so a difference between the two results
    // comes from the parts switched off.
    Act unlit = bow;
    unlit.name = "PlasmaBow without light/drawing";
    unlit.stage = [] {
        // The bow must be in the hand by now, which the steps before see to, and both parts must
        // exist below it, as neither is checked.
        for (const char* part : {"Light string", "String/Arrow"})
            ZelvorPlayerController::instance->RightHand->heldItem->object.FindChild(part)->SetActive(false);
    };
    Register(unlit);
    // The round without an id is the one with bare hands: it leaves out the steps that reach for a
    // weapon, and its range gets an AK5 that stays untouched. The swings are the same in all
    // three.
    for (const char* id : {"", "EnergyBlade", "Axe"})
        Register({std::string(*id ? id : "Bare hand") + "/swings", Headset, *id ? id : "AK5",
                  HandsDown + (*id ? "\n reach \"Right bottom\" right \n hold RightGrip \n wait 0.1" : "") +
                      "\n hand right 0.3,-0.15,0.4 -30,40,-50 \n wait 0.5",
                  Swings});
}

// ---- Beside the player

struct Effect {
    const char* name;
    // The template's name, looked up anew each time the effect is shown.
    const char* effect;
    // May be a fraction, and may exceed the number of pictures a second.
    float aSecond;
    /// It appears at one after the other.
    std::vector<Vector3> places;
};

void Register(const Effect& effect) {
    // Due and next live on from picture to picture, which is why the lambda is mutable. Due
    // gathers the fraction of an effect that each picture adds: at 4.8 a second that is 0.16, so
    // the first effect comes with the seventh picture, at 1.12, and 0.12 is carried over.
    const auto show = [=, due = 0.0f, next = std::size_t(0)]() mutable {
        constexpr float Seconds = 4;
        // A loop, since a rate above 30 makes more than one due at a picture. The places must not
        // be empty, as their number divides next.
        for (due += effect.aSecond / Film::PicturesASecond; due >= 1; --due)
            ShowBriefly(*Template(effect.effect), From(effect.places[next++ % effect.places.size()]),
                        Quaternion::Look(From({0, 0, 1}) - From({})), Seconds);
    };
    Register({effect.name, Headset, "AK5", HandsDown, "wait 1.3", [] {}, show});
}

void RegisterEffects() {
    const std::vector<Vector3> around{{2, 0, 5}, {-2, 0, 5}, {0, 0, 7}};
    // The rate is that of all places together, which take turns. Three turrets at 14.4 a second
    // thus flash 4.8 times each, just as the single turret does.
    for (const Effect& effect : std::vector<Effect>{
             {"Turret", "Turret flash", 4.8f, {{1.5f, 1.2f, 5}}},
             {"Three turrets", "Turret flash", 14.4f, {{-2, 1.2f, 5}, {0, 1.2f, 5}, {2, 1.2f, 5}}},
             {"Turret with rapid gun", "Turret small flash", 28, {{1.5f, 1.2f, 5}}},
             {"Three droids", "Droid flash", 15, {{1, 1.3f, 2}, {0, 1.3f, 3}, {-1, 1.3f, 3}}},
             {"T-Repeater", "Repeater flash", 8, {{1, 1.5f, 3}}},
             {"Mech", "Mech flash", 8, {{1, 2, 4}}},
             {"Drone", "Drone flash", 5, {{1, 2, 3}}},
             {"Tanks", "Shell flash", 4, {{1, 2, 5}, {-1, 2, 5}}},
             {"Cannons", "Cannon blast", 4, {{1, 2, 5}, {-1, 2, 5}}},
             {"Explosion", "Explosion", 1, around},
             {"Explosions", "Explosion", 4, around},
             {"Grenades", "Grenade burst", 4, around},
             {"Missiles", "Missile burst", 8, around},
             {"Bombs", "Sac burst", 4, {{3, 0, 8}, {-3, 0, 8}}},
             {"Shells", "Shell explosion", 4, around},
             {"Acid", "Acid explosion", 4, around},
             {"Dying runners", "Green burst", 5, {{1, 0.5f, 2}, {-1, 0.5f, 2}, {0, 0.5f, 3}}},
             {"Stun bolts", "Stun burst", 1.5f, {{0, 1.3f, 3}}},
             {"Plasma arrows", "Plasma hit", 4, {{0, 1.3f, 3}}}})
        Register(effect);
}

/// Before the player, turned to them.
SceneObject& Place(const std::string& what, Vector3 way) {
    // The difference points from ahead back to the player, so it is the opposite of the way the
    // rig faces.
    return *network->Create(what, From(way), Quaternion::Look(From({}) - From({0, 0, 1})), OwnedBy::Room);
}

/// It stands still and bears anything.
void PlaceTarget(const std::string& what, Vector3 way) {
    SceneObject& thing = Place(what, way);
    // The scripts aim at it by this name.
    thing.SetName("Target");
    // Both are raised, so that its health is still full in proportion and no burst in these films
    // wears it down.
    thing.Get<ZelvorActor>()->CurrentHealth = thing.Get<ZelvorActor>()->StartingHealth = 1000000;
    // Not all targets have such a mind of their own, so this one is asked for first.
    if (const Ref<TalvecAISystem> alien = thing.Get<TalvecAISystem>())
        alien->isPosessed = true;
}

void RegisterScenes() {
    // Gives a stage to run later. It keeps only the pointer, which holds because the names are
    // literals.
    const auto target = [](const char* what) { return [=] { PlaceTarget(what, {0, 0, 2.5f}); }; };
    for (const auto& [name, what] :
         {std::pair("Alien in one's face", "BugModel2AI"), {"Metal in one's face", "MineralExtractor"}}) {
        // Aimed once and then held, so the fire stays on a target that fills much of the view at
        // 2.5 metres.
        Register({std::string(name) + "/screen", Mouse, "AK5", "wait 0.3",
                  "aim Target \n hold MouseLeft \n wait 1.15 \n release MouseLeft", target(what)});
        Register({std::string(name) + "/headset", Headset, "AK5", TakenTo("0.1,-0.4,0.3"),
                  "aim Target right \n hold RightTrigger \n wait 1.15 \n release RightTrigger",
                  target(what)});
    }
    Register({"Shield", Headset, "AK5", HandsDown, "wait 1.3",
              [] {
                  network
                      ->Create("WallPermanentShield", From({0, 0, 1.5f}),
                               Quaternion::Look(From({0, 0, 1}) - From({})))
                      ->SetName("Shield");
              },
              [pictures = 0]() mutable {
                  // At 30 pictures a second each sixth makes five hits a second. The event is
                  // raised directly, so no shot or shooter adds light of its own.
                  if (++pictures % 6 == 0)
                      FindByName("Shield")->Get<ZelvorActor>()->DamageEvent.Raise();
              }});
    Register({"Wounds and death", Headset, "AK5", HandsDown, "wait 3",
              [] {
                  // It stands behind the player, out of the picture, and only serves as the one
                  // who deals the damage.
                  network->Create("BugModel2AI", From({0, 0, -3}), {})->SetName("Biter");
                  FindByName("Biter")->Get<TalvecAISystem>()->isPosessed = true;
              },
              [pictures = 0]() mutable {
                  // Six light hits come with pictures 6 to 36; the next, with picture 42 after 1.4
                  // seconds, takes 1000. The rest of the three seconds shows what follows.
                  if (++pictures % 6 == 0)
                      ZelvorCharacter::Local()->TakeDamage(pictures < 40 ? 1 : 1000, DamageType::Melee, 0,
                                                           FindByName("Biter"), FindByName("Biter"));
              }});
    // The rockets' place is farther off and higher than the engine's, 25 metres ahead instead of
    // 5.
    for (const auto& [jet, place] : {std::pair("Engine jet", Vector3{0, 2, 5}), {"Rocket jets", {0, 4, 25}}})
        Register({jet, Headset, "AK5", HandsDown, "wait 1.3",
                  [=] { Create(*Template(jet), {.position = From(place)}); }});
}

// ---- In battle

/// Nobody sees it any more, or its light.
void Darken(SceneObject& effect) {
    // Inactive parts are included throughout, as they could otherwise be switched on later in the
    // film and shine after all.
    for (const Ref<Particles>& fire : effect.GetAllBelow<Particles>(Inactive::Include))
        fire->SetEnabled(false);
    for (const Ref<WorldLine>& shot : effect.GetAllBelow<WorldLine>(Inactive::Include))
        shot->SetEnabled(false);
    for (const Ref<Lamp>& light : effect.GetAllBelow<Lamp>(Inactive::Include))
        light->strength = 0;
    for (const Ref<Flash>& light : effect.GetAllBelow<Flash>(Inactive::Include))
        light->strength = 0;
}

/// Nobody else is on the range, and the player bears anything.
void BeginBattle() {
    AppSettings::instance->gameState = GameState::GameInProgress;
    // Goes through a copy, so the loop holds even if switching an actor off changes the list.
    for (const Ref<ZelvorActor>& actor : std::vector(livingActors->All()))
        if (actor != ZelvorCharacter::Local())
            actor->object.SetActive(false);
    ZelvorCharacter::Local()->isIndestructible = true;
}

/// The wings that beat before the sky count, too; the fire must add nothing to them.
void RegisterDrakes() {
    // Fire or none, on a screen or in a headset, by day or by night: eight films. Those without
    // fire show what the wings alone amount to.
    for (const bool burns : {true, false})
        for (const auto& [place, gear] : {std::pair("/screen", Mouse), {"/headset", Headset}})
            Register({(burns ? "Drake" : "Drake without fire") + std::string(place), gear, "AK5",
                      (gear == Headset ? HandsDown : "wait 0.3") + "\n look ~0,8,11", "wait 7", [=] {
                          // This has to come before the drake is placed, or it would be switched
                          // off along with the other actors.
                          BeginBattle();
                          const SceneObject& drake = Place("Drackmahre", {0, 0, 12});
                          drake.FindChild("Root/Body/Breath")->Get<Particles>()->SetEnabled(burns);
                      }});
}

// What Show sets up. The defaults give a plain turret on the ground as it is. Designated
// initializers must name the fields in this order.
struct Turrets {
    std::vector<Vector3> places;
    bool areRapid = false;
    /// How many such upgrades each has.
    int fireRate = 0;
    bool areOnSnow = false;
};

/// They shoot at an alien behind the player.
void Show(const Turrets& turrets) {
    // Clears the range first, since it would also switch off a target or turret that already stood
    // there.
    BeginBattle();
    // The turrets stand ahead and this behind, so the fire comes towards the player's eyes.
    PlaceTarget("BugModel2AI", {0.8f, 0, -8});
    for (const Vector3 place : turrets.places) {
        VRTurretController& turret = *Place("Turret", place).Get<VRTurretController>();
        turret.teamId = ZelvorCharacter::Local()->teamId;
        // Divided once by 1.4 for each upgrade: three divide it by 2.744, which leaves about 0.36
        // of the value. It is set before the turret is activated.
        turret.fireFrequency /= std::pow(1.4f, float(turrets.fireRate));
        if (turrets.areRapid)
            turret.turretController->effectType = TurretEffectsController::EffectType::Vulcan;
        turret.ActivateStructure();
    }
    // Swaps the material of whatever is drawn with sand, so the same flashes fall on a brighter
    // ground.
    if (turrets.areOnSnow)
        for (const Ref<Drawn>& thing : FindAll<Drawn>())
            if (thing->material.name == "sand")
                thing->material = {"snow-ground"};
}

void RegisterTurrets() {
    const std::vector<Vector3> three{{-3, 0, 9}, {0.5f, 0, 9}, {3, 0, 9}};
    // The names tell which pairs to compare: the turrets on snow differ from the upgraded ones
    // only in fireRate, and the last film brings a single upgraded turret closer, to 4 metres.
    for (const auto& [name, turrets] : std::vector<std::pair<std::string, Turrets>>{
             {"Rapid turrets", {.places = three, .areRapid = true}},
             {"Turrets on snow", {.places = three, .areOnSnow = true}},
             {"Upgraded turrets on snow", {.places = three, .fireRate = 3, .areOnSnow = true}},
             {"Upgraded turret on snow", {.places = {{0.9f, 0, 4}}, .fireRate = 3, .areOnSnow = true}}})
        Register({name, Headset, "AK5", HandsDown, "wait 4", [turrets] { Show(turrets); }});
}

void ShowDroidsWithFlamethrowers() {
    // As in Show, the range must be cleared before anything is placed.
    BeginBattle();
    PlaceTarget("ArthromahreBoss", {0, 0, 11});
    for (const float side : {-2.0f, 0.0f, 2.0f}) {
        SceneObject& droid = Place("CombatDroid", {side, 0, 4});
        // On the player's side, so that they turn their flames on the boss beyond them.
        droid.Get<ZelvorActor>()->teamId = ZelvorCharacter::Local()->teamId;
        droid.Get<UnitsWeaponController>()->MountWeapon(UnitsWeaponController::WeaponType::Flamer);
    }
}

void RegisterBattle() {
    RegisterDrakes();
    RegisterTurrets();
    Register({"Droids with flamethrowers", Headset, "AK5", HandsDown, "wait 6", ShowDroidsWithFlamethrowers});
    // Both appear at one spot. The turret isn't activated, so what is filmed is how it comes into
    // being and not its fire.
    Register({"Built", Headset, "AK5", HandsDown, "wait 2", [] {
                  for (const char* thing : {"Turret", "MaterializeSFX"})
                      Place(thing, {0, 0, 5});
              }});
    Register({"Own pulse/screen", Mouse, "AK5", "wait 0.3", "tap Q \n wait 2"});
    // In a headset a turn of the left hand before the face takes the place of the key.
    Register({"Own pulse/headset", Headset, "AK5", HandsDown,
              "hand left -0.05,-0.05,0.4 -90,0,-90 0.15 \n wait 2"});
    // Aimed at the ground six metres ahead, so that the flames spread where the player looks.
    Register({"Flamethrower/ground", Headset, "Flamethrower",
              TakenTo("0.2,-0.4,0.3") + "\n look ~0,0,5 \n aim ~0,0,6 right",
              "hold RightTrigger \n wait 3 \n release RightTrigger"});
    for (const bool shines : {true, false})
        Register({shines ? "EnergyBlade/metal" : "EnergyBlade without light/metal", Headset, "EnergyBlade",
                  TakenTo("0.3,-0.15,0.4") + "\n tap RightTrigger \n wait 0.5", Swings, [=] {
                      // Within reach of the swings, so the blade strikes metal. The blade was
                      // drawn and its trigger tapped in the steps before, so there is a held item
                      // to darken.
                      PlaceTarget("MineralExtractor", {0, 0, 1.6f});
                      if (!shines)
                          Darken(ZelvorPlayerController::instance->RightHand->heldItem->object);
                  }});
}

/// A strut of the cabin shakes before the sky, which counts, too.
void FilmGunner(benchmark::State& state, const std::string& name, bool shines) {
    Story story;
    Story::Player& player = story.Add("Ann", Headset, "gallery/vehicles");
    // Shoot takes each third frame and FlashCount reckons with 30 pictures a second, so the game
    // must run at 90.
    story.peers.SetFrameRate(player.game, 90);
    Riding rider(story, player);
    // The helpers answer with test results, which would go unnoticed here. An exception ends the
    // film instead.
    const auto check = [](const testing::AssertionResult& result) {
        if (!result)
            throw std::runtime_error(result.message());
    };
    check(player.Plays("until health > 0 \n wait 0.7"));
    SceneObject& turret = *player.Ask([] {
        AppSettings::instance->gameState = GameState::GameInProgress;
        return FindByName("Gun turret");
    });
    // The order matters: the handles can be taken only from the seat, and the gun pointed only by
    // its handles.
    check(rider.TeleportsOnto(turret));
    check(rider.TakesHandles(turret));
    // Asked for after the teleport, so the 60 metres are counted from the turret.
    check(rider.PointsGunAt(player.Ask([] { return From({0, 1.5f, 60}); })));
    player.game.Do([&] {
        const TurretEffectsController::Gun& gun = turret.GetBelow<TurretEffectsController>()->rapidFire;
        // The sand and sparks that the shots throw up are darkened too, through their templates,
        // so that only the shaking cabin and the view are left to count.
        if (!shines)
            for (const Ref<SceneObject>& effect :
                 {gun.flash, gun.shot, Template("Pooled sand"), Template("Pooled sparks")})
                Darken(*effect);
    });
    Film film(player, name);
    film.Shoot("hold RightTrigger \n hold LeftTrigger \n wait 3", [] {});
    film.Report(state);
}

/// The hologram beside the map table glows with its voice.
void FilmBriefing(benchmark::State& state, const std::string& name) {
    Story story;
    Story::Player& player = story.Add("Ann", Headset);
    story.peers.SetFrameRate(player.game, 90);
    if (!player.Plays("until count Assistant > 0 \n wait 1 \n walk Assistant 1 \n look Assistant"))
        throw std::runtime_error(player.scripted->Failure());
    // Started just before the film, so that the five seconds show the voice from its beginning.
    player.game.Do([] { FindFirst<AssistantController>()->Explain({"briefings/homecoming"}); });
    Film film(player, name);
    film.Shoot("wait 5", [] {});
    film.Report(state);
}

// ---- How the war ends

struct EndOfWar {
    // The steps before follow a look at the finale, and the sharpness goes to the Film: 6 draws
    // 960 by 540 for the 160 by 90 pixels that are counted.
    const char* name;
    std::string before, during;
    int sharpness;
};

void FilmEndOfWar(benchmark::State& state, const std::string& name, const EndOfWar& end, Story::Gear gear) {
    Story story;
    Story::Player& player = AloneIn(story, "ZephyrCore", GameType::Conquer, {}, gear);
    story.peers.SetFrameRate(player.game, 90);
    if (!player.Plays("press Start \n until state is GameInProgress \n wait 1"))
        throw std::runtime_error(player.scripted->Failure());
    player.game.Do([] {
        // A copy again, as slaying a nest may take it off the list.
        for (const Ref<AlienSpawner>& nest : std::vector(Overmind::instance->spawners))
            Slay(*nest);
    });
    // With the nests gone the finale can be looked at. An end without further steps is filmed from
    // here on.
    if (!player.Plays("look /Finale \n" + end.before))
        throw std::runtime_error(player.scripted->Failure());
    Film film(player, name, end.sharpness);
    film.Shoot(end.during, [] {});
    film.Report(state);
}

/// On a screen the ship turns as it leaves, and the land that passes its door counts as flashes, too.
void RegisterEndOfWar() {
    // The ride home waits for the 12 seconds that the finale films, so it begins about where that
    // one ends. Its higher sharpness keeps fine things in the passing land from flickering.
    for (const EndOfWar& end :
         {EndOfWar{"Finale", "", "wait 12", 2},
          {"Ride home", "wait 12", "until shown \"Total score\" \n wait 1 \n leave \n wait 2", 6}})
        for (const auto& [place, gear] : {std::pair("/screen", Mouse), {"/headset", Headset}})
            RegisterFilm(end.name + std::string(place),
                         [=](benchmark::State& state, const std::string& name) {
                             FilmEndOfWar(state, name, end, gear);
                         });
}

// Initialized when the program starts, which is what registers the films. It must stay below
// HandsDown and Swings, as the globals of a file are initialized from top to bottom and these
// strings are used at once.
const bool areFlashesRegistered = [] {
    RegisterWeapons();
    RegisterEffects();
    RegisterScenes();
    RegisterBattle();
    for (const bool shines : {true, false})
        RegisterFilm(
            shines ? "Gun turret/headset" : "Gun turret without light/headset",
            [=](benchmark::State& state, const std::string& name) { FilmGunner(state, name, shines); });
    RegisterFilm("Briefing", FilmBriefing);
    RegisterEndOfWar();
    return true;
}();

}  // namespace
