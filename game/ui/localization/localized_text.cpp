/*
 * Puts a localized text on the Text of the same object, at Start and again whenever the language
 * changes. Localize passes the text that stands there to TextFor as the fallback, and
 * LocalizedTextMeshProUI overrides that step to add its pattern and line breaks.
 */
#include "ui/localization/localized_text.h"
#include "base/format.h"
#include "base/log.h"
#include "base/register.h"
#include "engine/objects/object.h"
#include "engine/ui/text.h"

void LocalizedText::Start() {
    Localize();
    LocalizationService::onLanguageChanged.Add(this, &LocalizedText::OnLanguageChanged);
}

void LocalizedText::Localize() {
    LocalizationService* service = LocalizationService::Instance();
    auto* label = Get<Text>();
    if (service && label) label->SetText(TextFor(*service, label->GetText()));
}

std::string LocalizedText::TextFor(const LocalizationService& service, const std::string& present) const {
    return service.GetFromFile(File, Key, present);
}

std::string LocalizedTextMeshProUI::TextFor(const LocalizationService& service,
                                            const std::string& present) const {
    std::string text = LocalizedText::TextFor(service, present);
    if (!_formatString.empty()) text = Format(_formatString, text);
    // Done after the pattern is applied, so the pattern may hold a backslash and n as well. The
    // line feed is one character long, and ++at steps just behind it.
    for (size_t at = 0; (at = text.find("\\n", at)) != text.npos; ++at) text.replace(at, 2, "\n");
    return text;
}

void LocalizedText::CheckContent() {
    LocalizationService* service = LocalizationService::Instance();
    if (service && !Key.empty()) service->CheckText(File, Key);
}

REGISTER(LocalizedText);
REGISTER(LocalizedTextMeshProUI);
REGISTER(LocalizedTextMeshPro);
