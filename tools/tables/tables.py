"""Writes a game table: a header row of column names, then one row a line."""
from pathlib import Path

CONFIG = Path(__file__).parents[2] / "res/config"


def write(name, columns, rows):
    """Rows are dicts; a column that a row lacks stays empty."""
    lines = [columns] + [[row.get(column, "") for column in columns] for row in rows]
    (CONFIG / f"{name}.tsv").write_text("".join("\t".join(map(str, line)) + "\n" for line in lines), encoding="utf-8")
