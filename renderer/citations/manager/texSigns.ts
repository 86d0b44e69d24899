import { plugins } from "@citation-js/core";
import "@citation-js/plugin-bibtex";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";

const { constants } = plugins.config.get("@bibtex");
const { commands, diacritics } = constants;
// The package has them the wrong way round.
Object.assign(constants.mathScripts._, { p: "ₚ", s: "ₛ" });

/**
 * Puts signs in place of the TeX commands in a field of BibTeX: the parser behind it knows few, and
 * takes a name that begins with one for a "von". What nobody knows stays as it stands.
 */
export function replaceTexSigns(tex: string): string {
  const text = tex
    .replace(/\{\{([^{}]*)\}\}/g, "{$1}")
    .replace(/\\url\s*\{([^{}]*)\}/g, (_all, address) => address.replaceAll("~", writeSource))
    .replace(/\{\\noop[a-z]*\s*\{[^{}]*\}\}|\\noop[a-z]*\s*\{[^{}]*\}/g, "")
    // Some services write for the web
    .replace(/(?:\{\\&\}|\\?&)(amp|lt|gt);/g, (_all, name) => webSigns[name] ?? "")
    .replace(/\\href\s*\{([^{}]*)\}\s*\{([^{}]*)\}/g, (_all, address, shown) =>
      address.includes(shown) ? `{${address}}` : `${shown} (${address})`,
    )
    .replace(/\\\(((?:\\[^()]|[^\\])+)\\\)/g, (_all, formula) => `$${formula}$`)
    .replace(/\\MR\s*\{/g, "{MR ")
    // The soft sign of Russian names
    .replace(/\{\\cprime\s*\}|\\cprime(?![a-z])\s*(?:\{\})?|\{\$'\$\}/g, "'")
    .replace(/\\ensuremath\s*\{((?:[^{}]|\{[^{}]*\})*)\}/g, (_all, formula) => `$${formula}$`)
    .replace(/(?<!\\)\$((?:\\.|[^\\$])+)\$/g, (_all, formula) => replaceFormula(formula))
    .replace(layout, "")
    .replace(/(?<![\\`])`([^`']+(?:\w'\w[^`']*)*)'(?!')/g, "‘$1’")
    // Of what only dresses a text, such as \underline, the text remains.
    .replace(/\\([a-z]+)\s*(?=\{[^}])/gi, (command, name) => (isArgument(name) ? command : ""))
    .replace(/\\ /g, "{} ")
    .replace(/\\((?:Bib|La|Xe|Lua)*TeXe?)(?![a-z])(?:\s*\{\})?/gi, "$1")
    .replace(plainCommand, (command, name) =>
      isKnown(name) ? command : (findSign(name) ?? command),
    );
  return replaceAccents(text);
}

const webSigns: Readonly<Record<string, string>> = { amp: "\\&", lt: "<", gt: ">" };

const layout =
  /\\(?:[-/!]|(?:cal|displaystyle|protect|relax)(?![a-z])\s*|kern\s*-?[\d.]+\s*[a-z]{2}\s?)/g;

/** A command without an argument, and the blanks that end it. */
const plainCommand = /\\([a-z]+)(?![a-z]|\s*\{[^}])(?:\{\}|\s+)?/gi;

const isArgument = (name: string): boolean => isKnown(name) || /^(?:begin|end)$/.test(name);

/** To the parser. */
const isKnown = (name: string): boolean => tables.some((table) => Object.hasOwn(table, name));
const tables = [
  ...[commands, diacritics, constants.mathCommands, constants.formattingEnvs],
  ...[constants.formattingCommands, constants.argumentCommands],
];

/** One with a command that has no sign is shown as its author wrote it. */
function replaceFormula(formula: string): string {
  const text = replaceInFormula(formula);
  const names = Array.from(text.matchAll(/\\([a-z]+)/gi), ([, name = ""]) => name);
  return names.every(isKnown) ? `$${text}$` : `$${formula}$`.replace(/[\\{}$&%#_^~]/g, writeSource);
}

const sourceSigns: Readonly<Record<string, string>> = {
  "\\": String.raw`\textbackslash{}`,
  "^": String.raw`\textasciicircum{}`,
  "~": String.raw`\textasciitilde{}`,
};
const writeSource = (sign: string): string => sourceSigns[sign] ?? `\\${sign}`;

function findSign(name: string): string | undefined {
  const sign = symbolRegistry.getByName(`\\${name}`)?.symbol;
  // Letters of formulas are slanted ones, which the fonts of text lack.
  return sign?.replace(/[\u{1d400}-\u{1d7ff}]/gu, (letter) => letter.normalize("NFKC"));
}

const argument = String.raw`\s*(?:\{([^{}]*)\}|([A-Za-z\d]))`;
const alphabet = new RegExp(
  String.raw`\\(math[a-z]+|Bbb|frak|germ|text[a-z]*|mbox|operatorname\*?|boldsymbol|bm)${argument}`,
  "g",
);
const root = new RegExp(String.raw`\\sqrt${argument}`, "g");
const fraction = new RegExp(String.raw`\\[dt]?frac${argument}${argument}`, "g");

/** Over letters of formulas, with the names that they have in text. */
const formulaAccents: Readonly<Record<string, string>> = {
  ...{ hat: "^", widehat: "^", bar: "=", overline: "=", tilde: "~", widetilde: "~" },
  ...{ dot: ".", ddot: '"', check: "v", breve: "u", acute: "'", grave: "`" },
};

/** Over several letters each gets its own. */
const spreadAccent = (command: string, name: string, letters: string): string =>
  Object.hasOwn(formulaAccents, name)
    ? letters.replace(/./g, (letter) => `\\${name}{${letter}}`)
    : command;

function replaceInFormula(formula: string): string {
  return formula
    .replace(layout, "")
    .replace(/\\s([pb])(?![a-z])\s*/g, (_all, place) => (place === "p" ? "^" : "_"))
    .replace(/\\[ |,:;]/g, (command) => findSign(command.slice(1)) ?? " ")
    .replace(/\\(?:left|right|[bB]igg?[lr]?)(?![a-z])\s*\.?/g, "")
    .replace(alphabet, (_all, name, group = "", letter = "") => {
      const content = group || letter;
      // Other alphabets only dress their letters.
      return (/bb$/.test(name) && findSign(`mathbb{${content}}`)) || content;
    })
    .replace(root, (_all, group = "", letter = "") => `√${inParentheses(group || letter)}`)
    .replace(fraction, (_all, top = "", digit = "", bottom = "", other = "") =>
      [top || digit, bottom || other].map(inParentheses).join("/"),
    )
    .replace(/\\([a-z]+)\s*\{([a-z]{2,})\}/gi, spreadAccent)
    .replace(/\\([a-z]+)(?![a-z])/gi, (command, name) =>
      Object.hasOwn(formulaAccents, name) ? `\\${formulaAccents[name]}` : command,
    )
    .replace(plainCommand, (command, name) => {
      const sign = findSign(name);
      if (!sign) return command;
      // "log" is a word, and who writes a blank behind an arrow wants it to stand free.
      const isLetter = /^\p{L}$/u.test(sign);
      return /^[a-z]+$/.test(sign) || (!isLetter && /\s$/.test(command)) ? ` ${sign} ` : sign;
    })
    .replace(/ +/g, " ")
    .replace(/^ | $| (?=[(),^_])|(?<=[(^_]) /g, "")
    .replace(/([\^_])([^\s{])/gu, "$1{$2}");
}

const inParentheses = (text: string): string => (/^(\w*|\\\w+)$/.test(text) ? text : `(${text})`);

const accent =
  /\\(?:([`'^"~=.])\s*|([uvHcdbkr])(?:\s+|(?=\{)))(?:\{\s*\\?([a-z])\s*\}|\\([ij])(?![a-z])\s*|([a-z]))/gi;

function replaceAccents(tex: string): string {
  return (
    tex
      .replace(accent, (_all, sign, name, inBraces, dotless, letter) =>
        `${inBraces ?? dotless ?? letter}${diacritics[sign ?? name]}`.normalize(),
      )
      .replace(/\\([a-z]{1,2})(?![a-z])(?:\{\}|\s+)?/gi, (command, name) => {
        const letter = Object.hasOwn(commands, name) && commands[name];
        return letter && /^\p{L}$/u.test(letter) ? letter : command;
      })
      // Braces around one letter have only held its command.
      .replace(/\{([^\p{ASCII}]\p{M}*|[a-z]\p{M}+)\}/giu, "$1")
  );
}
