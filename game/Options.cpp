/*
 * Turns the words of a command line into Options, or throws a message that names the mistake. The
 * table `known` holds for each option its task, whether that task needs it, what follows it and
 * how that is read. ReadOptions walks the words once: the first option that has a task chooses the
 * task, and the readers fill in the result. Which options need or exclude one another is mostly
 * checked after the walk, when the task and all that is given are known.
 */
#include "game/Options.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>
#include <set>
#include <stdexcept>
#include <string_view>

#include "engine/headset/Controllers.h"

namespace {

using Task = Options::Task;

struct Option {
    std::string_view name;
    /// None goes with all in which somebody plays: in a window, or headless.
    std::optional<Task> task;
    // Must counts only when the option's own task is chosen. Those without a task are all May.
    enum class Need { Must, May } need;
    /// What has to follow it; empty when nothing does.
    std::string_view value;
    /// False when the value is not of that kind.
    bool (*read)(Options&, const std::string& value);
};

/// Reads "1.5,2,3" when there are to be three numbers with commas between them.
template <class T, std::size_t N>
bool ReadNumbers(std::string_view text, char between, std::array<T, N>& numbers) {
    const char* at = text.data();
    const char* const end = at + text.size();
    for (std::size_t i = 0; i < N; ++i) {
        // The end is tested before the character is read, and the separator is stepped over in the
        // same condition. "1,2" read as three numbers stops here at the third, with nothing left.
        if (i > 0 && (at == end || *at++ != between))
            return false;
        const auto [rest, error] = std::from_chars(at, end, numbers[i]);
        // from_chars takes "inf" and "nan" for a float without an error, so only isfinite keeps
        // them out.
        if (error != std::errc() || !std::isfinite(static_cast<double>(numbers[i])))
            return false;
        at = rest;
    }
    // Anything left over spoils the whole: of "5s" the 5 is read and the s remains.
    return at == end;
}

// An empty value is stored too, but the false makes ReadOptions throw, so nobody gets to see it.
bool ReadText(std::string& text, const std::string& value) {
    text = value;
    return !value.empty();
}

bool ReadScene(Options& options, const std::string& value) {
    return ReadText(options.scene, value);
}

bool ReadSeconds(Options& options, const std::string& value) {
    std::array<float, 1> seconds;
    if (!ReadNumbers(value, ',', seconds) || seconds[0] < 0)
        return false;
    options.seconds = seconds[0];
    return true;
}

bool ReadSize(Options& options, const std::string& value) {
    std::array<int, 2> size;
    const int largest = 8192;
    // Numbers are read in base ten, which knows no hex prefix: "0x480" is a width of 0 and a
    // height of 480, and fails for its width.
    if (!ReadNumbers(value, 'x', size) || size[0] < 1 || size[1] < 1 || size[0] > largest ||
        size[1] > largest)
        return false;
    options.width = size[0];
    options.height = size[1];
    return true;
}

bool ReadPoint(Options& options, Vector3 Options::View::*point, const std::string& value) {
    std::array<float, 3> place;
    if (!ReadNumbers(value, ',', place))
        return false;
    // Whichever of --from and --at comes first makes the view, and the other one adds its point to
    // it. ReadOptions refuses one without the other, so a view that is half given never gets out.
    if (!options.view)
        options.view.emplace();
    (*options.view).*point = {place[0], place[1], place[2]};
    return true;
}

constexpr auto Must = Option::Need::Must;
constexpr auto May = Option::Need::May;

// The first one of each task is the one that asks for it.
const Option known[] = {
    {"--start", Task::Play, May, "the name of a scene", ReadScene},
    {"--microphone", Task::Play, May, "the name of an .ogg file, or \"tone\"",
     [](Options& options, const std::string& value) { return ReadText(options.microphone, value); }},

    {"--headless", Task::Headless, Must, "", [](Options&, const std::string&) { return true; }},
    {"--seconds", Task::Headless, May, "a number of seconds", ReadSeconds},
    {"--scene", Task::Headless, May, "the name of a scene", ReadScene},
    {"--data", Task::Headless, May, "the name of a folder",
     [](Options& options, const std::string& value) { return ReadText(options.data, value); }},

    {"--window", std::nullopt, May, "a size such as 1280x720, at most 8192x8192", ReadSize},
    {"--script", std::nullopt, May, "the name of a file",
     [](Options& options, const std::string& value) { return ReadText(options.script, value); }},
    {"--with", std::nullopt, May, "mouse, headset, or its controllers, such as htc/vive_controller",
     [](Options& options, const std::string& value) {
         // Naming a kind of controller asks for the headset as well. "headset" alone leaves the
         // controllers at their default, and "mouse" is accepted but leaves withHeadset false.
         const bool namesControllers = std::ranges::count(Controllers::KnownKinds(), value) > 0;
         if (namesControllers)
             options.controllers = value;
         options.withHeadset = namesControllers || value == "headset";
         return options.withHeadset || value == "mouse";
     }},

    {"--look", Task::Look, Must, "the name of a scene or template", ReadScene},
    {"--to", Task::Look, Must, "the name of a .png or .jpg file",
     [](Options& options, const std::string& value) {
         return ReadText(options.picture, value) && (value.ends_with(".png") || value.ends_with(".jpg"));
     }},
    {"--size", Task::Look, May, "a size such as 1280x720, at most 8192x8192", ReadSize},
    {"--from", Task::Look, May, "a place such as 0,1.8,-5",
     [](Options& options, const std::string& value) {
         return ReadPoint(options, &Options::View::from, value);
     }},
    {"--at", Task::Look, May, "a place such as 0,1,0",
     [](Options& options, const std::string& value) {
         return ReadPoint(options, &Options::View::at, value);
     }},
    {"--through", Task::Look, May, "the path of an object with cameras",
     [](Options& options, const std::string& value) { return ReadText(options.cameras, value); }},
    {"--plain", Task::Look, May, "",
     [](Options& options, const std::string&) { return options.isPlain = true; }},
    {"--after", Task::Look, May, "a number of seconds", ReadSeconds},

    {"--bake", Task::Bake, Must, "the name of a scene", ReadScene},

    {"--check", Task::Check, Must, "", [](Options&, const std::string&) { return true; }},
};

// Also throws for a value that has no option before it, such as "gallery/ground" alone.
const Option& Find(const std::string& name) {
    for (const Option& option : known)
        if (option.name == name)
            return option;
    throw std::invalid_argument("There is no option \"" + name + "\".");
}

}  // namespace

Options ReadOptions(const std::vector<std::string>& arguments) {
    Options options;
    // These views point at the literals in `known`, which outlive the call.
    std::set<std::string_view> given;
    // The option that has chosen the task.
    std::string first;
    for (std::size_t i = 0; i < arguments.size(); ++i) {
        const Option& option = Find(arguments[i]);
        const std::string name(option.name);
        // The task may have been chosen by any option that has one, not just by the one that asks
        // for it: in `--seconds 2.5 --headless` the first word has already made it Headless. After
        // `--headless --seconds 1`, --to is refused here because it belongs to Look.
        if (option.task && !first.empty() && option.task != options.task)
            throw std::invalid_argument(name + " does not go with " + first + ".");
        if (!given.insert(option.name).second)
            throw std::invalid_argument(name + " is given twice.");
        if (option.task && first.empty()) {
            options.task = *option.task;
            first = name;
        }

        std::string value;
        // An option that ends the line has nothing to take. `--headless --seconds` leaves the
        // value empty, and ReadSeconds turns that down.
        if (!option.value.empty() && i + 1 < arguments.size())
            value = arguments[++i];
        if (!option.read(options, value))
            throw std::invalid_argument(name + " needs " + std::string(option.value) + ", not \"" + value +
                                        "\".");
    }

    // `--seconds 5` alone has chosen Headless, so --headless is missed here. Play has no option
    // that it must have, so `first` is never empty in this message.
    for (const Option& option : known)
        if (option.task == options.task && option.need == Must && !given.contains(option.name))
            throw std::invalid_argument("With " + first + ", " + std::string(option.name) +
                                        " is needed too.");
    const bool isPlayed = options.task == Task::Play || options.task == Task::Headless;
    // This has to wait for the end of the walk, since `--script a.txt --check` names the script
    // before the task is known.
    for (const Option& option : known)
        if (!option.task && !isPlayed && given.contains(option.name))
            throw std::invalid_argument(std::string(option.name) + " does not go with " + first + ".");
    const bool hasScript = given.contains("--script");
    // Equal means that both are given or neither is, and a headless run takes exactly one.
    if (options.task == Task::Headless && hasScript == given.contains("--seconds"))
        throw std::invalid_argument("--headless needs either --seconds or --script.");
    if (given.contains("--with") && !hasScript)
        throw std::invalid_argument("--with is only of use for a --script.");
    if (given.contains("--from") != given.contains("--at"))
        throw std::invalid_argument("--from and --at are only of use together.");
    return options;
}
