// Much of the world writes "1.234,5" for what formulas and the charting engine know as 1234.5. The
// engine drops commas and would draw "1,5" as 15, so cells get the point as they come in. "12,50 €" and
// "−5" with a true minus are no numbers to it at all.

import type { Cells } from "./cells.ts";

const number =
  /^[-+]?(\d+|[1-9]\d{0,2}([.'’\s]\d{3})+)(,\d+)?(e[-+]?\d+)?\s?(%|±\s?\d+(,\d+)?(e[-+]?\d+)?)?$/i;
/** "1,234" may be a thousand and more; "0,234" and "1,23" are not. */
const mayBeThousands = /^[-+]?[1-9]\d{0,2},\d{3}\s?%?$/;
/** So may "1.234 €", but a bare "1.234" is what the engine reads. */
const mayBeThousandsOfMoney = /^[-+−(]?[1-9]\d{0,2}\.\d{3}\s?\p{Sc}/u;
/** "1,234,567", "1,234.5" and "12.5" can't be meant otherwise. */
const hasPoint =
  /^[-+]?(\d{1,3}(,\d{3}){2,}|(?![1-9]\d{0,2}\.\d{3}\b)[\d,]+\.\d+)(e[-+]?\d+)?\s?%?$/i;

/** "12 500" and "12’500" can't be meant otherwise. */
const grouped = /^[-+]?[1-9]\d{0,2}(['’\s]\d{3})+([.,]\d+)?$/;

export const decimalCommas = {
  /** Cells that belong together tell by one another how they are meant, else the user's language
   * does. */
  toPoints(written: Cells, hasLocalComma = (0.5).toLocaleString().includes(",")): Cells {
    const block = written.map((row) => row.map((text) => joinGroups(toPlainSigns(text))));
    const signs = new Set(block.flat().map((text) => findDecimalSign(text.trim())));
    const isUnclear =
      signs.has("unclear") ||
      written.flat().some((text) => mayBeThousandsOfMoney.test(text.trim()));
    const isMeant = signs.has("comma") || (hasLocalComma && isUnclear && !signs.has("point"));
    return isMeant ? block.map((row) => row.map(toPoint)) : block;
  },

  /** Whether a number among them was written with one. */
  areIn: (written: Cells, read: Cells): boolean =>
    written.some((row, index) =>
      row.some(
        (text, column) =>
          number.test(text.trim()) && text.includes(",") && text !== read[index]?.[column],
      ),
    ),
};

function findDecimalSign(text: string): "comma" | "point" | "unclear" | undefined {
  if (hasPoint.test(text)) return "point";
  if (mayBeThousands.test(text)) return "unclear";
  // "1.234.567" has none, but would have a comma.
  return number.test(text) && /,|\..*\./.test(text) ? "comma" : undefined;
}

function toPlainSigns(text: string): string {
  if (text.trim().startsWith("=")) return toPointsOfFormula(text);
  if (!/[−(\p{Sc}]/u.test(text)) return text;
  const plain = text
    .replaceAll("−", "-")
    .replace(/\s*\p{Sc}\s*/u, "")
    .trim()
    // As accounts write negative amounts
    .replace(/^\((?=\d)(.*)\)$/, "-$1");
  return /^[-+]?\d[\d.,'’\s]*(e[-+]?\d+)?\s?(%|±[\d.,\s]+(e[-+]?\d+)?)?$/i.test(plain)
    ? plain
    : text;
}

/** Between the arguments of a function a comma is none. Elsewhere "=0,5*A1" would give 0, and say nothing. */
function toPointsOfFormula(text: string): string {
  const isCall: boolean[] = [];
  return text.replace(/"[^"]*"|[\w.]*\(|\)|(?<=\d),(?=\d)/g, (part) => {
    if (part === ")") isCall.pop();
    else if (part.endsWith("(")) isCall.push(part !== "(");
    else if (part === "," && !isCall.includes(true)) return ".";
    return part;
  });
}

const joinGroups = (text: string): string =>
  grouped.test(text.trim()) ? text.replace(/['’\s]/g, "") : text;

const toPoint = (text: string): string =>
  number.test(text.trim())
    ? text.replace(/(?<=\d)[.'’\s](?=\d{3})/g, "").replaceAll(",", ".")
    : text;
