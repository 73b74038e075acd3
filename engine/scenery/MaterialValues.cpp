/*
 * Keeps values for single material fields in sets, one for each paint name, and lays them over a
 * material. A set holds a whole Material, but only fields whose bits stand in `given` count.
 * Writing goes through Give, which first parts this value from its copies; Apply and Write go by
 * the bits.
 */
#include "engine/scenery/MaterialValues.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace {

// The bit is the field's place in the table: the third field gives 1 << 2 = 4. So it takes an
// element of that very table, not a copy, and no more than 64 fields.
std::uint64_t BitOf(const Field& field) {
    return std::uint64_t(1) << (&field - TableOf<Material>().Fields().data());
}

}  // namespace

void MaterialValues::Apply(Material& material, std::string_view paint) const {
    // The set without a name sorts first, so one for this paint overwrites it: 0.75 for all, then
    // 0.5 for "Glass".
    for (const Some& set : Sets()) {
        if (!set.paint.empty() && set.paint != paint)
            continue;
        for (const Field& field : TableOf<Material>().Fields())
            if (set.given & BitOf(field))
                field.type->Copy(field.In(&material), field.In(&set.values));
    }
}

const Field& MaterialValues::FieldOf(std::string_view name, const Type& type) {
    const Field* field = TableOf<Material>().FindField(name);
    if (!field || field->type != &type)
        throw std::invalid_argument("materials have no " + type.Name() + " called \"" + std::string(name) +
                                    "\"; see Material.h");
    return *field;
}

const std::vector<MaterialValues::Some>& MaterialValues::Sets() const {
    static const std::vector<Some> none;
    return shared ? *shared : none;
}

void* MaterialValues::Give(const Field& field, std::string_view paint) {
    // The count is 0 before the first value and above 1 while copies share the sets; either way
    // this one gets its own vector and the others keep theirs.
    if (shared.use_count() != 1)
        shared = std::make_shared<std::vector<Some>>(Sets());
    std::vector<Some>& sets = *shared;
    auto set = std::ranges::lower_bound(sets, paint, std::less<>(), &Some::paint);
    // Inserting here keeps the sets sorted but may move them, so use the returned pointer at once.
    if (set == sets.end() || set->paint != paint)
        set = sets.insert(set, {.paint = std::string(paint)});
    set->given |= BitOf(field);
    return field.In(&set->values);
}

void TypeFor<MaterialValues>::Read(void* value, const Json& json, Reader& reader) const {
    // Read apart first: defaults of absent fields must not count as given, and if this throws, the
    // old values stay.
    Material read;
    TypeOf<Material>().Read(&read, json, reader);
    MaterialValues& values = *static_cast<MaterialValues*>(value);
    values.Clear();
    for (const Field& field : TableOf<Material>().Fields())
        if (json.contains(field.name))
            field.type->Copy(values.Give(field, {}), field.In(&read));
}

void TypeFor<MaterialValues>::Write(const void* value, Json& json, const Writing& writing) const {
    json = Json::object();
    for (const MaterialValues::Some& set : static_cast<const MaterialValues*>(value)->Sets())
        for (const Field& field : TableOf<Material>().Fields())
            if (set.paint.empty() && set.given & BitOf(field))
                field.type->Write(field.In(&set.values), json[field.name], writing);
}

void TypeFor<MaterialValues>::Copy(void* to, const void* from) const {
    *static_cast<MaterialValues*>(to) = *static_cast<const MaterialValues*>(from);
}
