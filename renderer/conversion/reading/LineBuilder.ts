import { turnToScript } from "../../model/edit/rtlDetector.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { PlaceKind } from "../../model/records/placeRules.ts";
import type {
  Block,
  BlockStyle,
  LineModel,
  LineStyle,
  Mutable,
} from "../../model/records/types.ts";
import { listBullets } from "../../model/styles/listBullets.ts";

/** Where empty lines may stand between two paragraphs: `text` joins to its neighbours, and around a
 * `float` there is always one. */
type Before = "start" | "text" | "own line" | "float";

interface State {
  readonly lines: LineModel[];
  /** Of the line that isn't finished. */
  readonly blocks: Block[];
  readonly lineStyle: LineStyle;
  readonly listDepth: number;
  readonly before: Before;
  /** What the lines may hold. */
  readonly place: PlaceKind;
  /** Kept apart: asking a text that grows letter by letter for its end takes time. */
  readonly isBehindBlank: boolean;
  readonly isInCapitals: boolean;
}

const centered = { align: "center" } as const;
const createState = (): State => ({
  lines: [],
  blocks: [],
  lineStyle: {},
  listDepth: 0,
  before: "start",
  place: "text",
  isBehindBlank: false,
  isInCapitals: false,
});

/** Makes lines of the text and blocks that come in one by one. */
export class LineBuilder {
  private state = createState();
  private readonly keepsDirection: boolean;

  /** @param keepsDirection also of Hebrew and Arabic lines */
  constructor(keepsDirection: boolean) {
    this.keepsDirection = keepsDirection;
  }

  get lines(): readonly LineModel[] {
    return this.state.lines;
  }
  get blocks(): readonly Block[] {
    return this.state.blocks;
  }
  get lineStyle(): LineStyle {
    return this.state.lineStyle;
  }
  get before(): Before {
    return this.state.before;
  }
  get place(): PlaceKind {
    return this.state.place;
  }
  get listDepth(): number {
    return this.state.listDepth;
  }

  set(changes: Partial<Pick<State, "before" | "lineStyle" | "listDepth">>): void {
    this.state = { ...this.state, ...changes };
  }

  // Text

  /** Of several blanks only the first counts, and none at the start of a line. */
  addText(text: string, style: BlockStyle): void {
    const { blocks, isBehindBlank } = this.state;
    if (text !== " " || !(isBehindBlank || blocks.length === 0)) this.addExactText(text, style);
  }

  addExactText(text: string, style: BlockStyle): void {
    if (text === "") return;
    const { blocks, isInCapitals } = this.state;
    const last = blocks.at(-1);
    const styled = Object.keys(style).length > 0 ? { style } : undefined;
    const block = modelFactory.createTextBlock(isInCapitals ? text.toUpperCase() : text, styled);
    if (last && blockUtils.are2TextBlockSameFormat(last, block)) {
      (last as Mutable<Block>).text += block.text;
    } else blocks.push(block);
    this.state = { ...this.state, isBehindBlank: text === " " };
  }

  writeCapitals(read: () => void): void {
    const { isInCapitals } = this.state;
    this.state = { ...this.state, isInCapitals: true };
    try {
      read();
    } finally {
      this.state = { ...this.state, isInCapitals };
    }
  }

  /** Takes so many letters away again. */
  cutText(length: number): void {
    const { blocks } = this.state;
    const last = blocks.pop() as Block;
    if (last.text.length > length) blocks.push({ ...last, text: last.text.slice(0, -length) });
  }

  /** Takes a blank at the end away again. */
  cutBlank(): void {
    const last = this.state.blocks.at(-1);
    if (last && !last.type && last.text.endsWith(" ")) this.cutText(1);
  }

  addBlocks(blocks: readonly Block[]): void {
    for (const block of blocks) {
      const line = modelFactory.createLineFromBlocks([block]);
      if (modelQueries.isSingeLineBlockInLine(line)) {
        this.endLine();
        this.pushLine([block]);
      } else this.state.blocks.push(block);
      this.state = { ...this.state, isBehindBlank: false };
    }
  }

  // Lines

  endLine(): void {
    const { blocks } = this.state;
    if (blocks.length === 0) return;
    this.state = { ...this.state, blocks: [] };
    this.pushLine(blocks);
  }

  pushLine(blocks: readonly Block[]): void {
    const { lineStyle, lines } = this.state;
    const last = blocks.at(-1);
    const text = last && !last.type ? last.text.replace(/ $/, "") : undefined;
    const trimmed =
      text === undefined ? blocks : [...blocks.slice(0, -1), ...(text ? [{ ...last, text }] : [])];
    const line = modelFactory.createLineFromBlocks(trimmed as readonly Block[]);
    lines.push(this.turn(Object.keys(lineStyle).length > 0 ? { ...line, style: lineStyle } : line));
    this.set({ before: describe(line) });
    // What follows in an item without a mark of its own belongs to it.
    if (lineStyle.listType) this.set({ lineStyle: { ...lineStyle, listTypeSkip: true } });
  }

  private turn = (line: LineModel): LineModel => (this.keepsDirection ? line : turnToScript(line));

  /** One that holds nothing, or only a list, has its number, too. */
  endItem(): void {
    this.endLine();
    const { listType, listTypeSkip } = this.state.lineStyle;
    if (listBullets.isBulletListType(listType) && !listTypeSkip) this.pushLine([]);
  }

  pushCentered(block: Block): void {
    const { lineStyle } = this.state;
    this.endLine();
    this.set({ lineStyle: { ...lineStyle, ...centered } });
    this.pushLine([block]);
    this.set({ lineStyle });
  }

  /** In a list, the first one is the item, and the others belong to it. */
  addLines(lines: readonly LineModel[]): void {
    for (const line of lines) {
      const { lineStyle } = this.state;
      const { listType } = lineStyle;
      this.state.lines.push(listType ? { ...line, style: { ...line.style, ...lineStyle } } : line);
      if (listType) this.set({ lineStyle: { ...lineStyle, listTypeSkip: true } });
    }
    const last = lines.at(-1);
    this.set({ before: last?.blocks.some(isFloat) ? "float" : "own line" });
  }

  /** @param start of those that change */
  changeLines(
    start: number,
    change: (lines: readonly LineModel[], before: readonly LineModel[]) => readonly LineModel[],
  ): void {
    const { lines } = this.state;
    const changed = lines.splice(start);
    lines.push(...change(changed, lines));
  }

  /** Goes on with the last line when it is plain text. */
  reopenLine(): void {
    const { before, blocks, lines } = this.state;
    const last = lines.at(-1);
    if (blocks.length > 0 || before !== "text" || !last || last.style) return;
    lines.pop();
    this.state = { ...this.state, blocks: [...last.blocks] };
  }

  /** The last heading: what refers to it knows its line. */
  nameHeading(id: string): void {
    const { lines } = this.state;
    const index = lines.findLastIndex(({ style }) => style?.listType === "section");
    const heading = lines[index];
    if (heading) lines[index] = { ...heading, id };
  }

  // Parts

  /** The lines that `read` makes, apart from those around them. Blanks at their edges count. */
  collect(read: () => void, place: PlaceKind = "text"): readonly LineModel[] {
    const outer = this.state;
    // Text inside a narrow place is as narrow
    this.state = { ...createState(), place: place === "text" ? outer.place : place };
    try {
      read();
      const { blocks, lineStyle, lines } = this.state;
      if (blocks.length === 0) return lines;
      const last = modelFactory.createLineFromBlocks(blocks);
      const { align } = lineStyle;
      return [...lines, this.turn(align ? { ...last, style: { align } } : last)];
    } finally {
      this.state = outer;
    }
  }

  /** Takes back what `read` has made when it says so. */
  keepIf(read: () => boolean): void {
    const { state } = this;
    const { blocks, lines } = state;
    const [blockCount, lineCount] = [blocks.length, lines.length];
    const last = blocks.at(-1);
    const text = last?.text ?? "";
    if (read()) return;
    this.state = state;
    blocks.length = blockCount;
    lines.length = lineCount;
    if (last) (last as Mutable<Block>).text = text;
  }
}

function describe(line: LineModel): Before {
  if (!modelQueries.isSingeLineBlockInLine(line)) return "text";
  return line.blocks.some(isFloat) ? "float" : "own line";
}

const isFloat = (block: Block): boolean =>
  blockKinds.isTable(block) ||
  block.text === "\\boxed-container" ||
  (block.type === "composite" && block.elements.caption !== undefined);
