import type { ViewElement } from "../editor-view/types.ts";
import { blockContents, type HeldEditor } from "../model/records/blockContents.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, CompositeBlock, EditorModel, TagInfo } from "../model/records/types.ts";

type Reference = CompositeBlock & {
  readonly sectionLineId?: string;
  readonly refSettings?: { readonly refBlockId?: string };
};
type BlockView = ViewElement<{ readonly props?: { readonly data?: Block } }>;

/**
 * A worksheet leaves parts of its document out. All the same its equations have the numbers that they
 * have on the document's page, so that every version has the same ones, and a reference to something
 * that was left out is the text that it is there.
 */
export function keepNumbers(worksheet: EditorModel, page: HTMLElement): EditorModel {
  const ids = collectIds(worksheet);

  const keepTag = <Tagged extends { readonly tagInfo?: TagInfo | undefined }>(item: Tagged) => {
    const { tagInfo } = item;
    const tag =
      tagInfo?.tagId && page.querySelector(`.line-tag[data-tag-id="${CSS.escape(tagInfo.tagId)}"]`);
    const number = tag && /^\((.*)\)$/s.exec(tag.textContent)?.[1];
    return number ? { ...item, tagInfo: { ...tagInfo, type: "custom", tagName: number } } : item;
  };

  const keepIn = <Held extends HeldEditor>(editor: Held): Held => ({
    ...keepTag(editor),
    lines: editor.lines.map((line) => ({ ...keepTag(line), blocks: line.blocks.map(keepBlock) })),
  });

  const keepBlock = (block: Block): Block => {
    const target = findTarget(block);
    const text = target && !ids.has(target) ? findText(page, block) : undefined;
    return text
      ? modelFactory.createTextBlock(text, { style: block.style })
      : blockContents.map(block, keepIn);
  };

  return keepIn(worksheet);
}

function findTarget(block: Block): string | undefined {
  const { refSettings, refTagId, sectionLineId } = block as Reference;
  return refTagId ?? sectionLineId ?? refSettings?.refBlockId;
}

function findText(page: HTMLElement, { id }: Block): string | undefined {
  const blocks = page.querySelectorAll<BlockView>("compositeblock");
  const shown = Array.from(blocks).find(
    ({ componentInstance: view }) => view?.props?.data?.id === id,
  );
  return shown?.textContent;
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
