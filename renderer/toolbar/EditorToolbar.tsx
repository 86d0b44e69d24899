import { Component, type MouseEvent, type ReactNode, type SyntheticEvent } from "react";
import type { ToolbarRenderRequest } from "../editor-view/types.ts";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import { classNames } from "../ui/dom/classNames.ts";
import { Icon } from "../ui/icons/icons.tsx";
import { toolbarTooltips } from "../ui/menus/toolbarTooltips.ts";
import "./EditorToolbar.css";
import "../fields/elements.ts";
import { ToolbarButton } from "../fields/ToolbarButton.tsx";
import { ToolbarRow } from "./ToolbarRow.tsx";
import { ToolbarSlots } from "./toolbarSlots.ts";

export interface EditorToolbarProps {
  /** Of an editor for one formula: no lines to set, and no undo and redo buttons. */
  readonly mathOptionOnly?: boolean | undefined;
  readonly hideUndoRedo?: boolean | undefined;
  readonly selectOnly?: boolean | undefined;
  readonly onUndoRequest: () => void;
  readonly onRedoRequest: () => void;
}

/** The parts that fill the slots have waited for the end of a burst themselves. */
const slotDelay = 10;

/**
 * The frame of an editor's toolbar: slots that other parts of the editor fill by request, and the
 * undo and redo buttons. It draws anew only when a slot or a button changed, never with its host.
 */
export class EditorToolbar extends Component<EditorToolbarProps> {
  private readonly slots = new ToolbarSlots();
  /** The first request of a burst sets the time, and all that came until then show together. */
  private readonly refresh = scheduler.createLaterRunObject("first-request", slotDelay);
  private canUndo = false;
  private canRedo = false;

  override shouldComponentUpdate(next: EditorToolbarProps): boolean {
    return next.selectOnly !== this.props.selectOnly;
  }

  override componentWillUnmount() {
    this.refresh.cancel();
  }

  requestRender(request: ToolbarRenderRequest): void {
    if (this.slots.request(request)) this.refresh.later(() => this.forceUpdate());
  }

  updateUndoRedo(canUndo: boolean, canRedo: boolean): void {
    if (canUndo === this.canUndo && canRedo === this.canRedo) return;
    this.canUndo = canUndo;
    this.canRedo = canRedo;
    this.refresh.later(() => this.forceUpdate());
  }

  override render(): ReactNode {
    const { mathOptionOnly = false, hideUndoRedo, selectOnly } = this.props;
    const hasUndoRedo = !mathOptionOnly && !hideUndoRedo;
    return (
      <tool-bar
        className={classNames(
          appEnvironment.isMobileOrTablet() && "mobile-tablet",
          selectOnly && "select-only",
        )}
        onMouseDown={keepFocus}
        onDoubleClick={stopEvent}
      >
        <ToolbarRow>
          {this.slots.getShown(mathOptionOnly).map(({ key, component }) => (
            <tool-bar-item key={key} data-slot={key}>
              {component}
            </tool-bar-item>
          ))}
        </ToolbarRow>
        {hasUndoRedo && this.renderUndoRedo()}
      </tool-bar>
    );
  }

  private renderUndoRedo(): ReactNode {
    const { onUndoRequest, onRedoRequest } = this.props;
    return (
      <div className="undo-redo" role="group" aria-label="History">
        <HistoryButton name="undo" enabled={this.canUndo} onPress={onUndoRequest} />
        <HistoryButton name="redo" enabled={this.canRedo} onPress={onRedoRequest} />
      </div>
    );
  }
}

interface HistoryButtonProps {
  readonly name: "undo" | "redo";
  readonly enabled: boolean;
  readonly onPress: () => void;
}

function HistoryButton({ name, enabled, onPress }: HistoryButtonProps) {
  const title = name === "undo" ? "Undo" : "Redo";
  return (
    <ToolbarButton
      className="undo-redo-span"
      title={`${title} (${toolbarTooltips.getToolTipByKey(name)})`}
      disabled={!enabled}
      onPress={onPress}
    >
      <Icon name={name} />
    </ToolbarButton>
  );
}

/** A press between the controls, or on one that has no effect here, takes nothing from the editor. */
function keepFocus(event: MouseEvent) {
  const control = (event.target as HTMLElement).closest("input, textarea, [role='combobox']");
  if (!control) event.preventDefault();
}

function stopEvent(event: SyntheticEvent) {
  event.stopPropagation();
}
