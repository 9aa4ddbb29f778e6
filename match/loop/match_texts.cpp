#include "match/loop/match_texts.h"

namespace {

MatchTexts italian() {
  MatchTexts t;
  t.LocPlayer = "Il giocatore ";
  t.LocPopup1 = "Tempo scaduto!";
  t.LocPopup2 = " non può finire questo turno.";
  t.LocPopup5 = "Dopo questa mossa il tuo Lavoratore non può costruire.";
  t.LocPopup6 = "Dopo questa costruzione il tuo Lavoratore non può muoversi.";
  t.LocPopup8 = "Nessuna mossa ti permette di finire il turno. Puoi provare, ma alla fine dovrai arrenderti.";
  t.LocPopup9 = "Grazie per la tua segnalazione! Ti faremo sapere a breve...";
  t.LocPopup10 = "Grazie per la tua segnalazione! Ti faremo sapere a breve...";
  t.LocPopup13 = "Non siamo riusciti a inviare la segnalazione. Controlla la connessione e riprova.";
  return t;
}

}  // namespace

MatchTexts matchTexts(std::string_view language) { return language == "Italian" ? italian() : MatchTexts{}; }
