/*
 * Empties the text field on the first frame and fills it again letter by letter from a routine; a
 * change of language stops the routine and writes the whole text.
 */
#include "game/command_ui/animators/TextWritter.h"

#include "engine/panels/Text.h"
#include "engine/text/Utf8.h"
#include "game/foundation/language/LocalizationManager.h"

void TextWritter::Describe(ClassOf<TextWritter>& it) {
    it.Field("text", &TextWritter::text);
    it.Field("textField", &TextWritter::textField);
    it.Field("writeSpeed", &TextWritter::writeSpeed);
}

void TextWritter::OnFirstFrame() {
    textField->SetText("");
    writing = Start(Write(Characters(LocalizationManager::GetText(text))));
    LocalizationManager::OnLanguageChanged->Add(*this, [this] {
        writing.Stop();
        textField->SetText(LocalizationManager::GetText(text));
    });
}

Routine TextWritter::Write(std::u32string letters) {
    for (std::size_t count = 1; count <= letters.size(); ++count) {
        // Counts in code points and turns them into UTF-8 only here, so no sign is cut between its
        // bytes.
        textField->SetText(ToUtf8(letters.substr(0, count)));
        if (letters[count - 1] != U' ')
            co_await RealSeconds(writeSpeed);
    }
}
