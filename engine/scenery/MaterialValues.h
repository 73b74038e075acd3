#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scenery/Material.h"

/// Fields of a material that one object has for itself, whatever materials it wears. Content gives them as
/// it gives a material: `{"fill": 0.5}`.
class MaterialValues {
public:
    /// For all paints of the object, or for the one of this name. Throws when a material has no such field of
    /// this type.
    template <class T>
    void Set(std::string_view name, const T& value, std::string_view paint = {}) {
        *static_cast<T*>(Give(FieldOf(name, TypeOf<T>()), paint)) = value;
    }
    /// Lays them over what a paint wears; those given for this paint count more.
    void Apply(Material& material, std::string_view paint) const;
    void Clear() { shared = nullptr; }

    bool operator==(const MaterialValues& other) const {
        return shared == other.shared || Sets() == other.Sets();
    }

    /// The field of `Material`; throws unless it exists and has this type.
    static const Field& FieldOf(std::string_view name, const Type& type);

private:
    friend struct TypeFor<MaterialValues>;

    struct Some {
        std::string paint;
        Material values;
        std::uint64_t given = 0;  // a bit for each field

        bool operator==(const Some&) const = default;
    };

    /// Where the value belongs.
    void* Give(const Field& field, std::string_view paint);

    /// By paint, so the one for all comes first.
    const std::vector<Some>& Sets() const;

    /// Copies share them until one changes: thousands of props are asked in every frame whether they have.
    std::shared_ptr<std::vector<Some>> shared;
};

template <>
struct TypeFor<MaterialValues> : Type {
    std::string Name() const override { return "fields of a material"; }
    void Read(void* value, const Json& json, Reader& reader) const override;
    void Write(const void* value, Json& json, const Writing& writing) const override;
    void Copy(void* to, const void* from) const override;
};
