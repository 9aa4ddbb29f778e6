#!/usr/bin/env python3
"""Makes recorded_games.txt out of games that were recorded in full.

    compact_games.py FOLDER > recorded_games.txt

Each file POWER1-POWER2-SEED.tsv holds one game, a line a position: player to move, phase, state text, the texts of all
legal actions, and the index of the action that was played; at the end "winner" and its code. All fields are separated by
tabs. Of each position three characters remain: the index, and twelve bits of a checksum over everything up to there.
"""
import pathlib
import sys

DIGITS = "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/"


def compact(path):
    power1, power2, _ = path.stem.rsplit("-", 2)
    checksum, text = 2166136261, ""  # FNV-1a
    for line in path.read_text().splitlines():
        position, last = line.rsplit("\t", 1)
        if position == "winner":
            return f"{power1} {power2} {last} {text}"
        for byte in position.encode():
            checksum = (checksum ^ byte) * 16777619 & 0xFFFFFFFF
        text += DIGITS[int(last)] + DIGITS[checksum >> 26] + DIGITS[checksum >> 20 & 63]
    sys.exit(f"{path} has no end")


for file in sorted(pathlib.Path(sys.argv[1]).glob("*.tsv")):
    print(compact(file))
