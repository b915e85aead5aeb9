/*
 * Holds a data instance and gives it, as an observable model, to the binders subscribed here. The
 * instance comes from a view model, from a property of the context above, or from code. Exchanging
 * it unbinds every binder from the old model before the new one is handed out, and the model's
 * messages are relayed to them. A context is itself an element of the one above, so changes travel
 * down through nested contexts.
 */
#include "ui/binding/binding_context.h"
#include <algorithm>
#include "base/log.h"
#include "base/register.h"
#include "engine/scenes/scene.h"

bool HasMember(const ClassType& type, std::string_view name) {
    const Member* field = type.Find(name);
    // A private field doesn't count, but a method or setter of that name does.
    return (field && field->isPublic) || type.FindMethod(name) || type.FindSetter(name);
}

std::string PlaceInScene(const Behaviour& behaviour) {
    const Object& object = *behaviour.object;
    return Concat("scenes/", object.GetScene()->name, ".json: ", object.Path(), ": ");
}

void BindingContext::FindModel() {
    switch (ContextMode) {
        case BindingContextMode::None:
            ClearTypeData();
            SetDataInstance({});
            break;
        case BindingContextMode::ViewModelBinding:
            // Leaves the context above, so that its messages can't replace the view model.
            SetContext(nullptr);
            SetDataInstance(ViewModel);
            break;
        case BindingContextMode::MockBinding:
            SetContext(nullptr);
            // Here just the type is set, from the declared one, and no instance.
            if (!_dataType) SetDataType(DeclaredType());
            break;
        case BindingContextMode::PropBinding:
            // The search starts at the parent, or this context would find itself. Subscribing then
            // brings the model, and with it the property's value.
            SetContext(FindInParent<BindingContext>(object->Parent()));
            break;
    }
}

void BindingContext::SetDataType(const Type* type) {
    if (type == _dataType) return;
    _dataType = type;
    // Without a type the name stays; ClearTypeData empties it itself.
    if (type) ModelFullName = type->name;
    if (DebugMode) LogInfo(PlaceInScene(*this), "DataType ", type ? type->name : "");
}

void BindingContext::ClearTypeData() {
    SetDataType(nullptr);
    SetContext(nullptr);
    // Leaving a context has cleared the model already; this drops one that was set without a
    // context.
    _model = nullptr;
    ModelFullName.clear();
}

const ClassType* BindingContext::DeclaredType() const {
    const Behaviour* model = ViewModel;
    // Takes the view model's actual class, which may be derived from the declared one.
    if (ContextMode == BindingContextMode::ViewModelBinding && model) return FindClass(typeid(*model));
    if (ContextMode == BindingContextMode::MockBinding) return GetDataType();
    return nullptr;  // a member may hold something derived from what it says
}

void BindingContext::CheckContent() {
    if (ContextMode == BindingContextMode::MockBinding && !ModelFullName.empty() && !DeclaredType())
        LogError("BindingContext: there is no class ", ModelFullName);
    if (ContextMode != BindingContextMode::PropBinding) return;
    const BindingContext* outer = FindInParent<BindingContext>(object->Parent());
    // A context that itself shows a property declares no type, so names below it aren't checked
    // here.
    const ClassType* type = outer ? outer->DeclaredType() : nullptr;
    if (type && !HasMember(*type, _propertyName))
        LogError("BindingContext shows ", _propertyName, ", which ", type->name, " doesn't have");
}

// ---- Its instance

void BindingContext::SetDataInstance(const Value& instance) {
    // For an equal instance nothing is handed out or shown again; those who need that must
    // refresh.
    if (instance == _dataInstance) return;
    Value old = _dataInstance;  // lives until all have let go of it
    Unbind();
    _dataInstance = instance;
    if (!instance.IsNone()) Bind();
}

void BindingContext::Bind() {
    if (DebugMode) LogInfo(PlaceInScene(*this), "is given ", _dataInstance.ToText());
    // Comes before the models are handed out, because binders check their names against this type
    // in SetModel.
    SetDataType(_dataInstance.GetType());
    _bindable = dynamic_cast<IObservableModel*>(_dataInstance.Target());
    // An instance that isn't observable itself gets a ModelBinder around it, which this context
    // owns.
    if (!_bindable) {
        _wrapper = std::make_unique<ModelBinder>(_dataInstance);
        _bindable = _wrapper.get();
    }
    _bindable->onBindingUpdate.Add(this, &BindingContext::Relay);
    ForEachBinder([this](IBindingElement& element) {
        // An earlier binder in the walk may have moved this one to another context, whose model
        // must stay.
        if (element.Context() == this) element.SetModel(_bindable);
    });
}

void BindingContext::Unbind() {
    // The relay is cut first, so that no message from the old model arrives while the binders let
    // go.
    if (_bindable) _bindable->onBindingUpdate.Remove(this, &BindingContext::Relay);
    if (_wrapper) _wrapper->Dispose();
    _bindable = nullptr;
    ForEachBinder([this](IBindingElement& element) {
        if (element.Context() == this) element.SetModel(nullptr);
    });
    // Freed last, since binders may point to the wrapper until the loop has taken it from them.
    _wrapper.reset();
}

void BindingContext::OnDestroy() {
    if (!_isQuitting) SetDataInstance({});
}

void BindingContext::Relay(const ObservableMessage& message) {
    Value instance = _dataInstance;  // a binder may exchange it, and the message belongs to it
    ForEachBinder([&](IBindingElement& element) { element.OnBindingMessage(message); });
    OnBindingMessage(message);  // a record may lead on to the next one by the same name
}

// ---- Those that hang on it

// Walks see the list as it was when they began: the list to change is then a new one.
BindingContext::Elements& BindingContext::ChangeBinders() {
    // A second owner means that a walk is under way. It keeps the old list, and the change goes
    // into a copy.
    if (_binders.use_count() > 1) _binders = std::make_shared<Elements>(*_binders);
    std::erase_if(*_binders, [](const Ref<IBindingElement>& element) { return !element; });
    return *_binders;
}

template <class Visit>
void BindingContext::ForEachBinder(Visit visit) {
    // This second pointer makes ChangeBinders copy the list. Elements added during the walk aren't
    // visited, and destroyed ones are skipped.
    std::shared_ptr<Elements> binders = _binders;
    for (const Ref<IBindingElement>& binder : *binders)
        if (IBindingElement* element = binder) visit(*element);
}

void BindingContext::SubscribeBinder(IBindingElement* element) {
    Elements& binders = ChangeBinders();
    // Subscribing twice leaves one entry. The model is handed over either way, and is null while
    // there is no instance.
    if (std::find(binders.begin(), binders.end(), element) == binders.end()) binders.push_back(element);
    element->SetModel(_bindable);
}

void BindingContext::UnsubscribeBinder(IBindingElement* element) {
    element->SetModel(nullptr);
    std::erase(ChangeBinders(), element);
}

void BindingContext::RefreshAll() {
    ForEachBinder([](IBindingElement& element) {
        auto* inner = dynamic_cast<BindingContext*>(&element);
        // A nested context first reads its property again and then refreshes its own binders, even
        // if the instance is still the same.
        if (!inner) return element.OnBindingRefresh();
        inner->ReadProperty();
        inner->RefreshAll();
    });
}

void BindingContext::DebugInfo() const {
    LogInfo("Binders : ", _binders->size());
    LogInfo("ValueType : ", _dataType ? _dataType->name : "");
    LogInfo("Instance : ", _dataInstance.ToText());
}

// ---- As a part of the context above

void BindingContext::SetContext(BindingContext* context) {
    if (context == _parentContext) return;
    if (BindingContext* old = _parentContext) old->UnsubscribeBinder(this);
    // Set before subscribing, which calls SetModel and reads the property at once.
    _parentContext = context;
    if (context) context->SubscribeBinder(this);
}

void BindingContext::SetModel(IObservableModel* model) {
    if (model == _model) return;
    _model = model;
    ReadProperty();
}

void BindingContext::SetPropertyName(std::string name) {
    if (name == _propertyName) return;
    _propertyName = std::move(name);
    ReadProperty();
}

void BindingContext::ReadProperty() {
    // Without a model or a name the present instance stays.
    if (!_model || _propertyName.empty()) return;
    LogPlace place([this] { return PlaceInScene(*this) + "BindingContext: "; });
    SetDataInstance(_model->GetValue(_propertyName));
}

void BindingContext::OnBindingMessage(const ObservableMessage& message) {
    if (_propertyName.empty() || message.name != _propertyName) return;
    SetDataInstance(Value(message.value));
    // The instance may be the same object with new contents, which SetDataInstance passes over, so
    // the binders are told to show it again.
    ForEachBinder([](IBindingElement& element) { element.OnBindingRefresh(); });
}

REGISTER(BindingContext);
