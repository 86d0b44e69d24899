// A drawing that stays LaTeX takes along what the text says of its styles and colours, and the lengths
// and numbers that it reckons with: that stands in front of the document, or between its paragraphs,
// and has no other place here.
import type { LatexColors } from "./LatexColors.ts";
import { findGroupEnd } from "./latexGroups.ts";

const settings = /\\tikzset\s*\{/g;
const oldStyle = /\\tikzstyle\s*\{?([^{}=[\]+]{1,100})\}?\s*\+?=\s*\[([^[\]]{0,1000})\]/g;
/** Those of plain TeX may be declared again. */
const register =
  /\\new(?:(?<plain>count|dimen|skip|box|toks)|(?<latex>length|savebox))\s*\{?\s*(?<name>\\[a-zA-Z]+)/g;
/** Tips of arrows that are made of others. */
const arrow =
  /\\pgfarrowsdeclare(?:alias|combine|double|reversed|triple)\*?(?:\[[^[\]]{0,100}\])?\{([^{}]{1,100})\}(?:\{[^{}]{0,100}\}){3,5}/g;
const beginning = /^\\begin\{tikzpicture\}\s*(\[)?/;
const drawings = /\\begin\{tikzpicture\}[\s\S]*?\\end\{tikzpicture\}/g;

export class DrawingDefinitions {
  private readonly settings = new Map<string, string>();
  /** Their declarations, by name. */
  private readonly registers = new Map<string, string>();

  /** @param text without comments */
  constructor(text: string, colors: LatexColors) {
    for (const { groups = {} } of text.matchAll(register)) {
      const { latex, name = "", plain = latex === "length" ? "skip" : "box" } = groups;
      this.registers.set(name, `\\new${plain}${name}`);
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
    const named = [...this.registers].filter(([name]) => isNamed(name, latex));
    return (
      named.map(([, declaration]) => `${declaration}\n`).join("") +
      latex.replace(drawings, (drawing) => this.addStyles(drawing))
    );
  }

  /** Those that it names, or that they name in turn, are the first of its options. */
  private addStyles(drawing: string): string {
    const [begin, hasOptions] = beginning.exec(drawing) ?? [];
    if (!begin) return drawing;
    const used = new Set<string>();
    let text = drawing;
    for (let known = -1; known < used.size; ) {
      known = used.size;
      for (const [name, setting] of this.settings) {
        if (used.has(setting) || drawing.includes(setting) || !isNamed(name, text)) continue;
        used.add(setting);
        text += setting;
      }
    }
    if (used.size === 0) return drawing;
    const options = [...this.settings.values()].filter((setting) => used.has(setting)).join(", ");
    const rest = drawing.slice(begin.length);
    return `\\begin{tikzpicture}[${options}${hasOptions ? ", " : "]"}${rest}`;
  }
}

function isNamed(name: string, text: string): boolean {
  if (name.startsWith("every ")) return true;
  if (name.startsWith("\\")) return new RegExp(`\\${name}(?![a-zA-Z])`).test(text);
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
