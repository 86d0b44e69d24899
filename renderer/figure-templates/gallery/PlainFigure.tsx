/*
 * Draws a figure straight from the interpreter's result as SVG, without the editor. Paths and
 * labels stay in the template's own units, and the SVG's size against its view box does the
 * scaling.
 */
import type { ReactNode } from "react";
import { interpretTemplate } from "../../figures/interpretTemplate.ts";
import type { FigureSegment } from "../../figures/types.ts";
import type { WantedFigure } from "./wantedFigures.ts";

/** The lines and texts of a figure as its template places them, without any layout of labels. */
export function PlainFigure({ parameters, scale, template }: WantedFigure): ReactNode {
  const { height, width } = template.viewport;
  // The wanted parameters may be empty or name just a few, so the defaults fill in the rest.
  const defaults = Object.fromEntries(template.parameters.map(({ key, value }) => [key, value]));
  const { labels, paths } = interpretTemplate(template, {
    parameters: { ...defaults, ...parameters },
    scale,
    fontSize: 17,
    textFontSize: 15,
    showLabels: true,
    label: (key) => template.labels.find((label) => label.key === key)?.value ?? "",
  });
  // Stroke widths, font sizes and label offsets are divided by the scale to undo the shrinking by
  // the view box. At scale 0.5 a stroke is 3 units wide and shows as 1.5 pixels; an offset of 4 at
  // font size 13 becomes 8 units, again 4 pixels.
  return (
    <svg
      width={width * scale}
      height={height * scale}
      viewBox={`0 0 ${width} ${height}`}
      overflow="visible"
      fill="none"
      stroke="currentColor"
    >
      <title>{template.name}</title>
      <rect width={width} height={height} strokeWidth={0.2} />
      {paths.map(({ auxiliary, lines, style }, index) => (
        <path
          // biome-ignore lint/suspicious/noArrayIndexKey: They never change.
          key={index}
          d={lines.map(getPathData).join("")}
          strokeWidth={1.5 / scale}
          strokeDasharray={auxiliary || style?.dashed ? "4 3" : undefined}
          stroke={style?.stroke === false ? "none" : undefined}
          fill={style?.fill ? "currentColor" : undefined}
          fillOpacity={style?.fillOpacity}
        />
      ))}
      {labels.map(({ anchor, fontSize, offset, p, prefix = "", suffix = "", text }, index) => (
        <text
          // biome-ignore lint/suspicious/noArrayIndexKey: They never change.
          key={index}
          x={p.x + (offset.x * fontSize) / 13 / scale}
          y={p.y + (offset.y * fontSize) / 13 / scale}
          textAnchor={anchor}
          fontSize={fontSize / scale}
          fill="currentColor"
          stroke="none"
        >
          {`${prefix}${text}${suffix}`}
        </text>
      ))}
    </svg>
  );
}

/** Connected segments stay one subpath, so that a fill finds its region. */
function getPathData(line: FigureSegment, index: number, lines: readonly FigureSegment[]): string {
  const { p1, p2 } = line;
  const before = lines[index - 1]?.p2;
  // The first segment has none before it and so begins with a move. Later ones move only if their
  // start differs from the previous end: (0,0) to (10,0) to (10,5) gives "M0 0L10 0L10 5". The
  // comparison is exact, so even a tiny gap opens a new subpath.
  const start = before?.x === p1.x && before.y === p1.y ? "" : `M${p1.x} ${p1.y}`;
  // A curve needs both handles; with one or none the segment is a straight line.
  if (!line.cp || !line.cp2) return `${start}L${p2.x} ${p2.y}`;
  return `${start}C${line.cp.x} ${line.cp.y} ${line.cp2.x} ${line.cp2.y} ${p2.x} ${p2.y}`;
}
