/*
 * Renders the controls that decide how a diagram is written as TikZ, without keeping the chosen
 * values itself. They come in through props, and a change leaves through onChange or
 * onFileFormatChange, so the parent has to store it and pass it down again. In editable mode a
 * note describes the summary and can open the form for node names, whose result takes the same way
 * out through onChange.
 */
import { type ReactNode, useState } from "react";
import { tikzExportSummary } from "../tikz/tikzExportSummary.ts";
import type { TikzExportSummary, TikzNodeSettings } from "../tikz/types.ts";
import { Button } from "../ui/controls/Button.tsx";
import { NumericInput } from "../ui/controls/NumericInput.tsx";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { UiNote } from "../ui/controls/UiNote.tsx";
import { TikzNodeNamesForm } from "./TikzNodeNamesForm.tsx";

export type TikzFileFormat = "snippet" | "document";

interface TikzExportSettingsProps {
  readonly settings: TikzNodeSettings;
  /**
   * While this is undefined, editable mode still shows its note, but neither the button nor the
   * names form.
   */
  readonly summary: TikzExportSummary | undefined;
  readonly fileFormat: TikzFileFormat;
  readonly onFileFormatChange: (format: TikzFileFormat) => void;
  /**
   * Takes the complete settings, not a patch: callers spread the current ones first, or the fields
   * they don't edit would be lost.
   */
  readonly onChange: (settings: TikzNodeSettings) => void;
}

/** How a diagram is written as TikZ. */
export function TikzExportSettings(props: TikzExportSettingsProps): ReactNode {
  const { fileFormat, onChange, onFileFormatChange, settings, summary } = props;
  // Defaults fill in undefined fields for display and reach the parent only as part of an edit.
  const { nodeDelta = { x: 0, y: 0 }, nodeScale = 1, outputMode = "canvas" } = settings;
  // Survives a switch to canvas output, so the form comes back with editable mode, though
  // unmounting has dropped names that weren't applied.
  const [hasNames, setNamesShown] = useState(false);
  // Called as a function, since a component defined here would be a new type on each render and
  // its input would remount. An undefined value counts as 0, and the other axis is kept: with no
  // nodeDelta, entering 5 for X sends { x: 5, y: 0 }.
  const shift = (axis: "x" | "y") => (
    <NumericInput
      ariaLabel={`Text Node ${axis.toUpperCase()}`}
      disableSlider
      min={-10000}
      max={10000}
      step={1}
      style={{ width: 50 }}
      value={nodeDelta[axis]}
      onValueChanged={(value = 0) =>
        onChange({ ...settings, nodeDelta: { ...nodeDelta, [axis]: value } })
      }
    />
  );
  return (
    <div className="tikz-settings">
      <div>
        <span>TikZ output</span>
        <SelectBox<"canvas" | "editable">
          width={175}
          ariaLabel="TikZ output"
          data={[
            { key: "canvas", value: "Match canvas" },
            { key: "editable", value: "Editable TikZ" },
          ]}
          value={outputMode}
          onChange={(mode) => onChange({ ...settings, outputMode: mode })}
        />
        <SelectBox<TikzFileFormat>
          width={175}
          ariaLabel="File format"
          data={[
            { key: "snippet", value: "TikZ picture" },
            { key: "document", value: "Complete document" },
          ]}
          value={fileFormat}
          onChange={onFileFormatChange}
        />
      </div>
      <div>
        <span>Text Node Transform:</span>X {shift("x")} Y {shift("y")} Scale{" "}
        <NumericInput
          ariaLabel="Text Node Scale"
          disableSlider
          min={0}
          max={10000}
          step={0.1}
          decimals={2}
          style={{ width: 50 }}
          value={nodeScale}
          onValueChanged={(value = 1) => onChange({ ...settings, nodeScale: value })}
        />
      </div>
      {outputMode === "editable" && (
        <UiNote
          tone="info"
          action={
            summary && summary.nodes.length > 0 ? (
              <Button variant="toolbar" compact onClick={() => setNamesShown(!hasNames)}>
                Node names
              </Button>
            ) : undefined
          }
        >
          {tikzExportSummary.describeEditableOutput(summary)}
        </UiNote>
      )}
      {outputMode === "editable" && hasNames && summary && (
        <TikzNodeNamesForm
          nodes={summary.nodes}
          names={settings.nodeNames}
          onApply={(nodeNames) => onChange({ ...settings, nodeNames })}
        />
      )}
    </div>
  );
}
