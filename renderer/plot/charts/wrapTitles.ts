// The engine writes a title or a name in one line, however long it is, and cuts off what has no room.

import { readPlaneValues } from "./chartFigure.ts";
import type { ChartLayout, ChartTrace } from "./types.ts";

interface Title {
  readonly text?: unknown;
  readonly font?: Font;
  readonly automargin?: boolean;
}

interface Font {
  readonly size?: number;
  readonly family?: string;
}

const lineBreak = /<br *\/?>/i;

/** The titles of a picture of this size, in as many lines as they need. */
export function wrapTitles(layout: ChartLayout, width: number, height: number): ChartLayout {
  const { family = "Arial, sans-serif", size = 12 } = (layout.font ?? {}) as Font;
  const wrap = <Owner extends object>(owner: Owner, room: number, ratio: number): Owner => {
    const { font, text, ...title } = ((owner as { title?: Title }).title ?? {}) as Title;
    if (typeof text !== "string") return owner;
    const fontStyle = `${font?.size ?? size * ratio}px ${font?.family ?? family}`;
    return { ...owner, title: { ...title, font, text: wrapText(text, fontStyle, room) } };
  };
  // An axis title stands in the middle of its axis, beside which there are numbers and a legend.
  const axes = Object.entries(layout).flatMap(([name, axis]) => {
    const [, letter] = /^([xy])axis\d*$/.exec(name) ?? [];
    const room = (letter === "x" ? width : height) * 0.75;
    return letter ? [[name, wrap(axis as object, room, 1.2)]] : [];
  });
  const wrapped = wrap(layout, width * 0.95, 1.4);
  return { ...makeRoom(wrapped, size * 1.4), ...Object.fromEntries(axes) };
}

/** Where the names along the bottom don't fit side by side in one line, the engine turns them, and they
 * take half the chart. */
export function wrapNames(
  layout: ChartLayout,
  traces: readonly ChartTrace[],
  width: number,
): ChartLayout {
  const values = new Set(readPlaneValues(traces, "x"));
  const names = [...values].filter((value) => /\p{L}.* ./u.test(`${value}`));
  const room = (width * 0.8) / values.size;
  if (names.length === 0 || room < 50) return layout;
  const axis = (layout.xaxis ?? {}) as { readonly tickfont?: Font };
  const { family = "Arial, sans-serif", size = 12 } = {
    ...(layout.font as Font | undefined),
    ...axis.tickfont,
  };
  const lines = names.map((name) => [name, wrapText(`${name}`, `${size}px ${family}`, room)]);
  return { ...layout, xaxis: { ...axis, labelalias: Object.fromEntries(lines) } };
}

/** The engine's own room for a title of several lines puts the first ones above the edge. */
function makeRoom(layout: ChartLayout, defaultSize: number): ChartLayout {
  const title = (layout.title ?? {}) as Title;
  const lineCount = String(title.text).split(lineBreak).length;
  if (!title.automargin || lineCount === 1) return layout;
  const { t = 0, ...margin } = (layout.margin ?? {}) as { readonly t?: number };
  const size = title.font?.size ?? defaultSize;
  const height = lineCount * 1.3 * size + 16;
  return {
    ...layout,
    // What is measured there is the foot of the first line.
    title: { ...title, automargin: false, y: 1, yanchor: "top", pad: { t: 8 + 0.7 * size } },
    margin: { ...margin, t: Math.max(t, height) },
  };
}

function wrapText(text: string, font: string, room: number): string {
  const context = document.createElement("canvas").getContext("2d");
  if (!context) return text;
  context.font = font;
  const fits = (line: string) => context.measureText(line.replace(/<[^>]*>/g, "")).width <= room;
  return text
    .split(lineBreak)
    .map((line) =>
      // A blank within a tag ends no word.
      line.split(/ (?![^<>]*>)/).reduce((lines, word) => {
        const longer = `${lines} ${word}`;
        return fits(longer.split("<br>").at(-1) ?? "") ? longer : `${lines}<br>${word}`;
      }),
    )
    .join("<br>");
}
