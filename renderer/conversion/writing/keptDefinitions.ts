// LaTeX that an import kept leaves as it came, and its own document may define its commands.
// Elsewhere LaTeX would stop at them, so each brings a definition that shows it as it is written.
import { declaredStyles } from "../reading/latexCommands.ts";
import { betweenRows, isTaken, optional, settable } from "./takenCommands.ts";

/** The arguments that stand in the kept source itself; others are text around it. Elsewhere the same
 * command may have fewer of them. */
type ArgumentType = "o" | "+g";

interface Kept {
  readonly types: readonly ArgumentType[];
  /** All that its environment holds was kept with it. */
  readonly isWhole: boolean;
}

/** What nobody has declared can be shown as text, but is no length and no box. */
const unknownSize = /\\begin\s*\{[^{}]*\}(?:\[[^[\]]*\]|\{[^{}\\]*\})*\{\\([a-zA-Z]+)\s*\}/;

/**
 * Whether LaTeX can go on behind a kept command: either nobody has defined it, and it brings its
 * definition, or it is one that does there what the text meant.
 */
export function canBeSet(source: string, isMath: boolean, isBeforeBrace: boolean): boolean {
  const [, name = "", given = ""] = /^\\([a-zA-Z]+) ?(.*)/s.exec(source) ?? [];
  const place = isMath ? "math" : "text";
  if (/\\(?:begin|end)\s*\{/.test(source)) {
    if (textless.some((place) => hasUnknown(source, place))) return false;
    const size = unknownSize.exec(source)?.[1];
    return !size || isTaken(size) || /\\new(?:length|savebox|dimen|box|skip|count)/.test(source);
  }
  // Its accents are for text
  if (isMath && /^\\[`'^"~=.]/.test(source)) return false;
  if (!isMath && betweenRows.has(name)) return false;
  // Signs of a package that nobody has here
  if (name && /\\[<>?+\d]/.test(given)) return false;
  if (optional.has(name)) return Boolean(given) || isBeforeBrace;
  if (!isTaken(name)) return true;
  return given || isBeforeBrace
    ? settable[place].before.has(name)
    : settable[place].alone.has(name);
}

/** A command that nobody knows shows its name. Between the rows of a table and around parts of a
 * drawing LaTeX takes no text. */
const textless = [
  /\\\\\s*\\([a-zA-Z]+)(?:\s*(?:\[[^[\]]{0,200}\]|\{[^{}]{0,200}\}))*\s*\\(?:[hc]line|(?:top|mid|bottom|cmid)rule)(?![a-zA-Z])/g,
  /(?<!def|command)\\([a-zA-Z]+)\{\s*\\(?:draw|fill|path|node)(?![a-zA-Z])/g,
];

const hasUnknown = (source: string, place: RegExp): boolean =>
  [...source.matchAll(place)].some(([, name = ""]) => !isTaken(name));

const namedColor = /\\[a-z]*color(?:box)?\{(\w+)\}(?:\{(\w+)\}(?=\{|$))?/g;
const nameStart = /\\(?:(begin|end)\s*\{([^{}\\]*)\}|([a-zA-Z@]+))/g;
/** A source may define the commands itself that it uses. */
const ownDefinition =
  /\\(?:(?:new|provide)command\*?\s*\{?|DeclareDocumentCommand\s*\{|def)\s*\\([a-zA-Z@]+)/g;

/** The commands and environments of one conversion that LaTeX may lack. */
export class KeptDefinitions {
  private readonly commands = new Map<string, Kept>();
  private readonly environments = new Map<string, Kept>();
  private readonly colors = new Set<string>();

  /** @param isWhole the source stands for itself, and no text belongs to it */
  add(source: string, isWhole: boolean): void {
    for (const [, first = "", second = ""] of source.matchAll(namedColor)) {
      for (const color of [first, second]) if (color) this.colors.add(color);
    }
    const own = new Set(Array.from(source.matchAll(ownDefinition), ([, name]) => name));
    for (const { 0: beginning, 1: side, 2: environment, 3: command, index } of source.matchAll(
      nameStart,
    )) {
      const name = environment ?? (command as string);
      if (command && (own.has(name) || name.includes("@"))) continue;
      if (side === "end" || (side ? isDeclaration(name) : isTaken(name))) continue;
      const kept = side ? this.environments : this.commands;
      const isOuter = isWhole && index === 0;
      const types = isOuter || !isWhole ? readArguments(source, index + beginning.length) : [];
      const before = kept.get(name);
      if (before && !isOuter) {
        const all = joinTypes(before.types, types);
        kept.set(name, {
          types: all,
          isWhole: before.isWhole && all.length === before.types.length,
        });
      } else kept.set(name, { types, isWhole: isOuter });
    }
  }

  /** @param body the whole text, which tells what is a list */
  write(body: string): readonly string[] {
    const lists = findLists(body);
    return [
      ...Array.from(this.colors, (color) => `\\providecolor{${color}}{gray}{0.7}`),
      ...Array.from(
        this.commands,
        ([name, { types }]) =>
          `\\ProvideDocumentCommand{\\${name}}{${types.join("")}}{${show(`\\${name}`, types)}}`,
      ),
      ...Array.from(this.environments, ([name, kept]) =>
        defineEnvironment(name, kept, lists.has(name)),
      ),
    ];
  }
}

/** Styles and sizes are environments, too, and the rest of the text needs them. */
const isDeclaration = (name: string): boolean => Object.hasOwn(declaredStyles, `\\${name}`);

function defineEnvironment(name: string, { isWhole, types }: Kept, isList: boolean): string {
  const begin = show(`\\begin{${name}}`, types);
  const end = show(`\\end{${name}}`, []);
  const all = types.join("");
  const define = (body: string) =>
    // It may have the name of a command, which is none of an environment
    `\\ifcsname end${name}\\endcsname\\else\\DeclareDocumentEnvironment{${name}}${body}\\fi`;
  if (isWhole) {
    const content = show(`#${types.length + 1}`, []);
    return define(`{${all}+b}{${begin}${content}${end}}{}`);
  }
  const [open, close] = isList
    ? ["\\begin{list}{\\textbullet}{}\\item[]", "\\end{list}"]
    : ["", ""];
  return define(`{${all}}{${begin}${open}}{${close}${end}}`);
}

function show(text: string, types: readonly ArgumentType[]): string {
  const given = types.map((type, index) => {
    const argument = `#${index + 1}`;
    const shown = type === "o" ? `[${argument}]` : `{${argument}}`;
    return `\\IfNoValueF{${argument}}{\\detokenize{${shown}}}`;
  });
  return `\\ifmmode\\expandafter\\text\\fi{\\ttfamily\\detokenize{${text}}${given.join("")}}`;
}

/** The environments that hold items themselves. */
function findLists(body: string): ReadonlySet<string> {
  const lists = new Set<string>();
  const open: string[] = [];
  for (const [, side, name = ""] of body.matchAll(
    /\\(?:(begin|end)\{([^{}]*)\}|(?:bib)?item(?![a-zA-Z]))/g,
  )) {
    if (side === "begin") open.push(name);
    else if (side === "end") open.pop();
    else lists.add(open.at(-1) ?? "");
  }
  return lists;
}

/** What stands behind a name in brackets and braces. */
function readArguments(source: string, position: number): readonly ArgumentType[] {
  const types: ArgumentType[] = [];
  // Empty braces only end a name
  if (/^\{\}(?!\{)/.test(source.slice(position, position + 3))) return types;
  for (let at = position; types.length < 8; ) {
    const isOption = source[at] === "[";
    const end = isOption || source[at] === "{" ? findClosing(source, at, isOption ? "]" : "}") : 0;
    if (!end) break;
    types.push(isOption ? "o" : "+g");
    at = end + 1;
  }
  return types;
}

/** For uses with and without their options. */
function joinTypes(
  [first, ...others]: readonly ArgumentType[],
  given: readonly ArgumentType[],
): readonly ArgumentType[] {
  const [second, ...rest] = given;
  if (!first || !second) return first ? [first, ...others] : given;
  if (first === second) return [first, ...joinTypes(others, rest)];
  return first === "o"
    ? ["o", ...joinTypes(others, given)]
    : ["o", ...joinTypes([first, ...others], rest)];
}

function findClosing(source: string, opening: number, closing: string): number {
  let depth = 0;
  for (let at = opening + 1; at < source.length; at += 1) {
    if (source[at] === "\\") at += 1;
    else if (depth === 0 && source[at] === closing) return at;
    else if (source[at] === "{") depth += 1;
    else if (source[at] === "}") depth -= 1;
  }
  return 0;
}
