#include "match/services/online.h"

#include "match/game_manager.h"
#include "runtime/app.h"

CommandSender* Online::GetPS() const {
  for (const runtime::Object* player : gm.app().allByTag("Player"))
    for (const auto& component : player->components())
      if (auto* sender = dynamic_cast<CommandSender*>(component.get()); sender && sender->isMine()) return sender;
  return nullptr;
}

void Online::send(Cmd command, std::vector<CmdValue> arguments) {
  if (CommandSender* sender = GetPS()) sender->send(command, std::move(arguments));
}

bool Online::relay(bool doit, Cmd command, std::vector<CmdValue> arguments) {
  if (doit || !gm.Multiplayer) return false;
  gm.CMDStarted = true;
  send(command, std::move(arguments));
  return true;
}

void Online::DecrementOnlineTimer() {}
void Online::onPauseChanged(bool) {}
