// Commands that a text defines for itself. The document has no place for definitions, so each use
// becomes what it stands for. Definitions that compute something are left alone.
import { ChangedText } from "./ChangedText.ts";
import type { Imitation } from "./imitated/imitatePackages.ts";
import { findGroupEnd } from "./latexGroups.ts";
import { findLengths } from "./latexLengths.ts";
import { findTitle } from "./latexTitle.ts";
import { inlineCode, programCode } from "./programCode.ts";
import { findUnits } from "./unitMacros.ts";

export interface Macro {
  /** Text with "#1" for the first argument. A function may say that it doesn't know this one. */
  readonly meaning: string | ((...given: readonly string[]) => string | undefined);
  /** Each by a letter: "m" must stand there, "o" may in brackets, "g" may in braces, "s" is a star. */
  readonly parameters?: string;
  /** What stands for those that aren't given, by their places. */
  readonly standards?: readonly (string | undefined)[];
  /** The older command of that name is meant, whatever the name means now. */
  readonly isAlias?: boolean;
  /** A number may stand before it. */
  readonly isLength?: boolean;
}

export type NamedMacro = readonly [name: string, macro: Macro];

/** What stands for an argument in brackets that isn't given. */
export const noValue = "-NoValue-";

/** What stands for a piece of the text, and where the text goes on behind it. */
export interface Replacement {
  readonly meaning: string;
  readonly end: number;
}

const definition =
  /\\(?:(?:(?:new|renew|provide)command\*?\s*\{?\s*\\(?<command>[a-zA-Z]+|\d)\s*\}?|(?:re)?newenvironment\*?\s*\{(?<environment>[^{}]*)\})\s*(?:\[(?<count>\d)\]\s*(?:\[(?<standard>[^\]]{0,200})\]\s*)?)?\{|(?:New|Declare)DocumentCommand\s*\{?\s*\\(?<document>[a-zA-Z]+|\d)\s*\}?\s*\{(?<specification>(?:[^{}]|\{[^{}]*\}){0,200})\}\s*\{|def\s*\\(?<plain>[a-zA-Z]+|\d)\s*(?<parameters>(?:#\d)*)\s*\{|DeclareMathOperator(?<star>\*?)\s*\{?\s*\\(?<operator>[a-zA-Z]+)\s*\}?\s*\{|let\s*\\(?<alias>[a-zA-Z]+)\s*=?\s*(?<old>\\[a-zA-Z]+))/g;
const computed =
  /@[a-zA-Z]|[a-zA-Z]@|\\(?:if|(?:else|fi|def|let)(?![a-zA-Z])|newcommand|renewcommand|csname|expandafter)/;
/** Boxes, lists and code that begin without "\\begin" and end in the other half. */
const halfOpen =
  /\\(?:(?:end)?(?:lrbox|list|trivlist|minipage|tabular|array)|setbox|[vh]box)(?![a-zA-Z])/;
/** How the marks of a list look, which says nothing here. */
const listLook = /(\\begin\s*\{list\}\s*\{[^{}]*\}\s*)\{(?:[^{}]|\{(?:[^{}]|\{[^{}]*\})*\})*\}/;
/** Texts take them away only for the list of sources, which has one of its own. */
const heading = /^(?:chapter|(?:sub)*section)$/;
const command = new RegExp(`${inlineCode.source}|\\\\(?<name>[a-zA-Z]+|\\d)|\\\\[^a-zA-Z]`, "g");
const option = /\s*\[((?:[^\]{}]|\{[^{}]{0,200}\}){0,500})\]/y;
/** A few short definitions can stand for any length of text. */
const mostText = 1_000_000;
const deepest = 10;
/** Some mark whole parts of a paper with a command. */
const longestArgument = 100_000;

export class LatexMacros {
  private readonly macros = new Map<string, Macro>();
  /** What a loop counts with has another meaning there. */
  readonly hidden = new Set<string>();
  /** Of the first page. Only the text itself has them, not what other commands stand for. */
  private readonly title: ReadonlyMap<string, Macro>;
  private readonly text: string;
  private readonly decide: Imitation["decide"];
  /** What the document itself defines, the next one last. */
  private readonly later = new Map<string, (() => unknown)[]>();
  private room = mostText;

  constructor({ decide, findMacros, text: given }: Imitation) {
    this.text = withoutBookmarks(given);
    this.title = new Map(findTitle(given));
    this.decide = decide;
    const text = programCode.blank(this.text);
    for (const [name, macro] of [
      ...findMacros((unread) => this.replaceAll(unread)),
      ...findUnits(text),
      ...findLengths(text),
    ]) {
      this.macros.set(name, macro);
    }
    const start = text.indexOf("\\begin{document}");
    const defined = new Set<string>();
    for (const found of text.matchAll(definition)) {
      const name = getName(found);
      const isInPreamble = found.index < start;
      const isFirst = !defined.has(name);
      defined.add(name);
      if (isInPreamble || isFirst) this.add(found, text);
      if (isInPreamble) continue;
      const others = this.later.get(name) ?? [];
      others.push(() => isFirst || this.add(found, text));
      this.later.set(name, others);
    }
    for (const others of this.later.values()) others.reverse();
  }

  /** The document gives that command its next meaning, which counts from there on. */
  redefine(name: string): void {
    this.later.get(name)?.pop()?.();
  }

  /**
   * A definition that computes something is left alone.
   *
   * @param text with blanks in place of program code
   */
  private add({ 0: found, groups = {}, index }: RegExpExecArray, text: string): void {
    const { alias, count, document, old, operator, plain, standard, star = "" } = groups;
    const plainCount = (groups.parameters?.length ?? 0) / 2;
    const start = index + found.length;
    if (found.startsWith("\\provide") && this.macros.has(groups.command ?? "")) return;
    if (heading.test(groups.command ?? "")) return;
    if (alias && old) {
      const own = this.macros.get(old.slice(1));
      this.macros.set(alias, own ?? { meaning: old, isAlias: true });
      return;
    }
    const end = this.findEnd(text, start) ?? start;
    const body = this.text.slice(start, end);
    const environment = groups.environment?.trim();
    const parameters =
      standard === undefined
        ? "m".repeat(Number(count ?? plainCount))
        : `o${"m".repeat(Number(count) - 1)}`;
    if (environment !== undefined) {
      const meaning = body.replace(listLook, "$1{}");
      const beginning = { meaning, parameters, standards: [standard] };
      this.addEnvironment(environment, beginning, text, end + 1);
    } else if (operator) {
      const meaning = `\\operatorname${star}{${body}}`;
      this.macros.set(operator, { meaning });
    } else if (!computed.test(this.decide(body))) {
      const name = document ?? groups.command ?? (plain as string);
      const given = document ? readSpecification(groups.specification ?? "") : undefined;
      // Proofs are aligned at that command, so it stays in front of its sign
      if (name === "fCenter")
        this.macros.set(name, { meaning: `\\fCenter ${body}`, isAlias: true });
      else if (given !== null)
        this.macros.set(name, { meaning: body, parameters, standards: [standard], ...given });
    }
  }

  /** Both halves stand for something, or none. What is set in the first ends with the second. */
  private addEnvironment(
    name: string,
    beginning: Macro & { readonly meaning: string },
    text: string,
    behind: number,
  ): void {
    const opening = /\s*\{/y;
    opening.lastIndex = behind;
    if (!opening.test(text)) return;
    const start = opening.lastIndex;
    const ending = this.text.slice(start, this.findEnd(text, start) ?? start);
    const { meaning } = beginning;
    const halves = [meaning, ending].map(this.decide);
    if (halves.some((half) => computed.test(half) || halfOpen.test(half))) return;
    const isAlone = /^\s*(?:\\begin(?![a-zA-Z])|$)/.test(meaning);
    const [open, close] = isAlone ? ["", ""] : ["\\begingroup ", "\\endgroup{}"];
    this.macros.set(`begin{${name}}`, { ...beginning, meaning: open + meaning });
    this.macros.set(`end{${name}}`, { meaning: ending + close });
  }

  /** The text with its own commands replaced by what they stand for. */
  replaceAll(text: string, depth = 0): string {
    const copy = new ChangedText(text);
    const pattern = new RegExp(command);
    for (let found = pattern.exec(text); found; found = pattern.exec(text)) {
      const name = found.groups?.name;
      const replaced = name && this.replace(text, name, pattern.lastIndex, depth);
      if (!replaced) continue;
      copy.replace(found.index, replaced.end, replaced.meaning);
      pattern.lastIndex = replaced.end;
    }
    copy.replace(text.length, text.length);
    return copy.text;
  }

  /**
   * What the command before `end` stands for, and where the text goes on behind its arguments.
   * Nothing for a command that isn't defined here, or lacks its arguments.
   */
  replace(text: string, name: string, end: number, depth = 0): Replacement | undefined {
    if (this.hidden.has(name)) return undefined;
    const environment = name === "begin" || name === "end" ? this.readName(text, end) : undefined;
    const key = environment ? `${name}{${environment.meaning}}` : name;
    const macro =
      (depth === 0 ? this.title.get(key) : undefined) ??
      this.macros.get(key) ??
      (environment && this.macros.get(`${name}{}`));
    if (!macro || depth > deepest || this.room < 0) return undefined;
    const given: string[] = [];
    let next = environment?.end ?? end;
    for (const [index, kind] of [...(macro.parameters ?? "")].entries()) {
      const argument = this.readParameter(text, next, kind);
      if (!argument && kind === "m") return undefined;
      given.push(argument?.meaning ?? macro.standards?.[index] ?? "");
      next = argument?.end ?? next;
    }
    const { meaning: written } = macro;
    const found = typeof written === "string" ? fill(written, given) : written(...given);
    if (found === undefined) return undefined;
    const filled = this.decide(found);
    this.room -= filled.length;
    const meaning = endName(macro.isAlias ? filled : this.replaceAll(filled, depth + 1));
    const start = end - name.length - 1;
    if (macro.isLength && /[\d.]/.test(text[start - 1] ?? "")) {
      return { meaning: `\\dimexpr ${meaning}\\relax `, end: next };
    }
    // The blank behind it is the text's own
    const isDeclared = environment && /\\[a-z]+(?:family|series|shape)\s*$/.test(meaning);
    if (isDeclared) return { meaning: `${meaning}{}`, end: next };
    return { meaning, end: next };
  }

  /** Of an environment. */
  private readName(text: string, start: number): Replacement | undefined {
    const name = /\s*\{([^{}]*)\}/y;
    name.lastIndex = start;
    const found = name.exec(text);
    return found ? { meaning: (found[1] as string).trim(), end: name.lastIndex } : undefined;
  }

  private readParameter(text: string, start: number, kind: string): Replacement | undefined {
    if (kind === "m") return this.readArgument(text, start);
    const beginning = kind === "g" ? /\s*(?=\{)/y : kind === "s" ? /\s*(\*)/y : option;
    beginning.lastIndex = start;
    const found = beginning.exec(text);
    if (!found) return undefined;
    const { lastIndex } = beginning;
    return kind === "g"
      ? this.readArgument(text, lastIndex)
      : { meaning: found[1] as string, end: lastIndex };
  }

  /** A group, a command or a sign. */
  private readArgument(text: string, start: number): Replacement | undefined {
    const beginning = /\s*(?:\{|(\\[a-zA-Z]+|\\?[^\s}]))/y;
    beginning.lastIndex = start;
    const found = beginning.exec(text);
    if (!found) return undefined;
    const { lastIndex } = beginning;
    if (found[1]) return { meaning: found[1], end: lastIndex };
    const end = this.findEnd(text, lastIndex);
    return end === undefined ? undefined : { meaning: text.slice(lastIndex, end), end: end + 1 };
  }

  private findEnd(text: string, start: number): number | undefined {
    if (this.room < 0) return undefined;
    const end = findGroupEnd(text, start, longestArgument);
    this.room -= (end ?? Math.min(text.length, start + longestArgument)) - start;
    return end;
  }
}

/** Of the command or the environment that it defines. */
function getName({ groups = {} }: RegExpExecArray): string {
  const { alias, command, document, environment, operator, plain } = groups;
  return alias ?? command ?? document ?? environment ?? operator ?? plain ?? "";
}

const fill = (meaning: string, given: readonly string[]): string =>
  meaning.replace(
    /(\\[a-zA-Z]+)?#(\d)/g,
    (_, before: string | undefined, number) =>
      (before ? `${before} ` : "") + endName(given[Number(number) - 1] ?? ""),
  );

/** "O{1} m" and its like; null for what nobody can read here. */
function readSpecification(text: string): Pick<Macro, "parameters" | "standards"> | null {
  const standards: (string | undefined)[] = [];
  const parameters = text.replace(
    /\s*\+?\s*([a-zA-Z])(?:\s*\{([^{}]*)\})?\s*/g,
    (_, kind: string, standard?: string) => {
      standards.push(standard ?? (kind === "o" ? noValue : undefined));
      return kind.toLowerCase();
    },
  );
  return /^[mogs]*$/.test(parameters) ? { parameters, standards } : null;
}

/** The bookmarks of viewers have meanings of their own for some commands. */
function withoutBookmarks(text: string): string {
  const beginning = /\\pdfstringdefDisableCommands\s*\{/.exec(text);
  if (!beginning) return text;
  const end = findGroupEnd(text, beginning.index + beginning[0].length);
  return end === undefined ? text : text.slice(0, beginning.index) + text.slice(end + 1);
}

/** A letter behind the name of a command would become part of it. */
const endName = (text: string): string => text.replace(/\\[a-zA-Z]+$/, "$& ");
