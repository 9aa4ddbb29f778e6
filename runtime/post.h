// Post: one account's connection to the place where devices meet: letters to another account, and shelves on which an
// account keeps what others (or its own next device) may read.
//
// It is a service of the App (`app().post`), null without an account. Answers and letters arrive in step 1 of a frame,
// beside those of Jobs, and are dropped when their owner is gone. Texts that others have kept are as they wrote them:
// whoever reads them checks them.
//
// shelf                   written by     read by        holds
// rooms/ACCOUNT           the account    all            while it is connected (`keepWhileHere`)
// scores/BOARD/ACCOUNT    the account    all            its entry on a board
// save/ACCOUNT/NAME       the account    the account    progress, achievements
#pragma once

#include <cstddef>
#include <functional>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "runtime/signal.h"

namespace runtime {

class Component;

struct Letter {
  std::string from;  // certain: the place where devices meet vouches for it
  std::string topic;
  std::vector<std::byte> bytes;
};

struct Kept {
  std::string shelf, text;
  // Whose it is: the last part of "rooms/ann" and "scores/God/ann", the middle of "save/ann/x".
  std::string account() const;
};

class Post {
 public:
  virtual ~Post() = default;

  virtual const std::string& account() const = 0;
  virtual bool connected() const = 0;
  virtual std::string trouble() const = 0;  // why there is no connection, in words: no answer, wrong key
  // Another device of this account has taken its place: it takes that back. Letters that came meanwhile are lost. Who
  // only connects takes it as long as the other one has nothing on rooms/ACCOUNT.
  virtual void returnHere() = 0;

  virtual void send(std::string_view to, std::string_view topic, std::span<const std::byte>) = 0;  // once, in order
  // From now on only this account's letters and one's own arrive: nobody else can fill what waits for a device whose
  // line is lost. Empty: everybody's.
  virtual void hearOnly(std::string_view account) = 0;
  // An empty text takes the entry away. `done` hears whether it is kept now.
  virtual void keep(std::string_view shelf, std::string_view text, std::function<void(bool kept)> done = {}) = 0;
  virtual void keepWhileHere(std::string_view text) = 0;  // on rooms/ACCOUNT; gone with the connection

  // All entries of "scores/Kelvarion/+". Nothing: it failed, or ten seconds are over. An empty list: there is nothing.
  virtual void read(Component& owner, std::string_view shelves,
                    std::function<void(std::optional<std::vector<Kept>>)>) = 0;
  // The entry now (empty: there is none), and at each change.
  virtual void watch(Component& owner, std::string_view shelf, std::function<void(std::string_view text)>) = 0;

  virtual void deliver() = 0;               // the App calls it in step 1 of each frame
  virtual void finish(double longest) = 0;  // sends what is left, before the program ends; in real seconds

  Signal<const Letter&> arrived;
};

}  // namespace runtime
