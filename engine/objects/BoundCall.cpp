/*
 * Turns JSON with an object, a method and perhaps a value into a call that can be made again and
 * again. `Read` settles the target, the method and which values it gets, so `Call` has nothing
 * left to look up. What can't be read is reported to the reader.
 */
#include "engine/objects/BoundCall.h"

#include <nlohmann/json.hpp>

#include "engine/objects/SceneObject.h"

namespace {

constexpr Reader::Wanted Anything{"object", [](Referable&) { return true; }};

/// Where no component is named, the object itself or its first component that has the method.
Ref<Referable> HolderOf(const std::string& method, const Ref<Referable>& found) {
    // A component, or nothing found, is returned as it is. An object goes before its components,
    // and when none has the method it is returned all the same, so that `Read` can name it in its
    // report.
    const auto* object = dynamic_cast<const SceneObject*>(found.Get());
    if (!object || object->Class().HasMethod(method))
        return found;
    for (const Ref<Component>& component : object->Components())
        if (component->Class().HasMethod(method))
            return component;
    return found;
}

}  // namespace

bool BoundCall::Read(const Json& json, Reader& reader, std::span<const Value> passed) {
    if (!json.is_object() || !json.contains("method") || !json["method"].is_string()) {
        reader.ReportKind("an object and its method", json);
        return false;
    }
    const std::string name = json["method"].get<std::string>();
    target = HolderOf(name, reader.Find(json.value("object", Json(".")), Anything));
    if (!target)
        return false;

    // Comes before the search, because the value's kind decides which method fits.
    if (json.contains("value"))
        constant.push_back(ValueFrom(json["value"], reader));
    const ClassTable& table = target->Class();
    if (json.contains("value")) {
        method = table.FindMethod(name, constant);
    } else {
        // Tries the passed values first, then no values. When 0.5 is passed, a method that takes a
        // number gets it, and one without parameters is called with the empty `constant`.
        method = table.FindMethod(name, passed);
        takesPassed = method != nullptr;
        if (!method)
            method = table.FindMethod(name, {});
    }
    if (!method)
        reader.Report(table.HasMethod(name) ? target->Path() + ": " + name + " takes other values than these"
                                            : target->Path() + " has no method " + name);
    return method != nullptr;
}

void BoundCall::Call(std::span<const Value> passed) const {
    // Only after `Read` has returned true, and with values of the kinds it was given: the method
    // was chosen for those.
    method->Call(target->Whole(), takesPassed ? passed : std::span<const Value>(constant));
}

void BoundCall::FollowCopy() {
    FollowCopyOf(target);
    // Only references need this; numbers and texts are the same in a copy.
    for (Value& value : constant)
        if (auto* reference = std::get_if<Ref<Referable>>(&value))
            FollowCopyOf(*reference);
}

std::vector<BoundCall> ReadBoundCalls(const Json& json, Reader& reader, std::span<const Value> passed) {
    std::vector<BoundCall> calls;
    if (!json.is_array()) {
        reader.ReportKind("a list of calls", json);
        return calls;
    }
    for (std::size_t i = 0; i < json.size(); ++i) {
        const Reader::Inside inside(reader, "entry " + std::to_string(i + 1));
        // A call that can't be read is left out, and the others still count.
        if (BoundCall call; call.Read(json[i], reader, passed))
            calls.push_back(std::move(call));
    }
    return calls;
}

Value ValueFrom(const Json& json, Reader& reader) {
    if (json.is_boolean())
        return json.get<bool>();
    // Before `is_number`, which holds for whole numbers too: 1 becomes an int, 1.0 a float.
    if (json.is_number_integer())
        return json.get<int>();
    if (json.is_number())
        return json.get<float>();
    if (json.is_string())
        return json.get<std::string>();
    if (json.is_object() && json.contains("object"))
        return reader.Find(json["object"], Anything);
    if (json.is_array()) {
        ValueList list;
        for (const Json& entry : json)
            list.push_back(ValueFrom(entry, reader));
        return list;
    }
    reader.ReportKind("true, false, a number, a text, a list or an object of the scene", json);
    return {};
}
