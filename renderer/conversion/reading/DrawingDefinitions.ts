// A drawing that stays LaTeX takes along what the text says of its styles and colours, the lengths and
// numbers that it reckons with, and the commands that nothing could stand for: that is said in front of
// the document, or between its paragraphs, and has no other place here.
import type { LatexColors } from "./LatexColors.ts";
import { findGroupEnd } from "./latexGroups.ts";

const settings = /\\tikzset\s*\{/g;
const oldStyle = /\\tikzstyle\s*\{?([^{}=[\]+]{1,100})\}?\s*\+?=\s*\[([^[\]]{0,1000})\]/g;
/** Those of plain TeX may be declared again. */
const register =
  /\\new(?:(?<plain>count|dimen|skip|box|toks)|(?<latex>length|savebox))\s*\{?\s*(?<name>\\[a-zA-Z@]+)/g;
/** Tips of arrows that are made of others. */
const arrow =
  /\\pgfarrowsdeclare(?:alias|combine|double|reversed|triple)\*?(?:\[[^[\]]{0,100}\])?\{([^{}]{1,100})\}(?:\{[^{}]{0,100}\}){3,5}/g;
const command =
  /\\(?:(?:new|renew|provide)command\*?\s*\{?\s*(?<name>\\[a-zA-Z@]+)\s*\}?\s*(?:\[(?<count>\d)\]\s*)?(?:\[(?<standard>[^\]]{0,200})\]\s*)?|(?:New|Renew|Provide|Declare)DocumentCommand\s*\{?\s*(?<document>\\[a-zA-Z@]+)\s*\}?\s*\{(?<specification>(?:[^{}]|\{[^{}]*\}){0,200})\}\s*|def\s*(?<plain>\\[a-zA-Z@]+)(?<parameters>[^{}\n]{0,100}))\{/g;
const beginning = /^\\begin\{tikzpicture\}\s*(\[)?/;
const drawings = /\\begin\{tikzpicture\}[\s\S]*?\\end\{tikzpicture\}/g;

export class DrawingDefinitions {
  private readonly settings = new Map<string, string>();
  /** Of registers and commands, by name. */
  private readonly declarations = new Map<string, string>();

  /** @param text without comments */
  constructor(text: string, colors: LatexColors) {
    for (const { groups = {} } of text.matchAll(register)) {
      const { latex, name = "", plain = latex === "length" ? "skip" : "box" } = groups;
      this.declarations.set(name, `\\new${plain}${name}`);
    }
    const outside = text.replace(drawings, (drawing) => " ".repeat(drawing.length));
    let end = 0;
    for (const { 0: found, groups = {}, index } of outside.matchAll(command)) {
      // One defines others
      if (index < end) continue;
      const start = index + found.length;
      end = findGroupEnd(text, start) ?? start;
      const body = text.slice(start, end);
      const name = groups.name ?? groups.document ?? groups.plain ?? "";
      this.declarations.set(name, `${beginDefinition(name, groups)}{${body}}`);
    }
    for (const [name, definition] of colors.definitions) {
      this.settings.set(name, `/utils/exec={${definition}}`);
    }
    for (const [declaration, name = ""] of text.matchAll(arrow)) {
      this.settings.set(name, `/utils/exec={${declaration}}`);
    }
    for (const { 0: found, index } of text.matchAll(settings)) {
      const start = index + found.length;
      for (const setting of splitSettings(text.slice(start, findGroupEnd(text, start) ?? start))) {
        const name = /^[^=/]+/.exec(setting)?.[0].trim();
        if (name) this.settings.set(name, setting);
      }
    }
    for (const [, written = "", style = ""] of text.matchAll(oldStyle)) {
      const name = written.trim();
      this.settings.set(name, `${name}/.style={${style.trim()}}`);
    }
  }

  /** @param latex one or more drawings, with what stands around them */
  addTo(latex: string): string {
    const declared = findNamed(this.declarations, latex);
    const hasLetter = declared.some((declaration) => declaration.includes("@"));
    const lines = hasLetter ? ["\\makeatletter", ...declared, "\\makeatother"] : declared;
    return (
      lines.map((line) => `${line}\n`).join("") +
      latex.replace(drawings, (drawing) => this.addStyles(drawing))
    );
  }

  /** They are the first of its options. */
  private addStyles(drawing: string): string {
    const [begin, hasOptions] = beginning.exec(drawing) ?? [];
    const options = begin && findNamed(this.settings, drawing).join(", ");
    if (!options) return drawing;
    const rest = drawing.slice(begin.length);
    return `\\begin{tikzpicture}[${options}${hasOptions ? ", " : "]"}${rest}`;
  }
}

/** Each drawing brings its own, so it may be there already. */
function beginDefinition(
  name: string,
  groups: Readonly<Record<string, string | undefined>>,
): string {
  const { count = "0", parameters, standard } = groups;
  const specification =
    standard === undefined
      ? groups.specification
      : `O{${standard}}${"m".repeat(Number(count) - 1)}`;
  if (specification !== undefined) return `\\DeclareDocumentCommand{${name}}{${specification}}`;
  const numbers = Array.from({ length: Number(count) }, (_, index) => `#${index + 1}`);
  return `\\def${name}${parameters ?? numbers.join("")}`;
}

/** Those that the text names, or that they name in turn. */
function findNamed(all: ReadonlyMap<string, string>, given: string): readonly string[] {
  const used = new Set<string>();
  let text = given;
  for (let known = -1; known < used.size; ) {
    known = used.size;
    for (const [name, definition] of all) {
      if (used.has(definition) || given.includes(definition) || !isNamed(name, text)) continue;
      used.add(definition);
      text += definition;
    }
  }
  return [...all.values()].filter((definition) => used.has(definition));
}

function isNamed(name: string, text: string): boolean {
  if (name.startsWith("every ")) return true;
  if (name.startsWith("\\")) {
    return text.includes(name) && new RegExp(`\\${name}(?![a-zA-Z@])`).test(text);
  }
  for (let at = text.indexOf(name); at >= 0; at = text.indexOf(name, at + 1)) {
    if (!/\w/.test((text[at - 1] ?? "") + (text[at + name.length] ?? ""))) return true;
  }
  return false;
}

/** Parted by the commas outside of braces. */
function splitSettings(text: string): readonly string[] {
  const found: string[] = [];
  let [depth, start] = [0, 0];
  for (const { 0: sign, index } of text.matchAll(/\\[\s\S]|[{},]|$/g)) {
    if (sign === "{") depth += 1;
    else if (sign === "}") depth -= 1;
    else if ((sign === "," && depth === 0) || sign === "") {
      found.push(text.slice(start, index).trim());
      start = index + 1;
    }
  }
  return found.filter(Boolean);
}
