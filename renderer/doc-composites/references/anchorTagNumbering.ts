import type { ViewElement } from "../../editor-view/types.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import type { Block, EditorModel } from "../../model/records/types.ts";
import type { AnchorView } from "./AnchorView.tsx";
import type { AnchorBlock, ResolvedAnchor } from "./anchorRecords.ts";
import { countTemplate } from "./countTemplate.ts";

export interface CountedAnchor extends ResolvedAnchor {
  readonly view: AnchorView;
  readonly count: number;
}

/** Counts the anchors of a page by their names, and tells anchors and references what to show. */
export const anchorTagNumbering = {
  /** Returns the anchors by the ids of their blocks. */
  runAnchors(root: HTMLElement): ReadonlyMap<string, CountedAnchor> {
    const anchors = countAnchors(root);
    for (const { resolvedDisplay, view } of anchors) view.setDisplayRendered(resolvedDisplay);
    return new Map(anchors.map((anchor) => [anchor.block.id, anchor]));
  },

  runReferences(
    root: HTMLElement,
    findAnchor: (blockId?: string) => CountedAnchor | undefined,
  ): void {
    for (const view of findViews(root, "anchor-tag-ref")) {
      const { display = "", refBlockId, useAnchorDisplay } = view.getModel().refSettings ?? {};
      const anchor = findAnchor(refBlockId);
      if (!anchor) view.setDisplayRendered("?");
      else if (useAnchorDisplay) view.setDisplayRendered(anchor.resolvedDisplay);
      else view.setDisplayRendered(countTemplate.resolve(display, anchor.count));
    }
  },

  fetchResolvedAnchorTags: (root: HTMLElement): readonly ResolvedAnchor[] =>
    countAnchors(root).map(({ block, resolvedDisplay }) => ({ block, resolvedDisplay })),

  fetchBlocks: (root: HTMLElement): readonly AnchorBlock[] =>
    findViews(root, "anchor-tag").map((view) => view.getModel()),

  /** Every anchor of the edited one's name looks like it from now on. */
  setDisplayForAnchorTags(model: EditorModel, edited: AnchorBlock): EditorModel {
    const { display, name, useTextModeFont } = edited.refSettings ?? {};
    return blockContents.mapBlocks(model, (block: Block | AnchorBlock) => {
      if (block.id === edited.id) return edited;
      if (!isAnchor(block, name)) return block;
      const refSettings = { ...block.refSettings, display, useTextModeFont };
      return { ...block, style: edited.style, refSettings };
    });
  },

  /** The same for every reference to an anchor of the name. */
  setDisplayForAnchorTagRefs(model: EditorModel, edited: AnchorBlock, name: string): EditorModel {
    const { display, useAnchorDisplay, useTextModeFont } = edited.refSettings ?? {};
    const targets = new Set<string | undefined>();
    blockContents.visitBlocks(model, (block) => {
      if (isAnchor(block, name)) targets.add(block.id);
    });
    return blockContents.mapBlocks(model, (block: Block | AnchorBlock) => {
      if (block.id === edited.id) return edited;
      if (!isReference(block) || !targets.has(block.refSettings?.refBlockId)) return block;
      const refSettings = { ...block.refSettings, display, useAnchorDisplay, useTextModeFont };
      return { ...block, style: edited.style, refSettings };
    });
  },
};

const isAnchor = (block: Block | AnchorBlock, name = ""): block is AnchorBlock =>
  block.text === "\\anchor-tag" && ((block as AnchorBlock).refSettings?.name ?? "") === name;

const isReference = (block: Block | AnchorBlock): block is AnchorBlock =>
  block.text === "\\anchor-tag-ref";

/** Not those of editors inside this one. */
function findViews(root: HTMLElement, className: string): readonly AnchorView[] {
  const elements = root.querySelectorAll<ViewElement<AnchorView>>(`compositeblock.${className}`);
  return Array.from(elements, (element) =>
    element.closest("math-type") === root ? element.componentInstance : undefined,
  ).filter((view) => view !== undefined);
}

function countAnchors(root: HTMLElement): readonly CountedAnchor[] {
  const counts = new Map<string, number>();
  return findViews(root, "anchor-tag").map((view) => {
    const block = view.getModel();
    const { display = "", name = "" } = block.refSettings ?? {};
    const count = (counts.get(name) ?? 0) + 1;
    counts.set(name, count);
    return { view, block, count, resolvedDisplay: countTemplate.resolve(display, count) };
  });
}
