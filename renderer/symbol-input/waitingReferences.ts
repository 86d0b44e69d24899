// References and citations that were typed before what they name: they wait as text until LaTeX or a
// bibliography brings its label or its key.
import type { ContainerModel } from "../editor-view/editor/ContainerModel.ts";
import { joinBlocks } from "../model/edit/blockJoining.ts";
import { blockContents } from "../model/records/blockContents.ts";
import { blockKinds } from "../model/records/blockKinds.ts";
import { immutableUpdate } from "../model/records/immutableUpdate.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { placeRules } from "../model/records/placeRules.ts";
import type { Block, CompositeBlock, EditorModel, LineModel } from "../model/records/types.ts";
import { createLatexEntry, type TypedSurroundings } from "./latexEntries.ts";

/** Behind the number of an equation the bracket is part of it. */
const reference =
  /\\[a-zA-Z]*(?:ref|cite[a-z]*(?:\[[^\]]*\])*)\{([^{}]*)\}(?:(?<=ref\{[^{}]*\})\))?/g;
const name = /\\(?:label|bibitem(?:\s*\[[^\]]*\])?)\s*\{\s*([^{}]*?)\s*\}/g;

export const waitingReferences = {
  /** What the LaTeX names. */
  findNames: (latex: string): ReadonlySet<string> =>
    new Set(Array.from(latex.matchAll(name), ([, label = ""]) => label)),

  /** The document with references in place of the texts that wait for the names. The text that the
   * caret is in stays, as its indices count from there. */
  join(
    cm: ContainerModel,
    names: ReadonlySet<string>,
    surroundings: TypedSurroundings,
  ): EditorModel {
    const { mapItems, merge } = immutableUpdate;
    const around = new Set<Block>(cm.getStyleCascadeContext());
    const hasCaret = (line: LineModel): boolean =>
      line === cm.getSelectedLine() || line.blocks.some((block) => around.has(block));
    const joinInside = (block: CompositeBlock): Block =>
      blockContents.map<Block>(block, (editor, { key, kind }) =>
        kind === "footnote" || placeRules.holdsWords(placeRules.kindInside(block, key))
          ? merge<typeof editor>(editor, { lines: joinIn(editor.lines) } as typeof editor)
          : editor,
      );
    const joinIn = (lines: readonly LineModel[]): readonly LineModel[] =>
      mapItems(lines, (line) => {
        const isKept = hasCaret(line);
        const joined = line.blocks.map((block) => {
          if (blockKinds.isComposite(block)) return joinInside(block);
          return isKept ? block : joinText(block, names, surroundings);
        });
        const isSame = joined.every((block, index) => block === line.blocks[index]);
        return isSame ? line : joinBlocks({ ...line, blocks: joined.flat() });
      });
    return merge(cm.model, { lines: joinIn(cm.model.lines) });
  },
};

function joinText(
  block: Block,
  names: ReadonlySet<string>,
  surroundings: TypedSurroundings,
): Block | readonly Block[] {
  const { style, text } = block;
  for (const { 0: latex, 1: label = "", index } of text.matchAll(reference)) {
    if (!label.split(",").some((each) => names.has(each.trim()))) continue;
    const before = text.slice(0, index);
    const { insertedLines: [line] = [], replaced = 0 } =
      createLatexEntry(latex, "text", { ...surroundings, before }) ?? {};
    if (!line) continue;
    const kept = before.slice(0, before.length - replaced);
    const rest = modelFactory.createTextBlock(text.slice(index + latex.length), { style });
    return [
      ...(kept ? [{ ...block, text: kept }] : []),
      ...line.blocks.map((joined) => (style ? { ...joined, style } : joined)),
      ...[rest.text ? joinText(rest, names, surroundings) : []].flat(),
    ];
  }
  return block;
}
