// Plain text in LaTeX, in text and in mathematics.

import { scriptSigns } from "../../model/fonts/scriptSigns.ts";
import { decimalComma } from "../../model/records/decimalComma.ts";
import { graphemeText } from "../../model/records/graphemeText.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import type { ConvertOptions } from "../../symbols/types.ts";

const escaped = /^[$&%#_{}]$/;

const textSigns: Readonly<Record<string, string>> = {
  "~": "\\textasciitilde ",
  "^": "\\textasciicircum ",
  "\\": "\\textbackslash ",
  "`": "\\textasciigrave ",
  [decimalComma]: ",",
  "\u2009": "\\,",
  "\u202f": "\\,",
  "\u2002": "\\enspace ",
  "\u2007": "\\enspace ",
  "\u2003": "\\quad ",
  "\t": "\\quad ",
};

/** What the fonts of every document have. */
const printable =
  /^[\u0020-\u007e\u00a0-\u0125\u0128-\u0137\u0139-\u013e\u0141-\u0148\u014a-\u0165\u0168-\u017e\u0192\u0218-\u021b\u1e9e\u2010-\u2016\u2018-\u201a\u201c-\u201e\u2020-\u2022\u2026\u2030\u2031\u2039-\u203b\u203d\u20ac\u2103\u2116\u2117\u211e\u2120\u2122\u2190-\u2193]$/u;

/** Letters of a word in another script. The export names the packages for them. */
const foreignWord =
  /[\p{Script=Greek}\p{M}]{3,}|[\u0386-\u0390\u03aa-\u03b0\u03ca-\u03ce\u1f00-\u1fff]/u;

/** Letters with two marks, or with one that other fonts lack. The export names the fonts for them. */
export const vietnameseLetter =
  /[\u01a0\u01a1\u01af\u01b0\u1ea2-\u1eb7\u1eba\u1ebb\u1ebe-\u1ec9\u1ece-\u1ee3\u1ee6-\u1ef1\u1ef6\u1ef7]/;
/** Beside them the others need no commands either. */
const anyVietnamese = /[\u01a0\u01a1\u01af\u01b0\u1ea0-\u1ef9]/;

const cyrillicLetter = /^\p{Script=Cyrillic}$/u;

/** Two signs that would be printed as another one. */
const ligature = /^([-',<>])\1$/;

const mathSpaces: Readonly<Record<string, string>> = {
  " ": "\\ ",
  "\t": "\\quad ",
  "\u200a": "\\kern+0.01em ",
  "\u2007": "\\kern+0.4em ",
};

const mathSigns: Readonly<Record<string, string>> = {
  "<": "< ",
  ">": " >",
  "∧": "\\land ",
  "∨": "\\lor ",
  "∆": "\\Delta ",
  "~": "\\sim ",
  "^": "\\hat{}",
  "\\": "\\backslash ",
  [decimalComma]: "{,}",
};

/** LaTeX takes a run of blanks for one, and drops those behind a command. */
export function escapeText(text: string, before = ""): string {
  const hasForeignWords = foreignWord.test(text);
  const isVietnamese = vietnameseLetter.test(text.normalize());
  const output: string[] = [];
  // Asking a text that grows letter by letter for its end takes time
  let last = before.at(-1) ?? "";
  for (const cluster of splitClusters(text)) {
    let written = textSigns[cluster];
    if (cluster === " ") written = last === " " ? "\\ " : " ";
    else if (escaped.test(cluster)) written = `\\${cluster}`;
    else if (ligature.test(last + cluster)) written = `{}${cluster}`;
    else written ??= writeSign(cluster, hasForeignWords, isVietnamese);
    output.push(written);
    last = written.at(-1) ?? last;
  }
  return output.join("");
}

/** A sign that text fonts lack is one of mathematics, or put together of others. */
function writeSign(cluster: string, hasForeignWords: boolean, isVietnamese: boolean): string {
  const sign = cluster.normalize("NFC");
  if (printable.test(sign) || (isVietnamese && anyVietnamese.test(sign))) return sign;
  if (cyrillicLetter.test(sign)) return sign;
  if (hasForeignWords && /\p{Script=Greek}/u.test(sign)) return sign;
  if (/^[\p{Cc}\p{Cf}\p{Variation_Selector}]$/u.test(sign)) return "";
  for (const [signs, command] of scripts) {
    if (signs.has(sign)) return `\\${command}{${scriptSigns.toPlain(sign, signs)}}`;
  }
  const accented = findAccented(sign);
  if (accented && /\p{L}/u.test(accented.letter)) return `\\${accented.text}{${accented.letter}}`;
  const command = symbolRegistry.getLatexTextCommandFromUnicode(sign);
  const inText = command && /^\\text\{(.*)\}$/.exec(command)?.[1];
  if (inText) return `${inText}{}`;
  if (command) return `\\ensuremath{${escapeMath(sign, {}).trim()}}`;
  const plain = sign.normalize("NFKC");
  const isPlain = plain !== sign && /^[\x20-\x7e\u2044]+$/.test(plain);
  if (!isPlain || otherScripts.test(sign)) return cluster;
  return /^[①-⓿]$/.test(sign) ? `\\textcircled{${plain}}` : escapeText(plain);
}

const scripts = [
  [scriptSigns.subscripts, "textsubscript"],
  [scriptSigns.superscripts, "textsuperscript"],
] as const;

/**
 * The signs of written LaTeX that its fonts lack, as in program code, with what can stand for them;
 * nothing for some. Other scripts have packages.
 */
export function findRareSigns(latex: string): ReadonlyMap<string, string | undefined> {
  const vietnamese = vietnameseLetter.test(latex) ? anyVietnamese : undefined;
  const rare = [...new Set(latex)].filter(
    (sign) =>
      !printable.test(sign) &&
      !/^[\n\t]$/.test(sign) &&
      !otherScripts.test(sign) &&
      !vietnamese?.test(sign),
  );
  return new Map(
    rare.map((sign) => {
      const written = escapeText(sign);
      return [sign, written === sign ? undefined : written];
    }),
  );
}

const otherScripts =
  /[\p{Script=Greek}\p{Script=Cyrillic}\p{Script=Han}\p{Script=Hangul}\p{Script=Hiragana}\p{Script=Katakana}\u3000-\u303f\uff00-\uffef]/u;

/** Marks over letters that have no sign of their own with them. */
const accents: Readonly<Record<string, readonly [text: string, math?: string]>> = {
  "\u0300": ["`", "grave"],
  "\u0301": ["'", "acute"],
  "\u0302": ["^", "hat"],
  "\u0303": ["~", "tilde"],
  "\u0304": ["=", "bar"],
  "\u0306": ["u", "breve"],
  "\u0307": [".", "dot"],
  "\u0308": ['"', "ddot"],
  "\u030a": ["r", "mathring"],
  "\u030b": ["H"],
  "\u030c": ["v", "check"],
  "\u0323": ["d"],
  "\u0327": ["c"],
  "\u0328": ["k"],
  "\u0331": ["b"],
};

function findAccented(sign: string) {
  const [letter = "", accent = "", ...others] = sign.normalize("NFD");
  // Its letters with marks are letters of their own, which the fonts have
  if (cyrillicLetter.test(sign)) return undefined;
  const commands = Object.hasOwn(accents, accent) ? accents[accent] : undefined;
  if (!commands || others.length > 0) return undefined;
  return { letter, text: commands[0], math: commands[1] };
}

/** @param alphabet the command of the letters that the text is set in */
export function escapeMath(text: string, options: ConvertOptions, alphabet = ""): string {
  return splitClusters(text)
    .map((cluster) => {
      const written = escapeMathCluster(cluster, options);
      const other = findOtherAlphabet(alphabet, cluster);
      return other ? `${other}{${written.trim()}}` : written;
    })
    .join("");
}

/** For what an alphabet of LaTeX lacks, though the page has it. */
function findOtherAlphabet(alphabet: string, cluster: string): string | undefined {
  // `\mathbf` knows Latin letters and digits only
  if (alphabet === "\\mathbf" && /^[^\0-\x7f\s]/.test(cluster)) return "\\boldsymbol";
  if (!/^[a-z\d]$/.test(cluster)) return undefined;
  if (alphabet === "\\mathbb") return "\\mathbbm";
  if (alphabet !== "\\mathcal" && alphabet !== "\\mathscr") return undefined;
  return /\d/.test(cluster) ? "\\mathrm" : "\\mathscr";
}

function escapeMathCluster(cluster: string, options: ConvertOptions): string {
  const space = mathSpaces[cluster];
  if (space) return options.ignoreSpace ? " " : space;
  if (/^[a-z0-9]$/i.test(cluster)) return cluster;
  if (escaped.test(cluster)) return `\\${cluster}`;
  const sign = mathSigns[cluster];
  if (sign) return sign;
  const custom = options.customMappingSymbols?.find(
    ({ symbol, type }) => !type && symbol === cluster,
  );
  const command = custom?.names[0] ?? symbolRegistry.getLatexTextCommandFromUnicode(cluster);
  if (command) return `${toLatexName(command)} `;
  const accented = findAccented(cluster);
  if (accented?.math) return `\\${accented.math}{${accented.letter}}`;
  // Letters of other scripts stand in text only
  return /^[\0-\x7f]/.test(cluster) ? cluster : `\\text{${escapeText(cluster)}}`;
}

/** Where LaTeX has another name than the program. */
function toLatexName(command: string): string {
  if (command === "\\vectimes") return "\\times";
  // Behind an empty group it would be read as the next letter's
  const script = /^\{\}([\^_]\{[^\\]\})$/.exec(command)?.[1];
  if (script) return `{${script}}`;
  return command.replace(/^\\mathbb(?=\{[a-z\d])/, "\\mathbbm");
}

function splitClusters(text: string): readonly string[] {
  const clusters = graphemeText.getGraphemeString({ text });
  return Array.from({ length: clusters.length }, (_, index) => clusters.clusterAt(index) ?? "");
}
