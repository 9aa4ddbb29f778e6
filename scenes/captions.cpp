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
    {"Climb one level at a time.\nGo down as far as you like.", "Sali un livello alla volta.\nScendi quanto vuoi."},
    {"A dome closes a tower: nobody goes up there any more.", "Una cupola chiude la torre: lì non si sale più."},
    {"Step up onto the third level, and you win.", "Sali al terzo livello e hai vinto."},
    {"If none of your workers can move, you lose.", "Se nessuno dei tuoi lavoratori può muoversi, hai perso."},
    {"THIS IS A BASIC TUTORIAL. CHECK OUT THE HELPER SECTION FOR MORE RULES INFO.",
     "QUESTO E' UN TUTORIAL BASE. ACCEDI ALLA SEZIONE AIUTO PER MAGGIORI CHIARIMENTI SULLE REGOLE."},
    {"LEAVE THE MATCH?", "LASCIARE LA PARTITA?"},
    {"LEAVE", "LASCIA"},
    {"START ANEW?", "RICOMINCIARE?"},
    {"PLAY", "GIOCA"},
    {"COMPANION", "COMPAGNO"},
    {"BACK", "INDIETRO"},
    {"< BACK", "< INDIETRO"},
    {"MAIN MENU", "MENU PRINCIPALE"},
    {"BASE GAME", "GIOCO BASE"},
    {"HEROES", "EROI"},
    {"KEEP", "PRENDI"},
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
    {"LETTERS", "CARATTERI"},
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
    {"< LEAVE", "< LASCIA"},
    {"CHOOSE A GOD", "SCEGLI UN DIO"},
    {"START", "INIZIA"},
    {"FIND MATCH", "CERCA PARTITA"},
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
    {"FILM: BASE GAME", "FILMATO: GIOCO BASE"},
    {"FILM: VELTHARN", "FILMATO: VELTHARN"},
    {"READ THE RULES", "LEGGI LE REGOLE"},
    {"ACHIEVEMENTS", "OBIETTIVI"},
    {"RATINGS", "CLASSIFICA"},
    {"Your trophies stand beside each god. To compare them and your rating with others you need a server.",
     "I tuoi trofei stanno accanto a ogni dio. Per confrontare quelli e il tuo punteggio con gli altri serve un "
     "server."},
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
    {"LOG MATCH", "REGISTRA PARTITA"},
    {"BUY BOARD GAME", "COMPRA IL GIOCO"},
    {"RANDOM", "A CASO"},
    {"DRAFT", "SELEZIONE"},
    {"CHOOSE", "SCELTA LIBERA"},
    {"BALANCED", "EQUILIBRATI"},
    {"Each god's power in a short film.", "Il potere di ogni dio in un breve filmato."},
    {"Who plays tonight? By chance, by draft or by choice.", "Chi gioca stasera? A caso, a turno o a scelta."},
    {"Keep a record of your matches at the table.", "Annota le tue partite al tavolo."},
    {"Two gods of the ticked sets, well matched if BALANCED is on.",
     "Due dei dei set scelti, alla pari con EQUILIBRATI."},
    {"Twelve gods lie open; you take turns.", "Dodici dei scoperti: scegliete a turno."},
    {"Any two gods you like.", "Due dei qualsiasi, a piacere."},
    {"LOG THIS MATCH", "REGISTRA LA PARTITA"},
    {"WHO WON? TAP THE GOD.", "CHI HA VINTO? TOCCA LA DIVINITÀ."},
    {"How good was the match?", "Com'è stata la partita?"},
    {"Which god was stronger?", "Quale divinità era più forte?"},
    {"LOG", "REGISTRA"},
    {"SKIP", "SALTA"},
    {"MATCHES AT THE TABLE", "PARTITE AL TAVOLO"},
    {"No matches yet. Play one at the table, then log it.",
     "Ancora nessuna partita. Giocatene una al tavolo e registratela."},
    {"WINNER", "VINCE"},
    {"DELETE", "ELIMINA"},
    {"DELETE THIS MATCH?", "ELIMINARE QUESTA PARTITA?"},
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
