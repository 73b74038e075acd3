/*
 * Holds what a class tells of itself while it is described, and later finds fields and methods,
 * reads and copies fields, and puts classes in the order in which their hooks run. What a base
 * class described is copied into the table of its heir with offsets moved to fit, so a lookup
 * needs only one table.
 */
#include "engine/classes/ClassTable.h"

#include <algorithm>
#include <atomic>
#include <stdexcept>

#include "engine/classes/Reader.h"

ClassTable::ClassTable(std::string name) : name(std::move(name)) {
    static std::atomic<int> count = 0;
    // Numbers follow the order in which tables are first asked for, so they may differ from run to
    // run and do not belong in files.
    number = count++;
}

const Field* ClassTable::FindField(std::string_view wanted) const {
    const auto found = std::ranges::find(fields, wanted, &Field::name);
    return found == fields.end() ? nullptr : &*found;
}

const Method* ClassTable::FindMethod(std::string_view wanted, std::span<const Value> arguments) const {
    const Method* best = nullptr;
    // Starting at no fit, with a strict comparison below, keeps out overloads that cannot take the
    // arguments; among equally good ones the first met stays.
    Fit bestFit = Fit::No;
    const auto [begin, end] = methodsByName.equal_range(wanted);
    for (auto entry = begin; entry != end; ++entry) {
        const Method& method = methods[entry->second];
        const Fit fit = method.fit(arguments);
        if (fit > bestFit) {
            best = &method;
            bestFit = fit;
        }
    }
    return best;
}

const Method* ClassTable::FindMethod(const MethodKey& key) const {
    const auto found = std::ranges::find(methods, key, &Method::key);
    return found == methods.end() ? nullptr : &*found;
}

bool ClassTable::HasMethod(std::string_view wanted) const {
    return methodsByName.contains(wanted);
}

void ClassTable::ReadField(void* object, const std::string& wanted, const Json& json, Reader& reader) const {
    const Reader::Inside inside(reader, wanted);
    if (const Field* field = FindField(wanted))
        field->type->Read(field->In(object), json, reader);
    else if (reader.ReportsUnknown())
        reader.Report(name + " has no such field");
}

void ClassTable::CopyFields(void* to, const void* from) const {
    for (const Field& field : fields)
        field.type->Copy(field.In(to), field.In(from));
}

int ClassTable::Rank() const {
    constexpr int Unknown = -1, Asking = -2;
    if (rank == Asking)
        throw std::logic_error("the class " + name + " is to run after itself, by way of others");
    if (rank == Unknown) {
        // The mark is set before asking others, so a circle comes back to it: if A runs after B
        // and B after A, A asks B, B asks A, and the mark is found.
        rank = Asking;
        int highest = 0;
        for (const auto table : runsAfter) {
            highest = std::max(highest, table().Rank() + 1);
            // Two heirs of one class may both run after it; that is no circle.
            for (const ClassTable* heir : table().heirs)
                if (heir->rank != Asking)
                    highest = std::max(highest, heir->Rank() + 1);
        }
        // One above the highest it runs after: behind ranks 0 and 2 it gets 3, with none before it
        // 0. The number is kept, so heirs described after the first asking no longer count.
        rank = highest;
    }
    return rank;
}

void ClassTable::AddField(Field field) {
    if (FindField(field.name))
        throw std::logic_error(name + " describes the field " + field.name + " twice");
    fields.push_back(std::move(field));
}

void ClassTable::AddMethod(Method method) {
    // An override takes the place of what it overrides.
    for (Method& known : methods)
        if (known.name == method.name && known.parameters == method.parameters) {
            known = std::move(method);
            return;
        }
    methods.push_back(std::move(method));
    // The keys are views of the names inside `methods`, which a push may move elsewhere, so the
    // map is built anew and not just added to.
    methodsByName.clear();
    for (std::size_t i = 0; i < methods.size(); ++i)
        methodsByName.emplace(methods[i].name, i);
}

void ClassTable::Inherit(const ClassTable& base, std::ptrdiff_t offset) {
    for (Field field : base.fields) {
        // A field 8 bytes into a base that starts 16 bytes into its heir is entered at 24. A name
        // that the heir already has makes `AddField` throw.
        field.offset += offset;
        AddField(std::move(field));
    }
    for (Method method : base.methods) {
        method.offset += offset;
        AddMethod(std::move(method));
    }
    // The base keeps the address of this table, which therefore must not move or end before the
    // base's own.
    base.heirs.push_back(this);
    runsAfter.insert(runsAfter.end(), base.runsAfter.begin(), base.runsAfter.end());
    runsWhilePaused |= base.runsWhilePaused;
}
