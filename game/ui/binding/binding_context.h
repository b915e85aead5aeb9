#pragma once
#include <memory>
#include <string>
#include <vector>
#include "engine/objects/object.h"
#include "engine/scenes/checked_content.h"
#include "ui/binding/model_binder.h"

class BindingContext;

// What hangs on a context: binders, and the contexts of sub-objects.
class IBindingElement {
public:
    virtual BindingContext* Context() const = 0;
    virtual IObservableModel* Model() const = 0;
    virtual void SetModel(IObservableModel* model) = 0;
    virtual void OnBindingMessage(const ObservableMessage& message) = 0;
    virtual void OnBindingRefresh() = 0;  // reads everything anew

protected:
    ~IBindingElement() = default;
};

enum class BindingContextMode { None, ViewModelBinding, MockBinding, PropBinding };
BOOST_DESCRIBE_ENUM(BindingContextMode, None, ViewModelBinding, MockBinding, PropBinding)

// Stands for one object: the model of all binders on its scene object and below.
//
//     "BindingContext": {"ContextMode": "ViewModelBinding", "ViewModel": "#ShopPage"}
//     "BindingContext": {"ContextMode": "PropBinding", "PropertyName": "Offer"}  // of the context above
//     "BindingContext": {"ContextMode": "MockBinding", "ModelFullName": "Offer"} // code gives one, as lists
//     do
class BindingContext : public Behaviour, public IBindingElement, public ICheckedContent {
public:
    BindingContextMode ContextMode = BindingContextMode::None;
    Ref<Behaviour> ViewModel;
    std::string ModelFullName;  // the class that code will give it
    bool DebugMode = false;     // logs what it is given

    const Value& DataInstance() const { return _dataInstance; }
    void SetDataInstance(const Value& instance);
    const Type* DataType() const { return _dataType; }  // of the instance, or the class named by the scene
    void SetDataType(const Type* type);
    const ClassType* GetDataType() const { return FindClass(ModelFullName); }  // what the name says, or none
    void ClearTypeData();  // and lets go of the context above

    void SubscribeBinder(IBindingElement* element);
    void UnsubscribeBinder(IBindingElement* element);

    // The context above, for one that shows a member of its model. It keeps its last instance while that one
    // has none.
    BindingContext* Context() const override { return _parentContext; }
    void SetContext(BindingContext* context);
    IObservableModel* Model() const override { return _model; }
    void SetModel(IObservableModel* model) override;

    void FindModel();   // by its mode; at every enabling
    void RefreshAll();  // all binders read anew, also those of the contexts that hang on this one

    void OnBindingMessage(const ObservableMessage& message) override;
    void OnBindingRefresh() override {}  // announce the sub-object itself to have its binders refreshed
    void CheckContent() override;
    void OnEnable() override { FindModel(); }
    void OnDisable() override { SetContext(nullptr); }
    void OnQuit() override { _isQuitting = true; }
    void OnDestroy() override;

    // The class that the scene alone tells, before there is an instance; none when it doesn't.
    const ClassType* DeclaredType() const;
    // Spare from here on: no caller in the game yet.
    bool HasDataType() const { return !ModelFullName.empty(); }
    IObservableModel* BindableContext() const { return _bindable; }  // what the binders get
    const std::string& PropertyName() const { return _propertyName; }
    void SetPropertyName(std::string name);
    void DebugInfo() const;

private:
    using Elements = std::vector<Ref<IBindingElement>>;

    Value _dataInstance;
    const Type* _dataType = nullptr;
    std::unique_ptr<ModelBinder> _wrapper;  // around an instance that is no model itself
    Ref<IObservableModel> _bindable;
    std::shared_ptr<Elements> _binders = std::make_shared<Elements>();  // in the order they came

    Ref<BindingContext> _parentContext;
    Ref<IObservableModel> _model;
    std::string _propertyName;
    bool _isQuitting = false;

    void Bind();
    void Unbind();
    void ReadProperty();
    void Relay(const ObservableMessage& message);
    Elements& ChangeBinders();
    template <class Visit>
    void ForEachBinder(Visit visit);

    BOOST_DESCRIBE_CLASS(BindingContext, (Behaviour), (ContextMode, ViewModel, ModelFullName, DebugMode), (),
                         (_propertyName))
};

// On the object itself, or the nearest one above. The search ends after 25 objects.
template <class T>
T* FindInParent(const Object* object) {
    for (int i = 0; object && i < 25; ++i, object = object->Parent())
        if (T* found = object->Get<T>()) return found;
    return nullptr;
}

// Whether scenes can bind this name in a class.
bool HasMember(const ClassType& type, std::string_view name);
// Begins log lines in the way that the scene reader does: "scenes/Shop.json: Canvas/Price: ".
std::string PlaceInScene(const Behaviour& behaviour);
