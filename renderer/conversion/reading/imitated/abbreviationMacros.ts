// Terms and abbreviations that a text explains once and names by a key: "\gls{cnn}".
import { findGroupEnd } from "../latexGroups.ts";
import type { NamedMacro } from "../latexMacros.ts";

/**
 * Turns the terms that a text declares into macros for the commands that print them. One pass over
 * the text collects the short and long forms by key, and the macros look their key up in that map.
 * They also share a set of the keys printed so far, so their meanings have to be asked for in the
 * order of the text: the first "\gls{cnn}" gives the full form, later ones the short form.
 */
interface Term {
  readonly short: string;
  /** Stands before the short form where it comes first. */
  readonly long?: string | undefined;
}

const declaration =
  /\\(?:(?<entry>newglossaryentry|DeclareAcronym|newdualentry)|(?<acronym>newacronym|newabbreviation)\s*(?:\[[^\]]{0,500}\])?|acro)\s*\{(?<key>[^{}]*)\}\s*(?:\[(?<shown>[^\]]{0,200})\]\s*)?\{/g;

export function findAbbreviations(text: string): readonly NamedMacro[] {
  const terms = findTerms(text);
  if (terms.size === 0) return [];
  const named = new Set<string>();
  const write = (form: (term: Term, isFirst: boolean) => string) => ({
    parameters: "som",
    // An undeclared key gives undefined and isn't remembered. Every form marks its key, so a
    // "\gls{cnn}" behind an "\acs{cnn}" is already short.
    meaning: (_star: string, _option: string, key: string) => {
      const term = terms.get(key.trim());
      if (!term) return undefined;
      const written = form(term, !named.has(key));
      named.add(key);
      return written;
    },
  });
  // The ending goes on both forms, as in "networks (CNNs)". Without a long form, only the short
  // one is printed.
  const full = ({ long, short }: Term, ending = "") =>
    long ? `${long}${ending} (${short}${ending})` : `${short}${ending}`;
  const usual = write((term, isFirst) => (isFirst ? full(term) : term.short));
  const plural = write((term, isFirst) => (isFirst ? full(term, "s") : `${term.short}s`));
  const capital = write((term, isFirst) => capitalize(isFirst ? full(term) : term.short));
  const short = write((term) => term.short);
  const long = write((term) => term.long ?? term.short);
  const whole = write((term) => full(term));
  const forms = { ac: usual, gls: usual, acp: plural, glspl: plural, Gls: capital, Ac: capital };
  const fixed = {
    acs: short,
    acrshort: short,
    acl: long,
    acrlong: long,
    acf: whole,
    acrfull: whole,
  };
  const list = {
    "begin{acronym}": { parameters: "o", meaning: "\\begin{description}" },
    "end{acronym}": { meaning: "\\end{description}" },
    acro: {
      parameters: "mom",
      meaning: (key: string, shown: string, text: string) => `\\item[${shown || key}] ${text}`,
    },
  };
  return Object.entries({ ...forms, ...fixed, ...list });
}

function findTerms(text: string): ReadonlyMap<string, Term> {
  const terms = new Map<string, Term>();
  for (const { 0: found, groups = {}, index } of text.matchAll(declaration)) {
    const { acronym, entry, key = "", shown } = groups;
    const start = index + found.length;
    const end = findGroupEnd(text, start);
    if (end === undefined) continue;
    const body = text.slice(start, end);
    if (entry) {
      // Takes a value in braces, or a bare one up to the next comma. The start, comma or blank
      // before the name keeps it from matching the end of a longer key.
      const find = (name: string) =>
        new RegExp(`(?:^|[,\\s])${name}\\s*=\\s*(?:\\{([^{}]*)\\}|([^,{}]*))`).exec(body);
      const [, braced, plain = ""] = find("(?:name|short)") ?? [];
      const [, long, plainLong] = find("long") ?? [];
      terms.set(key, { short: (braced ?? plain).trim(), long: long ?? plainLong });
    } else if (acronym) {
      const opening = /\s*\{/y;
      // The end is the place of the closing brace, so the search for the long form begins one
      // behind it. The pattern is sticky: only blanks may stand between the two groups.
      opening.lastIndex = end + 1;
      const next = opening.test(text) ? opening.lastIndex : undefined;
      const long = next && text.slice(next, findGroupEnd(text, next));
      terms.set(key, { short: body, long: long || undefined });
    } else terms.set(key, { short: shown ?? key, long: body });
  }
  return terms;
}

const capitalize = (text: string): string => text.charAt(0).toUpperCase() + text.slice(1);
