#pragma once
#include <string>
#include <vector>
#include "ui/windows/ui_window.h"

// The latest announcement. In its text, "{id}" stands for an item's picture.
class UIWindowTitleNews : public UIWindow {
public:
    const std::string& Title() const { return _title; }
    const std::string& TimeStamp() const { return _timeStamp; }

    void Open() override;  // builds its content anew only for another language
    void ParseTitleNews(std::string_view content);
    void CreateImages();
    void CreateText(std::string_view text);

private:
    std::string _title, _timeStamp;
    Ref<Object> _container, _imageTemplate, _imageRowTemplate, _textTemplate;
    std::vector<Ref<Object>> _contentObjects;
    std::vector<std::string> _imageIdsToCreate;
    std::string _lastLanguage;

    Object* AddBlock(Object* blockTemplate);

    BOOST_DESCRIBE_CLASS(UIWindowTitleNews, (UIWindow), (Title, TimeStamp), (),
                         (_container, _imageTemplate, _imageRowTemplate, _textTemplate))
};
