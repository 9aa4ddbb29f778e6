// The named bits of a position: what the words of players, squares and powers are made of.
#pragma once

#include <cstdint>

namespace kelvarion {

inline constexpr int BOARD_SIZE = 25;
inline constexpr int MAX_PLAYERS = 3;
inline constexpr int MAX_WORKERS = 5;  // of one player

// --- Height of a square: 0 to 3 blocks, plus 4 when a dome is on top.
inline constexpr uint32_t DOME_HEIGHT = 4;
inline constexpr uint32_t COMPLETE_TOWER_HEIGHT = 7;

// --- The word of a player: a counter whose meaning belongs to the player's power, and what the player is subject to.
// The same bits in a power's `flags` name the curse that it lays on all opponents.
inline constexpr uint32_t M_COUNT = 31;
inline constexpr uint32_t F_CASTOR_POLLUX_BUILT = 1 << 4;
inline constexpr uint32_t F_APHRODITE = 1 << 5;
inline constexpr uint32_t F_HADES = 1 << 6;
inline constexpr uint32_t F_PERSEPHONE = 1 << 7;
inline constexpr uint32_t F_LIMUS = 1 << 8;
inline constexpr uint32_t F_HYPNUS = 1 << 9;
inline constexpr uint32_t F_HERA = 1 << 10;
inline constexpr uint32_t F_OLDHERA = 1 << 11;
inline constexpr uint32_t F_LOST = 1 << 12;  // has lost and is skipped
inline constexpr uint32_t F_HERO = 1 << 13;  // player: the heroic power is used up; power: it has one
inline constexpr uint32_t F_OUREA = 1 << 14;
inline constexpr uint32_t F_GERAS = 1 << 15;
inline constexpr uint32_t F_HARPIES = 1 << 16;
inline constexpr uint32_t F_KHIONE = 1 << 17;
inline constexpr uint32_t F_DAEDALUS = 1 << 18;
inline constexpr uint32_t F_DORVEK_ARACHNE = 1 << 19;
inline constexpr uint32_t F_ERIS = 1 << 20;
inline constexpr uint32_t F_ADONIS = 1 << 21;  // must end the turn beside Adonis
inline constexpr uint32_t M_CURSES = ~(M_COUNT | F_LOST | F_HERO);

// In a power's `flags`, the counter's bits tell where the power may not play.
inline constexpr uint32_t M_BANS = 31;
inline constexpr uint32_t F_BAN3P = 1;
inline constexpr uint32_t F_BAN4P = 2;
inline constexpr uint32_t F_BAN_BUGGY = 4;
inline constexpr uint32_t F_BAN_WRONG = 8;
inline constexpr uint32_t F_BAN_EXPERIMENTAL = 16;

// --- The global word, entry 0 of the players' words.
inline constexpr uint32_t M_SETUP = 7;        // before play: set-up turns still to come
inline constexpr uint32_t M_ATHENA_LOCK = 3;  // in play: the player whose Athena keeps the others from stepping up
inline constexpr int S_WIND = 3;
inline constexpr uint32_t M_WIND = 15 << S_WIND;  // a direction, or a lull
inline constexpr uint32_t WIND_LULL = 8;
inline constexpr uint32_t F_GAEA = 1 << 7;       // somebody holds Gaea and has workers in reserve
inline constexpr uint32_t F_CHARYBDIS = 1 << 8;  // somebody holds Charybdis

// --- The word of a square: height, worker's owner, worker's index, then the flags.
inline constexpr int S_OWNER = 3;
inline constexpr int S_INDEX = 6;
inline constexpr int S_FLAGS = 9;
inline constexpr uint32_t M_HEIGHT = 7;
inline constexpr uint32_t M_OWNER = 7 << S_OWNER;
inline constexpr uint32_t M_INDEX = 7 << S_INDEX;
inline constexpr uint32_t M_DOMED_OR_OCCUPIED = DOME_HEIGHT | M_OWNER;

// Flags of a square, as Flags(word) gives them.
inline constexpr uint32_t M_TOKEN_OWNER = 3;
inline constexpr int S_TOKEN_STYLE = 2;
inline constexpr uint32_t M_TOKEN_STYLE = 3 << S_TOKEN_STYLE;
inline constexpr uint32_t M_TOKEN_INFO = M_TOKEN_OWNER | M_TOKEN_STYLE;
inline constexpr uint32_t BF_FEMALE = 1 << 4;
inline constexpr uint32_t BF_WIND = 1 << 5;    // the wind's marker stands here
inline constexpr uint32_t BF_MAD = 1 << 6;     // steps only diagonally
inline constexpr uint32_t BF_TRAGIC = 1 << 7;  // can't win by moving, nor finish a tower
inline constexpr uint32_t BF_ORTHO = 1 << 8;   // maze: only orthogonal steps from here
inline constexpr uint32_t BF_DIAG = 1 << 9;    // maze: only diagonal ones
inline constexpr uint32_t M_MAZE = BF_ORTHO | BF_DIAG;
inline constexpr uint32_t M_WORKER_FLAGS = BF_FEMALE | BF_MAD | BF_TRAGIC;             // travel with the worker
inline constexpr uint32_t M_BUILD_KEEP_FLAGS = BF_WIND | BF_MAD | BF_TRAGIC | M_MAZE;  // outlast what is built there

// What tells in a square's word who stands there.
inline constexpr uint32_t M_WORKER_BITS = 3 << S_OWNER | 3 << S_INDEX | M_WORKER_FLAGS << S_FLAGS;

// --- Properties of a power (`powerFlags`).
inline constexpr uint32_t PF_GENDERED = 1;        // workers with an even index are female
inline constexpr uint32_t PF_START_PERIM = 2;     // workers start on the edge
inline constexpr uint32_t PF_START_OPPOSITE = 4;  // and the later ones on the edge opposite to the first
inline constexpr uint32_t PF_SETUP = 8;           // has a set-up turn once the workers stand
inline constexpr uint32_t PF_ADVANCED = 32;
inline constexpr uint32_t PF_VELTHARN_EXP = 64;
inline constexpr uint32_t PF_PROMO = 256;
inline constexpr uint32_t PF_UNIMPLEMENTED = 512;
inline constexpr uint32_t PF_VT_VAR = 1024;
inline constexpr uint32_t PF_RANDOMIZED = 4096;
inline constexpr uint32_t PF_SETUP_EARLY = 8192;           // has a set-up turn before the workers stand
inline constexpr uint32_t PF_PERSEPHONE_FILTER = 1 << 20;  // may have other ways up than a step: look ahead

// --- What has happened in this turn (`turnNotes`).
inline constexpr uint8_t TN_MOVED = 1;
inline constexpr uint8_t TN_MOVED_UP = 2;
inline constexpr uint8_t TN_FILTERING = 4;  // this position belongs to a look-ahead, which sees whole turns

inline constexpr int HERMES_LIMIT = 3;  // level steps that Hermes counts
inline constexpr int CHELONE_MAX_COINS = 4;
inline constexpr int OFF_BOARD = 31;  // a counter that holds a square or a direction, and has none

}  // namespace kelvarion
