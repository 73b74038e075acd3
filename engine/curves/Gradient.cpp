/*
 * Looks up colour and cover separately, each in its own list of keys, and joins them into one
 * colour.
 */
#include "engine/curves/Gradient.h"

#include <algorithm>

#include "engine/classes/ClassOf.h"
#include "engine/maths/Numbers.h"

namespace {

// Both lists go through here: `value` says which member of the key to blend.
template <class Key, class V>
V Between(const std::vector<Key>& keys, V Key::* value, float time) {
    const auto next = std::ranges::upper_bound(keys, time, {}, &Key::time);
    // Without keys the default of the key type decides, which is 1 for a cover.
    if (keys.empty())
        return Key().*value;
    // At the very time of the last key, `next` is already the end.
    if (next == keys.begin() || next == keys.end())
        return (next == keys.begin() ? keys.front() : keys.back()).*value;
    const Key& from = *(next - 1);
    // With keys at 0.25 and 0.75, a time of 0.5 blends them half and half.
    return Blend(from.*value, (*next).*value, InverseBlend(from.time, next->time, time));
}

}  // namespace

void ColourKey::Describe(ClassOf<ColourKey>& it) {
    it.Field("time", &ColourKey::time);
    it.Field("colour", &ColourKey::colour);
}

void CoverKey::Describe(ClassOf<CoverKey>& it) {
    it.Field("time", &CoverKey::time);
    it.Field("cover", &CoverKey::cover);
}

void Gradient::Describe(ClassOf<Gradient>& it) {
    it.Field("colours", &Gradient::colours);
    it.Field("covers", &Gradient::covers);
}

Colour Gradient::At(float time) const {
    Colour colour = Between(colours, &ColourKey::colour, time);
    // Replaces the alpha that the colour keys gave, so alpha in a colour key has no effect.
    colour.a = Between(covers, &CoverKey::cover, time);
    return colour;
}
