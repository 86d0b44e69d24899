// Follows a route of the model through the rendered editor, to the area and the line it ends in.
import { domCharIndex } from "../../editor-view/caret/domCharIndex.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { CursorRoute } from "../../model/records/types.ts";

/** What to do where the rendering has no counterpart of the route: give up, or take the deepest
 * area that was reached. */
export type FindMode = "null" | "closest";

/** An area, with the level of the route that it holds. */
export type FoundEditor = readonly [editor: HTMLElement, level: CursorRoute];

export const renderedEditorFinder = {
  getSelectedEditor: (root: HTMLElement, route: CursorRoute, mode: FindMode = "null") =>
    renderedEditorFinder.getSelectedEditorWithLeafSelected(root, route, mode)?.[0],

  getSelectedEditorWithLeafSelected(
    root: HTMLElement,
    route: CursorRoute,
    mode: FindMode = "null",
  ): FoundEditor | undefined {
    let editor = root;
    let level = route;
    while (level.selected) {
      const giveUp = (reason: string): FoundEditor | undefined => {
        if (mode === "closest") return [editor, level];
        console.warn(reason);
        return undefined;
      };
      const line = editAreaDom.findLineByIndex(editor, level.lineIndex);
      const block = line && findBlock(line, level.charIndex, mode);
      if (!block) return giveUp("char index out of bound");
      if (!editAreaDom.isComposite(block)) return giveUp("selected block is not composite");
      if (editAreaDom.viewOf(block)?.isTemporaryContentHidden?.()) {
        const { key: _key, selected: _selected, ...place } = level;
        return [editor, place];
      }
      const inner = renderedEditorFinder.findElementEditor(block, level.key);
      if (!inner) return giveUp("key is out of bound");
      editor = inner;
      level = level.selected;
    }
    return [editor, level];
  },

  findLine(root: HTMLElement, route: CursorRoute): HTMLElement {
    const found = renderedEditorFinder.getSelectedEditorWithLeafSelected(root, route);
    const line = found && editAreaDom.findLineByIndex(found[0], found[1].lineIndex);
    if (!line) throw new Error(`selected is wrong: ${JSON.stringify(route)}`);
    return line;
  },

  /** The area that draws one element of a composite. */
  findElementEditor(composite: Element, key: string | undefined): HTMLElement | undefined {
    // A long table has thousands of areas to search.
    const known = key && editAreaDom.viewOf(composite)?.getEditorDomByKey?.(key);
    return (
      known ||
      editAreaDom
        .findEditors(composite)
        .find((editor) => editAreaDom.viewOf(editor)?.getKeyName?.() === key)
    );
  },

  closestMathArea: (root: HTMLElement, route: CursorRoute) =>
    closestAround(root, route, ".role-mathmode-area, .z-schema-symbol, [data-editor-id]"),
  closestCompositeBlock: (root: HTMLElement, route: CursorRoute) =>
    closestAround(root, route, "compositeblock"),
};

function findBlock(line: HTMLElement, charIndex: number, mode: FindMode): HTMLElement | undefined {
  const found = domCharIndex.findSelectedBlock(line, charIndex);
  return found ?? (mode === "closest" ? editAreaDom.findBlocks(line).at(-1) : undefined);
}

function closestAround(
  root: HTMLElement,
  route: CursorRoute,
  selector: string,
): HTMLElement | undefined {
  const editor = renderedEditorFinder.getSelectedEditor(root, route);
  const found = editor?.parentElement?.closest<HTMLElement>(selector);
  // An editor may itself stand inside a composite of another one.
  return found && root.contains(found) ? found : undefined;
}
