/*
 * Tells whether the player goes by a name other than the anonymous one, and puts a shortened name
 * without tags into a translated text.
 */
#include "game/online/opponents/Nick.h"

#include "engine/panels/Paragraph.h"
#include "engine/text/Strings.h"
#include "game/command_ui/boards/ShortName.h"
#include "game/foundation/language/LocalizationManager.h"
#include "game/foundation/user/Anonymous.h"
#include "game/foundation/user/CoreUser.h"

bool HasName() {
    return OrAnonymous(CoreUser::instance->GetNickName()) != Anonymous;
}

std::string WithName(const std::string& key, const std::string& name) {
    // The translation decides by its {0} where in the sentence the name stands.
    return Replaced(LocalizationManager::GetText(key), "{0}", WithoutTags(ShortName(name)));
}
