/*
 * Tells whether the player goes by a name of their own, and puts names into texts, shortened and
 * without style tags.
 */
#include "game/online/service/Nick.h"

#include "engine/panels/Paragraph.h"
#include "game/foundation/language/Filled.h"
#include "game/foundation/user/Anonymous.h"
#include "game/foundation/user/CoreUser.h"
#include "game/foundation/user/ShortName.h"

bool HasName() {
    return OrAnonymous(CoreUser::instance->GetNickName()) != Anonymous;
}

std::string WithName(const std::string& key, const std::string& name) {
    return Filled(key, WithoutTags(ShortName(name)));
}
