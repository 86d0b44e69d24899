// Numbers that a text counts by itself, such as those of its exercises. Each stands in the text as the
// number that it has there.
import { romanNumerals } from "../../model/styles/romanNumerals.ts";
import type { Replacement } from "./latexMacros.ts";

const declaration = /\\newcounter\s*\{([^{}]*)\}(?:\s*\[([^\]]*)\])?/g;
const levels = ["chapter", "section", "subsection"];
const argument = /\s*\{\s*([^{}]*?)\s*\}/y;
const change = /^(?:ref)?step|^set|^addto/;
const reference = /^(?:ref|cref|Cref|autoref)$/;
/** What numbers something else, which a label behind it means. */
const others = /^(?:begin|item|caption|part|subsubsection)$/;
const symbols = ["*", "†", "‡", "§", "¶"];
const letters = "abcdefghijklmnopqrstuvwxyz";

/** A text may say any number. */
const toRoman = (value: number): string =>
  value < 10_000 ? romanNumerals.toRomanLower(value) : String(value);

const formats: Readonly<Record<string, (value: number) => string>> = {
  Alph: (value) => letters.charAt(value - 1).toUpperCase(),
  Roman: (value) => toRoman(value).toUpperCase(),
  alph: (value) => letters.charAt(value - 1),
  arabic: String,
  fnsymbol: (value) => symbols[value - 1] ?? "*",
  roman: toRoman,
  value: String,
};

export class TextCounters {
  /** What a label of such a number stands for. */
  readonly labels = new Map<string, string>();
  private readonly known: ReadonlyMap<string, string>;
  private readonly expand: (text: string) => string;
  /** Those that begin anew with another one, or with nothing. */
  private readonly parents = new Map<string, string | undefined>();
  private readonly values = new Map<string, number>();
  private readonly hasChapters: boolean;
  /** What a label behind it means. */
  private current: string | undefined;

  /**
   * @param known labels that an earlier reading has found, also those further on
   * @param expand puts in what the text's own commands stand for
   */
  constructor(text: string, known: ReadonlyMap<string, string>, expand: (text: string) => string) {
    for (const [, name = "", parent] of text.matchAll(declaration)) this.parents.set(name, parent);
    this.known = known;
    this.expand = expand;
    this.hasChapters = /\\chapter(?![a-zA-Z])/.test(text);
  }

  /** Definitions before the document only name them, and one may set their beginning. */
  start(preamble: string): void {
    this.values.clear();
    for (const [, name = "", value] of preamble.matchAll(
      /\\setcounter\s*\{([^{}]*)\}\s*\{(\d+)\}/g,
    )) {
      this.values.set(name, Number(value));
    }
  }

  replaceAll(text: string): string {
    if (this.parents.size === 0) return text;
    const pattern = /\\([a-zA-Z]+)/g;
    let [output, next] = ["", 0];
    for (let found = pattern.exec(text); found; found = pattern.exec(text)) {
      const replaced = this.replace(text, found[1] as string, pattern.lastIndex);
      if (!replaced) continue;
      output += text.slice(next, found.index) + replaced.meaning;
      next = replaced.end;
      pattern.lastIndex = next;
    }
    return output + text.slice(next);
  }

  /** Counts what the command before `end` counts, and gives what it prints. */
  replace(text: string, name: string, end: number): Replacement | undefined {
    if (this.parents.size === 0) return undefined;
    if (others.test(name)) this.current = undefined;
    if (levels.includes(name)) {
      if (text[end] !== "*") this.set(name, this.get(name) + 1);
      this.current = undefined;
      return undefined;
    }
    if (name.startsWith("the") && this.isCounted(name.slice(3))) {
      return { meaning: this.write(name.slice(3)), end };
    }
    argument.lastIndex = end;
    const given = argument.exec(text)?.[1];
    if (given === undefined) return undefined;
    const behind = argument.lastIndex;
    if (name === "label" && this.current !== undefined) {
      this.labels.set(given, this.current);
      return { meaning: "", end: behind };
    }
    const meant = reference.test(name) ? this.known.get(given) : undefined;
    if (meant !== undefined) return { meaning: meant, end: behind };
    if (!this.isCounted(given)) return undefined;
    if (Object.hasOwn(formats, name)) {
      return { meaning: formats[name]?.(this.get(given)) ?? "", end: behind };
    }
    return name.endsWith("counter") && change.test(name)
      ? this.change(name, given, text, behind)
      : undefined;
  }

  private change(name: string, counter: string, text: string, end: number): Replacement {
    if (name.endsWith("stepcounter")) {
      this.set(counter, this.get(counter) + 1);
      if (name === "refstepcounter") {
        this.current = this.replaceAll(this.expand(`\\the${counter}`));
      }
      return { meaning: "", end };
    }
    const amount = /\s*\{\s*(?:(-?\d+)|\\value\s*\{([^{}]*)\})?[^{}]*\}/y;
    amount.lastIndex = end;
    const [, number, other] = amount.exec(text) ?? [];
    const value = other === undefined ? Number(number ?? 0) : this.get(other);
    this.set(counter, name === "setcounter" ? value : this.get(counter) + value);
    return { meaning: "", end: Math.max(end, amount.lastIndex) };
  }

  private readonly isCounted = (name: string): boolean =>
    this.parents.has(name) || levels.includes(name);
  private readonly get = (name: string): number => this.values.get(name) ?? 0;

  private set(name: string, value: number): void {
    this.values.set(name, value);
    const below = levels.indexOf(name) + 1;
    const inner = below > 0 ? levels.slice(below, below + 1) : [];
    for (const [counter, parent] of this.parents) if (parent === name) inner.push(counter);
    for (const counter of inner) if (this.get(counter) > 0) this.set(counter, 0);
  }

  /** As LaTeX does it where the text says nothing else. */
  private write(name: string): string {
    const level = levels.indexOf(name);
    const parent = level > 1 || (level > 0 && this.hasChapters) ? levels[level - 1] : undefined;
    const before = parent ? `${this.write(parent)}.` : "";
    return before + String(this.get(name));
  }
}
