/*
 * Checks that the functions that walk through a document agree on where its text can be. At load
 * time it registers the symbols, makes a block for each composite symbol, adds hand-made samples,
 * and derives from these one document per list of lines, each with the same marked line in that
 * list. A test then filters these places for those that a walk misses and compares their names
 * with the exceptions it expects. A new kind of block that keeps lines somewhere is thus covered
 * as soon as it is registered with such a list.
 */
import { expect, test, vi } from "vitest";
import { mathCounter } from "../../workers/document-info/mathCounter.ts";
import { casItemSymbol } from "../cas/casItemSymbol.ts";
import { bibliographyDefinitions } from "../citations/bibliographyDefinitions.tsx";
import { connectTwo } from "../collaboration/crdt/sharedSites.ts";
import { fullLatexConverter } from "../conversion/writing/FullLatexConverter.ts";
import { diagramDefinitions } from "../diagram-view/diagramDefinitions.tsx";
import { docCompositeDefinitions } from "../doc-composites/docCompositeDefinitions.ts";
import { documentFinder } from "../editor-input/find/documentFinder.ts";
import { documentNotes } from "../format/notes/documentNotes.ts";
import { mathCompositeDefinitions } from "../math-composites/mathCompositeDefinitions.ts";
import { composite, editorOf, lineOf, text } from "../model/edit/editorFixture.ts";
import { insertBehindLine } from "../model/edit/insertBehindLine.ts";
import { logService } from "../model/environment/logService.ts";
import { numberDocument } from "../model/numbering/documentNumbers.ts";
import { blockContents } from "../model/records/blockContents.ts";
import { collapsibleGroupHelper } from "../model/records/collapsibleGroup.ts";
import { corruptionRecovery } from "../model/records/corruptionRecovery.ts";
import { exerciseModel } from "../model/records/exerciseModel.ts";
import { assignIds } from "../model/records/idAssigner.ts";
import { resourceTraverser } from "../model/records/resourceTraverser.ts";
import { theoremRules } from "../model/records/theoremRules.ts";
import type { Block, CompositeBlock, EditorModel, LineModel } from "../model/records/types.ts";
import { buildWorksheet } from "../model/records/worksheetBuilder.ts";
import { fontsAnalyzer } from "../services/fonts/fontsAnalyzer.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";

// Whatever walks through a document has to find the same line in every place that holds text.

symbolRegistry.initAll([
  ...mathCompositeDefinitions,
  ...docCompositeDefinitions,
  ...bibliographyDefinitions,
  ...diagramDefinitions,
  casItemSymbol,
]);

/**
 * Carries something for each walk to find: a font, a note, an image url, an exercise, a theorem
 * key, a formula, and an id for the walks that look for lines. A walk that needs something else to
 * hold on to needs it added here.
 */
const marked: LineModel = {
  ...lineOf(
    text("marked", { fontName: "marked-font", "annotation:note": true }),
    composite("\\inline-image", {}, { url: "marked" } as object),
    composite("\\exercise", { question: "" }),
    composite("\\theorem", { theorem: "" }, { theoremKey: "marked" }),
    composite("\\inline-math", { mathValue: "x" }),
  ),
  id: "marked",
};

/** Blocks that keep text in ways of their own. */
const figure = { type: "scientific-figure", data: { labelModels: { a: editorOf("label") } } };
/**
 * These hold lists that a freshly made block may lack, such as footnote lines or temporary hints.
 * The table has one row and one column, so cell 5_0 lies outside it and stands for content that is
 * kept but not shown.
 */
const samples: readonly CompositeBlock[] = [
  composite("\\footnote", {}, { fnLines: [lineOf("note")] }),
  collapsibleGroupHelper.toggleShowHide(composite("\\text-mode-group", { value: "a" }), "text")
    .data,
  composite("\\table-of-content", {}, {
    tableOfContent: { id: "toc", lines: [lineOf("entry")] },
  } as object),
  composite("\\exercise", {}, { ___tempElements: { hint: editorOf("hint") } } as object),
  composite(
    "\\diagram",
    { de1: { ...editorOf("label"), id: "de1", shape: { data: { p: { x: 0, y: 0 } } } } },
    {
      shapes: [{ id: "dg1", entities: [{ id: "dp1", ...figure }] }],
    } as object,
  ),
  composite("\\table", { "0_0": "a", "5_0": "outside", caption: "b" }, { row: 1, column: 1 }),
];

/**
 * Symbols without a type and those whose model isn't a composite block are dropped, as they have
 * no parts to search. This reads the registry and so has to stay below initAll.
 */
const known = symbolRegistry.getAllSymbols().flatMap((info) => {
  const block = info.type ? symbolRegistry.getModelByInfo({ ...info }) : undefined;
  return block?.type === "composite" ? [block] : [];
});

/**
 * The name is the block's command followed by the path to the list, for example
 * \table.elements.5_0.lines, and is what the expected exceptions are written in.
 */
interface Place {
  readonly name: string;
  readonly model: EditorModel;
  readonly isShown: boolean;
}

/** A document for each list of lines that the block holds, with the marked line in front of it. The
 * lists are told by their look alone: nobody has to know where a block keeps them. */
function findPlaces(block: CompositeBlock): Place[] {
  const places: Place[] = [];
  // Goes down through objects and arrays and stops at a list of lines, so lists nested inside that
  // list's own blocks don't become places of their own.
  const visit = (value: unknown, path: string): void => {
    if (typeof value !== "object" || value === null) return;
    // An empty array can't be told from any other kind of list and is passed over, so a block must
    // hold at least one line to be found.
    if (Array.isArray(value) && value.length > 0 && value.every((item) => item?.blocks)) {
      // Puts the marked line in front within the block itself. The arguments are spread before
      // splice removes anything, and its result is the original items.
      const own = value.splice(0, value.length, marked, ...value);
      // Cloned while the marked line is in, so that the place keeps it after the block has been
      // restored.
      const copy: CompositeBlock = structuredClone(block);
      // Shown are lists directly under elements: .elements.value.lines matches, while .fnLines,
      // deeper paths and the cell 5_0 don't.
      places.push({
        name: `${block.text}${path}`,
        model: editorOf(lineOf(copy)),
        isShown: /^\.elements\.(?!5_0)[^.]+\.lines$/.test(path),
      });
      // Without putting the originals back, the next place of this block would contain two marked
      // lines, and the last test would get altered blocks.
      value.splice(0, value.length, ...own);
    } else for (const [key, item] of Object.entries(value)) visit(item, `${path}.${key}`);
  };
  visit(block, "");
  return places;
}

const places = [...known, ...samples].flatMap(findPlaces);

/**
 * Lets the JSON reviver visit each nested value, so it finds a block wherever it is kept, without
 * relying on the walks under test. Objects whose text is missing or empty aren't handed to the
 * test.
 */
const has = (model: Pick<EditorModel, "lines">, test: (block: Block) => boolean): boolean => {
  const text = JSON.stringify(model.lines);
  let isFound = false;
  JSON.parse(text, (_key, value) => {
    isFound ||= !!value?.text && test(value);
    // Returning the value unchanged matters: for undefined, the reviver would delete the property.
    return value;
  });
  return isFound;
};

/**
 * Each entry returns true if its walk got to the marked line. Walks that take something away
 * succeed when it is no longer found, the others when their trace is.
 */
const walks: Readonly<Record<string, (model: EditorModel) => boolean>> = {
  "packing images"(model) {
    const urls: unknown[] = [];
    resourceTraverser.traverseResources(model, ({ block }) => urls.push(block.url));
    return urls.includes("marked");
  },
  "loading fonts": (model) =>
    fontsAnalyzer.analyze(model, undefined).foundFontFamilies.has("marked-font"),
  "finding notes": (model) => documentNotes.getAttachedNoteIds(model).has("note"),
  "taking notes off": (model) =>
    !has(documentNotes.detachNote(model), ({ style }) => !!style?.["annotation:note"]),
  "replacing blocks": (model) =>
    has(
      blockContents.mapBlocks(model, (block) =>
        block.text === "marked" ? { ...block, text: "changed" } : block,
      ),
      (block) => block.text === "changed",
    ),
  "renaming theorems"({ lines }) {
    const renamedKeys = new Map([["marked", "new"]]);
    const renamed = theoremRules.modifyLinesWithMergeMod(lines, { renamedKeys });
    return has({ lines: renamed }, (block) => (block as CompositeBlock).theoremKey === "new");
  },
  "counting exercises": (model) => exerciseModel.countNestedExercises(model) === 1,
  "making worksheets": (model) =>
    !has(buildWorksheet(model, "student"), (block) => block.text === "\\exercise"),
  "giving new ids": ({ lines }) => !JSON.stringify(assignIds(lines)).includes('"id":"marked"'),
  "answering a formula": (model) =>
    has(insertBehindLine(model, "marked", lineOf("answer")), (block) => block.text === "answer"),
  repairing(model) {
    // Damages the one text of the marked line by turning it into null; a repair that gets there
    // leaves a single blank instead.
    const damaged = JSON.parse(JSON.stringify(model).replace('"text":"marked"', '"text":null'));
    return has(corruptionRecovery.repairDocument(damaged), (block) => block.text === " ");
  },
};

test.each(Object.keys(walks))("%s reaches every place that holds text", (name) => {
  vi.spyOn(logService, "warn").mockReturnValue(undefined);
  // Each walk gets its own clone, so one that changed its input couldn't spoil the place for the
  // next.
  const missed = places.filter(({ model }) => !walks[name]?.(structuredClone(model)));
  expect(missed.map((place) => place.name)).toEqual([]);
});

test("others get every change but those of parts that are out of view", () => {
  const isChanged = (block: Block) => block.text === "changed";
  const missed = places.filter(({ model }) => {
    // A new pair per place, so nothing from an earlier document can pass for a change that
    // arrived.
    const [one, other] = connectTwo(editorOf(""));
    const change = (block: Block) =>
      block.text === "marked" ? { ...block, text: "changed" } : block;
    // Two rounds: the first shares the unchanged document, the second only the changed text.
    // Sending the changed one at once would merely show that whole documents arrive.
    for (const { lines } of [model, blockContents.mapBlocks(model, change)]) {
      one.editor = { ...one.editor, lines };
      one.tick();
      other.tick();
    }
    return !has(other.editor, isChanged);
  });
  // The two exceptions are the temporary hint and the cell outside the one-row table.
  expect(missed.map((place) => place.name)).toEqual([
    "\\exercise.___tempElements.hint.lines",
    "\\table.elements.5_0.lines",
  ]);
});

test("counting passes over copies, summaries and what is switched off", () => {
  // The marked line holds a formula, so a count of 0 means that its list was passed over.
  const missed = places.filter(({ model }) => mathCounter.countMathInfo(model).mathSections === 0);
  // A text-mode group keeps its content twice. Counting takes hiddenData and skips elements.value,
  // while the LaTeX test below has it the other way round; either way it is taken once.
  expect(missed.map((place) => place.name)).toEqual([
    "\\text-mode-group.elements.value.lines",
    "\\table-of-content.tableOfContent.lines",
    "\\exercise.___tempElements.hint.lines",
    "\\table.elements.5_0.lines",
  ]);
});

test("numbers pass over copies and what is switched off", () => {
  // The marked line holds a theorem, so an empty map means that the numbering didn't get there.
  const missed = places.filter(({ model }) => numberDocument(model).theorems.size === 0);
  expect(missed.map((place) => place.name)).toEqual([
    "\\table-of-content.tableOfContent.lines",
    "\\exercise.___tempElements.hint.lines",
    "\\table.elements.5_0.lines",
  ]);
});

test("LaTeX has all but what is folded away or switched off and what only plots show", () => {
  vi.spyOn(logService, "error").mockReturnValue(undefined);
  // Plot cases are left out by name before the conversion, so they don't appear among the
  // exceptions below.
  const missed = places.filter(
    ({ model, name }) =>
      !name.startsWith("\\plot-cases") &&
      !fullLatexConverter.toLatex(model.lines, {}).includes("marked"),
  );
  expect(missed.map((place) => place.name)).toEqual([
    "\\text-mode-group.hiddenData.lines",
    "\\table-of-content.tableOfContent.lines",
    "\\exercise.___tempElements.hint.lines",
    // A figure without a shape
    "\\diagram.shapes.0.entities.0.data.labelModels.a.lines",
    "\\table.elements.5_0.lines",
  ]);
});

test("finding reaches every place that shows", () => {
  // A place counts as found by either search, because some lists hold text and others mathematics.
  const missed = places.filter(
    ({ isShown, model }) =>
      isShown &&
      documentFinder.findText(model.lines, "marked").total +
        documentFinder.findMath(model.lines, "marked").total ===
        0,
  );
  expect(missed.map((place) => place.name)).toEqual([]);
});

test("what nobody changed stays the same record", () => {
  const model = editorOf(lineOf(...known, ...samples));
  // Identity again: if no block is replaced, the walk has to hand back the model itself rather
  // than an equal copy.
  expect(blockContents.mapBlocks(model, (block) => block)).toBe(model);
});
