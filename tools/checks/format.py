"""Lines that the change touches are formatted as .clang-format says."""
import re
import shutil
import subprocess

from .sources import ROOT, Finding, git

COMMAND = ["git", "clang-format-16", "--binary", "clang-format-16", "--extensions", "h,cpp"]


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


def run(*options):
    since = base()
    if not since or not shutil.which("clang-format-16"):
        return ""
    return subprocess.run([*COMMAND, *options, since], cwd=ROOT, capture_output=True, text=True).stdout


def check(project):
    path, line = "", 0
    for text in run("--diff").splitlines():
        if text.startswith("--- a/"):
            path = text[6:]
        elif found := re.match(r"@@ -(\d+)", text):
            line = int(found.group(1))
        elif line and text[:1] in "+-":
            yield Finding(path, line, path, "this isn't formatted; `tools/check --format` formats all lines that you changed")
            line = 0                                       # one message for each place
        elif line:
            line += 1
