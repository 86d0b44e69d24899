// The parts of the settings panel of matrices and their kin.
import type { ReactElement } from "react";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { ToggleButtonGroup } from "../../ui/controls/ToggleButtonGroup.tsx";
import { type BorderSeparation, type Separation, separations } from "./borderSeparation.ts";
import type { ColumnAlign, TagDirection } from "./gridBlocks.ts";
import { bracketPairs, findBracketPair } from "./matrixBrackets.ts";

/**
 * The keys are written to the text of the block by onLayoutChange in MatrixView, so they have to
 * be full commands with the backslash. The view also takes the class name of the matrix element
 * from that text.
 */
const layouts = [
  { key: "\\matrix", value: "Matrix" },
  { key: "\\array", value: "Array" },
  { key: "\\cases", value: "Cases" },
  { key: "\\drcases", value: "Cases, right" },
  { key: "\\sqcases", value: "Square cases" },
  { key: "\\aligned", value: "Aligned" },
  { key: "\\gathered", value: "Gathered" },
];

/**
 * The choices hold no state: the caller passes the current value and has to store what onChange
 * reports, or the control keeps showing the old one.
 */
interface ChoiceProps<T> {
  readonly value: T;
  readonly onChange: (value: T) => void;
}

/** The command that draws the grid. */
export function LayoutSelect({ onChange, value }: ChoiceProps<string>): ReactElement {
  return <SelectBox data={layouts} value={value} width={110} title="Layout" onChange={onChange} />;
}

/**
 * The empty key stands for no brackets and has to match the fallback in BracketChoice, or no
 * button would be marked for a grid without them.
 */
const brackets = [
  { key: "", element: <span title="No brackets">∅</span>, label: "No brackets" },
  ...bracketPairs.map(({ pair }) => ({ key: pair, element: pair })),
];

export function BracketChoice({ onChange, value }: ChoiceProps<string | undefined>): ReactElement {
  // The value is looked up first because a block may hold just the opening character, as MatrixSc
  // stores it, while the buttons are keyed by the whole pair.
  return (
    <ToggleButtonGroup
      ariaLabel="Brackets"
      variant="segmented"
      items={brackets}
      selectedKeys={[findBracketPair(value)?.pair ?? ""]}
      onSelect={({ key }) => onChange(key)}
    />
  );
}

/** Titles and the lines in a square of 14. */
const separationPictures: Readonly<Record<Separation, readonly [title: string, path: string]>> = {
  "second-right": ["Last column apart", "M10 1v12"],
  ladder: ["Staircase", "M1 1h4v4h4v4h4v4"],
  "second-left": ["First column apart", "M4 1v12"],
  "vertical-middle": ["Left and right half", "M7 1v12"],
  "horizontal-middle": ["Upper and lower half", "M1 7h12"],
};

/**
 * The buttons follow the order of separations, not that of the pictures. The Record type makes the
 * compiler ask for a picture when a separation is added.
 */
const separationItems = separations.map((key) => {
  const [title, path] = separationPictures[key];
  return {
    key,
    label: title,
    element: (
      <svg width="14" height="14" viewBox="0 0 14 14" fill="none" stroke="currentColor">
        <title>{title}</title>
        <path d="M1 1h12v12H1z" opacity="0.35" />
        <path d={path} strokeWidth="1.6" />
      </svg>
    ),
  };
});

export function SeparationChoice({
  onChange,
  value,
}: ChoiceProps<BorderSeparation | undefined>): ReactElement {
  // The separations are independent flags, so several can be on at once. A click flips one and
  // copies the rest: with { ladder: true }, choosing "second-left" gives both, and choosing
  // "ladder" gives { ladder: false }. An undefined value counts as all off.
  return (
    <ToggleButtonGroup<Separation>
      ariaLabel="Separation lines"
      variant="segmented"
      items={separationItems}
      selectedKeys={separations.filter((name) => value?.[name])}
      onSelect={({ key }) => onChange({ ...value, [key]: !value?.[key] })}
    />
  );
}

/**
 * In each picture the middle line is 6 wide and only its start moves: 2 for left, 4 for center, 6
 * for right.
 */
const alignItems = (
  [
    ["left", "M2 3h10M2 7h6M2 11h8"],
    ["center", "M2 3h10M4 7h6M3 11h8"],
    ["right", "M2 3h10M6 7h6M4 11h8"],
  ] as const
).map(([key, path]) => ({
  key: key as ColumnAlign,
  label: `Align column ${key}`,
  element: (
    <svg width="14" height="14" viewBox="0 0 14 14" fill="none" stroke="currentColor">
      <title>{`Align column ${key}`}</title>
      <path d={path} />
    </svg>
  ),
}));

export function AlignChoice({ onChange, value }: ChoiceProps<ColumnAlign>): ReactElement {
  // One button is marked at a time, so the caller has to supply a default. MatrixArray passes
  // "center" for a column without an alignment.
  return (
    <ToggleButtonGroup<ColumnAlign>
      ariaLabel="Alignment of the column"
      variant="segmented"
      items={alignItems}
      selectedKeys={[value]}
      onSelect={({ key }) => onChange(key)}
    />
  );
}

/**
 * The const assertions keep the keys as literal types; as plain strings they would not fit a
 * SelectBox of TagDirection.
 */
const tagDirections = [
  { key: "vertical" as const, value: "Vertically" },
  { key: "horizontal" as const, value: "Horizontally" },
];

export function TagDirectionSelect({ onChange, value }: ChoiceProps<TagDirection>): ReactElement {
  // The text is part of the markup here because the title given to the select box is a separate
  // prop.
  return (
    <span className="labelled">
      Tag Numbering
      <SelectBox<TagDirection>
        data={tagDirections}
        value={value}
        width={115}
        title="Tag Numbering"
        onChange={onChange}
      />
    </span>
  );
}
