/*
 * Looks up a format text by file and key and gives it to the TextBinder beside it, at waking and
 * at each change of language.
 */
#include "ui/widgets/localize_format_string.h"
#include "engine/register.h"
#include "ui/binding/text_binder.h"

void LocalizeFormatString::Awake() {
    // Applied by hand, as the event tells only of later changes.
    OnLocalization(LocalizationService::Instance());
    LocalizationService::onLanguageChanged.Add(this, &LocalizeFormatString::OnLocalization);
}

void LocalizeFormatString::OnLocalization(LocalizationService* service) {
    // Without a service the binder keeps its format.
    if (!service) return;
    auto* binder = Get<TextBinder>();
    binder->FormatString = service->GetFromFile(File, Key);
    binder->OnBindingRefresh();
}

void LocalizeFormatString::CheckContent() {
    LocalizationService* service = LocalizationService::Instance();
    if (service && !service->GetFile(File).contains(Key)) LogError("there is no text ", Key, " in ", File);
    if (!Get<TextBinder>()) LogError("there is no TextBinder beside it");
}

REGISTER(LocalizeFormatString);
