#include "match/commands/commands.h"

#include <utility>

Command::Command() = default;
Command::Command(const Command&) = default;
Command::Command(Command&&) noexcept = default;
Command& Command::operator=(const Command&) = default;
Command& Command::operator=(Command&&) noexcept = default;
Command::~Command() = default;

template <class One>
requires isKindOf<One, AnyCommand>
[[gnu::noinline, gnu::used]] Command::Command(One one) : AnyCommand(std::in_place_type<One>, std::move(one)) {}

template <class... All>
[[gnu::used]] void makeEach(std::variant<All...>*) {
  (void(Command(All{})), ...);
}
template void makeEach(AnyCommand*);
