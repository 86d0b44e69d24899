import { blockContents } from "../records/blockContents.ts";
import { blockKinds } from "../records/blockKinds.ts";
import { modelFactory } from "../records/modelFactory.ts";
import { modelQueries } from "../records/modelQueries.ts";
import { textModeBlocks } from "../records/textModeBlocks.ts";
import type { Block, CursorRoute, LineModel } from "../records/types.ts";
import { joinBlocks } from "./blockJoining.ts";

// Templates, hotkeys and typed shortcuts mark the place where the caret goes with a
// `\cursor-placement` block. A marker with a style stands for a selected character of that style.

/** Where the first marker was, from the start of the content. */
export interface CursorMarker {
  readonly delta?: CursorRoute | undefined;
  /** How many characters behind the caret come out selected. */
  readonly extendedCharCount?: 1 | undefined;
}

export interface MarkedLines extends CursorMarker {
  readonly lines: readonly LineModel[];
}

/** Takes the markers out of content that is about to be inserted. */
export const cursorPlacement = {
  processCursorReplacement,
  processCursorReplacementBlocks(
    blocks: readonly Block[],
  ): CursorMarker & { readonly blocks: readonly Block[] } {
    const { lines, ...marker } = processCursorReplacement([{ id: "", blocks }]);
    return { ...marker, blocks: lines[0]?.blocks ?? [] };
  },

  /** Moves the innermost position; with a key, into that element. */
  mergeLeafCursorSelectedDelta(route: CursorRoute, delta: CursorRoute | undefined): CursorRoute {
    if (!delta) return route;
    const leaf = modelQueries.findLeafSelected(route);
    return modelQueries.changeLeafSelected(route, {
      lineIndex: leaf.lineIndex + delta.lineIndex,
      charIndex: leaf.charIndex + delta.charIndex,
      ...(delta.key === undefined ? {} : { key: delta.key, selected: delta.selected }),
    });
  },
};

function processCursorReplacement(lines: readonly LineModel[]): MarkedLines {
  const marker = findFirstMarker(lines);
  return marker
    ? { ...marker, lines: replaceMarkers(lines, marker.extendedCharCount !== undefined) }
    : { lines };
}

type FoundMarker = CursorMarker & { readonly delta: CursorRoute };

function findFirstMarker(lines: readonly LineModel[]): FoundMarker | undefined {
  for (const [lineIndex, line] of lines.entries()) {
    const found = modelQueries.blockEach(
      line,
      (block, _index, charIndex): FoundMarker | undefined => {
        if (blockKinds.isCursorPlacement(block)) {
          const hasStyle = Object.keys(block.style ?? {}).length > 0;
          return { delta: { lineIndex, charIndex }, extendedCharCount: hasStyle ? 1 : undefined };
        }
        return findMarkerInside(block, lineIndex, charIndex);
      },
    );
    if (found) return found;
  }
  return undefined;
}

function findMarkerInside(
  block: Block,
  lineIndex: number,
  charIndex: number,
): FoundMarker | undefined {
  if (block.type !== "composite") return undefined;
  for (const key of textModeBlocks.getElementKeys(block)) {
    const inner = findFirstMarker(block.elements[key]?.lines ?? []);
    if (inner) return { ...inner, delta: { lineIndex, charIndex, key, selected: inner.delta } };
  }
  return undefined;
}

function replaceMarkers(lines: readonly LineModel[], bySpace: boolean): readonly LineModel[] {
  return lines.map((line) => {
    const blocks = line.blocks.flatMap((block): readonly Block[] => {
      if (blockKinds.isCursorPlacement(block)) {
        return bySpace ? [modelFactory.createTextBlock(" ", { style: block.style })] : [];
      }
      const replaced = blockContents.map(block, (editor) => ({
        ...editor,
        lines: replaceMarkers(editor.lines, bySpace),
      }));
      return [replaced];
    });
    return joinBlocks({ ...line, blocks });
  });
}
