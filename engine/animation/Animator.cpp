/*
 * Runs the state machine of an animator and turns it into poses. Once a frame Advance takes each
 * layer forward in pieces, stopping wherever an event, a loop, a transition or the end of a fade
 * is due, and then hands itself to the skeleton. A layer is a list from the oldest state to the
 * newest: the last is the current one, those before it are fading out. Parameters are kept as
 * floats in the order of the machine's own list, so its conditions find them by index. The machine
 * is loaded at first use, and events may call anything, so the code looks after them whether the
 * animator is still there and on.
 */
#include "engine/animation/Animator.h"

#include <algorithm>
#include <set>

#include "engine/animation/Animation.h"
#include "engine/animation/Skeleton.h"
#include "engine/animation/Travel.h"
#include "engine/log/Log.h"

namespace {

/// Events and transitions at one moment. More means that transitions chase each other.
constexpr int MostAtOnce = 100;
/// However little time goes on between them: a clip that plays a million times too fast, say, may not hold up
/// the game.
constexpr int MostInAFrame = 10000;

/// Calls that nobody took, so that each is told only once.
PerGame<std::set<std::string>> unheard;

// Turns what callers set into the float that conditions compare: true is 1, false is 0. Anything
// that doesn't fit a number, or is infinite or not a number, throws.
float NumberIn(const Value& value) {
    if (const bool* set = std::get_if<bool>(&value))
        return *set ? 1 : 0;
    if (Argument<float>::FitOf(value) == Fit::No)
        throw std::invalid_argument(std::string("a parameter of an animator can't be a ") + value.KindName());
    const float number = Argument<float>::From(value);
    if (!std::isfinite(number))
        throw std::invalid_argument("a parameter of an animator must be finite");
    return number;
}

}  // namespace

void Animator::Describe(ClassOf<Animator>& it) {
    it.Field("moves", &Animator::moves);
    it.Field("speed", &Animator::speed);
    it.Field("travels", &Animator::travels);
    // By this name content reaches PlayOnce, not the Play with a share and a blend.
    it.Method("Play", &Animator::PlayOnce);
    it.Method("Trigger", &Animator::Trigger);
    it.Method("ResetTrigger", &Animator::ResetTrigger);
}

void Animator::OnEnabled() {
    animation->animators.push_back(*this);
}

void Animator::OnDisabled() {
    std::erase(animation->animators, Ref<Animator>(*this));
    // The skeleton keeps its last pose, which nobody may have looked at yet.
    if (skeleton && skeleton->waiting)
        skeleton->Update();
}

// May be called any number of times; a machine that is there means it is done. When it throws for
// want of a skeleton, the machine stays null and the next call tries again.
void Animator::Load() {
    if (machine)
        return;
    skeleton = object.GetBelow<Skeleton>(Inactive::Include);
    if (!skeleton)
        throw std::runtime_error("it needs a Skeleton on its object or below");
    machine = MachineOf(moves, skeleton->model);
    for (const Moves::Parameter& parameter : machine->parameters)
        values.push_back(parameter.value);
    wasSet.resize(values.size());
    layers.resize(machine->layers.size());
    // From here on no layer is empty, which every use of back() relies on.
    for (std::size_t i = 0; i < layers.size(); i++)
        Start(layers[i], machine->layers[i].states[0], 0, 0);
}

void Animator::Set(std::string_view parameter, const Value& value) {
    // Only moves have parameters.
    if (moves.IsNone())
        return;
    Load();
    const int number = machine->FindParameter(parameter);
    if (number < 0)
        return;
    const auto place = static_cast<std::size_t>(number);
    // Whole numbers are cut towards zero: 2.9 becomes 2 and -2.9 becomes -2.
    const float wanted = NumberIn(value);
    values[place] =
        machine->parameters[place].kind == Moves::Parameter::Kind::Int ? std::trunc(wanted) : wanted;
    if (wanted != 0)
        wasSet[place] = true;
}

// Tells once that a parameter was set to something other than zero. This is kept apart from the
// values, so it still answers after a transition has used the trigger up.
bool Animator::TakeTriggered(std::string_view parameter) {
    Load();
    const int number = machine->FindParameter(parameter);
    if (number < 0 || !wasSet[static_cast<std::size_t>(number)])
        return false;
    wasSet[static_cast<std::size_t>(number)] = false;
    return true;
}

// Gives the value back in its own kind; booleans and triggers both come as bool, and an unknown
// name gives an empty value.
Value Animator::Get(std::string_view parameter) {
    using Kind = Moves::Parameter::Kind;
    Load();
    const int number = machine->FindParameter(parameter);
    if (number < 0)
        return {};
    const auto place = static_cast<std::size_t>(number);
    const Kind kind = machine->parameters[place].kind;
    if (kind == Kind::Float)
        return values[place];
    if (kind == Kind::Int)
        return static_cast<int>(values[place]);
    return values[place] != 0;
}

const std::vector<Moves::Parameter>& Animator::Parameters() {
    Load();
    return machine->parameters;
}

// The first layer that has a state of this name plays it, and the others go on as they were.
bool Animator::Play(std::string_view name, float share, float blend) {
    Load();
    for (std::size_t i = 0; i < layers.size(); i++)
        for (const StateMachine::State& state : machine->layers[i].states)
            if (state.name == name) {
                Start(layers[i], state, share, blend);
                return true;
            }
    return false;
}

// The newest state, even while it is still fading in. A layer out of range throws, a negative one
// too, since the cast makes it huge.
const std::string& Animator::State(int layer) {
    Load();
    return layers.at(static_cast<std::size_t>(layer)).back().head.state->name;
}

float Animator::SpeedOf(const StateMachine::State& state) const {
    const float by = state.speedBy < 0 ? 1 : values[static_cast<std::size_t>(state.speedBy)];
    return speed * state.speed * by;
}

// The blend is in seconds. At zero or less all that played is dropped and the state shows fully at
// once. Otherwise it starts unseen and gains 1 / blend a second: a blend of 0.25 gives 4, so it is
// full after a quarter of a second.
void Animator::Start(Layer& layer, const StateMachine::State& state, float share, float blend) {
    if (blend <= 0)
        layer.clear();
    const bool fades = !layer.empty();
    layer.push_back({Playhead(state, SpeedOf(state), share), fades ? 0.0f : 1.0f, fades ? 1 / blend : 0.0f});
}

void Animator::Advance(float seconds) {
    Load();
    // Written as a negation so that a time that is not a number is refused too.
    if (!std::isfinite(speed) || !(seconds >= 0))
        throw std::invalid_argument("the speed of an animator must be finite, and time can't go back");
    // An animator that was off from the start may still be advanced; only one that an event
    // switches off on the way stops here, before its next layer and its pose.
    const bool wasOn = IsOn();
    for (std::size_t i = 0; i < layers.size(); i++) {
        Advance(i, seconds);
        if (!Exists() || (wasOn && !IsOn()))
            return;
    }
    if (skeleton)
        skeleton->PoseBy(*this);
}

void Animator::Advance(std::size_t layer, float seconds) {
    const bool wasOn = IsOn();
    for (int atOnce = 0, inAll = 0; atOnce < MostAtOnce && inAll < MostInAFrame; atOnce++, inAll++) {
        // Done anew in each round, since an event or a parameter may have changed the speed.
        for (Playing& playing : layers[layer])
            playing.head.SetSpeed(SpeedOf(*playing.head.state));
        // What is due at this moment goes before time does, and also when no time is left, so an
        // event right at the end of a frame still belongs to it.
        if (DoNext(layer)) {
            if (!Exists() || (wasOn && !IsOn()))
                return;
            continue;
        }
        if (seconds <= 0)
            return;
        const float moved = Move(layer, seconds);
        seconds -= moved;
        // Time has passed, so the count of things at one moment begins again; the count for the
        // frame goes on.
        if (moved > 0)
            atOnce = 0;
    }
    LogError(Path() + ": " + State(static_cast<int>(layer)) +
             " does not get through a frame. Its transitions lead in a circle, or it plays much too fast.");
}

// Does one thing and returns, because a call may start other states and change this very list. The
// caller comes back until nothing is due. Events go first, then transitions, then loops.
bool Animator::DoNext(std::size_t layer) {
    Layer& playing = layers[layer];
    for (Playing& one : playing)
        if (const StateMachine::Event* event = one.head.TakeEvent()) {
            Call(*event);
            return true;
        }
    // A fully shown state hides all before it. With shares of 1, 1 and 0.3 the first goes and the
    // other two stay.
    while (playing.size() > 1 && playing[1].shown >= 1)
        playing.erase(playing.begin());
    if (TakeTransition(layer))
        return true;
    return std::ranges::any_of(playing, [](Playing& one) { return one.head.TakeLoop(); });
}

// The key holds the object's name and not its path, so many copies of one object give a single
// warning in a game.
void Animator::Call(const StateMachine::Event& event) {
    if (object.Send(event.call, event.value) == 0 && unheard->insert(object.Name() + " " + event.call).second)
        LogWarning(Path() + ": no component has the method " + event.call + " that its clip calls");
}

// The first transition that fits wins, so their order in the machine is their rank.
bool Animator::TakeTransition(std::size_t layer) {
    for (const StateMachine::Transition& transition : machine->layers[layer].transitions) {
        if (!CanTake(transition, layer) || !layers[layer].back().head.HasPlayed(transition.after))
            continue;
        // Triggers are used up by the transition that they let through; parameters of other kinds
        // keep their values.
        for (const StateMachine::Condition& condition : transition.when)
            if (const auto used = static_cast<std::size_t>(condition.parameter);
                machine->parameters[used].kind == Moves::Parameter::Kind::Trigger)
                values[used] = 0;
        Start(layers[layer], machine->layers[layer].states[static_cast<std::size_t>(transition.to)], 0,
              transition.seconds);
        return true;
    }
    return false;
}

bool Animator::CanTake(const StateMachine::Transition& transition, std::size_t layer) const {
    // The state lies in the machine's own array, so the distance from its beginning is its number.
    const auto now = layers[layer].back().head.state - machine->layers[layer].states.data();
    // A negative origin means any state but the target itself, which would otherwise start over
    // for as long as the conditions hold. A transition without conditions counts as met.
    return (transition.from < 0 ? transition.to != now : transition.from == now) &&
           std::ranges::all_of(transition.when,
                               [&](const auto& condition) { return condition.IsMet(values); });
}

// The nearest point at which a transition that is otherwise allowed could be taken, or infinity if
// there is none. Move stops there instead of running past it.
float Animator::NextMark(std::size_t layer) const {
    float mark = std::numeric_limits<float>::infinity();
    for (const StateMachine::Transition& transition : machine->layers[layer].transitions)
        if (transition.after < mark && CanTake(transition, layer) &&
            !layers[layer].back().head.HasPlayed(transition.after))
            mark = transition.after;
    return mark;
}

float Animator::Move(std::size_t layer, float seconds) {
    Layer& playing = layers[layer];
    const float next = NextMark(layer);
    // Transitions look at the newest state alone, so the fading ones have no mark to stop at.
    const auto mark = [&](std::size_t i) {
        return i + 1 == playing.size() ? next : std::numeric_limits<float>::infinity();
    };
    // The shortest of what is left of the frame, the way to the next stop of any playhead, and the
    // rest of any fade. A state shown by half with a gain of 4 allows at most 0.125 seconds.
    float step = seconds;
    for (std::size_t i = 0; i < playing.size(); i++) {
        step = std::min(step, playing[i].head.Until(mark(i)));
        if (playing[i].shown < 1)
            step = std::min(step, (1 - playing[i].shown) / playing[i].gain);
    }
    // Goes from the newest to the oldest and keeps what the newer ones leave to be seen: a new
    // state shown by 0.25 leaves 0.75 for the one below it.
    float unseen = 1;
    for (std::size_t i = playing.size(); i-- > 0;) {
        Playing& one = playing[i];
        const float from = one.head.Time();
        one.head.Move(step, mark(i));
        if (layer == 0)
            Travel(one.head, from, unseen * one.shown);
        unseen *= 1 - one.shown;
        // Set to exactly 1 at the end, since a sum of small steps could stay just below it and the
        // older states would not be dropped.
        if (one.shown < 1)
            one.shown = step >= (1 - one.shown) / one.gain ? 1 : one.shown + one.gain * step;
    }
    return step;
}

// Moves the object itself by what the travelling bone covered between the two times, reduced by
// the weight: at 0.5 it goes half the way and makes half the turn. The way is in the object's own
// directions and is turned into the world's.
void Animator::Travel(const Playhead& head, float from, float weight) {
    if (!travels || machine->travellingBone < 0 || !head.state->clip || head.Time() == from)
        return;
    const Clip& clip = *head.state->clip;
    const BonePlace step = StepBetween(TravelledBy(clip, machine->travellingBone, from),
                                       TravelledBy(clip, machine->travellingBone, head.Time()));
    transform.SetPlace(transform.Position() + transform.VectorToWorld(step.position * weight),
                       transform.Rotation() * Slerp(Quaternion::Identity, step.rotation, weight));
}

void Animator::Pose(std::span<BonePlace> pose, std::span<float> shapes) {
    const std::vector<Bone>& bones = skeleton->Model().bones;
    // Below the lowest layer the model rests, also while a clip fades out.
    if (!std::ranges::all_of(layers[0], [](const Playing& one) { return bool(one.head.state->clip); }))
        std::ranges::transform(bones, pose.begin(), &Bone::rest);
    for (std::size_t i = 0; i < layers.size(); i++)
        PoseLayer(i, pose, shapes);
}

// Lays one layer over what the layers below have left in the pose.
void Animator::PoseLayer(std::size_t layer, std::span<BonePlace> pose, std::span<float> shapes) const {
    const Layer& playing = layers[layer];
    const std::vector<char>& mask = machine->layers[layer].mask;
    // A state that is alone is fully shown, so without a mask it can write straight into the pose
    // and needs no copies.
    if (playing.size() == 1 && mask.empty()) {
        Sample(playing[0].head, pose, shapes);
        return;
    }
    // Kept because a state without a clip shows the layers below, not the state it follows.
    const std::vector<BonePlace> below(pose.begin(), pose.end());
    std::vector<BonePlace> sample = below;
    for (const Playing& one : playing) {
        if (one.head.state->clip)
            Sample(one.head, sample, shapes);
        else
            sample = below;
        // Bones outside the mask keep what they had. The states go on from oldest to newest, so
        // one shown by 0.25 leaves three quarters of the mix so far.
        for (std::size_t i = 0; i < pose.size(); i++)
            if (mask.empty() || mask[i])
                pose[i] = one.shown >= 1 ? sample[i] : Blend(pose[i], sample[i], one.shown);
    }
}

void Animator::Sample(const Playhead& head, std::span<BonePlace> pose, std::span<float> shapes) const {
    const Clip* clip = head.state->clip;
    if (!clip)
        return;
    clip->Sample(head.Time(), pose, shapes);
    // Takes the travel out of the bone, or the model would move twice, with its object and within
    // it. With travels off it moves on the spot.
    if (machine->travellingBone >= 0) {
        BonePlace& place = pose[static_cast<std::size_t>(machine->travellingBone)];
        place = OnTheSpot(place, TravelledBy(*clip, machine->travellingBone, head.Time()));
    }
}
