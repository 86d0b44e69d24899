/*
 * Shows the plot kinds in a grid inside a modal dialog. Selecting an item only moves the mark held
 * in the state; committing one reports it through onSelect, and cancelling calls onClose.
 */
import { Component, type ReactNode } from "react";
import { GroupedItemGrid } from "../../ui/controls/GroupedItemGrid.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { getPlotKinds, PlotKindIcon } from "./plotKinds.tsx";
import type { PlotKind } from "./types.ts";
import "./plotInsertion.css";

interface PlotTypeSelectDialogProps {
  readonly selectedItem: PlotKind | undefined;
  readonly onSelect: (kind: PlotKind) => void;
  readonly onClose: () => void;
}

/**
 * Taken once, outside render: if the component type changed between renders, React would mount the
 * dialog anew and lose its state.
 */
const Modal = modalService.getModalDialog();

/** Lets the user choose what to plot. */
export class PlotTypeSelectDialog extends Component<
  PlotTypeSelectDialogProps,
  { readonly kind: PlotKind }
> {
  /**
   * The prop is read at construction only, so a later change of it doesn't move the mark.
   */
  override state = { kind: this.props.selectedItem ?? "function" };
  private readonly group = { name: "plots", items: getPlotKinds() };

  override render(): ReactNode {
    const { group } = this;
    // Undefined when the kind isn't among those on offer; then no item is marked.
    const selected = group.items.find(({ kind }) => kind === this.state.kind);
    return (
      <Modal show>
        <DialogFrame
          show
          title="Select plot type"
          headerHidden
          size="medium"
          style={{ ...modalService.getCenterStyle(), width: "auto" }}
          backDrop
          showOk={false}
          onCancel={this.props.onClose}
        >
          <GroupedItemGrid
            groups={[group]}
            selected={selected && { group, item: selected }}
            numberOfItemsPerLine={5}
            scrollToSelectedOnOpen
            ariaLabel="Plot types"
            onSelect={({ item }) => this.setState({ kind: item.kind })}
            onCommit={({ item }) => this.props.onSelect(item.kind)}
            renderItem={({ kind, label }) => (
              <div className="plot-kind">
                <PlotKindIcon kind={kind} />
                {label}
              </div>
            )}
          />
        </DialogFrame>
      </Modal>
    );
  }
}
