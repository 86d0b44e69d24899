import { modelFactory } from "./modelFactory.ts";
import { textOnlyConverter } from "./textOnlyConverter.ts";
import type {
  Block,
  CompositeBlock,
  CursorRoute,
  LineModel,
  ModelMeta,
  ShortcutMatcher,
} from "./types.ts";

/** What a paste tells the diagram it goes into. */
export interface DiagramMergeOptions {
  readonly retainShapesInHeight: boolean;
  readonly docWidth?: number | undefined;
  readonly dgInstance?: unknown;
  readonly originalPastedLines?: readonly LineModel[] | undefined;
}

export interface ModelNeighbours {
  // The symbol registry
  /** A new block of the command, with fresh ids. */
  getModelByName(name: string): Block;
  getMetaDataByName(name: string): ModelMeta | undefined;

  /** What a place for plain text gets of content that it can't hold: mathematics as LaTeX. */
  writePlainText(lines: readonly LineModel[], isMath: boolean): string;
  /** The content of a formula; no lines when its LaTeX can't be read.
   * @param isTyped its scripts may lack their braces */
  readFormula(latex: string, isTyped?: boolean): readonly LineModel[];
  /** The formula that a plain text means; no lines for one that is no LaTeX.
   * @param isDisplayed an environment that stands in text, where its rows have numbers */
  readTypedFormula(text: string, isDisplayed?: boolean): readonly LineModel[];

  /** Turns "->" and the like into signs inside a Z notation box. */
  createZSpecMatcher(): ShortcutMatcher | undefined;

  // Diagrams
  mergeLines(
    lines: readonly LineModel[],
    diagram: CompositeBlock,
    route: CursorRoute,
    options: DiagramMergeOptions,
  ): { readonly block: CompositeBlock; readonly selected: CursorRoute };
  /** The diagram with the given shapes only, and what belongs to them. */
  extractSelectedEntities(diagram: CompositeBlock, ids: ReadonlySet<string>): CompositeBlock;
}

/**
 * The services of higher floors that editing needs. The page entry hands them over once at start;
 * until then, and in workers, the least that keeps a document whole stands in.
 */
export const modelNeighbours: ModelNeighbours = {
  getModelByName: (name) =>
    /^[()[\]{}]$/.test(name)
      ? modelFactory.createSingleBlock(name)
      : modelFactory.createComposite(name),
  getMetaDataByName: () => undefined,
  writePlainText: (lines) => textOnlyConverter.toLatex(lines),
  readFormula: () => [],
  readTypedFormula: () => [],
  createZSpecMatcher: () => undefined,
  mergeLines: (_lines, block, selected) => ({ block, selected }),
  extractSelectedEntities: (diagram) => diagram,
};

export function setModelNeighbours(services: Partial<ModelNeighbours>): void {
  Object.assign(modelNeighbours, services);
}
