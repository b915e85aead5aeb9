/*
 * Carries out the callbacks of an event by looking up each method by name on its target or asset.
 * The function for the list calls the one for a single callback inside a try block, so an
 * exception ends that callback alone.
 */
#include "engine/objects/callbacks.h"
#include "base/log.h"
#include "base/reflect/value_reader.h"
#include "engine/objects/by_name.h"
#include "engine/objects/object.h"

namespace {
void Call(const Callback& callback, const Value& eventArgument) {
    // A fixed argument takes the place of the event's own; a JSON null counts as no fixed
    // argument.
    const boost::json::value& fixed = callback.argument;
    Value argument = eventArgument;
    if (fixed.is_string())
        argument = Value(std::string_view(fixed.get_string()));
    else if (!fixed.is_null())
        argument = Value(TextOf(fixed));  // becomes what the method takes

    Value receiver = callback.target ? Value(callback.target.Get()) : Value(callback.asset.Get());
    NamedMember member = NamedMember::Find(receiver, callback.method);
    if (!member) return;
    if (member.IsRoutine())
        callback.target->StartRoutine(member.MakeRoutine(argument));
    else
        member.Command(argument);
}
}  // namespace

void Call(const std::vector<Callback>& callbacks, const Value& eventArgument) {
    for (const Callback& callback : std::vector(callbacks)) {  // a copy: one may destroy their owner
        // Tested when its turn comes and not beforehand, since an earlier callback may have
        // destroyed this target.
        if (!callback.target && !callback.asset) continue;
        try {
            Call(callback, eventArgument);
        } catch (const std::exception& error) {
            LogError("The callback ", callback.method, " failed: ", error.what());
        }
    }
}
