#include "app/companion/companion_log_file.h"

#include <algorithm>
#include <charconv>
#include <filesystem>
#include <optional>
#include <pugixml.hpp>
#include <sstream>

#include "match/services/account.h"
#include "runtime/app.h"
#include "runtime/files.h"
#include "runtime/utf8.h"
#include "runtime/words.h"

using runtime::Words;
namespace fs = std::filesystem;

namespace {

constexpr const char *kRoot = "CompanionLogRecord", *kList = "Record", *kEntry = "Data";

[[noreturn]] void fail(const Words& words, std::initializer_list<std::string_view> values, const std::string& reason) {
  runtime::App::current().log("Companion log: " + runtime::inEnglish(words, values) + " (" + reason + ")");
  throw CompanionLogError(runtime::say(words, values));
}

std::string nameOf(const fs::path& file) {
  return file.parent_path().filename().string() + "/" + file.filename().string();
}

// None: this app keeps nothing.
std::optional<fs::path> logFile() {
  const std::string& folder = runtime::App::current().options().dataFolder;
  if (folder.empty()) return {};
  const fs::path file = fs::path(folder) / "xml" / "CompanionLogRecord.xml";
  runtime::makeFolders(file.parent_path());  // if it can't be made, writing says so
  return file;
}

fs::path fileToChange() {
  if (const auto file = logFile()) return *file;
  fail(Words("The game is open twice. Only the first one keeps a log."), {}, "no data folder");
}

// False: there is no file, or nothing in it.
bool load(const fs::path& file, pugi::xml_document& tree) {
  std::error_code error;
  if (fs::status(file, error).type() == fs::file_type::not_found) {
    runtime::App::current().note("XML file does not exist.");
    return false;
  }
  std::string text;
  if (const std::error_code unread = runtime::readFile(file, text))
    fail(Words("The log of your matches can't be opened now. It stays as it is: {}"), {nameOf(file)}, unread.message());
  if (text.empty()) return false;
  // A name may be made of blanks.
  const auto result = tree.load_string(text.c_str(), pugi::parse_default | pugi::parse_ws_pcdata_single);
  if (result && tree.child(kRoot)) return true;
  runtime::App::current().log("Companion log: " + nameOf(file) + " is damaged (" +
                              (result ? "another root element" : result.description()) + ")");
  CompanionLogError damaged(runtime::say("The log of your matches can't be read. It will be kept beside the new one."));
  damaged.isDamaged = true;
  throw damaged;
}

// --- One entry

int number(const pugi::xml_node& entry, const char* field) {
  const std::string_view text = runtime::trimmed(entry.child_value(field));
  int value = 0;
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
  return error == std::errc() && end == text.data() + text.size() ? value : 3;
}

CompanionLogData entryOf(const pugi::xml_node& node) {
  return {.id = number(node, "id"),
          .godWinner = node.child_value("godWinner"),
          .godLoser = node.child_value("godLoser"),
          .advantage = std::clamp(number(node, "advantage"), 1, 5),
          .rating = std::clamp(number(node, "rating"), 1, 5),
          .Player1Name = node.child_value("Player1Name"),
          .Player2Name = node.child_value("Player2Name")};
}

// Without the characters that XML can't hold, not even in another spelling.
std::string storable(std::string_view text) {
  std::string kept;
  for (std::size_t at = 0; at < text.size();) {
    const char32_t c = runtime::nextCharacter(text, at);
    const bool blank = c == '\t' || c == '\n' || c == '\r';
    if ((c >= 0x20 || blank) && (c < 0xD800 || c > 0xDFFF) && c != 0xFFFE && c != 0xFFFF)
      runtime::appendCharacter(kept, c);
  }
  return kept;
}

void append(pugi::xml_node list, const CompanionLogData& entry) {
  pugi::xml_node node = list.append_child(kEntry);
  const auto write = [&](const char* field, const std::string& text) {
    node.append_child(field).text().set(storable(text).c_str());
  };
  write("id", std::to_string(entry.id));
  write("godWinner", entry.godWinner);
  write("godLoser", entry.godLoser);
  write("advantage", std::to_string(entry.advantage));
  write("rating", std::to_string(entry.rating));
  write("Player1Name", entry.Player1Name);
  write("Player2Name", entry.Player2Name);
}

// --- The whole file

void replaceAll(std::string& text, std::string_view what, std::string_view with) {
  std::string out;
  std::size_t from = 0;
  for (std::size_t at; (at = text.find(what, from)) != std::string::npos; from = at + what.size())
    out.append(text, from, at - from).append(with);
  text = out.append(text, from);
}

std::string written(pugi::xml_document& tree) {
  pugi::xml_node head = tree.prepend_child(pugi::node_declaration);
  head.append_attribute("version") = "1.0";
  head.append_attribute("encoding") = "utf-8";
  std::ostringstream out;
  tree.save(out, "  ", pugi::format_default, pugi::encoding_utf8);
  std::string text = std::move(out).str();
  // The copy of the progress is one text with this file in it: there "@@" parts the pieces, and "EQUAL" stands for "=".
  replaceAll(text, "@@", "&#64;&#64;");
  replaceAll(text, "EQUAL", "&#69;QUAL");
  return text;
}

void save(const fs::path& file, const std::string& text) {
  if (const std::error_code error = runtime::replaceFile(file, text))
    fail(Words("The log of your matches can't be written: {}"), {nameOf(file)}, error.message());
}

CompanionLogRecord recordOf(const pugi::xml_document& tree) {
  CompanionLogRecord record;
  for (const pugi::xml_node& node : tree.child(kRoot).child(kList).children(kEntry))
    record.data.push_back(entryOf(node));
  return record;
}

pugi::xml_node addList(pugi::xml_document& tree) {
  pugi::xml_node root = tree.append_child(kRoot);
  root.append_attribute("xmlns:xsi") = "http://www.w3.org/2001/XMLSchema-instance";
  root.append_attribute("xmlns:xsd") = "http://www.w3.org/2001/XMLSchema";
  return root.append_child(kList);
}

void copyProgress() {
  if (Account::current().signedIn()) Account::current().saveProgress();
}

}  // namespace

namespace companion_log {

CompanionLogRecord read() {
  const auto file = logFile();
  pugi::xml_document tree;
  return file && load(*file, tree) ? recordOf(tree) : CompanionLogRecord();
}

void add(CompanionLogData entry) {
  const fs::path file = fileToChange();
  pugi::xml_document tree;
  if (!load(file, tree)) {
    if (fs::exists(file)) Account::current().companionLogGotLost();
    addList(tree);
  }
  pugi::xml_node list = tree.child(kRoot).child(kList);
  if (!list) list = tree.child(kRoot).append_child(kList);
  if (list.first_child().type() == pugi::node_pcdata) list.remove_child(list.first_child());  // an empty list's blanks
  const auto entries = list.children(kEntry);
  entry.id = int(std::distance(entries.begin(), entries.end()));
  append(list, entry);
  save(file, written(tree));
  copyProgress();
}

void remove(std::size_t place, const CompanionLogData& entry) {
  const fs::path file = fileToChange();
  pugi::xml_document tree;
  if (load(file, tree)) {
    pugi::xml_node list = tree.child(kRoot).child(kList);
    pugi::xml_node node = list.child(kEntry);
    for (; place > 0 && node; --place) node = node.next_sibling(kEntry);
    if (node && entryOf(node) == entry) {
      list.remove_child(node);
      save(file, written(tree));
    }
  }
  copyProgress();
}

void putAside() {
  const fs::path file = fileToChange();
  std::error_code error;
  if (runtime::keepAside(file).empty() || !fs::remove(file, error))
    fail(Words("The log of your matches can't be put aside: {}"), {nameOf(file)}, error.message());
  Account::current().companionLogGotLost();
}

void removeAll() {
  const fs::path file = fileToChange();
  std::error_code error;
  if (!fs::remove(file, error) && !error) runtime::App::current().note("XML file does not exist.");
  if (error) fail(Words("The log of your matches can't be deleted: {}"), {nameOf(file)}, error.message());
}

std::optional<std::string> text() {
  const auto file = logFile();
  std::string all;
  const std::error_code error =
      file ? runtime::readFile(*file, all) : std::make_error_code(std::errc::no_such_file_or_directory);
  if (error == std::errc::no_such_file_or_directory) return {};
  return error ? "" : all;  // one that can't be read is no empty one: its matches would count as deleted on all devices
}

std::optional<CompanionLogRecord> parse(const std::string& text) {
  pugi::xml_document tree;
  const auto result = tree.load_string(text.c_str(), pugi::parse_default | pugi::parse_ws_pcdata_single);
  if (!result || !tree.child(kRoot)) return {};
  return recordOf(tree);
}

std::string textOf(const CompanionLogRecord& record) {
  pugi::xml_document tree;
  pugi::xml_node list = addList(tree);
  int id = 0;
  for (CompanionLogData entry : record.data) {
    entry.id = id++;
    append(list, entry);
  }
  return written(tree);
}

void replace(const std::string& text) {
  const auto file = logFile();
  std::error_code error;
  if (!file) return;
  if (text.empty())
    fs::remove(*file, error);
  else
    error = runtime::replaceFile(*file, text);
  if (error) runtime::App::current().log("The log of another device can't be kept here: " + error.message());
}

}  // namespace companion_log
