"""Tables of res/config as rows, for the programs that write them."""
from pathlib import Path

CONFIG = Path(__file__).parents[2] / "res/config"


def read(name):
    columns, *lines = (line.split("\t") for line in (CONFIG / f"{name}.tsv").read_text("utf-8").splitlines())
    return [dict(zip(columns, line)) for line in lines]


def write(name, columns, rows):
    lines = [columns, *([row.get(column, "") for column in columns] for row in rows)]
    text = "".join("\t".join(map(str, line)) + "\n" for line in lines)
    (CONFIG / f"{name}.tsv").write_text(text, encoding="utf-8")


def put(name, rows):
    """Adds rows, or replaces those with the same key (the first column), and orders the table by its key."""
    old = read(name)
    columns = list(old[0])
    table = {int(row[columns[0]]): row for row in old}
    table.update({row[columns[0]]: row for row in rows})
    write(name, columns, [table[key] for key in sorted(table)])
