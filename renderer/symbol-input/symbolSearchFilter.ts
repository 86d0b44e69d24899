import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";

/** How an entry answers to what was typed. The first ones come first. */
const ranks = [
  "command",
  /** "," is a sign by itself and easily typed, so "\," is meant. */
  "sign",
  "beginning",
  "word",
  "ending",
  "family",
  "description",
  "slip",
] as const;
type Rank = (typeof ranks)[number];

const guesses: ReadonlySet<Rank> = new Set(["ending", "description", "slip"]);
/** Lists of a kind keep their order: Greek letters that of the alphabet. */
const kinds: ReadonlySet<Rank> = new Set(["family", "description"]);

/**
 * Enter inserts the first entry. So one has to answer to the text as it stands: nothing found is
 * better than a sign that only has some of the letters.
 */
export const symbolSearchFilter = {
  /** The entries that match the query, the best first; all of them without a query. */
  filter(infos: readonly SymbolInfo[], query: string | undefined): readonly SymbolInfo[] {
    // Who knows LaTeX ends a command with a blank.
    const text = withoutBackslash(query?.trimEnd() ?? "");
    if (!text) return infos;
    // In LaTeX "\!" is a space, which no sign here can stand for. Least of all a factorial.
    if (text === "!") return [];
    const matches = infos.flatMap((info) => {
      const rank = findRank(info, text);
      return rank ? [{ info, rank }] : [];
    });
    // \matrix in text is none of the commands there, and \xymatrix isn't meant.
    const isElsewhere =
      symbolRegistry.getByName(`\\${text}`) && !matches.some(({ rank }) => rank === "command");
    return matches
      .filter(({ rank }) => !isElsewhere || !guesses.has(rank))
      .sort((one, other) => getOrder(one) - getOrder(other))
      .map(({ info }) => info);
  },
};

/** Of signs that match alike, those with a shortcut of their own and then the short names are the
 * most common. */
function getOrder({ info, rank }: { readonly info: SymbolInfo; readonly rank: Rank }): number {
  const isOrdered = kinds.has(rank) || info.shortcut !== undefined;
  return ranks.indexOf(rank) * 1000 + (isOrdered ? 0 : (info.names[0]?.length ?? 0));
}

function findRank(info: SymbolInfo, typed: string): Rank | undefined {
  const { description = "", filterTag = "", searchText = "" } = info;
  // Templates and theorems have names of words, in capitals or not.
  const ownName = info.templateDynamic ? searchText : info.theorem?.name;
  const names = ownName ? [...info.names, ownName.toLowerCase()] : info.names;
  const text = ownName ? typed.toLowerCase() : typed;
  const plain = names.map(withoutBackslash);
  const tests: Readonly<Record<Rank, () => boolean>> = {
    command: () => names.includes(`\\${text}`),
    sign: () => names.includes(text),
    beginning: () => plain.some((name) => name.startsWith(text)),
    word: () => plain.some((name) => hasWord(name, text)),
    ending: () => plain.some((name) => name.endsWith(text)),
    family: () => hasWord(filterTag, text),
    description: () => hasWord(`${searchText} ${description}`, text),
    slip: () => plain.some((name) => isSlipOf(name, text)),
  };
  return ranks.find((rank) => tests[rank]());
}

/** Whether one of the words begins with the text, in capitals or not. */
function hasWord(words: string, text: string): boolean {
  const [all, wanted] = [words.toLowerCase(), text.toLowerCase()];
  for (let at = all.indexOf(wanted); at >= 0; at = all.indexOf(wanted, at + 1)) {
    if (!/[\p{L}\p{N}]/u.test(all[at - 1] ?? "")) return true;
  }
  return false;
}

/**
 * One letter too many, one missing, or two that changed places. With another letter in place of one
 * it is mostly another command, such as \pmod and \prod.
 */
function isSlipOf(name: string, text: string): boolean {
  const surplus = text.length - name.length;
  if (text.length < 4 || Math.abs(surplus) > 1 || name[0] !== text[0]) return false;
  const same = [...name].findIndex((letter, index) => letter !== text[index]);
  const at = same < 0 ? name.length : same;
  if (surplus > 0) return text.slice(at + 1) === name.slice(at);
  if (surplus < 0) return text.slice(at) === name.slice(at + 1);
  return text.slice(at) === `${name[at + 1]}${name[at]}${name.slice(at + 2)}`;
}

const withoutBackslash = (text: string): string =>
  text.length > 1 && text.startsWith("\\") ? text.slice(1) : text;
