// What is underlined or struck in a formula has one line along all of it. With a line for each sign, "−"
// would read as "=", and what isn't made of letters would have none. The browser finds the ends of the
// line by anchors, so that it also fits when fonts and sizes change.
import { type CSSProperties, cloneElement, type ReactElement } from "react";
import type { Block } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";

/** Neighbours with the same decoration, by their index in the line. */
export interface RuledRun {
  readonly decoration: string;
  readonly blocks: ReadonlyMap<number, Block>;
}

type StyledElement = ReactElement<{ style?: CSSProperties }>;

const noRuns: readonly RuledRun[] = [];

export function findRuledRuns(
  blocks: readonly Block[],
  inherited: string | undefined,
): readonly RuledRun[] {
  const mayBeRuled =
    (inherited ?? "none") !== "none" ||
    blocks.some(({ style }) => style?.textDecoration || style?.hyperLink);
  if (!mayBeRuled) return noRuns;
  const runs: { decoration: string; blocks: Map<number, Block> }[] = [];
  let before = "none";
  for (const [index, block] of blocks.entries()) {
    const { textDecoration = "none" } = blockStyles.getHtmlFromStyle(block, inherited);
    if (textDecoration !== "none") {
      if (textDecoration !== before) runs.push({ decoration: textDecoration, blocks: new Map() });
      runs.at(-1)?.blocks.set(index, block);
    }
    before = textDecoration;
  }
  return runs;
}

export const isRuled = (runs: readonly RuledRun[], index: number): boolean =>
  runs.some(({ blocks }) => blocks.has(index));

const leftEnd = (index: number) => `--left-${index}`;
const rightEnd = (index: number) => `--right-${index}`;

export const nameRuleEnds = (index: number): string => `${leftEnd(index)}, ${rightEnd(index)}`;

/** The elements of a text, without lines of their own. */
export const withRuleEnds = (parts: readonly StyledElement[], index: number): StyledElement[] =>
  parts.map((part, place) => {
    const names = [place === 0 && leftEnd(index), place === parts.length - 1 && rightEnd(index)];
    const anchorName = names.filter(Boolean).join() || undefined;
    return cloneElement(part, {
      style: { ...part.props.style, textDecoration: undefined, anchorName },
    });
  });

/** What marks the baseline of a formula's line. It holds the lines of the runs, for no block may have
 * another neighbour because of them. */
export function renderBaseline(runs: readonly RuledRun[]): ReactElement {
  if (runs.length === 0) return <baselineblock />;
  return (
    <baselineblock style={{ anchorName: "--baseline" }}>
      {runs.map((run) => {
        const [first = 0] = run.blocks.keys();
        return <formula-rule key={first} style={getRuleStyle(run)} />;
      })}
    </baselineblock>
  );
}

/** At the height that it has in words, or below the lowest part. */
function getRuleStyle({ blocks, decoration }: RuledRun): CSSProperties {
  const indexes = [...blocks.keys()];
  const [first = 0, last = first] = [indexes[0], indexes.at(-1)];
  const { color } = blockStyles.getHtmlFromStyle(blocks.get(first) as Block);
  const isBelow = decoration === "underline";
  const parts = isBelow ? indexes.filter((index) => blocks.get(index)?.type === "composite") : [];
  const heights = [
    `anchor(--baseline bottom) ${isBelow ? "+ 0.07em" : "- 0.33em"}`,
    ...parts.map((index) => findEdge(leftEnd(index), "bottom")),
  ];
  return {
    left: findEdge(leftEnd(first), "left"),
    right: findEdge(rightEnd(last), "right"),
    top: `max(${heights.join()})`,
    ...(color && { color }),
  };
}

/** What can't be read has no name, and the line then goes on to the edge. */
const findEdge = (name: string, side: "left" | "right" | "bottom"): string =>
  `anchor(${name} ${side}, 0px)`;
