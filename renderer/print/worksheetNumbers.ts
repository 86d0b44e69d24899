import { findNumberIn, numberDocument } from "../model/numbering/documentNumbers.ts";
import { references } from "../model/numbering/references.ts";
import { blockContents, type HeldEditor } from "../model/records/blockContents.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, EditorModel, TagInfo } from "../model/records/types.ts";

/**
 * A worksheet leaves parts of its document out. All the same its equations have the numbers that they
 * have in the document, so that every version has the same ones, and a reference to something
 * that was left out is the text that it is there.
 */
export function keepNumbers(worksheet: EditorModel, document: EditorModel): EditorModel {
  const find = findNumberIn([numberDocument(document)]);
  const ids = collectIds(worksheet);

  const keepTag = <Tagged extends { readonly tagInfo?: TagInfo | undefined }>(item: Tagged) => {
    const { tagInfo } = item;
    const number = /^\((.*)\)$/s.exec(find("equations", tagInfo?.tagId) ?? "")?.[1];
    return number ? { ...item, tagInfo: { ...tagInfo, type: "custom", tagName: number } } : item;
  };

  const keepIn = <Held extends HeldEditor>(editor: Held): Held => ({
    ...keepTag(editor),
    lines: editor.lines.map((line) => ({ ...keepTag(line), blocks: line.blocks.map(keepBlock) })),
  });

  const keepBlock = (block: Block): Block => {
    const target = references.getTarget(block);
    const text = target && !ids.has(target) ? references.getText(block, find) : undefined;
    return text
      ? modelFactory.createTextBlock(text, { style: block.style })
      : blockContents.map(block, keepIn);
  };

  return keepIn(worksheet);
}

function collectIds(worksheet: EditorModel): ReadonlySet<string | undefined> {
  const ids = new Set<string | undefined>();
  const collect = <Held extends HeldEditor>(editor: Held): Held => {
    ids.add(editor.tagInfo?.tagId);
    for (const { blocks, id, tagInfo } of editor.lines) {
      ids.add(id).add(tagInfo?.tagId);
      for (const block of blocks) {
        ids.add(block.id);
        blockContents.map(block, collect);
      }
    }
    return editor;
  };
  collect(worksheet);
  return ids;
}
