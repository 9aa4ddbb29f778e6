#include "runtime/files.h"

#include <fcntl.h>
#include <sys/stat.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <chrono>
#include <thread>
#include <vector>

namespace runtime {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view kHalfMade = ".new";

std::error_code errorOf(int reason) { return {reason, std::generic_category()}; }

// 0: it is root's, or nobody asks, as this isn't root.
uid_t ownerOf(const fs::path& folder, gid_t& group) {
  struct stat about {};
  if (::geteuid() != 0 || ::stat(folder.empty() ? "." : folder.c_str(), &about) != 0) return 0;
  group = about.st_gid;
  return about.st_uid;
}

int readOnce(const fs::path& file, std::string& text) {
  text.clear();
  const int source = ::open(file.c_str(), O_RDONLY | O_CLOEXEC);
  if (source < 0) return errno;
  int reason = 0;
  char part[1 << 16];
  for (ssize_t count = 1; count != 0 && reason == 0;) {
    count = ::read(source, part, sizeof part);
    if (count > 0) text.append(part, std::size_t(count));
    if (count < 0 && errno != EINTR) reason = errno;
  }
  ::close(source);
  return reason;
}

}  // namespace

std::error_code readFile(const fs::path& file, std::string& text) {
  constexpr int kTries = 10;
  for (int i = 1;; ++i) {
    const int reason = readOnce(file, text);
    const bool mayPass =
        reason == EIO || reason == ESTALE || reason == ETIMEDOUT || reason == EMFILE || reason == ENFILE;
    if (!mayPass || i == kTries) return errorOf(reason);
    std::this_thread::sleep_for(std::chrono::milliseconds(100));
  }
}

std::error_code replaceFile(const fs::path& file, const std::string& text) {
  makeFolders(file.parent_path());  // if it can't, opening the file tells why
  // Two games at once on one folder must not write into each other's half-made file.
  const fs::path beside = file.string() + '.' + std::to_string(::getpid()) + std::string(kHalfMade);
  const int target = ::open(beside.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
  if (target < 0) return errorOf(errno);

  int reason = 0;
  gid_t group = 0;
  if (const uid_t owner = ownerOf(file.parent_path(), group); owner != 0 && ::fchown(target, owner, group) != 0)
    reason = errno;
  for (std::size_t done = 0; done < text.size() && reason == 0;) {
    const auto count = ::write(target, text.data() + done, text.size() - done);
    if (count > 0) done += std::size_t(count);
    if (count < 0 && errno != EINTR) reason = errno;
  }
  if (reason == 0 && ::fsync(target) != 0) reason = errno;  // on the disk before the name points to it
  ::close(target);
  if (reason == 0 && ::rename(beside.c_str(), file.c_str()) != 0) reason = errno;
  if (reason != 0) ::unlink(beside.c_str());
  return errorOf(reason);
}

std::error_code makeFolders(const fs::path& folder) {
  std::error_code error;
  if (folder.empty() || fs::exists(folder, error)) return {};
  const fs::path above = folder.has_filename() ? folder.parent_path() : folder.parent_path().parent_path();
  if (error = makeFolders(above); error) return error;
  if (!fs::create_directory(folder, error)) return error;
  gid_t group = 0;
  if (const uid_t owner = ownerOf(above, group); owner != 0 && ::chown(folder.c_str(), owner, group) != 0)
    return errorOf(errno);
  return {};
}

fs::path keepAside(const fs::path& file) {
  std::error_code error;
  fs::path aside = file.string() + ".damaged";
  for (int i = 2; fs::exists(aside, error); ++i) aside = file.string() + ".damaged" + std::to_string(i);
  fs::create_hard_link(file, aside, error);  // needs no room on the disk, but not every disk knows it
  if (std::string text; error && !(error = readFile(file, text))) error = replaceFile(aside, text);
  return error ? fs::path() : aside;
}

void removeHalfMade(const fs::path& file) {
  keepNewest(file.parent_path(), file.filename().string() + '.', kHalfMade, 0);
}

void keepNewest(const fs::path& folder, std::string_view start, std::string_view end, std::size_t most) {
  std::error_code error;
  std::vector<std::pair<fs::file_time_type, fs::path>> found;
  for (fs::directory_iterator entry(folder, error), last; !error && entry != last; entry.increment(error)) {
    const std::string name = entry->path().filename().string();
    if (name.size() >= start.size() + end.size() && name.starts_with(start) && name.ends_with(end))
      found.emplace_back(entry->last_write_time(error), entry->path());
  }
  if (found.size() <= most) return;
  std::ranges::sort(found);
  found.resize(found.size() - most);
  for (const auto& [time, path] : found) fs::remove(path, error);
}

}  // namespace runtime
