/*
 * Turns a table of delimiter pairs into palette symbols. Each row gives a command, search text,
 * two command blocks and two signs; the final `map` wraps it in a `getSymbolInfo` function. The
 * blocks are what gets inserted, while the signs serve the icon alone. So a block and its sign can
 * be changed apart, but have to be kept in step by hand.
 */
import type { ReactElement } from "react";
import type { SymbolDefinition, SymbolInfo } from "../symbols/types.ts";
import { BigSquare } from "./paletteSquares.tsx";
import "./accents/overIcons.css";

type Sides = readonly [left: string, right: string];

const description = "automatically adjust height by its content";

/** Command, text that a search finds it by, the two blocks, and their signs. */
const pairs: readonly (readonly [name: string, searchText: string, blocks: Sides, signs: Sides])[] =
  [
    ["\\angle-pair", "angle pair <>", ["\\left\\angle", "\\right\\angle"], ["⟨", "⟩"]],
    ["\\ceil-pair", "ceil pair ", ["\\left\\lceil", "\\right\\rceil"], ["⌈", "⌉"]],
    ["\\floor-pair", "floor pair ", ["\\left\\lfloor", "\\right\\rfloor"], ["⌊", "⌋"]],
    ["\\vert-pair", "vert pair |", ["\\left|", "\\right|"], ["|", "|"]],
    ["\\Vert-pair", "Vert pair |", ["\\left\\Vert", "\\right\\Vert"], ["‖", "‖"]],
    ["\\empty-brace-pair", "empty brace pair", ["\\left.", "}"], ["", "}"]],
    ["\\brace-empty-pair", "brace empty pair", ["{", "\\right."], ["{", ""]],
    ["\\brace-pair", "brace pair {}", ["\\left{", "\\right}"], ["{", "}"]],
    ["\\bracket-pair", "bracket pair []", ["\\left[", "\\right]"], ["[", "]"]],
    ...(
      [
        ["downarrow", "↓"],
        ["Downarrow", "⇓"],
        ["uparrow", "↑"],
        ["Uparrow", "⇑"],
        ["updownarrow", "↕"],
        ["Updownarrow", "⇕"],
      ] as const
    ).map(
      ([name, sign]) =>
        [
          `\\${name}-pair`,
          `${name} pair `,
          [`\\left\\${name}`, `\\right\\${name}`],
          [sign, sign],
        ] as const,
    ),
    ["\\parenthesis-pair", "parenthesis pair ()", ["\\left(", "\\right)"], ["(", ")"]],
  ];

/** Palette entries that insert two delimiters with the caret between them. */
export const delimiterPairTemplates: readonly SymbolDefinition[] = pairs.map(
  ([name, searchText, commandBlocks, [left, right]]) => ({
    // The two command blocks go in together, and `charIndex: 1` puts the caret after the first of
    // them. A pair whose opening took up more than one place would need another index.
    getSymbolInfo: (): SymbolInfo => ({
      type: "template",
      names: [name],
      searchText,
      commandBlocks,
      selected: { charIndex: 1 },
      // An empty `left` makes the spread below add no keys, so such a pair goes without the
      // description about automatic height. An empty `right` does not have this effect.
      renderSymbol: () => <DelimiterPairIcon left={left} right={right} />,
      ...(left && { description }),
    }),
  }),
);

interface DelimiterPairIconProps {
  readonly left: string;
  readonly right: string;
}

function DelimiterPairIcon({ left, right }: DelimiterPairIconProps): ReactElement {
  // The sides differ when empty: a missing left sign leaves nothing, a missing right one an empty
  // `no-delimiter` span.
  return (
    <span className="delimiter-pair-icon">
      {left}
      <BigSquare />
      {right || <span className="no-delimiter" />}
    </span>
  );
}
