/*
 * Turns a script's text into routines in two passes. The constructor reads the whole text: a line
 * that holds a step goes to ReadStep, which finds its kind in a table and lets that kind's reader
 * take the arguments, leaving a closure for later. Play then awaits these closures one after
 * another, and the first that throws ends the run with its line named. What outlasts a step, such
 * as gear, patience, marksmanship or a held key, stays with the player and its body, and so
 * affects the lines that follow.
 */
#include "game/scripted/Script.h"

#include <algorithm>
#include <fstream>
#include <stdexcept>

#include "engine/sound/SoundTape.h"
#include "engine/sound/Sounds.h"
#include "engine/text/Strings.h"
#include "game/menu/DefaultSettingsPanel.h"
#include "game/scripted/Facts.h"
#include "game/scripted/Gunplay.h"
#include "game/scripted/Mash.h"
#include "game/scripted/MatchPlay.h"
#include "game/scripted/Novice.h"
#include "game/scripted/ScriptWords.h"
#include "game/scripted/Snapshot.h"

namespace {

using Step = Script::Step;
using Words = ScriptWords&;
using Player = ScriptedPlayer&;

// The deed is taken by value, so that the coroutine's frame owns a copy for as long as the routine
// lives. A deed that throws ends the step before the frame has passed.
Routine DoAndLetPass(std::function<void(Player)> deed, Player player) {
    deed(player);
    co_await NextFrame();
}

/// A step that takes one frame, in which the game learns of it.
Step AtOnce(std::function<void(Player)> deed) {
    // This lambda only calls a coroutine. Were it one itself, its captures would stay in the
    // lambda object, and be gone if that died before the routine was resumed.
    return [deed](Player player) { return DoAndLetPass(deed, player); };
}

/// A step of the player's, with these arguments.
template <class... P>
Step Doing(Routine (ScriptedPlayer::*step)(P...), std::tuple<std::type_identity_t<P>...> arguments) {
    // The types come from the member pointer alone, as type_identity_t keeps the tuple out of
    // deduction; so callers can pass a braced list. Such a list is evaluated from left to right:
    // in {words.Word(), words.MaybeHand()} the thing is taken before the hand. The closure keeps
    // copies and can be called again.
    return [=](Player player) { return std::apply(std::bind_front(step, &player), arguments); };
}

Routine Idle(float seconds) {
    co_await RealSeconds(seconds);
}

// Looks at the hand afterwards, so that a script fails here and not at some later step that needs
// the gun.
Routine DrawAnyGun(Player player) {
    co_await DrawGun(player);
    if (!Senses::HeldGun())
        throw std::runtime_error("No gun has come into the hand.");
}

// Lets go halfway, while the hand is still moving: with 0.4 s the grip opens at 0.2 s, and the
// step ends with the glide at 0.4 s. It doesn't close the grip itself, so an earlier step must
// have done that.
Routine Throw(Player player, Side side, Vector3 goal, float seconds) {
    player.body->Glide(ScriptedBody::HandOn(side), {goal}, seconds);
    co_await RealSeconds(seconds / 2);
    player.body->Push(KeyOn(side, Key::LeftGrip), 0);
    co_await RealSeconds(seconds / 2);
}

// Takes place, turn and seconds in this order. Without a turn the goal is Euler 0,0,0, not the
// turn that the part has now; without seconds it is 0.
Step Gliding(BodyPart part, Words words) {
    const ScriptedBody::Pose goal{words.Triple(), Quaternion::Euler(words.MaybeTriple().value_or(Vector3()))};
    return Doing(&ScriptedPlayer::Glide, {part, goal, words.NumberOr(0)});
}

// Earlier in a frame hands and what they hold are not yet where the player sees them.
Routine TakePicture(std::string file) {
    co_await EndOfFrame();
    WriteSnapshot(file);
}

// Has no end of its own, so it must run beside the script and not be awaited by it. The number
// counts the waits, not the pictures: where there was no view, a number is left out.
Routine FillAlbum(float seconds, std::string folder) {
    const SnapshotStudio studio;
    for (int number = 1;; ++number) {
        co_await Seconds(seconds);
        co_await EndOfFrame();
        // None while a level loads.
        if (Senses::View())
            WriteSnapshot(folder + "/" + std::to_string(number) + ".jpg");
    }
}

/// For who looks at a picture before each step. What can't be done is told, and the next one awaited.
Routine Follow(Player player, std::string file) {
    // Reads the whole file anew every 0.1 s, and `done` remembers how many lines are dealt with.
    // So lines may only be added at the end; a change to an earlier one goes unnoticed. A file
    // that doesn't exist yet just has no lines.
    for (std::size_t done = 0;; co_await RealSeconds(0.1f)) {
        std::ifstream written(file);
        std::vector<std::string> lines;
        // A last line without its line break sets eof and is left for the next reading. Of "look
        // Door\nwal" only "look Door" is taken, as the rest may still be in the writing.
        for (std::string line; std::getline(written, line) && !written.eof();)
            lines.push_back(line);
        for (; done < lines.size(); ++done) {
            if (lines[done] == "stop")
                co_return;
            std::string outcome = "done";
            try {
                co_await Script(lines[done], file).PlayedBy(player);
            } catch (const std::exception& error) {
                outcome = error.what();
            }
            player.print(lines[done] + ": " + outcome);
        }
    }
}

// `words` is shown in error messages and in Forms; what is really accepted is up to `read`, so the
// two must be changed together.
struct StepKind {
    std::string_view name, words;
    Step (*read)(Words);
};

// The readers run while the script is read, and must take all their words then; only the closures
// they return touch the player. A new kind also needs its form in steps.txt, or the test of the
// help fails.
const StepKind stepKinds[] = {
    {"press", "CONTROL [left|right]",
     [](Words words) { return Doing(&ScriptedPlayer::PressControl, {words.Word(), words.MaybeHand()}); }},
    {"look", "THING", [](Words words) { return Doing(&ScriptedPlayer::LookAt, {words.Word()}); }},
    {"aim", "THING [left|right]",
     [](Words words) { return Doing(&ScriptedPlayer::AimAt, {words.Word(), words.MaybeHand()}); }},
    {"click", "THING [KEY]",
     [](Words words) {
         // IsEmpty is asked after the first word has been taken, so it tells whether a key
         // follows.
         return Doing(&ScriptedPlayer::Click,
                      {words.Word(), words.IsEmpty() ? std::nullopt : std::optional(words.KeyName())});
     }},
    {"drag", "THING THING",
     [](Words words) { return Doing(&ScriptedPlayer::Drag, {words.Word(), words.Word()}); }},
    {"walk", "THING [METRES]",
     [](Words words) { return Doing(&ScriptedPlayer::WalkTo, {words.Word(), words.NumberOr(1.5f)}); }},
    {"reach", "THING [left|right]",
     [](Words words) { return Doing(&ScriptedPlayer::ReachFor, {words.Word(), words.MaybeHand()}); }},
    {"touch", "THING [left|right]",
     [](Words words) { return Doing(&ScriptedPlayer::Touch, {words.Word(), words.MaybeHand()}); }},
    {"hand", "left|right X,Y,Z [TURN] [S]",
     [](Words words) { return Gliding(ScriptedBody::HandOn(words.Hand()), words); }},
    {"throw", "left|right X,Y,Z SECONDS",
     [](Words words) -> Step {
         const Side side = words.Hand();
         const Vector3 goal = words.Triple();
         return [=, seconds = words.Number()](Player player) { return Throw(player, side, goal, seconds); };
     }},
    {"head", "X,Y,Z [TURN] [S]", [](Words words) { return Gliding(BodyPart::Head, words); }},
    {"wear", "headset|nothing",
     [](Words words) {
         // Takes removes the word only if it matches, so the second question still sees it. The
         // gear is what Play compares with "mouse:" and "headset:", so this step decides which
         // later lines are done.
         const bool puts = words.Takes("headset");
         if (!puts && !words.Takes("nothing"))
             throw std::invalid_argument("One can only wear a headset, or nothing.");
         return AtOnce([puts](Player player) {
             player.body->gear = puts ? ScriptedPlayer::Gear::Headset : ScriptedPlayer::Gear::Mouse;
         });
     }},
    {"menu", "", [](Words) { return Doing(&ScriptedPlayer::TapForHandMenu, {}); }},
    {"draw", "", [](Words) -> Step { return DrawAnyGun; }},
    {"fight", "until CONDITION",
     [](Words words) -> Step {
         if (!words.Takes("until"))
             throw std::invalid_argument("A fight needs an end.");
         // The condition is parsed here, so a misspelt fact is found before anything is played.
         // Both closures hold copies of it: one tells when to end, the other how things stand.
         return [wanted = FactCondition(words.Rest())](Player player) {
             return Fight(player, [=] { return wanted.Holds(); }, [=] { return wanted.HowItStands() + "."; });
         };
     }},
    {"play", "idler|shooter|newcomer|commander|novice [AIM] [FOLDER]",
     [](Words words) -> Step {
         if (words.Takes("novice"))
             return [aim = words.NumberOr(1), album = words.IsEmpty() ? "" : words.Word()](Player player) {
                 player.marksmanship = aim;
                 return PlayAsNovice(player, album);
             };
         // The last branch asks nothing, so any unknown word arrives at Commander, and the check
         // below sorts it out.
         const Character character = words.Takes("idler")      ? Character::Idler
                                     : words.Takes("shooter")  ? Character::Shooter
                                     : words.Takes("newcomer") ? Character::Newcomer
                                                               : Character::Commander;
         if (character == Character::Commander && !words.Takes("commander"))
             throw std::invalid_argument("There is no such character.");
         return [=, aim = words.NumberOr(1)](Player player) {
             // Stays set after the match, until another play step changes it.
             player.marksmanship = aim;
             return PlayMatch(player, character);
         };
     }},
    {"mash", "SECONDS [SEED]",
     [](Words words) -> Step {
         const float seconds = words.Number();
         // Without a seed it is 1 in every run; a fraction is cut off, so 2.7 becomes 2.
         return [=, seed = int(words.NumberOr(1))](Player player) { return Mash(player, seconds, seed); };
     }},
    {"leave", "", [](Words) -> Step { return LeaveForHangar; }},
    {"tap", "KEY [SECONDS]",
     [](Words words) { return Doing(&ScriptedPlayer::Tap, {words.KeyName(), words.NumberOr(0.1f)}); }},
    {"hold", "KEY [PRESSURE]",
     [](Words words) {
         // Nothing lets go of the key when the step ends; that takes a release, or another push of
         // the same key.
         return AtOnce([key = words.KeyName(), pressure = words.NumberOr(1)](Player player) {
             player.body->Push(key, pressure);
         });
     }},
    {"release", "KEY",
     [](Words words) {
         return AtOnce([key = words.KeyName()](Player player) { player.body->Push(key, 0); });
     }},
    {"stick", "left|right X Y",
     [](Words words) {
         const Side side = words.Hand();
         // Braces fix the order, X before Y. As arguments in parentheses the two calls could run
         // in either order.
         const Vector2 place{words.Number(), words.Number()};
         return AtOnce([=](Player player) { player.body->PushStick(side, place); });
     }},
    {"wheel", "NOTCHES",
     [](Words words) {
         return AtOnce([notches = words.Number()](Player player) { player.body->TurnWheel(notches); });
     }},
    {"type", "TEXT",
     [](Words words) { return AtOnce([text = words.Word()](Player player) { player.body->Type(text); }); }},
    {"wait", "SECONDS",
     [](Words words) -> Step { return [seconds = words.Number()](Player) { return Idle(seconds); }; }},
    {"until", "CONDITION",
     [](Words words) {
         const FactCondition wanted(words.Rest());
         // The second closure words the failure if patience runs out, as in "After 0.5 s, scene is
         // MainMenu".
         return Doing(&ScriptedPlayer::Await,
                      {[=] { return wanted.Holds(); }, [=] { return wanted.HowItStands() + "."; }});
     }},
    {"expect", "CONDITION",
     [](Words words) {
         // Looks once, at the moment the step is played, where "until" would wait.
         return AtOnce([wanted = FactCondition(words.Rest())](Player) {
             if (!wanted.Holds())
                 throw std::runtime_error("But " + wanted.HowItStands() + ".");
         });
     }},
    {"patience", "SECONDS",
     [](Words words) {
         // Belongs to the player, not the script: with "follow" it still holds for the lines that
         // come later.
         return AtOnce([seconds = words.Number()](Player player) { player.patience = seconds; });
     }},
    {"print", "FACT",
     [](Words words) {
         return AtOnce([question = FactQuestion(words.Rest())](Player player) {
             if (player.print)
                 player.print(question.Words() + ": " + question.Answer());
         });
     }},
    {"picture", "FILE",
     [](Words words) -> Step { return [file = words.Word()](Player) { return TakePicture(file); }; }},
    {"album", "SECONDS FOLDER",
     [](Words words) {
         const float seconds = words.Number();
         // The step is over after one frame, while the album goes on filling beside the steps that
         // follow.
         return AtOnce(
             [=, folder = words.Word()](Player player) { player.Start(FillAlbum(seconds, folder)); });
     }},
    {"record", "FILE",
     [](Words words) {
         return AtOnce([file = words.Word()](Player) {
             // Lets go of the old tape first. With the assignment alone, the new one would be made
             // while the old one still existed.
             sounds->tape.reset();
             sounds->tape = std::make_shared<SoundTape>(file, std::vector<std::string>{"Music", "Speech"});
         });
     }},
    {"follow", "FILE",
     [](Words words) -> Step {
         return [file = words.Word()](Player player) { return Follow(player, file); };
     }},
};

// Readers report a slip as std::invalid_argument; only that type gets the usage added here and the
// line added by the constructor.
Step ReadStep(Words words) {
    const std::string name = words.Word();
    const auto kind = std::ranges::find(stepKinds, name, &StepKind::name);
    if (kind == std::end(stepKinds))
        throw std::invalid_argument("There is no step \"" + name + "\". ./play --help lists them.");
    const std::string usage = " Write: " + name + " " + std::string(kind->words);
    Step step;
    try {
        step = kind->read(words);
    } catch (const std::invalid_argument& error) {
        throw std::invalid_argument(error.what() + usage);
    }
    // A reader leaves what it can't use. In "press Join a game" the control is "Join", "a" is no
    // hand, and so it is too much.
    if (!words.IsEmpty())
        throw std::invalid_argument("\"" + words.Word() + "\" is too much; quotes make one word of several." +
                                    usage);
    return step;
}

}  // namespace

// Empty lines and comments are counted but not kept, so numbers agree with the text. In the body
// `name` is the parameter, which has been moved from; Blame, as a member, reads the field.
Script::Script(const std::string& text, std::string name) : name(std::move(name)) {
    int number = 0;
    for (const std::string& written : Split(text, '\n')) {
        Line line{.number = ++number, .text = std::string(Trimmed(written))};
        ScriptWords words(written);
        if (words.IsEmpty())
            continue;
        // The prefixes have a fixed order: "first-start: mouse: tap E" works, but after "mouse:" a
        // "first-start:" would be taken for the name of a step.
        const bool needsFirstStart = words.Takes("first-start:");
        if (words.Takes("mouse:"))
            line.onlyWith = ScriptedPlayer::Gear::Mouse;
        else if (words.Takes("headset:"))
            line.onlyWith = ScriptedPlayer::Gear::Headset;
        try {
            line.step = ReadStep(words);
        } catch (const std::invalid_argument& error) {
            throw std::runtime_error(Blame(line, error.what()));
        }
        line.needsFirstStart = needsFirstStart;
        lines.push_back(std::move(line));
    }
}

// Static, with the script by value: the coroutine owns its copy, so the Script that PlayedBy was
// called on may be gone before the routine ends. The player is a reference and must outlive it.
Routine Script::Play(Script script, ScriptedPlayer& player) {
    // The first scene completes itself in its first frame.
    co_await NextFrame();
    // The answers change it.
    const bool isFirstStart = DefaultSettingsPanel::IsNeeded();
    for (const Line& line : script.lines) {
        if (line.needsFirstStart && !isFirstStart)
            continue;
        // Asked as each line comes up, not once at the start, since a "wear" step may have changed
        // the gear.
        if (line.onlyWith && line.onlyWith != player.body->gear)
            continue;
        try {
            co_await line.step(player);
        } catch (const std::exception& error) {
            throw std::runtime_error(script.Blame(line, error.what()));
        }
    }
}

// A kind without words gets a trailing space, as in "menu ", so comparisons must trim it.
std::vector<std::string> Script::Forms() {
    std::vector<std::string> forms;
    for (const StepKind& kind : stepKinds)
        forms.push_back(std::string(kind.name) + " " + std::string(kind.words));
    return forms;
}

std::string Script::Blame(const Line& line, const std::string& problem) const {
    return name + ", line " + std::to_string(line.number) + " (" + line.text + "): " + problem;
}
