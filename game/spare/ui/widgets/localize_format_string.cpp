/*
 * Fetches the pattern for File and Key at Awake and at each change of language, and hands it to
 * the TextBinder beside it.
 */
#include "spare/ui/widgets/localize_format_string.h"
#include "base/register.h"
#include "ui/binding/text_binder.h"

void LocalizeFormatString::Awake() {
    OnLocalization(LocalizationService::Instance());
    LocalizationService::onLanguageChanged.Add(this, &LocalizeFormatString::OnLocalization);
}

void LocalizeFormatString::OnLocalization(LocalizationService* service) {
    // Without a service at Awake, the pattern waits for the next language change.
    if (!service) return;
    auto* binder = Get<TextBinder>();
    binder->FormatString = service->GetFromFile(File, Key);
    binder->OnBindingRefresh();
}

void LocalizeFormatString::CheckContent() {
    if (LocalizationService* service = LocalizationService::Instance()) service->CheckText(File, Key);
    if (!Get<TextBinder>()) LogError("there is no TextBinder beside it");
}

REGISTER(LocalizeFormatString);
