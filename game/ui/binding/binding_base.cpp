/*
 * Connects a binder's BindingInfos to the model of a context. Enabling finds the context and
 * subscribes to it; the context answers with SetModel, which checks the member names and shows
 * their values. Later messages from the model show single members again, while SetValue carries
 * input the other way. Disabling lets go of the context and the model.
 */
#include "ui/binding/binding_base.h"
#include "base/log.h"
#include "base/register.h"

void BindingBase::FindContext() {
    const Object* proxy = BindingProxy;
    SetContext(FindInParent<BindingContext>(proxy ? proxy : object));
    if (proxy && !_context)
        LogError(PlaceInScene(*this), "Invalid BindingProxy. Please bind to a BindingContext or its child.");
}

void BindingBase::SetContext(BindingContext* context) {
    if (context == _context) return;
    // The old context takes its model back while it is still set here. The new one is stored
    // before subscribing, because that calls SetModel at once, which reads _context.
    if (BindingContext* old = _context) old->UnsubscribeBinder(this);
    _context = context;
    if (context) context->SubscribeBinder(this);
}

void BindingBase::SetModel(IObservableModel* model) {
    if (model == _model) return;
    // Runs while _model is still the old one, so that a derived binder can let go of it.
    BeforeModelChanged();
    _model = model;
    if (model && _context) {
        LogPlace place([this] { return PlaceInScene(*this); });
        // Must come before OnModelChanged: members found missing here count as unbound there and
        // are skipped.
        CheckMembersOnce(_context->DataType());
    }
    OnModelChanged();
}

void BindingBase::OnDisable() {
    if (_isQuitting) return;
    SetContext(nullptr);
    SetModel(nullptr);  // one given by code
}

// ---- From the model

void BindingBase::OnModelChanged() {
    if (!IsEnabled()) return;
    for (BindingInfo* info : GetBindingInfos()) {
        // Asked again for each binding, since an action may take the model away.
        if (!_model) return;
        if (info->IsBound() && info->Action) Show(*info, GetValue(info->MemberName));
    }
}

void BindingBase::OnBindingMessage(const ObservableMessage& message) {
    if (!_model || !IsEnabled()) return;
    // The next raise overwrites the message, and a handler may cause one: the first binding that fits keeps
    // the name.
    const BindingInfo* first = nullptr;
    // Several bindings may name the same member, and each is shown. Once one has matched, the
    // others are compared with its name and not with the message's.
    for (BindingInfo* info : GetBindingInfos()) {
        if (!info->IsBound() || !info->Action) continue;
        if (info->MemberName != (first ? first->MemberName : message.name)) continue;
        first = info;
        Show(*info, Value(message.value));
    }
}

void BindingBase::Show(BindingInfo& info, const Value& value) {
    LogPlace place(
        [&] { return Concat(PlaceInScene(*this), info.BindingName, " from ", info.MemberName, ": "); });
    // A value of the wrong type is logged and the other bindings go on; other exceptions pass
    // through.
    try {
        info.Action(value);
    } catch (const WrongType& error) {
        LogError(error.what());
    }
}

Value BindingBase::GetValue(std::string_view member, const Value& argument) {
    // Without a model the caller gets an empty value, which actions made by BindingInfo::Show
    // report as a wrong type.
    if (_model) return _model->GetValue(member, argument);
    LogWarning("Model is null ! ", object->name, " ", reflect::NameOf(typeid(*this)));
    return {};
}

// ---- To the model

void BindingBase::SetValue(const BindingInfo& binding, const Value& argument) {
    if (!IsEnabled() || _isQuitting || !binding.IsBound() || !_model) return;
    // A command may remove the very row that it was given by: its model lives on until the call is over.
    Value instance = _context ? _context->DataInstance() : Value();
    LogPlace place(
        [&] { return Concat(PlaceInScene(*this), binding.BindingName, " to ", binding.MemberName, ": "); });
    try {
        _model->Command(binding.MemberName, argument);
    } catch (const WrongType& error) {
        LogError(error.what());
    }
}

bool BindingBase::Logic(LogicOperator logic, bool a, bool b) {
    switch (logic) {
        case LogicOperator::AND: return a && b;
        case LogicOperator::OR: return a || b;
        case LogicOperator::XOR: return a != b;
    }
    // Reached by a number outside the enum, cast to it.
    throw std::out_of_range("LogicOperator");
}

// ---- Its bindings

namespace {
// Those of the class itself first, then those of its bases.
void Collect(const ClassType& type, char* object, std::vector<BindingInfo*>& infos) {
    // Types are compared by address. Members that aren't public or are of another type are passed
    // over.
    for (const Member& member : type.ownMembers)
        if (member.isPublic && &member.type() == &TypeOf<BindingInfo>())
            infos.push_back(static_cast<BindingInfo*>(member.In(object)));
    // Member offsets count from the class that declares them, so the object's address is moved to
    // the base part first. A base whose description isn't found adds nothing.
    for (const ClassType::Base& base : type.bases)
        if (const ClassType* found = base.Find()) Collect(*found, object + base.offset, infos);
}
}  // namespace

const std::vector<BindingInfo*>& BindingBase::GetBindingInfos() {
    // Collected at the first call. The pointers lead into this very binder, so they hold as long
    // as it does.
    if (!_infos.empty()) return _infos;
    // The cast to void* gives the start of the whole object, from which the offsets count; this
    // class has several bases, so its own part may lie elsewhere.
    if (const ClassType* type = FindClass(typeid(*this)))
        Collect(*type, static_cast<char*>(dynamic_cast<void*>(this)), _infos);
    else
        LogError(reflect::NameOf(typeid(*this)), " has no REGISTER line");
    return _infos;
}

// As soon as the scene was read, when the model's class is known by then.
void BindingBase::CheckContent() {
    const Object* proxy = BindingProxy;
    // Looks for the context without subscribing, as no model is needed to compare names with a
    // class.
    const auto* context = FindInParent<BindingContext>(proxy ? proxy : object);
    if (context) CheckMembersOnce(context->DeclaredType());
}

void BindingBase::CheckMembersOnce(const Type* type) {
    // One check for each change of class keeps the log from repeating itself. Types that aren't
    // classes have no members to check.
    if (!type || type == _checkedType || type->kind != Type::Class) return;
    _checkedType = type;
    CheckMembers(static_cast<const ClassType&>(*type));
}

void BindingBase::CheckMembers(const ClassType& type) {
    for (BindingInfo* info : GetBindingInfos()) CheckMember(*info, type);
}

void BindingBase::CheckMember(BindingInfo& info, const ClassType& type) const {
    // Cleared first because IsBound is false while it is set: a name missing in the last class
    // would otherwise stay unbound in one that has it.
    info.isMissing = false;
    info.isMissing = info.IsBound() && !HasMember(type, info.MemberName);
    if (info.isMissing)
        LogError(reflect::NameOf(typeid(*this)), " binds ", info.BindingName, " to ", info.MemberName,
                 ", which ", type.name, " doesn't have");
}

void BindingBase::DebugInfo() {
    LogInfo("Context : ", _context ? _context->object->Path() : "null");
    LogInfo("Model   : ", _model ? Value(_model.Get()).ToText() : "null");
    LogInfo("Bindings");
    for (const BindingInfo* info : GetBindingInfos())
        LogInfo("Member : ", info->MemberName, ", ", info->BindingName);
}

void BindingBase::DoDebug() {
    for (const BindingInfo* info : GetBindingInfos()) LogInfo(info->BindingName);
}

REGISTER(BindingBase);
