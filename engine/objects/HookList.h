#pragma once

#include <vector>

class Component;

/// The components that wait for one of the repeated hooks, in the order in which it runs: by the ranks of
/// their classes, then as they came. Those that were switched off since are dropped on the way.
class HookList {
public:
    using Hook = void (Component::*)();

    void Add(Component& component);
    /// Components that are added meanwhile wait for the next time, unless their rank's turn is still to come.
    void Run(Hook hook, const char* name);
    /// To be called before components are freed.
    void DropSwitchedOff();

private:
    struct Entry {
        Component* component;
        /// The component's own number has grown if it was switched off and on again since.
        unsigned turn;

        bool IsCurrent() const;
    };

    std::vector<std::vector<Entry>> ranks;
};
