#pragma once
#include <functional>
#include <string>
#include <vector>
#include "ui/binding/binding_context.h"

enum class BindingFilter { Commands, Properties };

// Ties one feature of a binder to a member of the model. Scenes write the member's name, or nothing:
//
//     "TextBinder": {"LabelBinding": "Score"}
struct BindingInfo {
    std::string BindingName;  // for the log
    BindingFilter Filters = BindingFilter::Properties;
    std::string MemberName;
    std::function<void(const Value&)> Action;  // shows the member's value; commands have none
    bool isMissing = false;                    // the model has no such member; that was logged

    BindingInfo() = default;
    explicit BindingInfo(std::string name, BindingFilter filters = BindingFilter::Properties)
        : BindingName(std::move(name)), Filters(filters) {}
    BindingInfo(const BindingInfo&) = default;
    // A copied binder takes over what the scene says, but acts on its own parts.
    BindingInfo& operator=(const BindingInfo& other) {
        MemberName = other.MemberName;
        return *this;
    }

    bool IsBound() const { return !MemberName.empty() && MemberName != "null" && !isMissing; }

    // For most: the value as this type. Another one, or none, is reported and changes nothing.
    template <class T>
    void Show(std::function<void(T)> show) {
        Action = [show = std::move(show)](const Value& value) {
            if (value.IsNone()) throw WrongType("there is no value");
            show(value.As<T>());
        };
    }
};
inline std::string ToText(const BindingInfo& info) { return info.MemberName; }
inline bool FromText(std::string_view text, BindingInfo& info) {
    info.MemberName = text;
    return true;
}

enum class LogicOperator { AND, OR, XOR };
enum class HierarchySort { None, First, Last };
enum class ParameterTypeEnum { Static, Binding, Context, EventData };  // where a command's argument is from
BOOST_DESCRIBE_ENUM(LogicOperator, AND, OR, XOR)
BOOST_DESCRIBE_ENUM(HierarchySort, None, First, Last)
BOOST_DESCRIBE_ENUM(ParameterTypeEnum, Static, Binding, Context, EventData)

// The base of binders: small components beside a part of the interface, which they tie to the model of the
// nearest context. A binder has public BindingInfos, listed in its description, and fills in their actions:
//
//     void FillAmmountBinder::Init() {
//         FillValueBinding.Show<float>([this](float share) { Get<Image>()->fillAmount = share; });
//     }
class BindingBase : public Behaviour, public IBindingElement, public ICheckedContent {
public:
    Ref<Object> BindingProxy;  // looks for the context from here instead

    virtual void Init() = 0;  // once, when it wakes

    BindingContext* Context() const override { return _context; }
    void SetContext(BindingContext* context);
    void FindContext();
    IObservableModel* Model() const override { return _model; }
    void SetModel(IObservableModel* model) override;
    const std::vector<BindingInfo*>& GetBindingInfos();

    void OnBindingMessage(const ObservableMessage& message) override;
    void OnBindingRefresh() final { OnModelChanged(); }
    void CheckContent() override;
    void Awake() override { Init(); }
    void OnEnable() override { FindContext(); }
    void OnDisable() override;
    void OnQuit() override { _isQuitting = true; }
    // Spare from here on: no caller in the game yet.
    virtual void DebugInfo();
    void DoDebug();  // logs the names of its bindings

protected:
    Value GetValue(std::string_view member, const Value& argument = {});
    // Assigns the model's member or calls it. Nothing while it is disabled, has no model, or at the end.
    void SetValue(const BindingInfo& binding, const Value& argument = {});

    virtual void BeforeModelChanged() {}
    virtual void OnModelChanged();  // shows all members; also at a refresh

    // Whether the model's class has all that the scene names. What is missing is logged, and counts as
    // unbound.
    virtual void CheckMembers(const ClassType& type);
    void CheckMember(BindingInfo& info, const ClassType& type) const;
    // Spare from here on: no caller in the game yet.
    static bool Logic(LogicOperator logic, bool a, bool b);

private:
    Ref<BindingContext> _context;
    Ref<IObservableModel> _model;
    std::vector<BindingInfo*> _infos;
    const Type* _checkedType = nullptr;
    bool _isQuitting = false;

    void CheckMembersOnce(const Type* type);
    void Show(BindingInfo& info, const Value& value);

    BOOST_DESCRIBE_CLASS(BindingBase, (Behaviour), (BindingProxy), (), ())
};
