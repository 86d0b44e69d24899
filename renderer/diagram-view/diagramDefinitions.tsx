/*
 * Declares the diagram as a symbol of the editor: its two menu entries, the block that an
 * insertion creates, the view that draws it and the ways from and to LaTeX. Both entries lead to
 * getModel, which tells them apart by their first name and sets size and grid to match. Content
 * that the request carries is added to the new block before it is returned.
 */
import type { DiagramBlock } from "../diagram/types.ts";
import { readXyMatrix } from "../diagram-shapes/xymatrix/xyMatrixReader.ts";
import { idGenerator } from "../model/records/idGenerator.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, ModelMeta } from "../model/records/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import { settingsOnMount } from "../symbols/settingsOnMount.ts";
import type {
  ConvertOptions,
  LatexWriter,
  SymbolDefinition,
  SymbolInfo,
} from "../symbols/types.ts";
import { diagramTikzWriter } from "../tikz/diagramTikzWriter.ts";
import { DiagramView } from "./DiagramView.tsx";
import { addRequestedContent } from "./insertion/requestedDiagram.ts";

const shapesIcon = (
  <svg viewBox="0 0 20 20" width="20" height="20" fill="none" stroke="currentColor" aria-hidden>
    <path d="M2.5 10.5h7v7h-7zM10 2.5l4 6H6z" strokeLinejoin="round" />
    <circle cx="14" cy="13.5" r="3.5" />
  </svg>
);

/** Drawings: on a line of their own, as wide as the document, or within a line of text. */
class DiagramSymbol extends CustomSymbolComponent {
  /** A drawing isn't built anew when its line moves. */
  readonly isHeavy = true;

  getViewComponent = () => DiagramView;
  getLatextName = () => "\\diagram";
  getSymbol = () => "diagram";

  override getModelMeta = (): ModelMeta => ({
    noInnerRemove: true,
    noInnerInsert: true,
    text: "\\diagram",
    elements: {},
  });

  getSymbolInfo = (): readonly SymbolInfo[] => {
    // What both entries share. They differ in their names and texts, and only the first is limited
    // to text mode.
    const common = {
      type: "composite" as const,
      symbol: "diagram",
      height: 25,
      selectControlled: true,
      renderSymbol: () => shapesIcon,
    };
    return [
      this.fillSymbolInfo({
        ...common,
        displayName: "\\diagram, \\drawing",
        names: ["\\diagram", "diagram"],
        insertInTextModeOnly: true,
        description: "Insert Diagram/Drawing Area",
      }),
      this.fillSymbolInfo({
        ...common,
        displayName: "\\inline-diagram, \\inline-drawing",
        names: ["\\inline-diagram"],
        description: "Insert Inline Diagram/Drawing Area",
      }),
    ];
  };

  override getModel(info?: SymbolInfo): DiagramBlock {
    // Goes by the first name of the entry, so that name in getSymbolInfo and this string have to
    // change together. Without info the diagram is a plain one on its own line.
    const isInline = info?.names[0] === "\\inline-diagram";
    // A plain diagram gets a grid and no size in its settings. With restrictedView it also gets a
    // height of 100. An inline one has no grid and measures 100 by 100.
    const diagram: DiagramBlock = {
      ...modelFactory.createComposite("\\diagram"),
      connections: [],
      intersections: { id: idGenerator.nextDiagramIntersectionId(), items: [], style: {} },
      shapes: [],
      ...(isInline && { isInline }),
      settings: {
        grid: !isInline,
        ...((isInline || info?.restrictedView) && { diagramHeight: 100 }),
        ...(isInline && { diagramWidth: 100 }),
      },
    };
    // The result is compared by identity: if the same object comes back, nothing was added and
    // there is no request to remember. A copy with equal content would count as filled.
    const filled = addRequestedContent(diagram, info?.customData);
    // Nobody wants the sample that a new plot shows.
    return filled === diagram || !info
      ? filled
      : settingsOnMount.remember(filled, settingsOnMount.withRequest(info));
  }

  /**
   * Takes no arguments on to getModel, so this way gives an empty diagram on its own line.
   */
  toModel = (): DiagramBlock => this.getModel();
  readLatex = readXyMatrix;
  /** Only whole documents of LaTeX have pictures. */
  toLatex = (block: Block, options: ConvertOptions, writer: LatexWriter): string =>
    options.textType === "latex-latex"
      ? diagramTikzWriter.convertModel(block as DiagramBlock, options, writer)
      : "";
}

/**
 * One definition serves both entries. Their blocks have the same text, "\\diagram", and isInline
 * is what sets them apart afterwards.
 */
export const diagramDefinitions: readonly SymbolDefinition[] = [new DiagramSymbol()];
