#pragma once
#include "screens/menu/page_bar.h"
#include "screens/shop/category_panel.h"

class BaseItemSet;
class CanvasGroup;
class CollectibleItem;
class GUIVerticalContent;
class Image;
class ItemCard;
class LocalizedText;
class ScrollRect;
class UIInventoryTile;
struct Sprite;

struct UIInventoryPanelDM : UIPanelDM {
    BOOST_DESCRIBE_CLASS(UIInventoryPanelDM, (UIPanelDM), (), (), ())
};

// A tab of the inventory: sections of tiles, made once. All tabs share the page's scroll rect.
class UIInventoryPanel : public ViewOf<UIInventoryPanelDM, UIPanel>, public INewItemsMark {
public:
    int panelIndex = 0;  // that of its button

    virtual void Select();
    virtual void Deselect();
    bool DisplayIndicator() const override;

    void AddPanel(UIInventoryTile* tile) { _tiles.push_back(tile); }
    void RemovePanel(UIInventoryTile* tile) { std::erase(_tiles, tile); }

protected:
    Ref<BaseItemSet> _baseItemSet;
    Ref<InitData> _initData;
    Ref<UserProfile> _userProfile;

    virtual void AddSections() = 0;
    void AddSection(std::shared_ptr<UIPanelDM> section);

private:
    Ref<CanvasGroup> _canvasGroup;
    Ref<GUIVerticalContent> _content;
    Ref<ScrollRect> _scrollRect;
    Ref<Object> _sectionTemplate;
    Ref<Object> _indicator;
    std::vector<Ref<UIInventoryTile>> _tiles;

    void OnInit() override;
    void OnUpdateView() override;
    void ShowIndicator();

    BOOST_DESCRIBE_CLASS(UIInventoryPanel, (UIPanel), (panelIndex), (_baseItemSet, _initData, _userProfile),
                         (_canvasGroup, _content, _scrollRect, _sectionTemplate, _indicator))
};

// The items of one arena, below its banner.
class UIInventorySection : public UIGridCategoryPanel {
protected:
    void ShowHeader(const std::string& titleKey, int picture);  // beyond the last picture, that one

private:
    Ref<LocalizedText> _tierText;
    Ref<Image> _image;
    std::vector<const Sprite*> _tierSprites;

    BOOST_DESCRIBE_CLASS(UIInventorySection, (UIGridCategoryPanel), (), (), (_tierText, _image, _tierSprites))
};

// What a tile shows. It is dirty from a change of its item until the tile is drawn again.
struct UIInventoryTileDM : UIPanelDM {
    bool IsDirty = false;

    explicit UIInventoryTileDM(CollectibleItem& item);
    bool IsSelected() const;
    // Spare from here on: no caller in the game yet.
    void Dispose();  // changes no longer count

    BOOST_DESCRIBE_CLASS(UIInventoryTileDM, (UIPanelDM), (), (), ())

private:
    Ref<CollectibleItem> _item;
};

// One item's card. Its tab keeps it up to date.
class UIInventoryTile : public UIPanel {
public:
    virtual bool DisplayIndicator() const = 0;

protected:
    Ref<ItemCard> _card;

private:
    void OnInit() override;

    BOOST_DESCRIBE_CLASS(UIInventoryTile, (UIPanel), (), (_card), ())
};
