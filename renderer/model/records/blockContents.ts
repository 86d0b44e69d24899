// Text hides in more places than the elements of a block. Whoever walks through a document, to find,
// count, replace or pack something, asks here what a block holds, and so forgets none of them. A new
// place for text is added to `map`, and every walk goes there.

import { tabularKeys } from "../tables/tabularKeys.ts";
import type { BlockWithForms } from "./elementsAside.ts";
import { immutableUpdate } from "./immutableUpdate.ts";
import { modelFactory } from "./modelFactory.ts";
import { plainLabels } from "./plainLabels.ts";
import type { Block, EditorModel, ElementMap, HeaderFooterRegion, LineModel } from "./types.ts";

const { mapItems, merge } = immutableUpdate;

/** Footnotes and lists of contents keep their lines without an editor around them. */
export type HeldEditor = Pick<EditorModel, "lines"> & Partial<EditorModel>;

/** How a block holds an editor. */
export interface ContentPlace {
  /**
   * An "element" shows, and the caret can go there. The side of a group that doesn't show is
   * "hidden". What was switched off, or stands outside its table, is "set-aside" and may come back.
   */
  readonly kind: "element" | "hidden" | "set-aside" | "footnote" | "entries" | "figure-label";
  /** Of the element or label. */
  readonly key: string;
  /** It stands for other text: the summary of a group, or the entries of a table of contents. */
  readonly isStandIn?: boolean | undefined;
}

interface Content {
  readonly editor: HeldEditor;
  readonly place: ContentPlace;
}

type ChangeEditor = <E extends HeldEditor>(editor: E, place: ContentPlace) => E;
type ChangeLines = (lines: readonly LineModel[]) => readonly LineModel[];

interface ContentHolder extends BlockWithForms {
  readonly collapsed?: boolean | undefined;
  readonly tableOfContent?: HeldEditor | undefined;
  readonly shapes?: readonly Shape[] | undefined;
}

interface Shape {
  readonly entities?: readonly Shape[] | undefined;
  readonly data?: FigureLabels | undefined;
}

interface FigureLabels {
  /** What every label says, and all there is of the plain ones. */
  readonly labels?: Readonly<Record<string, string>> | undefined;
  readonly labelModels?: ElementMap | undefined;
}

/** Every operation passes over what a damaged document lacks. */
export const blockContents = {
  map,
  mapHeadersAndFooters,

  list(block: Block): readonly Content[] {
    const contents: Content[] = [];
    map(block, (editor, place) => {
      contents.push({ editor, place });
      return editor;
    });
    return contents;
  },

  /** What the document says, each text once. */
  listWritten: (block: Block): readonly Content[] =>
    blockContents.list(block).filter(({ place }) => place.kind !== "set-aside" && !place.isStandIn),

  /** The lines joined by blanks, with all that stands in fractions and scripts. */
  readLetters: ({ lines }: HeldEditor): string =>
    (lines ?? []).map((line) => (line?.blocks ?? []).map(readBlock).join("")).join(" "),

  /** Every block of a document, or of a part of it; those inside another come behind it. */
  visitBlocks(editor: Partial<EditorModel>, visit: (block: Block) => void): void {
    const visitLines: ChangeLines = (lines) => {
      for (const line of lines) {
        for (const block of line?.blocks ?? []) {
          visit(block);
          map(block, visitInner);
        }
      }
      return lines;
    };
    const visitInner: ChangeEditor = (inner) => {
      if (inner.lines) visitLines(inner.lines);
      return inner;
    };
    mapLines(editor, visitLines);
  },

  /** Changes every block; those inside another come before it. One may become several. */
  mapBlocks: <E extends Partial<EditorModel>>(
    editor: E,
    change: (block: Block) => Block | readonly Block[],
  ): E =>
    mapLines(editor, (lines) =>
      mapItems(lines, (line) => {
        const blocks = mapItems<Block | readonly Block[]>(line.blocks, (block) =>
          change(map(block as Block, (inner) => blockContents.mapBlocks(inner, change))),
        );
        const isSame = blocks === line.blocks;
        return isSame ? line : merge(line, { blocks: blocks.flat() });
      }),
    ),
};

const readBlock = (block: Block): string =>
  block.type === "composite"
    ? blockContents
        .listWritten(block)
        .map(({ editor }) => blockContents.readLetters(editor))
        .join("")
    : block.text;

/** Changes each editor that the block holds, in the order in which they are read. */
function map<B extends Block>(block: B, change: ChangeEditor): B {
  if (block?.type !== "composite") return block;
  const holder: ContentHolder = block;
  const { ___tempElements, collapsed, fnLines, hiddenData, shapes, tableOfContent } = holder;
  const isFolded = !!collapsed && !!hiddenData;
  const fields: Partial<ContentHolder> = {
    elements: mapEditors(holder.elements, change, (key) => ({
      kind: tabularKeys.isOutsideGrid(key, holder) ? "set-aside" : "element",
      key,
      isStandIn: isFolded,
    })),
    hiddenData:
      hiddenData && change(hiddenData, { kind: "hidden", key: "value", isStandIn: !isFolded }),
    ___tempElements: mapEditors(___tempElements, change, (key) => ({ kind: "set-aside", key })),
    fnLines: fnLines && change({ lines: fnLines }, { kind: "footnote", key: "" }).lines,
    tableOfContent:
      tableOfContent && change(tableOfContent, { kind: "entries", key: "", isStandIn: true }),
    shapes: shapes && mapFigureLabels(shapes, change),
  };
  return merge(holder, fields) as typeof block;
}

function mapEditors<M extends ElementMap | undefined>(
  editors: M,
  change: ChangeEditor,
  getPlace: (key: string) => ContentPlace,
): M {
  if (!editors) return editors;
  let changed: Record<string, EditorModel> | undefined;
  for (const key of Object.keys(editors)) {
    const editor = editors[key];
    const next = editor && change(editor, getPlace(key));
    if (next !== editor) changed = { ...changed, [key]: next as EditorModel };
  }
  return changed ? (merge<ElementMap>(editors, changed) as M) : editors;
}

function mapFigureLabels(shapes: readonly Shape[], change: ChangeEditor): readonly Shape[] {
  return mapItems(shapes, (shape) => {
    const { data, entities } = shape ?? {};
    if (entities) return merge(shape, { entities: mapFigureLabels(entities, change) });
    return data ? merge(shape, { data: mapLabels(data, change) }) : shape;
  });
}

function mapLabels(data: FigureLabels, change: ChangeEditor): FigureLabels {
  let mapped = data;
  for (const key of Object.keys({ ...data.labelModels, ...data.labels })) {
    const own = data.labelModels?.[key];
    const text: unknown = data.labels?.[key];
    const editor =
      own ?? (typeof text === "string" ? modelFactory.createEditorWith(text) : undefined);
    const next = editor && change(editor, { kind: "figure-label", key });
    if (!next || next === editor) continue;
    const isPlain = !own && plainLabels.isPlain(next, plainLabels.isWords(editor));
    mapped = merge(mapped, {
      labels: merge(mapped.labels ?? {}, { [key]: blockContents.readLetters(next) }),
      ...(!isPlain && { labelModels: { ...mapped.labelModels, [key]: next } }),
    });
  }
  return mapped;
}

/** The lines of an editor and, for a document, those above and below its printed pages. */
function mapLines<E extends Partial<EditorModel>>(editor: E, change: ChangeLines): E {
  const { lines } = editor;
  const changed = merge<Partial<EditorModel>>(editor, { lines: lines && change(lines) }) as E;
  return mapHeadersAndFooters(changed, change);
}

/** Only a document has them. */
function mapHeadersAndFooters<E extends Partial<EditorModel>>(editor: E, change: ChangeLines): E {
  const { pageSettings } = editor;
  const { printedPageSize } = pageSettings ?? {};
  if (!pageSettings || !printedPageSize) return editor;
  const mapRegion = (region: HeaderFooterRegion): HeaderFooterRegion =>
    region &&
    merge(region, {
      header: region.header && change(region.header),
      footer: region.footer && change(region.footer),
    });
  const { headerFooterModel, moreHdFtRegions } = printedPageSize;
  const changed = merge(printedPageSize, {
    headerFooterModel: mapRegion(headerFooterModel),
    moreHdFtRegions: moreHdFtRegions && mapItems(moreHdFtRegions, mapRegion),
  });
  return merge<Partial<EditorModel>>(editor, {
    pageSettings: merge(pageSettings, { printedPageSize: changed }),
  }) as E;
}
