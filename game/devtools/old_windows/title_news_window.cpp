/*
 * Builds the window of the newest announcement from a text with pictures in it. Open picks the
 * language and removes the old blocks, then ParseTitleNews cuts the text at its braces. Ids are
 * gathered until the next piece of text, so that neighbouring pictures share rows.
 */
#include "devtools/old_windows/title_news_window.h"
#include "base/register.h"
#include "config/sprites_manager.h"
#include "engine/objects/object.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "services/news/title_news.h"
#include "ui/localization/localization_service.h"

namespace {
constexpr size_t imagesInRow = 5;

std::string TextIn(const std::map<std::string, std::string>& texts, const std::string& language) {
    auto text = texts.find(language);
    return text == texts.end() ? "" : text->second;
}
}  // namespace

void UIWindowTitleNews::Open() {
    UIWindow::Open();
    std::string language = LocalizationService::Instance()->Language().Abbreviation;
    // exchange stores the new language and returns the old one, so opening again in the same
    // language keeps the blocks that are there.
    if (std::exchange(_lastLanguage, language) == language) return;
    for (Object* block : std::exchange(_contentObjects, {})) block->Destroy();

    TitleNewsManager* manager = TitleNewsManager::Instance();
    if (!manager || manager->TitleNewsList.empty()) return;
    const TitleNews& news = manager->TitleNewsList.front();
    // The title alone decides on the fallback to English, and the content is then looked up in the
    // same language.
    if (!news.Title.contains(language)) language = "en";
    Set(_timeStamp, ToText(news.TimeStamp), "TimeStamp");
    Set(_title, TextIn(news.Title, language), "Title");
    ParseTitleNews(TextIn(news.Content, language));
}

// "New {7}{9} now" gives the text "New ", one row with pictures 7 and 9, and the text " now". No
// text lies between the two ids, so the row isn't begun until " now" is reached.
void UIWindowTitleNews::ParseTitleNews(std::string_view content) {
    for (;;) {
        size_t open = content.find('{'), close = content.find('}', open);
        // Also ends the loop when there is no opening brace, as a search from npos finds nothing.
        // A brace that is never closed stays in the text.
        if (close == content.npos) break;
        if (open > 0) {
            CreateImages();
            CreateText(content.substr(0, open));
        }
        _imageIdsToCreate.emplace_back(content.substr(open + 1, close - open - 1));
        content.remove_prefix(close + 1);
    }
    CreateImages();
    CreateText(content);
}

void UIWindowTitleNews::CreateImages() {
    Object* row = nullptr;
    for (size_t i = 0; i < _imageIdsToCreate.size(); ++i) {
        // Begins a new row at pictures 0, 5, 10 and so on: seven ids make a row of five and a row
        // of two.
        if (i % imagesInRow == 0) row = AddBlock(_imageRowTemplate);
        _imageTemplate->Copy(row)->Get<Image>()->sprite = SpritesManager::GetSprite(_imageIdsToCreate[i]);
    }
    _imageIdsToCreate.clear();
}

void UIWindowTitleNews::CreateText(std::string_view text) {
    if (!text.empty()) AddBlock(_textTemplate)->Get<Text>()->SetText(std::string(text));
}

// Each block is remembered in _contentObjects, which is how Open finds it when the content is
// rebuilt.
Object* UIWindowTitleNews::AddBlock(Object* blockTemplate) {
    return _contentObjects.emplace_back(blockTemplate->Copy(_container));
}

REGISTER(UIWindowTitleNews);
