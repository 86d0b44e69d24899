import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { editorVisitor } from "../../model/edit/editorVisitor.ts";
import { lineOps } from "../../model/edit/lineOps.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { remainderKeys } from "../../model/records/remainderKeys.ts";
import type {
  CompositeBlock,
  EditorModel,
  EditResult,
  ElementMap,
} from "../../model/records/types.ts";

/** How far each step of a division stands to the right of the one above. */
const step = 2;

/** Enter in a long division: two more remainders below the pair that the caret is in. */
export const longDivisionEnter = {
  handleEnter: (cm: ContainerModel): EditResult | undefined =>
    editorVisitor.handleEditor(cm, ({ compositeKey = "" }) => ({
      uplevelHandler({ editorModel, editorSelected, childSelectedBlock, childSelectedBlockIndex }) {
        const { block, key, charIndex } = insertPair(childSelectedBlock, compositeKey);
        const { lineIndex } = editorSelected;
        return {
          editorModel: lineOps.replaceBlockInEditor(
            editorModel,
            block,
            lineIndex,
            childSelectedBlockIndex,
          ),
          editorSelected: { ...editorSelected, key, selected: { lineIndex: 0, charIndex } },
          customData: { isOneLineChanged: true },
        };
      },
    })),

  normalizeElementsAndShiftSpaceLeft,
  findNextKey,
};

function insertPair(block: CompositeBlock, caretKey: string) {
  const remainders = getRemainders(block.elements);
  const index = findInsertionIndex(caretKey);
  const above = remainders[index - 1];
  const indent = above ? countLeadingSpaces(above) + step : 0;
  // What is taken away begins under the first digit that isn't 0, and what is left one further.
  const charIndex = above && /^ *[1-9]/.test(readText(above)) ? indent - step : indent;
  const createRemainder = (blanks: number) => modelFactory.createEditorWith(" ".repeat(blanks));
  const elements = withRemainders(block.elements, [
    ...remainders.slice(0, index),
    createRemainder(charIndex),
    createRemainder(indent),
    ...remainders.slice(index).map((editor) => shiftRight(editor, step)),
  ]);
  return {
    block: { ...block, elements },
    key: remainderKeys.buildRemainderKey(index),
    charIndex,
  };
}

/** The new pair follows the caret's; behind the dividend and the quotient it comes first. */
function findInsertionIndex(key: string): number {
  if (!remainderKeys.isRemainderKey(key)) return 0;
  const index = remainderKeys.parseRemainderIndex(key);
  return index - (index % 2) + 2;
}

function getRemainders(elements: ElementMap): readonly EditorModel[] {
  return remainderKeys
    .getRemaindersSortedKeys1(Object.keys(elements))
    .flatMap((key) => elements[key] ?? []);
}

/** The other elements, and the remainders numbered in their order. */
function withRemainders(elements: ElementMap, remainders: readonly EditorModel[]): ElementMap {
  const others = Object.entries(elements).filter(([key]) => !remainderKeys.isRemainderKey(key));
  const numbered = remainders.map((editor, index) => [
    remainderKeys.buildRemainderKey(index),
    editor,
  ]);
  return Object.fromEntries([...others, ...numbered]);
}

const readText = ({ lines }: EditorModel): string =>
  lines[0]?.blocks.map(({ text }) => text).join("") ?? "";

function countLeadingSpaces({ lines }: EditorModel): number {
  let count = 0;
  for (const block of lines[0]?.blocks ?? []) {
    if (!blockUtils.isTextBlock(block)) break;
    const spaces = /^ */.exec(block.text)?.[0].length ?? 0;
    count += spaces;
    if (spaces < block.text.length) break;
  }
  return count;
}

function shiftRight(editor: EditorModel, count: number): EditorModel {
  return changeFirstText(editor, (text) => " ".repeat(count) + text);
}

function shiftLeft(editor: EditorModel, count: number): EditorModel {
  return changeFirstText(editor, (text) => text.replace(new RegExp(`^ {0,${count}}`), ""));
}

function changeFirstText(editor: EditorModel, change: (text: string) => string): EditorModel {
  const line = editor.lines[0];
  const first = line?.blocks[0];
  if (!line || !blockUtils.isTextBlock(first)) return editor;
  const text = change(first.text);
  const changed = text
    ? lineOps.replaceBlock(line, { ...first, text }, 0)
    : lineOps.removeBlock(line, 0);
  return immutableUpdate.setFromProps(editor, ["lines", 0], changed);
}

/** After a removal: the remainders from the index on move up, and left by one step. */
function normalizeElementsAndShiftSpaceLeft(elements: ElementMap, index: number): ElementMap {
  const remainders = getRemainders(elements).map((editor, position) =>
    position >= index ? shiftLeft(editor, step) : editor,
  );
  return withRemainders(elements, remainders);
}

/** Where the caret goes: the nearest remainder at or above the removed one, or the first element. */
function findNextKey(removedKey: string, elements: ElementMap): string | undefined {
  for (let index = remainderKeys.parseRemainderIndex(removedKey); index >= 0; index -= 1) {
    const key = remainderKeys.buildRemainderKey(index);
    if (elements[key]) return key;
  }
  return Object.keys(elements).find((key) => elements[key]);
}
