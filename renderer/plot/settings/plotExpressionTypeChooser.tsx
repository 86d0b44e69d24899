/*
 * Supplies the entries of two choosers as plain data: the kinds of expression that can be added,
 * and the tabs of the plot settings.
 */
import type { MenuItem } from "../../ui/menus/MenuList.tsx";
import type { PlotExpressionKind } from "../types.ts";

/**
 * The order here is the order in the menu. These kinds are finer than the types that PlotRow
 * switches on: it has no case for "regular", "inequality" or "xtermy".
 */
const kinds: readonly (readonly [PlotExpressionKind, name: string, example: string])[] = [
  ["regular", "Regular Plot", "(y = 2x)"],
  ["inequality", "Inequality Plot", "(y > 2x)"],
  ["bounded-inequality", "Bounded Region", "(f(x) < y < g(x))"],
  ["xtermy", "X in term of Y", "(x = 2y)"],
  ["parametric", "Parametric", "(sin(t),cos(t))"],
  ["implicit", "Implicit", "(0 = x + cos(2y))"],
  ["point-list", "Points", "(4,5 6,7 )"],
  ["vector", "Vectors", "(1,2) (5,6)"],
  ["vector-field", "Vector Field", "i(x,y), j(x,y)"],
  ["poincare-disc", "Poincaré Disc", "dx/dt=P, dy/dt=Q"],
];

export type PlotSettingsTab = "expression" | "axes" | "x-axis" | "y-axis";

export const plotExpressionTypeChooser = {
  getAddActionItems: (): readonly MenuItem<PlotExpressionKind>[] =>
    kinds.map(([value, name, example]) => ({
      value,
      display: (
        <>
          {name} <span className="plot-kind-example">{example}</span>
        </>
      ),
    })),

  // The satisfies clause rejects a key that is not a PlotSettingsTab and keeps the literal keys,
  // but it does not notice a tab that is absent.
  getTabItems: () =>
    [
      { key: "expression", element: "Expressions" },
      { key: "axes", element: "Axes" },
      { key: "x-axis", element: "X Axis" },
      { key: "y-axis", element: "Y Axis" },
    ] as const satisfies readonly { readonly key: PlotSettingsTab; readonly element: string }[],
};
