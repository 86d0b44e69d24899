/*
 * Checks that an editor which draws only part of a long document looks the same as one that draws
 * all of it. `documentOf` builds one block whose cell holds the numbered lines, and `LongCell`
 * shows that cell through the lazy edit area. Several tests first mount the document with lazy
 * drawing off to get a reference height or reference places, unmount it, and then compare the lazy
 * editor with that. `settle` has to run after a mount, a scroll or a change, because lines are
 * exchanged for placeholders some time later.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { LazyEditArea } from "../editor-view/lazy/LazyEditArea.tsx";
import { LazyLinePlaceholder } from "../editor-view/lazy/LazyLinePlaceholder.tsx";
import { lazyLineRules } from "../editor-view/lazy/lazyLineRules.ts";
import { exportStateStore } from "../image-export/exportStateStore.ts";
import { svgExporter } from "../image-export/svgExporter.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, CompositeBlock, EditorModel, LineModel } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { composite, line, mountEditor, pressKey, unmountEditor } from "./mountedEditor.tsx";

/** Many lines of mathematics in one cell. */
class LongCell extends CompositeBlockView {
  /**
   * The editor decides whether lines are delayed, so the same block serves for the full reference
   * and for the lazy case.
   */
  protected override renderComponent() {
    return (
      <LazyEditArea
        {...this.buildMetaDataFromName("cell")}
        delayEnabled={this.getMtFuncs().shouldUseOpmEditArea()}
      />
    );
  }
}

const definition = { getViewComponent: () => LongCell, getSymbolInfo: () => [] };

// Each pause still ends in a timer task, so the browser gets its turn between steps, only without
// the wait.
beforeEach(() => {
  // The pauses are for the eyes of a user.
  vi.spyOn(lazyLineRules, "delay").mockImplementation(
    () => new Promise((resolve) => setTimeout(resolve)),
  );
  // Bound before the spy replaces the method. Looked up inside the mock, it would be the mock
  // itself and call itself without end.
  const known = symbolRegistry.getCustomSymbolComponent.bind(symbolRegistry);
  vi.spyOn(symbolRegistry, "getCustomSymbolComponent").mockImplementation((name) =>
    name === "\\long-cell" ? definition : known(name),
  );
});
afterEach(() => {
  vi.restoreAllMocks();
  unmountEditor();
  window.scrollTo(0, 0);
});

const cellId = "cell-area";

/**
 * Ids depend on the index only, so a cache of sizes taken from one document fits another one built
 * with the same count.
 */
function documentOf(count: number, cache?: EditorModel["delayRenderCache"]): EditorModel {
  // Every fifth line is higher.
  const lines = Array.from({ length: count }, (_, index): LineModel => {
    const style = index % 5 === 0 ? { fontSize: { value: 2 } } : undefined;
    return { id: `l${index}`, blocks: [{ id: `b${index}`, text: `line ${index}`, style }] };
  });
  const block = {
    id: "cell",
    type: "composite",
    text: "\\long-cell",
    elements: { cell: { id: cellId, lines } },
  } as unknown as CompositeBlock;
  return { ...modelFactory.createEditorWith([line(block)]), delayRenderCache: cache };
}

async function mount(model: EditorModel, props: MathEditorProps = {}): Promise<MathEditor> {
  const editor = await mountEditor({ model, deplayRenderEnabled: true, ...props });
  await settle(editor);
  return editor;
}

/** A refresh begins 10 ms after the view moved and pauses for the page to paint. */
async function settle(editor: MathEditor): Promise<void> {
  // The flag is still false before the refresh begins, so waiting for it at once would end too
  // early. 50 ms leave room for the 10 ms delay.
  await new Promise((resolve) => setTimeout(resolve, 50));
  const handler = editor.handlers.delayRenderHandler as unknown as { isRefreshing: boolean };
  await vi.waitUntil(() => !handler.isRefreshing && !editor.rootBatchUpdater.isBusy());
}

const findArea = () => document.querySelector("editarea.lazyable") as HTMLElement;
const drawnLines = () =>
  Array.from(findArea().querySelectorAll("line"), (element) =>
    Number(element.textContent?.match(/\d+/)?.[0]),
  );
const heightOf = () => findArea().getBoundingClientRect().height;

test("placeholders keep the height of the page while lines come and go", async () => {
  const onModelChanged = vi.fn();
  // Without `deplayRenderEnabled` all 240 lines are drawn, which gives the true height to compare
  // with.
  await mountEditor({ model: documentOf(240) });
  const height = heightOf();
  expect(drawnLines()).toHaveLength(240);
  unmountEditor();

  const editor = await mount(documentOf(240), { onModelChanged });
  expect(heightOf()).toBeCloseTo(height, 0);
  const atTop = drawnLines();
  expect(atTop[0]).toBe(0);
  expect(atTop.length).toBeLessThan(150);
  // The third argument tells the kind of change. Measuring reports itself once, and only as an
  // update of the size cache.
  expect(onModelChanged.mock.calls.map((call) => call[2])).toEqual(["size-cache"]);
  // A copy, so that a later change within the cache itself would show in the comparison after the
  // scroll.
  const cache = structuredClone(editor.getModel().delayRenderCache);
  expect(Object.keys(cache?.map[cellId] ?? {})).toHaveLength(240);

  window.scrollTo(0, document.documentElement.scrollHeight);
  await settle(editor);
  await expect.poll(drawnLines).toContain(239);
  await expect.poll(drawnLines).not.toContain(0);
  expect(heightOf()).toBeCloseTo(height, 0);
  unmountEditor();
  expect(editor.getModel().delayRenderCache).toEqual(cache);

  // Opened again, nothing is measured and nothing has changed.
  window.scrollTo(0, 0);
  // Forgets the call made by the first lazy mount, so the check below speaks of the reopened
  // document alone.
  onModelChanged.mockClear();
  // The height would also be right if all lines were drawn. The spy shows that placeholders took
  // part.
  const placeholder = vi.spyOn(LazyLinePlaceholder.prototype, "render");
  await mount(documentOf(240, cache), { onModelChanged });
  expect(placeholder).toHaveBeenCalled();
  expect(heightOf()).toBeCloseTo(height, 0);
  expect(onModelChanged).not.toHaveBeenCalled();
  placeholder.mockRestore();
});

test("the caret's line and those that references lead to are drawn wherever they are", async () => {
  // This local name hides the DOM's `document` within the test.
  const document = documentOf(240);
  const [cell] = (document.lines[0]?.blocks ?? []) as readonly CompositeBlock[];
  const anchored = cell?.elements.cell?.lines[230] as { blocks: readonly Block[] };
  // The text keeps its number in front of the anchor, since `drawnLines` finds the line by it.
  anchored.blocks = [...line("line 230: ", composite("\\anchor-tag")).blocks];
  const editor = await mount(document, {
    selected: {
      lineIndex: 0,
      charIndex: 0,
      key: "cell",
      selected: { lineIndex: 200, charIndex: 1 },
    },
  });
  window.scrollTo(0, 0);
  await settle(editor);
  const drawn = drawnLines();
  expect(drawn).toContain(200);
  expect(drawn).not.toContain(199);
  editor.setSelected({ lineIndex: 0, charIndex: 0 });
  await settle(editor);
  expect(drawnLines()).toContain(230);
});

test("the lines nearest to the middle of the window are drawn first", async () => {
  const editor = await mount(documentOf(240));
  const middle = document.documentElement.scrollHeight / 2;
  const order: number[] = [];
  // Records come in the order of insertion, so `order` lists how far, in pixels, each added line
  // lies from the middle of the window, the first one drawn at the front.
  const observer = new MutationObserver((records) => {
    for (const { addedNodes } of records) {
      for (const node of addedNodes) {
        if (node.nodeName.toLowerCase() !== "line") continue;
        const { bottom, top } = (node as HTMLElement).getBoundingClientRect();
        order.push(Math.abs((top + bottom) / 2 - innerHeight / 2));
      }
    }
  });
  observer.observe(findArea(), { childList: true, subtree: true });
  window.scrollTo(0, middle);
  await vi.waitUntil(() => order.length > 10);
  await settle(editor);
  observer.disconnect();
  expect(order[0]).toBeLessThan(40);
  // The first line being near isn't enough. The last one must lie farther out, which shows a
  // direction from the middle outwards.
  expect(order[0]).toBeLessThan(order.at(-1) ?? 0);
});

test("in a hidden tab nothing is measured until it is shown", async () => {
  const onModelChanged = vi.fn();
  document.body.style.display = "none";
  const editor = await mount(documentOf(50), { onModelChanged });
  expect(editor.getModel().delayRenderCache?.map ?? {}).toEqual({});
  expect(onModelChanged).not.toHaveBeenCalled();

  // Showing the body again is the only trigger here: neither a scroll nor an edit follows, yet the
  // sizes must arrive.
  document.body.style.display = "";
  await vi.waitUntil(() => onModelChanged.mock.calls.length > 0);
  const sizes = Object.values(editor.getModel().delayRenderCache?.map[cellId] ?? {});
  expect(sizes).toHaveLength(50);
  // An entry can be "d" instead of a size. Ruling that out first also narrows the type for `h` and
  // `w`.
  expect(sizes.every((size) => size !== "d" && size.h > 10 && size.w > 10)).toBe(true);
});

test("a document's new line height is that of its placeholders too, also after undo", async () => {
  const pageSettings = { textLineHeight: 3, mathLineHeight: 3 };
  await mountEditor({ model: { ...documentOf(240), pageSettings } });
  const height = heightOf();
  unmountEditor();

  const editor = await mount(documentOf(240));
  const before = heightOf();
  // The two heights must differ clearly, or the comparison after the new setting would prove
  // nothing.
  expect(before).toBeLessThan(height * 0.8);
  editor.setPageSettings(pageSettings);
  await settle(editor);
  expect(heightOf()).toBeCloseTo(height, 0);
  expect(drawnLines().length).toBeLessThan(150);
  await pressKey(editor, 90, { key: "z", ctrlKey: true });
  await settle(editor);
  expect(heightOf()).toBeCloseTo(before, 0);
});

test("a picture has the lines that aren't drawn too, at their places", async () => {
  const readPlaces = async (editor: MathEditor) => {
    const handler = editor.getFixedContextHandler();
    const element = findArea().closest("compositeblock") as HTMLElement;
    const options = exportStateStore.getCommonExportOptions(
      exportStateStore.getInitState(),
      handler,
    );
    const { data } = await svgExporter.generateToStr(element, options);
    return Array.from(data.matchAll(/ y="([\d.]+)"[^>]*>line (\d+)</g), ([, y, index]) => [
      Number(index),
      Math.round(Number(y)),
    ]);
  };
  const places = await readPlaces(await mountEditor({ model: documentOf(240) }));
  expect(places).toHaveLength(240);
  unmountEditor();
  const editor = await mount(documentOf(240));
  // Makes sure that lines are missing from the page before the picture is taken, as otherwise both
  // pictures would be equal for a trivial reason.
  expect(drawnLines().length).toBeLessThan(150);
  expect(await readPlaces(editor)).toEqual(places);
});
