#pragma once
#include <string>
#include "engine/objects/behaviour.h"
#include "engine/scenes/checked_content.h"
#include "ui/localization/localization_service.h"

// Shows a text of the present language on the Text of its object.
// Content/texts/Localization/<language>/<File> has it; a missing one leaves what stands there.
//
//     "LocalizedText": {"File": "GUI", "Key": "PLAY"}
class LocalizedText : public Behaviour, public ICheckedContent {
public:
    std::string File, Key;

    void Localize();  // after setting another key
    void Start() override;
    void CheckContent() override;

protected:
    virtual std::string TextFor(const LocalizationService& service, const std::string& present) const;

private:
    void OnLanguageChanged(LocalizationService*) { Localize(); }

    BOOST_DESCRIBE_CLASS(LocalizedText, (Behaviour), (File, Key), (), ())
};

// The same with a pattern around it, and "\n" in the file for a new line.
class LocalizedTextMeshProUI : public LocalizedText {
public:
    const std::string& FormatString() const { return _formatString; }
    void SetFormatString(std::string pattern) { _formatString = std::move(pattern); }

private:
    std::string _formatString;

    std::string TextFor(const LocalizationService& service, const std::string& present) const override;

    BOOST_DESCRIBE_CLASS(LocalizedTextMeshProUI, (LocalizedText), (), (), (_formatString))
};

// For texts that stand in the world.
class LocalizedTextMeshPro : public LocalizedTextMeshProUI {
    BOOST_DESCRIBE_CLASS(LocalizedTextMeshPro, (LocalizedTextMeshProUI), (), (), ())
};
