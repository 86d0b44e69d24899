/*
 * Reads and rewrites the anchors in a document's model, without touching the page. Two functions
 * gather anchors, one of them with the text that numbering gives each. The other two return a
 * model in which the look of one edited block has been carried over to its relatives: anchors are
 * related by name, references by pointing at an anchor of that name.
 */
import { numberDocument } from "../../model/numbering/documentNumbers.ts";
import type { AnchorBlock, ResolvedAnchor } from "../../model/records/anchorRecords.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import type { Block, EditorModel } from "../../model/records/types.ts";

/** The anchors of a document, for their dialogs. */
export const anchorTagNumbering = {
  fetchBlocks(document: EditorModel): readonly AnchorBlock[] {
    const anchors: AnchorBlock[] = [];
    blockContents.visitBlocks(document, (block) => {
      if (blockKinds.isAnchorTag(block)) anchors.push(block);
    });
    return anchors;
  },

  /** Those that references can be to, with what they show. */
  fetchResolvedAnchorTags(document: EditorModel): readonly ResolvedAnchor[] {
    const { anchors } = numberDocument(document);
    return anchorTagNumbering.fetchBlocks(document).flatMap((block) => {
      // Only undefined drops an anchor, so one whose text is empty is still offered.
      const resolvedDisplay = anchors.get(block.id)?.text;
      return resolvedDisplay === undefined ? [] : { block, resolvedDisplay };
    });
  },

  /** Every anchor of the edited one's name looks like it from now on. */
  setDisplayForAnchorTags(model: EditorModel, edited: AnchorBlock): EditorModel {
    // If B shares the name "fig" with the edited A, B takes over A's display, font setting and
    // style but keeps its other settings. An anchor named "tab" is returned as it is.
    const { display, name, useTextModeFont } = edited.refSettings ?? {};
    return blockContents.mapBlocks(model, (block: Block | AnchorBlock) => {
      // The edited block is put in whole, by its id. This comes before the test by name, which
      // would otherwise merge only part of it into the old block.
      if (block.id === edited.id) return edited;
      if (!isAnchor(block, name)) return block;
      const refSettings = { ...block.refSettings, display, useTextModeFont };
      return { ...block, style: edited.style, refSettings };
    });
  },

  /** The same for every reference to an anchor of the name. */
  setDisplayForAnchorTagRefs(model: EditorModel, edited: AnchorBlock, name: string): EditorModel {
    const { display, useAnchorDisplay, useTextModeFont } = edited.refSettings ?? {};
    // References hold the id of their anchor and not its name, so the ids have to be gathered
    // first. This takes a separate pass over the document, because a reference may stand before
    // the anchor it points to.
    const targets = new Set<string | undefined>();
    blockContents.visitBlocks(model, (block) => {
      if (isAnchor(block, name)) targets.add(block.id);
    });
    return blockContents.mapBlocks(model, (block: Block | AnchorBlock) => {
      if (block.id === edited.id) return edited;
      if (!isReference(block) || !targets.has(block.refSettings?.refBlockId)) return block;
      // refBlockId isn't among the settings taken over, so each reference keeps its own target.
      const refSettings = { ...block.refSettings, display, useAnchorDisplay, useTextModeFont };
      return { ...block, style: edited.style, refSettings };
    });
  },
};

/**
 * A missing name and an empty one are the same here. Editing an unnamed anchor therefore changes
 * all the unnamed ones.
 */
const isAnchor = (block: Block | AnchorBlock, name = ""): block is AnchorBlock =>
  block.text === "\\anchor-tag" && ((block as AnchorBlock).refSettings?.name ?? "") === name;

const isReference = (block: Block | AnchorBlock): block is AnchorBlock =>
  block.text === "\\anchor-tag-ref";
