/*
 * Delivers named events from a table kept by one component, which `instance` makes on first need;
 * sending or looking up makes neither the table nor an entry.
 */
#include "game/interaction/VREvent.h"

#include "engine/objects/Create.h"

VREvent& VREvent::instance() {
    if (!eventManager)
        eventManager = CreateEmpty("EventManager")->Add<VREvent>();
    return *eventManager;
}

void VREvent::Send(const std::string& name, const ValueList& values) {
    if (ObjectEvent* event = Find(name))
        event->Raise(values);
}

VREvent::ObjectEvent* VREvent::Find(const std::string& name) {
    if (!eventManager)
        return nullptr;
    const auto found = eventManager->eventDictionary.find(name);
    return found == eventManager->eventDictionary.end() ? nullptr : &found->second;
}
