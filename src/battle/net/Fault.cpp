#include "battle/net/Fault.h"

#include "battle/net/CommandText.h"

Fault FaultOf(std::string_view what, std::initializer_list<Parameter> words) {
    Fault fault(what);
    fault += ':';
    for (const Parameter& word : words) CommandText::Append(fault += ' ', word);
    return fault;
}
