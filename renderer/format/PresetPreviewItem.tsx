import type { CSSProperties, ReactNode } from "react";
import { Button } from "../ui/controls/Button.tsx";
import { pressOrKey } from "../ui/controls/pressOrKey.ts";
import { classNames } from "../ui/dom/classNames.ts";
import "./presets.css";

interface PresetOptionProps {
  readonly ariaLabel: string;
  readonly selected?: boolean;
  readonly onSelect: () => void;
  readonly children: ReactNode;
}

function PresetOption({ ariaLabel, selected, onSelect, children }: PresetOptionProps) {
  return (
    <Button
      className={classNames("ui-preset-option", selected && "selected")}
      aria-label={ariaLabel}
      aria-pressed={selected}
      title={ariaLabel}
      {...pressOrKey(false, onSelect)}
    >
      {children}
    </Button>
  );
}

/** The places of the five lines that a preview shows: level, and the counters down to it. */
const places: readonly (readonly number[])[] = [[0], [0, 0], [0, 1], [0, 1, 0], [1]];

interface PresetPreviewItemProps extends Omit<PresetOptionProps, "children"> {
  readonly fontFamily: string;
  /** What stands before a line, as the document will number it. */
  readonly getPrefix: (level: number, counters: readonly number[]) => string;
  /** The indentation comes from the prefixes themselves. */
  readonly noMarginOnLevels?: boolean;
}

/** A template of a list or of sections as a small picture of what it makes of five lines. */
export function PresetPreviewItem(props: PresetPreviewItemProps) {
  const { fontFamily, getPrefix, noMarginOnLevels, ...option } = props;
  return (
    <PresetOption {...option}>
      {places.map((counters) => {
        const level = counters.length - 1;
        const style: CSSProperties = { marginLeft: noMarginOnLevels ? 0 : level * 12, fontFamily };
        return (
          <span key={counters.join()} className="preset-line" style={style}>
            <span>{getPrefix(level, counters)}</span>
            <span className="preset-bar" />
          </span>
        );
      })}
    </PresetOption>
  );
}

interface MarkerCellProps {
  readonly text: string;
  readonly title?: string;
  readonly className?: string;
  readonly style?: CSSProperties;
  readonly onSelect: () => void;
}

/** One choice of a popup as a line of text. */
export function MarkerCell({ text, title, className, style, onSelect }: MarkerCellProps) {
  return (
    <Button
      variant="toolbar"
      className={classNames("marker-cell", className)}
      title={title}
      style={style}
      {...pressOrKey(false, onSelect)}
    >
      {text}
    </Button>
  );
}
