#include "scenes/captions.h"

#include <algorithm>
#include <iterator>

#include "runtime/app.h"
#include "runtime/words.h"

namespace scenes {

namespace {

constexpr std::pair<std::string_view, std::string_view> kCaptions[] = {
    {"PAUSE", "PAUSA"},
    {"RESUME", "RIPRENDI"},
    {"RESTART", "RICOMINCIA"},
    {"SWAP GODS", "SCAMBIA GLI DEI"},
    {"QUIT", "ESCI"},
    {"EXIT", "ESCI"},
    {"CANCEL", "ANNULLA"},
    {"PASS THE DEVICE", "PASSA IL DISPOSITIVO"},
    {"TAP TO CLOSE", "TOCCA PER CHIUDERE"},
    {"NO MOVES", "NESSUNA MOSSA"},
    {"UNDO", "ANNULLA"},
    {"PLAY AGAIN", "GIOCA ANCORA"},
    {"VICTORY", "VITTORIA"},
    {"DEFEAT", "SCONFITTA"},
    {"DRAW", "PAREGGIO"},
    {"BEFORE YOU BEGIN", "PRIMA DI COMINCIARE"},
    {"Each turn: move a Worker, then build with it.", "A ogni turno muovi un Lavoratore, che poi costruisce."},
    {"Climb one level at a time.\nGo down as far as you like.", "Sali un livello alla volta.\nScendi quanto vuoi."},
    {"A dome closes a tower: nobody goes up there any more.", "Una cupola chiude la torre: lì non si sale più."},
    {"Step up onto the third level, and you win.", "Sali al terzo livello e hai vinto."},
    {"If none of your Workers can move, you lose.", "Se nessuno dei tuoi Lavoratori può muoversi, hai perso."},
    {"FOR ALL THE RULES, SEE MAIN MENU > COMPANION > TUTORIALS.",
     "TROVI TUTTE LE REGOLE IN MENU PRINCIPALE > AL TAVOLO > TUTORIAL."},
    {"LEAVE THE MATCH?", "LASCIARE LA PARTITA?"},
    {"LEAVE", "LASCIA"},
    {"RESTART THE MATCH?", "RICOMINCIARE LA PARTITA?"},
    {"PLAY", "GIOCA"},
    {"COMPANION", "AL TAVOLO"},
    {"BACK", "INDIETRO"},
    {"ODYSSEY MAP", "MAPPA ODISSEA"},
    {"MAIN MENU", "MENU PRINCIPALE"},
    {"BASE GAME", "GIOCO BASE"},
    {"HEROES", "EROI"},
    {"PICK", "PRENDI"},
    {"CLOSE", "CHIUDI"},
    {"SEND", "INVIA"},
    {"NO INTERNET CONNECTION", "NESSUNA CONNESSIONE A INTERNET"},
    {"CONTINUE TO ODYSSEY", "CONTINUA L'ODISSEA"},
    {"A search is running. Stop it first.", "È in corso una ricerca. Prima va fermata."},
    {"LOCAL", "LOCALE"},
    {"ODYSSEY", "ODISSEA"},
    {"GUIDED FIRST GAME", "PRIMA PARTITA GUIDATA"},
    {"A GAME BY", "UN GIOCO DI"},
    {"MADE WITH", "FATTO CON"},
    {"FONTS", "CARATTERI"},
    {"THANK YOU", "GRAZIE"},
    {"To everybody who builds, climbs\nand asks for one more game.",
     "A chi costruisce, sale\ne chiede ancora una partita."},
    {"CONTINUE", "CONTINUA"},
    {"COLOUR", "COLORE"},
    {"TO THE MENUS", "AI MENU"},
    {"The code is on your clipboard. Send it to your friend.", "Il codice è negli appunti. Mandalo al tuo amico."},
    {"Nobody here yet. Check your connection, or just wait a little longer.",
     "Ancora nessuno. Controlla la connessione, o aspetta un altro po'."},
    {"Drawing lots: who offers, who picks?", "Si tira a sorte: chi offre, chi sceglie?"},
    {"Your opponent is choosing two gods for you.", "Il tuo avversario sceglie due divinità per te."},
    {"Your opponent picks one of these. You play the other.",
     "Il tuo avversario sceglie una di queste. Tu giochi con l'altra."},
    {"Which one do you play?", "Con quale vuoi giocare?"},
    {"Taking too long? You may leave: your rating stays.", "Ci vuole troppo? Puoi uscire: il punteggio resta."},
    {"START MATCH", "INIZIA LA PARTITA"},
    {"CHOOSE A GOD", "SCEGLI UNA DIVINITÀ"},
    {"NOBODY FOUND", "NESSUNO TROVATO"},
    {"START", "INIZIA"},
    {"FIND MATCH", "CERCA AVVERSARIO"},
    {"NEW ROOM", "NUOVA STANZA"},
    {"LIST ROOMS", "ELENCO STANZE"},
    {"JOIN ROOM", "ENTRA"},
    {"RANDOM GODS", "DEI A CASO"},
    {"ONE OF FOUR", "UNO SU QUATTRO"},
    {"I CUT, YOU CHOOSE", "IO DIVIDO, TU SCEGLI"},
    {"ELIMINATION", "ELIMINAZIONE"},
    {"ALL GODS", "TUTTI GLI DEI"},
    {"WON", "VINTA"},
    {"SETTINGS", "IMPOSTAZIONI"},
    {"FEEDBACK", "OPINIONI"},
    {"THE RULES", "LE REGOLE"},
    {"VIDEO: BASE GAME", "VIDEO: GIOCO BASE"},
    {"VIDEO: VELTHARN", "VIDEO: VELTHARN"},
    {"READ THE RULES", "LEGGI LE REGOLE"},
    {"ACHIEVEMENTS", "OBIETTIVI"},
    {"RATINGS", "CLASSIFICA"},
    {"To compare your rating with others you need a server.",
     "Per confrontare il tuo punteggio con gli altri serve un server."},
    // Online play
    {"RATING", "PUNTEGGIO"},
    {"PRIVATE MATCH", "PARTITA PRIVATA"},
    {"PLAY WITH A FRIEND", "GIOCA CON UN AMICO"},
    {"CREATE MATCH", "CREA PARTITA"},
    {"JOIN MATCH", "UNISCITI"},
    {"or type the code of your friend's match:", "o scrivi il codice della partita del tuo amico:"},
    {"This code doesn't exist. Six digits, please.", "Questo codice non esiste. Servono sei cifre."},
    {"PLAY ONLINE HERE?", "GIOCARE ONLINE QUI?"},
    {"You have signed in on another device. Only one at a time can play online.",
     "Hai effettuato l’accesso su un altro dispositivo. Si gioca online solo su uno alla volta."},
    {"PLAY HERE", "GIOCA QUI"},
    {"NOT NOW", "NON ORA"},
    // The companion for the physical board
    {"TUTORIALS", "TUTORIAL"},
    {"SELECT GODS", "SCEGLI GLI DEI"},
    {"SEE MATCHES", "VEDI PARTITE"},
    {"LOG MATCH", "REGISTRA PARTITA"},
    {"BUY BOARD GAME", "COMPRA IL GIOCO"},
    {"RANDOM", "A CASO"},
    {"DRAFT", "SELEZIONE"},
    {"CHOOSE", "SCELTA LIBERA"},
    {"BALANCED", "EQUILIBRATI"},
    {"Each god's power in a short video.", "Il potere di ogni divinità in un breve video."},
    {"Who plays tonight? By chance, by draft or by choice.", "Chi gioca stasera? A caso, a turno o a scelta."},
    {"Keep a record of your matches at the table.", "Annota le tue partite al tavolo."},
    {"Two gods of the ticked sets, well matched if BALANCED is on.",
     "Due divinità dai set scelti, alla pari se EQUILIBRATI è attivo."},
    {"Twelve gods face up: take turns to pick.", "Dodici divinità scoperte: scegliete a turno."},
    {"Any two gods you like.", "Due divinità qualsiasi, a piacere."},
    {"LOG THIS MATCH", "REGISTRA LA PARTITA"},
    {"WHO WON? TAP THE GOD.", "CHI HA VINTO? TOCCA LA DIVINITÀ."},
    {"How good was the match?", "Com'è stata la partita?"},
    {"Which god was stronger?", "Quale divinità era più forte?"},
    {"LOG", "REGISTRA"},
    {"MATCHES AT THE TABLE", "PARTITE AL TAVOLO"},
    {"No matches yet. Play one at the table, then log it.",
     "Ancora nessuna partita. Giocane una al tavolo e registrala."},
    {"WINNER", "VINCE"},
    {"DELETE", "ELIMINA"},
};

constexpr bool standsTwice() {
  for (std::size_t i = 0; i < std::size(kCaptions); ++i)
    for (std::size_t j = 0; j < i; ++j)
      if (kCaptions[i].first == kCaptions[j].first) return true;
  return false;
}
static_assert(!standsTwice(), "only the first row of a caption would count");

}  // namespace

std::string_view italianFor(std::string_view english) {
  const auto* row = std::ranges::find(kCaptions, english, [](const auto& r) { return r.first; });
  return row == std::end(kCaptions) ? std::string_view() : row->second;
}

void Caption::awaken() {
  shown_ = english_;
  app().languageChanged.add(this, [this] { follow(); });
  follow();
}

void Caption::onDestroyed() { app().languageChanged.remove(this); }

// What code has written meanwhile stays.
void Caption::follow() {
  auto& words = *object().get<runtime::Text>();
  if (words.text != shown_) return;
  words.text = shown_ = runtime::localized(english_, italianFor(english_));
}

}  // namespace scenes
