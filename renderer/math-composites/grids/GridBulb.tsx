/*
 * Draws the settings panel of a grid: two inputs for the row and column counts, then whatever the
 * caller passes as children. Counts come down as props and accepted changes go straight back up
 * through the callbacks, so the panel has no confirm step. The one state kept here is the text
 * being typed into an input, which lives until that input loses focus.
 */
import { Component, type KeyboardEvent, type ReactElement, type ReactNode } from "react";
import { SettingsBulb } from "../../editor-view/SettingsBulb.tsx";
import type { DocZoomContainer } from "../../editor-view/types.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import "../elements.ts";
import "./gridSettings.css";

interface GridBulbProps {
  /** Of the block. The panel stays open when the block is drawn anew by another view. */
  readonly id: string;
  readonly zoom: DocZoomContainer;
  readonly row: number;
  readonly column: number;
  readonly onRowChange: (row: number) => void;
  readonly onColumnChange: (column: number) => void;
  /** What this kind of grid has besides. */
  readonly children: ReactNode;
}

/** The settings of a grid: how many rows and columns it has, and what its kind adds. */
export function GridBulb(props: GridBulbProps): ReactElement {
  return (
    <SettingsBulb
      smaller
      closeOnClickOutside
      childHasOnClose
      appliedDzContainer={props.zoom}
      reversedScaleDZOrigin="right bottom"
      keepOpenKey={props.id}
      keepOpenTimeDuration={300}
    >
      <GridPanel {...props} />
    </SettingsBulb>
  );
}

interface GridPanelProps extends GridBulbProps {
  /**
   * Optional because GridBulb itself passes none, so a call must allow for its absence.
   */
  readonly onClose?: (() => void) | undefined;
}

function GridPanel(props: GridPanelProps): ReactElement {
  const { children, column, onClose, onColumnChange, onRowChange, row, zoom } = props;
  const handleKey = (event: KeyboardEvent) => {
    // Key presses in the inputs and in the children bubble up to here. Closing is enough, since a
    // valid count was already reported while it was typed.
    if (event.key === "Enter") onClose?.();
  };
  // The scale undoes the zoom of the document: at a zoomRatio of 2 the panel is drawn at 0.5 and
  // keeps its size on screen.
  return (
    <setting
      className="grid-settings no-print"
      style={{ scale: 1 / zoom.zoomRatio }}
      onMouseDown={pointerEvents.focusAndCursorSelectAcquired}
      onDoubleClick={pointerEvents.onDoubleClickStopPropagation}
      onKeyDown={handleKey}
    >
      <main-setting>
        <CountInput label="Row" value={row} onChange={onRowChange} />
        <CountInput label="Col" value={column} onChange={onColumnChange} />
        {children}
      </main-setting>
    </setting>
  );
}

interface CountInputProps {
  readonly label: string;
  readonly value: number;
  readonly onChange: (value: number) => void;
}

const largestCount = 100;

/** Shows what is being typed, also when that is no number yet. */
class CountInput extends Component<CountInputProps, { readonly draft: string | undefined }> {
  /**
   * While undefined, the input shows the count from the props. An emptied input has the draft "",
   * which the ?? in render keeps, so the old number does not jump back during typing.
   */
  override state = { draft: undefined };

  /**
   * Every draft is shown, but only a whole number from 1 to 100 that differs from the current
   * count is reported. Typing "12" over 3 reports 1 and then 12; "", "0", "101" and "2x" report
   * nothing, and leaving the input brings the current count back.
   */
  private readonly change = (draft: string): void => {
    this.setState({ draft });
    const count = /^\d+$/.test(draft) ? Number(draft) : 0;
    if (count >= 1 && count <= largestCount && count !== this.props.value) {
      this.props.onChange(count);
    }
  };

  override render(): ReactNode {
    const { label, value } = this.props;
    return (
      <label>
        {label}
        <input
          inputMode="numeric"
          autoCorrect="off"
          autoCapitalize="off"
          value={this.state.draft ?? value}
          onChange={(event) => this.change(event.target.value)}
          onFocus={(event) => event.target.select()}
          onBlur={() => this.setState({ draft: undefined })}
        />
      </label>
    );
  }
}
