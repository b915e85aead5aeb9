#pragma once
#include <string>
#include "engine/objects/behaviour.h"
#include "engine/scenes/checked_content.h"
#include "ui/localization/localization_service.h"

// Gives the TextBinder beside it its pattern in the present language, so that a value stands in a sentence:
//
//     "TextBinder": {"LabelBinding": "Wave"}, "LocalizeFormatString": {"File": "GUI", "Key": "WAVE_NUMBER"}
class LocalizeFormatString : public Behaviour, public ICheckedContent {
public:
    std::string File, Key;

    void OnLocalization(LocalizationService* service);
    void Awake() override;
    void CheckContent() override;

    BOOST_DESCRIBE_CLASS(LocalizeFormatString, (Behaviour), (File, Key), (), ())
};
