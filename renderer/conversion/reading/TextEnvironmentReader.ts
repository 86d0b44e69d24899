/*
 * Turns each environment of a text into blocks and lines of the output, or leaves it as LaTeX
 * where it can't be read. `read` takes the name behind "\begin" and passes it through `readNamed`,
 * which picks one reader by name and, for floats, by what stands inside; names that nothing claims
 * end in `readParagraphs`. Bodies go back to the TextReader, which stops before "\end", so every
 * such reader has to take the end itself through `expectEnvironmentEnd`. Captions and labels are
 * met in the middle of a body, so they travel through shared state: `isInFloat`, `isInKept` and
 * `caption` here, `targetId` in the references. Whoever changes that state for a nested
 * environment puts the outer values back.
 */
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { type PlaceKind, placeRules } from "../../model/records/placeRules.ts";
import { theoremRules } from "../../model/records/theoremRules.ts";
import type { Block, BlockStyle, CompositeBlock, LineModel } from "../../model/records/types.ts";
import { fontSizeCommands } from "../../model/styles/fontSizeResolver.ts";
import { codeLanguages } from "../codeLanguages.ts";
import { equationGroup, groupEquations } from "./equationGroup.ts";
import { createUnknown } from "./keptLatex.ts";
import type { LatexSource } from "./LatexSource.ts";
import type { LineBuilder } from "./LineBuilder.ts";
import {
  aligns,
  drawings,
  frames,
  lists,
  mathEnvironments,
  quotes,
  sizedFrames,
  zEnvironments,
} from "./latexEnvironments.ts";
import { readMarkedCode } from "./markedCode.ts";
import { createPicture, figures, isBoxedTable, isPlainFigure } from "./plainFigure.ts";
import { codes } from "./programCode.ts";
import type { TextReader } from "./TextReader.ts";
import { addCaption, readTabular, tabularEnvironments } from "./tabularReader.ts";

/**
 * Held from the moment the caption is read until its float ends, since only then is the table or
 * picture complete.
 */
interface Caption {
  readonly lines: readonly LineModel[];
  /** It stands before the table. */
  readonly isAbove: boolean;
}

/**
 * The lookahead keeps longer commands such as "\endgroup" from ending a body. It is sticky, so it
 * matches only at the position of the reading.
 */
const environmentEnd = /\\end(?![a-zA-Z])/y;
/** A figure whose picture is a file, or that others refer to, has to stay one. */
const picture = /(?:(?!\\end\s*\{figure)[\s\S])*?\\(?:includegraphics|label)(?![a-zA-Z])/y;
/**
 * Matches a start set right behind the beginning of a list: "\setcounter{enumi}{3}" gives 3. The
 * counters are those of the four depths, enumi to enumiv.
 */
const itemCounter = /\s*\\setcounter\s*\{\s*enum(?:i{1,3}|iv)\s*\}\s*\{\s*(\d{1,4})\s*\}/y;
/**
 * A "]" inside braces doesn't end the options: of "[label={[\arabic*]}]" all of
 * "label={[\arabic*]}" is taken. Braces may be nested two deep, and the bounds on the repetitions
 * limit the search in a text without a closing bracket.
 */
const listOptions = /\s*\[((?:[^\]{}]|\{(?:[^{}]|\{[^{}]{0,200}\}){0,200}\}){0,500})\]/y;
const centered = { align: "center" } as const;

/** Reads what stands between "\begin" and "\end" in text: lists, tables, theorems, code. */
export class TextEnvironmentReader {
  private readonly source: LatexSource;
  private readonly text: TextReader;
  private readonly output: LineBuilder;
  /**
   * Decides whether a caption is kept for the float or written as text of its own, and whether a
   * picture may become a block by itself.
   */
  private isInFloat = false;
  /** Its environment stays LaTeX around the text that is being read. */
  isInKept = false;
  /** Of the float that is being read. */
  private caption: Caption | undefined;

  constructor(source: LatexSource, text: TextReader) {
    this.source = source;
    this.text = text;
    this.output = text.output;
  }

  /** Behind "\begin". */
  read(style: BlockStyle): void {
    const { source } = this;
    const { name, star } = source.readEnvironmentName();
    // A formula may end with another name, and without its end nobody knows what is code
    const needsEnd = mathEnvironments.has(name) || codes.has(name);
    // Without its end only the "\begin" stays as LaTeX, and what follows is read as ordinary text.
    // Skipping to the end, as the fallback below does, would have nowhere to stop.
    if (!needsEnd && !source.hasEnvironmentEnd(name + star)) {
      this.text.addUnknown(`\\begin{${name}${star}}`, style);
      return;
    }
    // Remembered before the attempt, because `readParagraphs` sets the flag and restores it only
    // when it gets through to its end.
    const { isInKept } = this;
    this.text.itemMarks.within(() =>
      this.text.readOrKeep(
        `\\begin{${name}${star}}`,
        () => this.readNamed(name, star, style),
        () => {
          // An attempt given up halfway may have left the flag set, and then later captions and
          // pictures outside would stay LaTeX too.
          this.isInKept = isInKept;
          source.skipEnvironment(name + star);
        },
      ),
    );
  }

  /** Behind "\caption". That of a table belongs to it. */
  readCaption(style: BlockStyle): void {
    const { output, source, text } = this;
    // Here the environment around it is still LaTeX, so the command stays beside it. A float
    // inside such an environment takes its caption as usual.
    if (this.isInKept && !this.isInFloat) {
      text.addUnknown("\\caption", style);
      return;
    }
    source.skipShortTitle();
    // Outside a float there is nothing to join it to, so it becomes a line of its own.
    if (!this.isInFloat) {
      output.endLine();
      text.readGroup(style);
      output.endLine();
      return;
    }
    // A float collects its content apart, so an empty output means that nothing came before the
    // caption. This has to be asked before the caption itself is read.
    const isAbove = output.blocks.length === 0 && output.lines.length === 0;
    // Collected apart, so that its words don't end up among the lines of the float.
    this.caption = { isAbove, lines: output.collect(() => text.readGroup({}), "inline-only") };
  }

  /** Behind "\captionof", with which the program writes captions inside boxes. */
  readCaptionOf(style: BlockStyle): void {
    if (!this.isInFloat) {
      this.text.addUnknown("\\captionof", style);
      return;
    }
    // The first group only names the kind, as in "\captionof{table}{Results}". Behind it the rest
    // reads like "\caption".
    this.source.skipGroup();
    this.readCaption(style);
  }

  /** One that belongs to a figure, or can't stand there, stays LaTeX. */
  private takesPicture(command: string): boolean {
    // `readFigure` looks for the picture among the blocks of its float, which is why one in there
    // isn't wrapped here.
    const isPart = this.isInFloat || this.isInKept;
    return !isPart && placeRules.mayStand(command, this.output.place);
  }

  /** A picture in a line of text. */
  readPicture(command: string, style: BlockStyle): void {
    if (!this.takesPicture("\\inline-image")) {
      this.text.addUnknown(command, style);
      return;
    }
    const { source } = this;
    const latex = source.keep(command, () => source.skipGroups());
    this.output.addBlocks([createPicture(createUnknown(latex), "\\inline-image")]);
  }

  /**
   * The order of the questions matters. A theorem that the text declares wins over a drawing,
   * table or list of the same name, and the looks ahead into a float come before anything of it is
   * read. What fails them, such as a figure that isn't plain, falls through to `readParagraphs`.
   */
  private readNamed(name: string, star: string, style: BlockStyle): void {
    const { source } = this;
    if (mathEnvironments.has(name)) {
      this.output.addBlocks(this.text.math.environments.read(name, star, true));
      return;
    }
    if (zEnvironments.has(name)) {
      this.output.addBlocks(this.text.math.environments.readZ(name));
      return;
    }
    const { theorems } = this.text.context;
    // A starred theorem may be declared by itself. If it isn't, "lemma*" is read as "lemma".
    const theorem = theorems.get(name + star) ?? theorems.get(name);
    if (theorem) {
      const { context } = this.text;
      const isItalic = theoremRules.theoremShouldItalic(context.theoremInfo, theorem);
      this.text.amongItalics(isItalic, () => this.readTheorem(name, theorem.key));
      return;
    }
    if (drawings.has(name)) {
      const skip = () => source.skipEnvironment(name + star);
      this.text.addRawLatex(source.keepDrawing(`\\begin{${name}${star}}`, skip));
      return;
    }
    if (tabularEnvironments.has(name)) {
      const read = () =>
        source.nested(() =>
          readTabular(source, name, star !== "", (...cell) => this.readCell(...cell)),
        );
      if (name === "longtable") {
        // It has its caption and its label itself
        const [table, id] = this.readLabelled(read);
        // The label's id goes straight onto the table, and `joinCaption` gets no caption: here it
        // only sets the style of the line.
        const line = modelFactory.createLineFromBlocks([id ? { ...table, id } : table]);
        this.output.endLine();
        this.output.addLines(joinCaption([line], undefined, undefined));
      } else this.output.addBlocks([read()]);
      this.expectEnvironmentEnd(name);
      return;
    }
    const isAlign = Object.hasOwn(aligns, name);
    if (name === "table" || name === "sidewaystable" || (isAlign && source.seesBy(isBoxedTable))) {
      this.readTable(name, style);
      return;
    }
    // An alignment around a plain picture counts as a figure too, but only where a picture may
    // stand.
    const isFigure = figures.test(name) || (isAlign && this.takesPicture("\\image-container"));
    if (isFigure && source.seesBy((...place) => isPlainFigure(...place, name))) {
      this.readFigure(name, style);
      return;
    }
    if (codes.has(name)) {
      this.readCode(name, star);
      return;
    }
    // Without a bibliography from the context the environment goes on to `readParagraphs`.
    const sources = name === "thebibliography" && this.text.context.createBibliography();
    if (sources) {
      source.skipEnvironment(name);
      this.output.endLine();
      this.output.addBlocks(sources);
      return;
    }
    if (name === "proof") {
      this.readProof(style);
      return;
    }
    this.readParagraphs(name, star, style);
  }

  /** What floats there has its own caption. */
  private readCell(end: RegExp, place: PlaceKind, isFormula: boolean): readonly LineModel[] {
    // A cell may stand in a table that is itself in a float. Cleared, the flag keeps a caption in
    // the cell from replacing that of the float, and `finally` restores it when the reading of the
    // cell fails as well.
    const { isInFloat } = this;
    this.isInFloat = false;
    try {
      return this.output.collect(() => {
        if (isFormula) this.text.readPlainFormula(end);
        else this.text.readUntil(end, {});
      }, place);
    } finally {
      this.isInFloat = isInFloat;
    }
  }

  /** Lists, alignment, frames, and environments that nobody knows. */
  private readParagraphs(name: string, star: string, style: BlockStyle): void {
    const { isInKept, output, source } = this;
    const { itemMarks } = this.text;
    const fontSize = `\\${name}`;
    const isSize = fontSizeCommands.has(fontSize);
    // A figure with a file or a label that comes this far isn't plain. As it is no frame either,
    // it counts as unknown and keeps its "\begin" and "\end" around the text.
    const isFrame = isSize || (frames.has(name) && !(name === "figure" && source.sees(picture)));
    const isAlign = Object.hasOwn(aligns, name);
    const listType = Object.hasOwn(lists, name) ? lists[name as keyof typeof lists] : undefined;
    const isQuote = quotes.has(name);
    const isKnown = isAlign || listType || isQuote || isFrame;
    // Placement or size options such as "[htbp]" would otherwise be read as text.
    if (isFrame) source.take(/\s*\[[^\]]{0,500}\]/y);
    if (sizedFrames.has(name)) source.skipArguments(1);
    if (listType) output.endItem();
    else if (isKnown) output.endLine();
    else this.text.addUnknown(`\\begin{${name}${star}}`, style);
    // Behind it goes on what has begun before it, such as an item
    const { lineStyle, listDepth } = output;
    // Only ever switched on here: a known environment inside an unknown one is still within kept
    // LaTeX. The value from before comes back behind the end.
    this.isInKept ||= !isKnown;
    if (name === "abstract" && this.text.context.words.abstract) {
      const heading = modelFactory.createTextBlock(this.text.context.words.abstract, {
        style: { isBold: true },
      });
      output.pushCentered(heading);
    }
    if (isAlign) output.set({ lineStyle: { align: aligns[name as keyof typeof aligns] } });
    if (isQuote) output.set({ lineStyle: { indentIndex: 1 } });
    if (listType) {
      const options = source.take(listOptions)?.[1] ?? "";
      // The counter is looked for behind the options, in the order in which they are written.
      // Without one the list has counted 0 items so far.
      const counted = Number(source.take(itemCounter)?.[1] ?? 0);
      if (listType === "order") itemMarks.startList(options, counted);
      output.set({
        // What stands before the first item belongs to none
        lineStyle: {
          listType,
          listTypeSkip: true,
          ...(listDepth > 0 && { indentIndex: listDepth }),
        },
        listDepth: listDepth + 1,
      });
    }
    if (isAlign) output.set({ before: "start" });
    // Marks where the lines of this environment begin, so that the changes at its end leave
    // earlier ones alone.
    const start = output.lines.length;
    this.text.readUntil(environmentEnd, isSize ? { ...style, fontSize } : style);
    this.expectEnvironmentEnd(name);
    this.isInKept = isInKept;
    // The last item or line has to be finished before `changeLines` goes over the lines from
    // `start`.
    if (listType) output.endItem();
    else if (isKnown) output.endLine();
    else output.addBlocks([createUnknown(`\\end{${name}${star}}`)]);
    if (listType === "order") {
      // The depth is still the raised one, as it is put back only at the end: an outermost list
      // has depth 1 and so level 0.
      const level = output.listDepth - 1;
      output.changeLines(start, (items, before) => itemMarks.endList(items, level, before));
    }
    if (name === equationGroup) output.changeLines(start, groupEquations);
    output.set({ lineStyle, listDepth, ...(isAlign && { before: "float" }) });
  }

  /** As it stands. The language is the first word of the options that the program knows, too. */
  private readCode(name: string, star: string): void {
    // Takes options, a language in braces and the rest of the line, as in "[linenos]{python}".
    // Each part may be missing. The line break belongs to the "\begin" and would give the code an
    // empty first line.
    const options =
      this.source.take(/(?:\s*\[[^\]]{0,500}\])?(?:[ \t]*\{[a-z+#]+\})?[ \t]*\n?/iy)?.[0] ?? "";
    // In braces a caption may hold commas: "[language=C, caption={Sum, fast}]" gives "Sum, fast".
    // Without braces it ends at the next comma or bracket.
    const [, braced, plain] =
      /[[,]\s*caption\s*=\s*(?:\{((?:[^{}]|\{[^{}]*\})*)\}|([^,\]]*))/.exec(options) ?? [];
    // Commands go and their words stay: "\textbf{Sum}" becomes "Sum".
    const caption = (braced ?? plain)?.replace(/\\[a-z]+\s*|[{}]/gi, "").trim();
    if (caption) this.output.pushCentered(modelFactory.createTextBlock(caption));
    // The line break and the indentation before "\end" are cut, or the code would close with an
    // empty line.
    const written = this.source.takeUntil(`\\end{${name}${star}}`).replace(/\n[ \t]*$/, "");
    const code = options.includes("commandchars") ? readMarkedCode(written) : written;
    const lines = code.split("\n").map((line) => modelFactory.createPureTextLine(line));
    const language = codeLanguages.findNamedLanguage(options);
    const block = modelFactory.createComposite("\\code-section");
    // "numbers=left" and "linenos" switch the line numbers on, "numbers=none" doesn't.
    const shown = {
      ...(language && { language }),
      ...(/\bnumbers\s*=\s*(?:left|right|both)|\blinenos\b/.test(options) && { lineNumber: true }),
    };
    const elements = { rawCode: modelFactory.createEditorWith(lines) };
    this.output.addBlocks([{ ...block, elements, ...shown } as Block]);
  }

  private readTheorem(environment: string, theoremKey: string): void {
    // `readLabel` sets this while the body is read. Cleared first, it can't hand the theorem the
    // label of something before it.
    this.text.references.targetId = undefined;
    const lines = this.output.collect(() => {
      // A name in brackets becomes the beginning of the body: "[Main result]" is written as "(Main
      // result) ".
      const name = this.source.take(/\s*\[/y);
      if (name) {
        this.output.addText("(", {});
        this.text.readUntil(/\]/y, {});
        this.source.expect(/\]/y);
        this.output.addText(")", {});
        this.output.addText(" ", {});
      }
      this.text.readUntil(environmentEnd, {});
    });
    this.expectEnvironmentEnd(environment);
    const theorem = modelFactory.createEditorWith(lines);
    const block = modelFactory.createComposite("\\theorem");
    // A label's id is the one that references to it already use, so it comes before the block's
    // own.
    const id = this.text.references.targetId ?? block.id;
    this.output.addBlocks([{ ...block, id, elements: { theorem }, theoremKey }]);
  }

  private readProof(style: BlockStyle): void {
    this.output.endLine();
    const name = { ...style, isItalic: true };
    // A heading in brackets, such as "[Proof of the claim]", replaces the document's word for a
    // proof. Both get the full stop below.
    if (this.source.take(/\s*\[/y)) {
      this.text.readUntil(/\]/y, name);
      this.source.expect(/\]/y);
    } else this.output.addText(this.text.context.words.proof, name);
    this.output.addText(". ", name);
    this.source.take(/\s+/y);
    this.text.readUntil(environmentEnd, style);
    this.expectEnvironmentEnd("proof");
    // The sign at its end stands behind the last words, where some write it themselves
    this.output.reopenLine();
    if (this.output.blocks.at(-1)?.text !== "\\qed") {
      this.output.addBlocks([modelFactory.createComposite("\\qed")]);
    }
    this.output.endLine();
  }

  private expectEnvironmentEnd(name: string): void {
    this.source.expect(environmentEnd);
    // An end with another name means wrongly nested environments, so the attempt is given up.
    // Stars aren't compared.
    if (this.source.readEnvironmentName().name !== name) this.source.fail();
  }

  /** With the id that a label in it stands for. */
  private readLabelled<T>(read: () => T): readonly [T, string | undefined] {
    const { references } = this.text;
    const { targetId } = references;
    references.targetId = undefined;
    try {
      // The id is taken before `finally` puts the outer one back, so a labelled table inside a
      // theorem leaves the theorem its own label.
      return [read(), references.targetId];
    } finally {
      references.targetId = targetId;
    }
  }

  private readTable(name: string, style: BlockStyle): void {
    const { caption, id, lines } = this.readFloat(name, style);
    this.output.addLines(joinCaption(lines, caption, id));
  }

  private readFigure(name: string, style: BlockStyle): void {
    const { caption, id, lines } = this.readFloat(name, style);
    // Relies on `isPlainFigure`, asked before the reading: the first block with a type is taken as
    // the picture, and the other content isn't looked at again.
    const command = lines.flatMap(({ blocks }) => blocks).find(({ type }) => type) as Block;
    // A figure has no alignment of its own and is centered, while an alignment environment passes
    // on its own.
    const align = aligns[name as keyof typeof aligns] ?? "center";
    const picture = { ...createPicture(command), align };
    const whole = caption ? addCaption(picture, caption.lines, caption.isAbove) : picture;
    this.output.addBlocks([id ? { ...whole, id } : whole]);
  }

  /** Its lines, and apart from them its caption and the id that its label stands for. */
  private readFloat(name: string, style: BlockStyle) {
    // A cell may hold another one
    const { caption: outerCaption, isInFloat } = this;
    this.source.take(/\s*\[[^\]]{0,500}\]/y);
    this.output.endLine();
    this.isInFloat = true;
    this.caption = undefined;
    try {
      const [lines, id] = this.readLabelled(() =>
        this.output.collect(() => this.text.readUntil(environmentEnd, style)),
      );
      this.expectEnvironmentEnd(name);
      // `readCaption` has set it during the reading, which the type checker can't see after the
      // assignment of `undefined` above. It has to be read here, before `finally` restores the
      // outer caption.
      return { caption: this.caption as Caption | undefined, id, lines };
    } finally {
      this.isInFloat = isInFloat;
      this.caption = outerCaption;
    }
  }
}

/**
 * Tables come in two kinds of block, and either can take a caption.
 */
const isTable = (block: Block): block is CompositeBlock =>
  blockKinds.isLatexTable(block) || blockKinds.isTable(block);

/** The table with its caption, in the middle of a line. */
function joinCaption(
  lines: readonly LineModel[],
  caption: Caption | undefined,
  tableId: string | undefined,
): LineModel[] {
  // Without a caption there is nothing left to join, so the blocks pass through unchanged.
  let isJoined = caption === undefined;
  const joined = lines.map((line) => {
    if (!line.blocks.some(isTable)) return line;
    const blocks = line.blocks.map((block) => {
      // Only the first table gets the caption and the id. In a float with two tables the second
      // stays as it is, and the id isn't given twice.
      if (isJoined || !caption || !isTable(block)) return block;
      isJoined = true;
      const table = addCaption(block, caption.lines, caption.isAbove);
      return tableId ? { ...table, id: tableId } : table;
    });
    // One as wide as the page has no middle
    const style = blocks.some(blockKinds.isLatexTable) ? centered : undefined;
    return { ...line, blocks, style };
  });
  // In a float whose table couldn't be read as one, the caption follows as lines of its own, so
  // that its words aren't lost.
  return isJoined || !caption ? joined : [...joined, ...caption.lines];
}
