/*
 * Turns a figure label into an editor model with a single line. A label with parts is built part
 * by part, any other formula is parsed from its text, and neighbouring unstyled texts are joined
 * at the end. Stored label models are copied rather than used directly, so each id in the result
 * follows from the base and the position.
 */
import { blockContents, type HeldEditor } from "../../model/records/blockContents.ts";
import type {
  Block,
  CompositeBlock,
  EditorModel,
  LineModel,
  TextBlock,
} from "../../model/records/types.ts";
import type { FigureLabel, FigureMathPart, ScientificFigureData } from "../types.ts";
import { getMathTextBlocks, joinTextBlocks, unitPattern } from "./mathTextBlocks.ts";

type LabelModels = NonNullable<ScientificFigureData["labelModels"]>;

/**
 * A formula with its numbers, fractions and labels, as one line. All ids come from `base` and the
 * parts, so that the same label gives the same model. Nothing for a label that is plain text.
 */
export function buildFigureLabelModel(
  { key, mathParts, mode, text }: Pick<FigureLabel, "key" | "mathParts" | "mode" | "text">,
  base: string,
  labelModels: LabelModels = {},
): EditorModel | undefined {
  if (!mathParts && mode === "text") return undefined;
  // A label without a key is taken as a number with its unit, so only the unit is upright. For one
  // with a key, undefined selects the parser's default pattern for names.
  const blocks = mathParts
    ? mathParts.flatMap((part) => getPartBlocks(part, `n-${base}-part-${part.id}`, labelModels))
    : getMathTextBlocks(text, `n-${base}-text`, key === undefined ? unitPattern : undefined);
  return {
    id: `n-${base}-content`,
    lines: [{ id: `n-${base}-line`, blocks: joinTextBlocks(blocks) }],
  };
}

function getPartBlocks(
  part: FigureMathPart,
  id: string,
  labelModels: LabelModels,
): readonly Block[] {
  switch (part.type) {
    case "fraction": {
      const value = createLineEditor(`${id}-numerator`, part.numerator);
      const sub1 = createLineEditor(`${id}-denominator`, part.denominator);
      return [createComposite(id, "\\frac", { value, sub1 })];
    }
    case "label": {
      const stored = labelModels[part.key];
      // Only math text without a stored model is parsed for scripts; a stored model keeps the
      // blocks it has.
      if (!stored && part.mode === "math") return getMathTextBlocks(part.text, id);
      const source = stored ?? createLineEditor(`${id}-source`, part.text);
      if (part.mode === "text") {
        const textValue = copyEditor(source, `${id}-text`);
        return [createComposite(id, "\\text", { textValue })];
      }
      // The result has room for one line only, so several stored lines are stacked in one block.
      const { lines } = copyEditor(source, id);
      return lines.length === 1 ? (lines[0] as LineModel).blocks : [gatherLines(lines, id)];
    }
    case "value":
      return getMathTextBlocks(part.text, id, unitPattern);
    case "literal":
      return getMathTextBlocks(part.text, id);
  }
}

/**
 * One column with a row per line: two lines give the elements "0_0" and "1_0", with row 2 and
 * column 1.
 */
const gatherLines = (lines: readonly LineModel[], id: string): Block => ({
  ...createComposite(
    `${id}-gathered`,
    "\\gathered",
    Object.fromEntries(
      lines.map((line, row) => [`${row}_0`, { id: `${id}-row-${row}`, lines: [line] }]),
    ),
  ),
  row: lines.length,
  column: 1,
});

const createComposite = (
  id: string,
  text: string,
  elements: CompositeBlock["elements"],
): CompositeBlock => ({ id, type: "composite", text, elements });

const createTextBlock = (id: string, text: string): TextBlock => ({ id, text });

const createLineEditor = (id: string, text: string): EditorModel => ({
  id,
  lines: [{ id: `${id}-line`, blocks: [createTextBlock(`${id}-text`, text)] }],
});

/**
 * Recurses with copyBlock through nested editors, giving ids by position, such as
 * "-line-0-block-1". The source stays unchanged, and two labels with the same stored model don't
 * share ids.
 */
function copyEditor<E extends HeldEditor>(editor: E, id: string): E {
  const lines = editor.lines.map((line, index) => {
    const lineId = `${id}-line-${index}`;
    const blocks = line.blocks.map((block, place) => copyBlock(block, `${lineId}-block-${place}`));
    return { ...line, id: lineId, blocks };
  });
  return { ...editor, id, lines };
}

/**
 * The id stands after the spread, as it must replace the block's old one.
 */
const copyBlock = (block: Block, id: string): Block => ({
  ...blockContents.map(block, (editor, { key }) => copyEditor(editor, `${id}-${key}`)),
  id,
});
