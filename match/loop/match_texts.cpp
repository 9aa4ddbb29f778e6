#include "match/loop/match_texts.h"

namespace {

MatchTexts italian() {
  MatchTexts t;
  t.LocPlayer = "Il giocatore ";
  t.LocPopup1 = "Tempo scaduto!";
  t.LocPopup2 = " non può completare un turno legale!!";
  t.LocPopup5 = "Con questo movimento, il Lavoratore non ha nessuna azione costruzione disponibile!";
  t.LocPopup6 = "Con questa costruzione, il Lavoratore non ha nessun movimento disponibile!";
  t.LocPopup8 =
      "Non puoi completare un turno legalmente. Puoi continuare il tuo turno ma dovrai scegliere di arrenderti!";
  t.LocPopup9 = "Grazie per la tua segnalazione! Ti faremo sapere a breve...";
  t.LocPopup10 =
      "Grazie per la tua segnalazione! Ti faremo sapere a breve... Non sei connesso a Google Play Games, quindi il tuo "
      "messaggio ci è arrivato come Anonimo.";
  t.LocPopup13 =
      "Stiamo avendo problemi ad inviare la segnalazione. Verifica di essere connesso a Internet e prova di nuovo !!";
  return t;
}

}  // namespace

MatchTexts matchTexts(std::string_view language) { return language == "Italian" ? italian() : MatchTexts{}; }
