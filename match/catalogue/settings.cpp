#include "match/catalogue/settings.h"

#include <charconv>

#include "match/catalogue/player_prefs.h"

namespace setting {

bool Entry::isStored() const { return PlayerPrefs::HasKey(key()); }
bool Entry::isDamaged() const { return PlayerPrefs::IsDamaged(key()); }
void Entry::forget() const { PlayerPrefs::DeleteKey(key()); }

bool Flag::operator()() const {
  const std::string text = PlayerPrefs::GetString(key());
  return text == spelling_.on || (text != spelling_.off && otherwise_);
}
void Flag::operator=(bool on) const { PlayerPrefs::SetString(key(), on ? spelling_.on : spelling_.off); }

std::size_t ChoiceEntry::index() const {
  const std::string text = PlayerPrefs::GetString(key(), texts_[otherwise_]);
  for (std::size_t i = 0; i < count_; ++i)
    if (texts_[i] == text) return i;
  return otherwise_;
}
void ChoiceEntry::store(std::size_t index) const { PlayerPrefs::SetString(key(), texts_.at(index)); }

std::string Text::operator()() const { return PlayerPrefs::GetString(key(), otherwise_); }
void Text::operator=(std::string_view text) const { PlayerPrefs::SetString(key(), text); }

int Whole::operator()() const { return PlayerPrefs::GetInt(key(), otherwise_); }
void Whole::operator=(int value) const { PlayerPrefs::SetInt(key(), value); }

int Digits::operator()() const {
  const std::string text = PlayerPrefs::GetString(key());
  int value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  return error == std::errc() && end == text.data() + text.size() ? value : otherwise_;
}
void Digits::operator=(int value) const { PlayerPrefs::SetString(key(), std::to_string(value)); }

float Number::operator()() const { return PlayerPrefs::GetFloat(key(), otherwise_); }
void Number::operator=(float value) const { PlayerPrefs::SetFloat(key(), value); }

}  // namespace setting
