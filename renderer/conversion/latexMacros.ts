// Commands that a text defines for itself. The document has no place for definitions, so each use
// becomes what it stands for. Definitions that compute something are left alone.

interface Macro {
  readonly meaning: string;
  readonly argumentCount: number;
  /** The older command of that name is meant, whatever the name means now. */
  readonly isAlias?: boolean;
}

interface Replacement {
  readonly meaning: string;
  readonly end: number;
}

const definition =
  /\\(?:(?:new|renew|provide)command\*?\s*\{?\s*\\(?<command>[a-zA-Z]+)\s*\}?\s*(?:\[(?<count>\d)\]\s*)?\{|def\s*\\(?<plain>[a-zA-Z]+)\s*(?<parameters>(?:#\d)*)\s*\{|DeclareMathOperator(?<star>\*?)\s*\{?\s*\\(?<operator>[a-zA-Z]+)\s*\}?\s*\{|let\s*\\(?<alias>[a-zA-Z]+)\s*=?\s*(?<old>\\[a-zA-Z]+))/g;
const computed = /@|\\(?:if|else|fi|def|let|newcommand|renewcommand|csname|expandafter)/;
const command = /\\([a-zA-Z]+)|\\[^a-zA-Z]/g;

/** A few short definitions can stand for any length of text. */
const mostText = 1_000_000;
const deepest = 10;
const longestGroup = 10_000;

export class LatexMacros {
  private readonly macros = new Map<string, Macro>();
  private room = mostText;

  /** @param text without comments */
  constructor(text: string) {
    for (const { 0: found, groups = {}, index } of text.matchAll(definition)) {
      const { alias, count, old, operator, parameters = "", plain, star = "" } = groups;
      const start = index + found.length;
      if (alias && old) {
        this.macros.set(alias, { meaning: old, argumentCount: 0, isAlias: true });
        continue;
      }
      const body = text.slice(start, this.findEnd(text, start) ?? start);
      if (operator) {
        const meaning = `\\operatorname${star}{${body}}`;
        this.macros.set(operator, { meaning, argumentCount: 0 });
      } else if (!computed.test(body)) {
        const argumentCount = Number(count ?? parameters.length / 2);
        this.macros.set(groups.command ?? (plain as string), { meaning: body, argumentCount });
      }
    }
  }

  /** The text with its own commands replaced by what they stand for. */
  replaceAll(text: string, depth = 0): string {
    const pattern = new RegExp(command);
    let [output, next] = ["", 0];
    for (let found = pattern.exec(text); found; found = pattern.exec(text)) {
      const replaced = found[1] && this.replace(text, found[1], pattern.lastIndex, depth);
      if (!replaced) continue;
      output += text.slice(next, found.index) + replaced.meaning;
      next = replaced.end;
      pattern.lastIndex = next;
    }
    return output + text.slice(next);
  }

  /**
   * What the command before `end` stands for, and where the text goes on behind its arguments.
   * Nothing for a command that isn't defined here, or lacks its arguments.
   */
  replace(text: string, name: string, end: number, depth = 0): Replacement | undefined {
    const macro = this.macros.get(name);
    if (!macro || depth > deepest || this.room < 0) return undefined;
    const given: string[] = [];
    let next = end;
    while (given.length < macro.argumentCount) {
      const argument = this.readArgument(text, next);
      if (!argument) return undefined;
      given.push(argument.meaning);
      next = argument.end;
    }
    const filled = macro.meaning.replace(
      /(\\[a-zA-Z]+)?#(\d)/g,
      (_, before: string | undefined, number) =>
        (before ? `${before} ` : "") + endName(given[Number(number) - 1] ?? ""),
    );
    this.room -= filled.length;
    const meaning = endName(macro.isAlias ? filled : this.replaceAll(filled, depth + 1));
    const start = end - name.length - 1;
    const isBehindName = /\\[a-zA-Z]+$/.test(text.slice(Math.max(0, start - 50), start));
    return { meaning: isBehindName ? ` ${meaning}` : meaning, end: next };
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
    const end = findGroupEnd(text, start);
    this.room -= end === undefined ? longestGroup : end - start;
    return end;
  }
}

/** A letter behind the name of a command would become part of it. */
const endName = (text: string): string => text.replace(/\\[a-zA-Z]+$/, "$& ");

/** The place of the brace that closes a group; nothing when it is far away. */
export function findGroupEnd(text: string, start: number): number | undefined {
  const sign = /\\[\s\S]|[{}]/g;
  sign.lastIndex = start;
  let depth = 1;
  for (let found = sign.exec(text); found; found = sign.exec(text)) {
    if (found[0] === "{") depth += 1;
    else if (found[0] === "}") depth -= 1;
    if (depth === 0) return found.index;
    if (found.index > start + longestGroup) break;
  }
  return undefined;
}
