// A figure of several pictures or of drawings comes in as one picture with its caption, as figures of one
// picture do: what lies beside the text can't be shown, and the words of its parts go into the caption.
import { ChangedText } from "./ChangedText.ts";
import { readCommutativeDiagram } from "./commutativeDiagram.ts";
import { findGroupEnd } from "./latexGroups.ts";
import type { Replacement } from "./latexMacros.ts";
import { isLayout, isPlainFigure, joinedPictures } from "./plainFigure.ts";
import { codeBeginning, inlineCode } from "./programCode.ts";

const beginning = new RegExp(
  `${codeBeginning.source}|${inlineCode.source}|\\\\begin(?![a-zA-Z])|\\\\[^a-zA-Z]`,
  "g",
);
const figure = /\s*\{((?:sideways|wrap|SC|floating|margin|teaser)?figure\*?)\}/y;
/** One that is longer isn't looked for by its readers, either. */
const longest = 30_000;
/** Of the page, not of the figure. */
const placement = /^\s*(?:\[[^\]]{0,100}\]\s*)*/;
/** Boxes and figures beside the text have their width in braces. */
const placementWithWidth = /^\s*(?:(?:\[[^\]]{0,100}\]|\{[^{}]{0,100}\})\s*)*/;
const label = /\\label\s*\{([^{}]*)\}/g;
const layout =
  /\\(?:centering|ContinuedFloat|noindent|par|small|footnotesize|(?:small|med|big)skip)(?![a-zA-Z])|\\renewcommand\*?\s*\{[^{}]*\}\s*\{(?:[^{}]|\{[^{}]*\})*\}|\\(?:set|addto)length\s*\{?\\[a-zA-Z]+\}?\s*\{[^{}]*\}|\\(?:vspace|captionsetup)\*?\s*(?:\[[^\]]{0,100}\]\s*)?\{[^{}]*\}|\\(?:begin|end)\{center\}/g;
const drawings = "tikzpicture|circuitikz|pspicture|picture|asy|tikzcd|forest|feynman";
/** In the place of a plot the program writes a line in a frame. */
const picture = new RegExp(
  String.raw`\\(?:includegraphics|input|fbox(?=\{\d+ plots? )|begin\s*\{(?:${drawings})\})(?![a-zA-Z])`,
);
const drawing = new RegExp(
  String.raw`\\begin\s*\{(${drawings})\*?\}[\s\S]*?\\end\s*\{\1\*?\}`,
  "g",
);
const lastPicture = new RegExp(
  String.raw`^[\s\S]*(?:\\includegraphics\*?\s*(?:\[[^\]]{0,500}\]\s*){0,2}\{[^{}]*\}|\\end\s*\{(?:${drawings})\*?\})(?:\s|~|\\\\|\\par(?![a-zA-Z]))*`,
);
/** What stands in the braces of styles is text. */
const style = /\\(?:text[a-z]{2}|emph|[^a-zA-Z])(?![a-zA-Z])/g;
const command = /\\(?:[a-zA-Z]+\*?|[^a-zA-Z])(?:\s*(?:\[[^\]]{0,500}\]|\{[^{}]{0,500}\}))*/g;

/** @param text with its commands replaced */
export function joinFigures(text: string): ChangedText {
  const copy = new ChangedText(text);
  const pattern = new RegExp(beginning);
  for (let found = pattern.exec(text); found; found = pattern.exec(text)) {
    const { groups: { code } = {}, index } = found;
    const end = code ? text.indexOf(`\\end{${code}`, pattern.lastIndex) : pattern.lastIndex;
    // Without an end the text can't be read, whatever stands in it
    if (end < 0) break;
    pattern.lastIndex = end;
    const joined = code ? undefined : (joinFigure(text, end) ?? readCommutativeDiagram(text, end));
    if (!joined) continue;
    copy.replace(index, joined.end, joined.meaning);
    pattern.lastIndex = joined.end;
  }
  copy.replace(text.length, text.length);
  return copy;
}

/** Behind "\\begin". */
function joinFigure(text: string, start: number): Replacement | undefined {
  figure.lastIndex = start;
  const [opening, name = ""] = figure.exec(text) ?? [];
  if (!opening) return undefined;
  const from = start + opening.length;
  const closing = `\\end{${name}}`;
  const length = text.slice(from, from + longest).indexOf(closing);
  const given = text.slice(from, from + length);
  if (length < 0 || given.includes("\\begin{figure") || isPlainFigure(text, from)) return undefined;
  const body = given.replace(/^(?:wrap|floating)/.test(name) ? placementWithWidth : placement, "");
  // Nobody knows which of two pictures is meant
  if (/\\if[a-z]/.test(body)) return undefined;
  const own = splitBoxes(body);
  const parts = (own.length > 0 ? own : [body]).map(writeFigure);
  if (parts.some((part) => part === undefined)) return undefined;
  return { meaning: parts.join("\n\n"), end: from + length + closing.length };
}

/** Boxes beside each other may be figures of their own, each with its caption. */
function splitBoxes(body: string): readonly string[] {
  const boxes = [...body.matchAll(/\\begin\s*\{minipage\}([\s\S]*?)\\end\s*\{minipage\}/g)];
  const contents = boxes.map(([, content = ""]) => content.replace(placementWithWidth, ""));
  const rest = boxes.reduce((left, [box]) => left.replace(box, ""), body);
  const isCaptioned = (content: string) => /\\caption(?![a-zA-Z])/.test(content);
  return contents.length > 1 && contents.every(isCaptioned) && isLayout(rest) ? contents : [];
}

function writeFigure(body: string): string | undefined {
  const captions: string[] = [];
  /** Of the parts that have a label, by its name. */
  const letters = new Map<string, string>();
  const addPart = (caption: string, content: string, width?: string): string => {
    const letter = getLetters(captions.length);
    const words = caption.replace(label, "").trim();
    captions.push(words && ` (${letter}) ${words}`);
    for (const [, name = ""] of (caption + content).matchAll(label)) letters.set(name, letter);
    const shown = content.replace(label, "").replace(layout, "").trim();
    // "\centering" and "\par" would be taken away as layout
    return width
      ? `\\begin{minipage}[t]{${width}}\\hfil ${shown}\\endgraf\\hfil (${letter})\\end{minipage}`
      : `\\begin{tabular}[t]{@{}c@{}}${shown}\\\\(${letter})\\end{tabular}`;
  };
  const withBoxes = body.replace(
    /\\begin\s*\{subfigure\}\s*(?:\[[^\]]{0,100}\]\s*)*\{([^{}]*)\}([\s\S]*?)\\end\s*\{subfigure\}/g,
    (_, width: string, content: string) => {
      const { caption, rest } = takeCaption(content);
      return addPart(caption, rest, width);
    },
  );
  const withParts = replaceParts(withBoxes, addPart);
  const { caption, isAbove, rest } = takeCaption(withParts);
  const labels = [
    ...Array.from((caption + rest).matchAll(label), ([found]) => found),
    ...Array.from(letters, ([name, letter]) => `\\label[${letter}]{${name}}`),
  ];
  const second = takeCaption(rest);
  const content = second.rest.replace(label, "").replace(layout, "").trim();
  const source = captions.length === 0 ? findSource(content) : "";
  const pictures = content.slice(0, content.length - source.length);
  if (!picture.test(pictures) || hasWords(pictures.replace(drawing, ""))) return undefined;
  const texts = [caption, second.caption, source].map((text) => text.replace(label, "").trim());
  const title = (texts.filter(Boolean).join(" ") + captions.join("")).replace(
    /\\subref\*?\s*\{([^{}]*)\}/g,
    (found, name: string) => (letters.has(name) ? `(${letters.get(name)})` : found),
  );
  const written = title && `\\caption{${title.trim()}}`;
  const parts = [`${joinedPictures}{${pictures}}`, written];
  if (isAbove) parts.reverse();
  return `\\begin{figure}${parts.join("")}${labels.join("")}\\end{figure}`;
}

const longestSource = 300;
/** Where a picture comes from stands below it. */
function findSource(content: string): string {
  const behind = content.slice(lastPicture.exec(content)?.[0].length ?? content.length);
  const isText = behind.length < longestSource && !/[&%]|\\(?:begin|end)(?![a-zA-Z])/.test(behind);
  const isWhole = findGroupEnd(`${behind}}`, 0) === behind.length;
  return isText && isWhole && hasWords(behind) ? behind : "";
}

/** Besides the letters of the parts and what commands need. */
const hasWords = (text: string): boolean =>
  /\p{L}{2}/u.test(
    text
      .replace(/\(\w+\)/g, "")
      .replace(style, "")
      .replace(command, ""),
  );

/** a to z, then aa, ab … */
const getLetters = (index: number): string =>
  (index < 26 ? "" : getLetters(Math.floor(index / 26) - 1)) +
  String.fromCharCode(97 + (index % 26));

/** Pictures in braces behind their caption. */
function replaceParts(text: string, addPart: (caption: string, content: string) => string): string {
  const opening = /\\(?:subfloat|subfigure|subcaptionbox)\*?\s*/g;
  let [output, next] = ["", 0];
  for (let found = opening.exec(text); found; found = opening.exec(text)) {
    const groups: string[] = [];
    const option = /\s*\[((?:[^\]{}]|\{[^{}]{0,200}\}){0,500})\]/y;
    option.lastIndex = opening.lastIndex;
    for (let given = option.exec(text); given; given = option.exec(text)) {
      groups.push(given[1] as string);
      opening.lastIndex = option.lastIndex;
    }
    const isBox = found[0].startsWith("\\subcaptionbox");
    const content = readGroup(text, opening.lastIndex);
    const second = isBox && content ? readGroup(text, content.end) : undefined;
    const shown = second ?? content;
    if (!content || !shown) break;
    const caption = second ? content.meaning : (groups.at(-1) ?? "");
    output += text.slice(next, found.index) + addPart(caption, shown.meaning);
    next = shown.end;
    opening.lastIndex = next;
  }
  return output + text.slice(next);
}

/** Behind blanks and options. */
function readGroup(text: string, start: number): Replacement | undefined {
  const opening = /\s*(?:\[[^\]]{0,100}\]\s*)*\{/y;
  opening.lastIndex = start;
  if (!opening.test(text)) return undefined;
  const end = findGroupEnd(text, opening.lastIndex);
  return end === undefined
    ? undefined
    : { meaning: text.slice(opening.lastIndex, end), end: end + 1 };
}

function takeCaption(text: string) {
  const opening =
    /\\(?:(?:sub)?caption\*?|captionof\*?\s*\{[^{}]*\})\s*(?:\[(?:[^\]{}]|\{[^{}]{0,200}\}){0,500}\]\s*)?\{/;
  const found = opening.exec(text);
  const start = found ? found.index + found[0].length : 0;
  const end = found && findGroupEnd(text, start);
  if (!found || end === undefined || end === null)
    return { caption: "", isAbove: false, rest: text };
  const before = text.slice(0, found.index);
  const caption = text.slice(start, end);
  return { caption, isAbove: !picture.test(before), rest: before + text.slice(end + 1) };
}
