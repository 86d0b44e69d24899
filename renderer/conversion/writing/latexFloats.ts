// Figures and tables of LaTeX: their captions, their place in the text and the files of pictures.
import { writeLatexOption } from "../../math-composites/latexArguments.ts";
import type { CaptionedBlock } from "../../model/records/captionRecords.ts";
import type { Block, EditorModel } from "../../model/records/types.ts";
import type { ConvertOptions, LatexWriter } from "../../symbols/types.ts";
import { latexReferences } from "./latexReferences.ts";

type Kind = "figure" | "table";

/** As wide as the lines at most; those of the page may be longer than those of the document. */
export const fitIntoLine = (picture: string): string =>
  `\\begin{adjustbox}{max width=\\linewidth}\n${picture}\n\\end{adjustbox}`;

/** The block with its caption, as LaTeX numbers it, in its place. Empty lines stand around it: LaTeX
 * would take the text before and behind it for one paragraph. */
export function writeFloat(
  kind: Kind,
  block: CaptionedBlock,
  body: string,
  options: ConvertOptions,
  converter: LatexWriter,
): string {
  if (kind === "table" && !options.inTable && breaksOverPages(body)) {
    return writeLongTable(block, body, options, converter);
  }
  const content = writeContent(kind, block, body, options, converter);
  const [begin, end] = options.inTable
    ? ["\\begin{center}", "\\end{center}"]
    : [`\\begin{${kind}}[H]\n\\centering`, `\\end{${kind}}`];
  return `\n${[begin, ...content, end].join("\n")}\n`;
}

/** What floats stands on one page, whatever that cuts off. */
const mostRows = 30;
const rowEnd = "\\\\\n";
const tabular = /\\begin\{tabular\}(.*\n)([\s\S]*)\\end\{tabular\}$/;

/** In the cells of a `longtable`, captions and the lines of other tables would be its own. */
function breaksOverPages(body: string): boolean {
  const rows = tabular.exec(body)?.[2] ?? "";
  return rows.split(rowEnd).length > mostRows + 1 && !/\\caption|\{(?:array|tabular)/.test(rows);
}

/** It has its caption inside, and is counted without one, too. */
function writeLongTable(
  block: CaptionedBlock,
  body: string,
  options: ConvertOptions,
  converter: LatexWriter,
): string {
  const title = writeTitle("table", block, options, converter);
  const long = body.replace(tabular, (_all, columns: string, rows: string) => {
    const content = title ? [rows, title + rowEnd] : [rows];
    if (block.capPos === "above") content.reverse();
    return `\\begin{longtable}${columns}${content.join("")}\\end{longtable}`;
  });
  return `\n${long.trim()}${title ? "" : "\\addtocounter{table}{-1}"}\n`;
}

/** A picture with its caption within a line of text. */
export function writeInlineFigure(
  block: CaptionedBlock,
  picture: string,
  width: string,
  options: ConvertOptions,
  converter: LatexWriter,
): string {
  const inner = { ...options, inTable: true };
  const content = writeContent("figure", block, picture, inner, converter).join("\n");
  return `\\begin{minipage}[b]{${width}}\n${content}\n\\end{minipage}`;
}

function writeContent(
  kind: Kind,
  block: CaptionedBlock,
  body: string,
  options: ConvertOptions,
  converter: LatexWriter,
): readonly string[] {
  const content = [body, writeTitle(kind, block, options, converter)].filter(Boolean);
  return block.capPos === "above" ? content.reverse() : content;
}

/** The command of its caption with its label, or nothing. */
function writeTitle(
  kind: Kind,
  block: CaptionedBlock,
  options: ConvertOptions,
  converter: LatexWriter,
): string {
  const { caption: editor } = block.elements;
  const caption = writeCaption(editor, options, converter);
  // A list of figures takes it without its notes
  const short = caption.includes("\\footnote{")
    ? writeLatexOption(writeCaption(withoutNotes(editor), options, converter))
    : "";
  const label = caption && latexReferences.writeLabel("captions", block.id, options);
  const name = caption ? latexReferences.findCaptionName(block.id, options) : undefined;
  if (name !== undefined && !options.headers?.has(`${kind}name`)) {
    options.headers?.set(`${kind}name`, `\\renewcommand{\\${kind}name}{${name}}`);
  }
  // Inside a box nothing floats
  const command = caption && options.inTable ? `\\captionof{${kind}}` : "\\caption";
  return caption && `${command}${short}{${caption}${label}}`;
}

/** Text may say "\footnote", too. */
export const isNote = ({ text, type }: Block): boolean => Boolean(type) && text === "\\footnote";

const withoutNotes = (editor: EditorModel | undefined): EditorModel | undefined =>
  editor && {
    ...editor,
    lines: editor.lines.map((line) => ({
      ...line,
      blocks: line.blocks.filter((block) => !isNote(block)),
    })),
  };

/** The document's class aligns captions. */
function writeCaption(
  caption: EditorModel | undefined,
  options: ConvertOptions,
  converter: LatexWriter,
): string {
  if (!caption) return "";
  const lines = caption.lines.map(({ style: _style, ...line }) => line);
  const inner = { ...options, inTable: true, newLineUsingBackSlash: true };
  return converter.toLatexFromEditor({ ...caption, lines }, inner);
}

/** Where the file of a picture has to lie beside the document. The preamble that the export names
 * takes its name for the picture while it is missing. LaTeX knows few kinds of pictures. */
export const getGraphicName = (id: string, url: string | undefined): string =>
  `images/image-${id.replace(/[^a-z0-9]/gi, "-")}${/\.pdf(?=[?#]|$)/i.test(url ?? "") ? ".pdf" : ".png"}`;
