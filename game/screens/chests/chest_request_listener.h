#pragma once
#include "engine/objects/behaviour.h"

class ChestSlotViewModel;
class UIOpenChestPopup;
struct ChestReward;
struct Type;

// Opens the chests' popups when the profile asks for them, and brings back the music that a chest has ended.
// It lives as long as the menu, while the popups sleep until they are opened.
class ChestRequestListener : public Behaviour {
public:
    void Awake() override;
    void OnDestroy() override;

private:
    Ref<UIOpenChestPopup> _openChestPopup;

    void OpenInfo(ChestSlotViewModel* slot);
    void OpenChest(const std::string& lootboxId);
    void HandOver(const ChestReward& reward);
    void Fail();
    void OnPopupClosed(const Type& dataModelType);

    BOOST_DESCRIBE_CLASS(ChestRequestListener, (Behaviour), (), (), (_openChestPopup))
};
