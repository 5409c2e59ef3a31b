"""Lines that the change touches are formatted as .clang-format says, and so are new files."""
import re
import shutil
import subprocess

from .sources import ROOT, Finding, git

FORMATTER = "clang-format-16"
COMMAND = ["git", "clang-format-16", "--binary", FORMATTER, "--extensions", "h,cpp"]
WRONG = "this isn't formatted; `tools/check --format` formats all lines that you changed"


def base():
    """What the change is compared with: where it left main, or the commit before when it is main itself. None in a
    clone without a past."""
    head = (git("rev-parse", "HEAD") or "").strip()
    for main in ("main", "origin/main"):
        common = (git("merge-base", "HEAD", main) or "").strip()
        if common and common != head:
            return common
    if git("status", "--porcelain", "--untracked-files=no"):
        return "HEAD"
    return "HEAD~" if git("rev-parse", "--quiet", "--verify", "HEAD~") else None


def missing():
    """The formatter, when this machine hasn't got it. It's one version for all, since each formats a little differently."""
    return None if shutil.which(FORMATTER) else FORMATTER


def run(*options):
    since = base()
    if not since or missing():
        return ""
    return subprocess.run([*COMMAND, *options, since], cwd=ROOT, capture_output=True, text=True).stdout


def new_files():
    """Those that git doesn't know yet, and so tells no difference of."""
    listed = git("ls-files", "--others", "--exclude-standard", "--", "*.h", "*.cpp") if not missing() else ""
    return (listed or "").splitlines()


def format_all():
    for path in new_files():
        subprocess.run([FORMATTER, "-i", path], cwd=ROOT)
    return run("--force")


def check(project):
    for path in new_files():
        wanted = subprocess.run([FORMATTER, path], cwd=ROOT, capture_output=True, text=True).stdout.splitlines()
        lines = (ROOT / path).read_text().splitlines()
        if wanted != lines:
            line = next((i for i, pair in enumerate(zip(wanted, lines), 1) if pair[0] != pair[1]), len(lines))
            yield Finding(path, line, path, WRONG)
    path, line = "", 0
    for text in run("--diff").splitlines():
        if text.startswith("--- a/"):
            path = text[6:]
        elif found := re.match(r"@@ -(\d+)", text):
            line = int(found.group(1))
        elif line and text[:1] in "+-":
            yield Finding(path, line, path, WRONG)
            line = 0                                       # one message for each place
        elif line:
            line += 1
