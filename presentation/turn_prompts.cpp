// What the player who acts next reads on his frame.
#include <algorithm>
#include <array>
#include <string>
#include <utility>

#include "presentation/animation.h"
#include "presentation/god_frames.h"
#include "presentation/pawn_animation_controller.h"
#include "runtime/words.h"

namespace {

constexpr std::pair<std::string_view, std::string_view> kItalian[] = {
    {"ADD A WORKER", "AGGIUNGI UN LAVORATORE"},
    {"SELECT A WORKER", "SCEGLI UN LAVORATORE"},
    {"MOVE", "MUOVI"},
    {"BUILD A BLOCK OR DOME", "COSTRUISCI UN BLOCCO O UNA CUPOLA"},
    {"BUILD A BLOCK", "COSTRUISCI UN BLOCCO"},
    {"BUILD A DOME", "COSTRUISCI UNA CUPOLA"},
    {"WON", "VITTORIA"},
    {"MOVE WITHOUT CHANGING LEVEL", "MUOVI SENZA CAMBIARE LIVELLO"},
    {"BUILD A BLOCK OR DOME BEFORE MOVING", "COSTRUISCI UN BLOCCO O UNA CUPOLA PRIMA DI MUOVERE"},
    {"BUILD A BLOCK BEFORE MOVING", "COSTRUISCI UN BLOCCO PRIMA DI MUOVERE"},
    {"BUILD A DOME BEFORE MOVING", "COSTRUISCI UNA CUPOLA PRIMA DI MUOVERE"},
    {"MAKE A WORKER MAD OR PASS", "FAI IMPAZZIRE UN LAVORATORE O PASSA"},
    {"REMOVE A BLOCK OR PASS", "RIMUOVI UN BLOCCO O PASSA"},
    {"BUILD A DOME OR PASS", "COSTRUISCI UNA CUPOLA O PASSA"},
    {"PLACE A TOKEN OR PASS", "PIAZZA UN SEGNALINO O PASSA"},
    {"MOVE AN OPPONENT WORKER OR PASS", "MUOVI UN LAVORATORE AVVERSARIO O PASSA"},
    {"MOVE AN OPPONENT WORKER", "MUOVI UN LAVORATORE AVVERSARIO"},
    {"MOVE TALUS OR PASS", "MUOVI TALO O PASSA"},
    {"ADD A WORKER (FEMALE WORKER FIRST)", "AGGIUNGI UN LAVORATORE (PRIMA IL LAVORATORE FEMMINA)"},
    {"ADD A WORKER OR PASS", "AGGIUNGI UN LAVORATORE O PASSA"},
    {"SWAP WORKERS OR PASS", "SCAMBIA I LAVORATORI O PASSA"},
    {"MOVE OR BANISH", "MUOVI O FORZA IN UN ANGOLO"},
    {"BANISH THE OPPONENT", "FORZA IN UN ANGOLO L'AVVERSARIO"},
    {"MOVE (BUT NOT UP)", "MUOVI (MA NON SALIRE)"},
    {"SELECT A WORKER OR FORCE A WORKER", "SCEGLI UN LAVORATORE O FORZA UN LAVORATORE"},
    {"REMOVE A WORKER OR PASS", "RIMUOVI UN LAVORATORE O PASSA"}};

// Longer ones first: a shorter one may be a part of them.
constexpr std::pair<std::string_view, std::string_view> kWordsBesideCoins[] = {
    {"MOVE", "MUOVI"},
    {"BUILD A BLOCK OR DOME", "COSTRUISCI UN BLOCCO O UNA CUPOLA"},
    {"BUILD A BLOCK", "COSTRUISCI UN BLOCCO"},
    {"BUILD A DOME", "COSTRUISCI UNA CUPOLA"}};

bool replace(std::string& text, std::string_view what, std::string_view with) {
  bool found = false;
  for (std::size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += with.size(), found = true)
    text.replace(at, what.size(), with);
  return found;
}

std::string inItalian(std::string prompt) {
  if (replace(prompt, "COIN LEFT", "MONETA RIMASTA") || replace(prompt, "COINS LEFT", "MONETE RIMASTE"))
    for (const auto& [english, italian] : kWordsBesideCoins) replace(prompt, english, italian);
  const auto* entry = std::ranges::find(kItalian, prompt, [](const auto& row) { return row.first; });
  return entry == std::end(kItalian) ? prompt : std::string(entry->second);
}

// What the engine calls a step isn't always what helps a player.
struct Words {
  std::string_view step, english, italian;
};
constexpr Words kClearer[] = {
    {"SET WIND SOURCE", "TAP WHERE THE WIND GOES", "TOCCA DOVE VA IL VENTO"},
    {"SET WIND SOURCE OR PASS", "TAP WHERE THE WIND GOES", "TOCCA DOVE VA IL VENTO"},
    {"PERFORM SETUP ACTION", "TAP WHERE YOUR SONG LURES", "TOCCA DOVE ATTIRA IL CANTO"},
    {"PERFORM SETUP ACTION OR PASS", "TAP WHERE YOUR SONG LURES", "TOCCA DOVE ATTIRA IL CANTO"},
    {"CHOOSE WHO FOLLOWS", "CHOOSE WHO FOLLOWS", "SCEGLI CHI LO SEGUE"},
    {"BUILD OR MOVE ANOTHER WORKER", "BUILD, OR MOVE THE OTHER WORKER INSTEAD",
     "COSTRUISCI, O MUOVI INVECE L'ALTRO LAVORATORE"}};

}  // namespace

runtime::Sequence PawnAnimationController::StartGlowPlayerTurn(int player) {
  if (auto* frame = GodFrameController::of(player)) frame->StartGlow();
  return animation::over();
}

runtime::Sequence PawnAnimationController::StopGlowPlayerTurn(int player) {
  if (auto* frame = GodFrameController::of(player)) frame->StopGlow();
  return animation::over();
}

runtime::Sequence PawnAnimationController::SetGodActionText(int player, std::string text) {
  text = runtime::upper(std::move(text));
  const auto* clearer = std::ranges::find(kClearer, text, &Words::step);
  text = clearer == std::end(kClearer) ? runtime::localized(text, inItalian(text))
                                       : runtime::localized(clearer->english, clearer->italian);
  if (auto* frame = GodFrameController::of(player)) frame->SetGodActionText(std::move(text));
  return animation::over();
}

runtime::Sequence PawnAnimationController::StartGodFrameGlow(int player) {
  if (auto* frame = GodFrameController::of(player)) frame->StartGlowPower();
  return animation::over();
}

runtime::Sequence PawnAnimationController::StopGodFrameGlow(int player) {
  if (auto* frame = GodFrameController::of(player)) frame->StopGlowPower();
  return animation::over();
}
