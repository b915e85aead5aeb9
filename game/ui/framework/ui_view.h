#pragma once
#include <functional>
#include <map>
#include <memory>
#include <string>
#include "base/type.h"
#include "engine/objects/object.h"
#include "ui/framework/ui_data_model.h"

class RectTransform;
class UICanvasController;
class UIGroup;
class UISceneController;

class UIBase : public Behaviour {
public:
    RectTransform* RTransform() const { return object->Rect(); }

    BOOST_DESCRIBE_CLASS(UIBase, (Behaviour), (), (), ())
};

// What stands around the views: groups, scene and canvas controllers.
class UIController : public UIBase {
    BOOST_DESCRIBE_CLASS(UIController, (UIBase), (), (), ())
};

// Tells why a button is disabled. The key of a text belongs to each button id; one without an entry is a key
// itself.
class IInactiveButtonClickHandler {
public:
    using KeyGenerators = std::map<std::string, std::function<std::string()>>;

    virtual const KeyGenerators* InactiveButtonClickKeyGenerators() const = 0;
    virtual std::string GetInactiveButtonClickKey(const std::string& buttonKey,
                                                  const KeyGenerators* generators) const = 0;
    virtual void SetupInactiveButtonClickKeyGenerators() = 0;
};

// A screen, or a part of one, that shows a data model. A class of its own is made like this:
//
//     class UIRewardPopup : public ViewOf<UIRewardPopupDM, UIPopup> {
//         void OnUpdateView() override { _amount->SetText(std::to_string(DataModel()->amount)); }
//
// Its group initialises it, gives it a data model and lets it show that; the hooks below do the work.
// - A view may be initialised before it has ever been active, and so before Awake.
// - A popup is seen, and its animation runs, before OnPrepare; menus and context panels are prepared first.
class UIView : public UIBase, public IInactiveButtonClickHandler {
public:
    void Init(UIBase* parent);
    void Prepare(std::shared_ptr<UIDataModel> dataModel);
    void UpdateView();
    void FlushView();  // it leaves the screen
    void DeInit();

    bool IsInit() const { return _isInit; }
    UIBase* Parent() const { return _parent; }  // the group or view that it belongs to
    const std::shared_ptr<UIDataModel>& DataModel() const { return _dataModel; }
    virtual const Type& DataModelType() const = 0;
    bool Shows(const UIDataModel& dataModel) const;   // its data model, or one derived from that
    UICanvasController* GetCanvasController() const;  // of its scene; none, with an error, outside of one

    const KeyGenerators* InactiveButtonClickKeyGenerators() const override;
    std::string GetInactiveButtonClickKey(const std::string& buttonKey,
                                          const KeyGenerators* generators) const override;
    void SetupInactiveButtonClickKeyGenerators() override;  // call the base's, then add to _keyGenerators

    void OnDestroy() override { DeInit(); }

protected:
    virtual void OnInit() {}        // once: find children, subscribe
    virtual void OnPrepare() {}     // read the data model
    virtual void OnUpdateView() {}  // fill texts and images
    virtual void OnFlushView() {}
    virtual void OnDeInit() {}

    KeyGenerators _keyGenerators;

private:
    bool _isInit = false;
    Ref<UIBase> _parent;
    std::shared_ptr<UIDataModel> _dataModel;

    BOOST_DESCRIBE_CLASS(UIView, (UIBase), (), (), ())
};

// The base of every view that is shown: of a kind (UIPopup, UIMenu, UIPanel, ...) and for one data model.
template <class DM, class Kind>
class ViewOf : public Kind {
public:
    const Type& DataModelType() const override { return TypeOf<DM>(); }
    DM* DataModel() const {
        UIDataModel* dataModel = UIView::DataModel().get();
        return dataModel ? &dynamic_cast<DM&>(*dataModel) : nullptr;
    }
};

namespace VIDaz {
// Menus and popups.
class UIWindow : public UIView {
public:
    UIGroup* Parent() const;

    BOOST_DESCRIBE_CLASS(UIWindow, (UIView), (), (), ())
};
}  // namespace VIDaz

// A part of another view, which initialises and prepares it.
class UIPanel : public UIView {
    BOOST_DESCRIBE_CLASS(UIPanel, (UIView), (), (), ())
};

// What a scene shows all the time: balances, health, the round. Its scene controller initialises it.
class UIHUD : public UIView {
public:
    UISceneController* Parent() const;

    BOOST_DESCRIBE_CLASS(UIHUD, (UIView), (), (), ())
};
