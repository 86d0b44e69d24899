/*
 * Searches and replaces in those parts of a document where matches are not shown. Both operations
 * go through one recursive walk, which hands every unseen editor to a callback and builds the
 * model anew from what the callback returns. The search returns its editors unchanged and merely
 * counts, while the replacement returns editors with new lines. Whether an editor is searched as
 * text or as maths is decided during the walk, from the place where it sits.
 */
import type { FindInput, FindMode, FoundInfo } from "../../editor-view/types.ts";
import {
  blockContents,
  type ContentPlace,
  type HeldEditor,
} from "../../model/records/blockContents.ts";
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import { plainLabels } from "../../model/records/plainLabels.ts";
import { textModeBlocks } from "../../model/records/textModeBlocks.ts";
import { documentFinder, type FindResult } from "./documentFinder.ts";
import { replaceAllMatches } from "./replaceAllMatches.ts";

type UnseenKind = NonNullable<FoundInfo["unseen"]>["kind"];
/**
 * Gets an editor whose own unseen parts have been dealt with already, and returns the one to put
 * in its place.
 */
type ChangeEditor = <E extends HeldEditor>(editor: E, isText: boolean, kind: UnseenKind) => E;

/** Footnotes, folded groups, labels of figures, and what is printed on every page. A search shows no match
 * in them, but what is replaced everywhere must not live on there. */
export const unseenText = {
  find(model: HeldEditor, search: FindInput, mode: FindMode): FoundInfo["unseen"] {
    const kinds = new Set<UnseenKind>();
    let total = 0;
    // The walk serves for counting here; its result is dropped.
    mapUnseen(model, (editor, isText, kind) => {
      const found = findIn(editor, isText, search, mode).total;
      if (found > 0) kinds.add(kind);
      total += found;
      return editor;
    });
    // A Set keeps the order of insertion, so a second element means that several kinds have
    // matches, and these share one general name. Without a match the kind is undefined, and so is
    // the answer.
    const [kind, other] = kinds;
    return kind && { total, kind: other ? "hidden text" : kind };
  },

  replaceAll<E extends HeldEditor>(
    model: E,
    search: FindInput,
    replacement: FindInput,
    mode: FindMode,
  ): { readonly model: E; readonly total: number } {
    let total = 0;
    const replaced = mapUnseen(model, (editor, isText) => {
      const found = findIn(editor, isText, search, mode);
      // Without a match the editor goes back as the same object.
      if (found.total === 0) return editor;
      total += found.total;
      // The replacement needs a model with an id. The editor's own id, spread last, wins over the
      // filler, and as just the lines are taken from the result, the filler does not get into the
      // document.
      const root = { id: "", ...editor };
      const isPlainText = mode === "plain-text";
      const { lines } = replaceAllMatches(
        root,
        found.results,
        search,
        replacement,
        isPlainText,
      ).model;
      return { ...editor, lines };
    });
    return { model: replaced, total };
  },
};

function findIn(
  { lines }: HeldEditor,
  isText: boolean,
  search: FindInput,
  mode: FindMode,
): FindResult {
  // Maths is left out of a plain-text search, so it adds neither matches nor changes there.
  if (isText) return documentFinder.find(lines, search, mode);
  return mode === "plain-text"
    ? { total: 0, results: [] }
    : documentFinder.findMath(lines, search, false);
}

/**
 * Places without an entry are not searched themselves, but the walk still goes through them to
 * what they hold.
 */
const unseenKinds: Readonly<Partial<Record<ContentPlace["kind"], UnseenKind>>> = {
  footnote: "footnotes",
  hidden: "folded text",
  "figure-label": "figures",
};

function mapUnseen<E extends HeldEditor>(editor: E, change: ChangeEditor): E {
  const { mapItems, merge } = immutableUpdate;
  const lines = mapItems(editor.lines, (line) => {
    const blocks = mapItems(line.blocks, (block) =>
      blockContents.map(block, (inner, place) => {
        // Such content is left as it is, with everything nested in it.
        if (place.isStandIn || place.kind === "set-aside") return inner;
        // From the inside out: were the outer editor changed first, the walk would go on in lines
        // that already contain replacements.
        const mapped = mapUnseen(inner, change);
        const kind = unseenKinds[place.kind];
        const isText =
          place.kind === "figure-label"
            ? plainLabels.isWords(inner)
            : textModeBlocks.isText(block, place);
        return kind ? change(mapped, isText, kind) : mapped;
      }),
    );
    return merge(line, { blocks });
  });
  // Headers and footers come after the lines, and are wrapped as an editor of their own because
  // the walk and the callback work on objects with lines.
  const mapped = merge<HeldEditor>(editor, { lines }) as E;
  return blockContents.mapHeadersAndFooters(
    mapped,
    (printed) => change(mapUnseen({ lines: printed }, change), true, "header/footer").lines,
  );
}
