import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { everydayWords } from "./everydayWords.ts";

/** How an entry answers to what was typed: it has that very name, people mean it by the word, or it
 * only has the word somewhere. The first ones come first. */
const ranks = [
  "command",
  /** "," is a sign by itself and easily typed, so "\," is meant. */
  "sign",
  "meaning",
  "beginning",
  /** Of another name. */
  "alias",
  "part",
  "family",
  "description",
  "slip",
] as const;
type Rank = (typeof ranks)[number];

const answers: ReadonlySet<Rank | undefined> = new Set(["command", "sign", "meaning"]);
const guesses: ReadonlySet<Rank> = new Set(["part", "description", "slip"]);
/** Lists of a kind keep their order: Greek letters that of the alphabet. */
const kinds: ReadonlySet<Rank> = new Set(["meaning", "family", "description"]);

/**
 * Enter inserts the first entry. So one has to answer to the text as it stands: nothing found is
 * better than a sign that only has some of the letters.
 */
export const symbolSearchFilter = {
  /** The entries that match the query, the best first; all of them without a query. */
  filter(infos: readonly SymbolInfo[], query: string | undefined): readonly SymbolInfo[] {
    const text = readQuery(query);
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

  /** Whether an entry has the text, without a slip. */
  finds(infos: readonly SymbolInfo[], query: string): boolean {
    const text = readQuery(query);
    return infos.some((info) => {
      const rank = findRank(info, text);
      return rank !== undefined && rank !== "slip";
    });
  },

  /** Whether the whole query is a name of the entry or a word for it. */
  isMeant: (info: SymbolInfo, query: string): boolean =>
    answers.has(findRank(info, readQuery(query))),
};

/** What people use comes before other signs that match alike, and then the short names. */
function getOrder({ info, rank }: { readonly info: SymbolInfo; readonly rank: Rank }): number {
  const [name = ""] = info.names;
  const isOrdered = kinds.has(rank) || info.shortcut !== undefined;
  const order = isOrdered ? 0 : name.length + (common.has(name) ? 0 : 100);
  return ranks.indexOf(rank) * 1000 + order;
}

const common = new Set(
  String.raw`\alpha \beta \gamma \delta \epsilon \varepsilon \zeta \eta \theta \iota \kappa
    \lambda \mu \nu \xi \pi \rho \sigma \tau \phi \varphi \chi \psi \omega \Gamma \Delta \Theta
    \Lambda \Xi \Pi \Sigma \Phi \Psi \Omega \frac \sqrt \sum \prod \int \lim \infty \partial \nabla
    \sin \cos \tan \log \ln \exp \min \max \det \vec \hat \bar \dot \tilde \overline \underline
    \in \notin \subset \subseteq \cup \cap \setminus \emptyset \forall \exists \neg \wedge \vee
    \leq \geq \neq \approx \equiv \sim \times \cdot \div \pm \rightarrow \Rightarrow \mapsto \langle
    \rangle \perp \parallel \angle \matrix \pmatrix \cases \binom \mathbb \ldots \cdots`.split(
    /\s+/,
  ),
);

function findRank(info: SymbolInfo, typed: string): Rank | undefined {
  const { description = "", displayName = "", filterTag = "", searchText = "" } = info;
  const meanings = everydayWords[info.names[0] as string] ?? [];
  // Templates, theorems and kinds of lines have names of words, in capitals or not. Lines are meant by
  // either name: "\secti" is no "\section-ref", and "\li" is a list.
  const ownName = info.templateDynamic ? searchText : info.theorem?.name;
  const isLine = info.templateDynamic && info.names[0]?.startsWith("\\");
  const names = ownName ? [ownName.toLowerCase(), ...info.names] : info.names;
  const text = ownName ? typed.toLowerCase() : typed;
  // "page break" is \page-break, and "right arrow" \rightarrow.
  const spellings = [text, text.replaceAll(" ", "-"), text.replaceAll(" ", "")];
  const plain = names.map(withoutBackslash);
  const ownNames = plain.slice(0, isLine ? 2 : 1);
  const tests: Readonly<Record<Rank, () => boolean>> = {
    command: () => spellings.some((spelling) => names.includes(`\\${spelling}`)),
    sign: () => names.includes(text),
    meaning: () => meanings.includes(text.toLowerCase()),
    beginning: () =>
      spellings.some((spelling) => ownNames.some((name) => name.startsWith(spelling))),
    // People write "subscript" for \sub-script.
    alias: () =>
      [...plain, ...plain.map((name) => name.replaceAll("-", ""))].some((name) =>
        spellings.some((spelling) => name.startsWith(spelling)),
      ),
    part: () => plain.some((name) => hasWord(name, text) || name.endsWith(text)),
    family: () => hasWord(filterTag, text),
    description: () => hasWord([displayName, searchText, description, ...meanings].join(" "), text),
    slip: () => plain.some((name) => isSlipOf(name, text)),
  };
  return (info.isHidden ? ranks.slice(0, 1) : ranks).find((rank) => tests[rank]());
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

/** Who knows LaTeX ends a command with a blank. */
const readQuery = (query = ""): string => withoutBackslash(query.trimEnd());

const withoutBackslash = (text: string): string =>
  text.length > 1 && text.startsWith("\\") ? text.slice(1) : text;
