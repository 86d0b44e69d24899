/*
 * Shows the possible targets of a reference in a list with one item per row and reports the id of
 * the one the user commits. Clicking or typing only moves the selection held in state; onSelect is
 * called when the grid commits an item. Typed keys are matched against the rows by TypedRow, which
 * is kept for the life of the dialog.
 */
import { Component, type KeyboardEvent, type ReactNode } from "react";
import { type GroupedItem, GroupedItemGrid } from "../../ui/controls/GroupedItemGrid.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import "./references.css";
import { TypedRow } from "./TypedRow.ts";

export interface ReferenceItem {
  readonly id: string;
  /** Its name and number. */
  readonly prefix: string;
  readonly text: string;
}

interface ReferenceSelectDialogProps {
  readonly title: string;
  readonly emptyMessage: string;
  readonly items: readonly ReferenceItem[];
  readonly onSelect: (id: string) => void;
  readonly onClose: () => void;
}

/**
 * Fetched once for the module, so each render uses the same component type and React keeps what is
 * mounted below it.
 */
const DialogLayer = modalService.getModalDialog();

/** Lets the user choose what a new reference is to. The last part of the document is proposed. */
export class ReferenceSelectDialog extends Component<
  ReferenceSelectDialogProps,
  { readonly selected: GroupedItem<ReferenceItem> | undefined }
> {
  /**
   * Must stand above state, whose initial value reads it through getLast. The grid and the
   * selection share this one object, and items that change in the props later are not taken up.
   */
  private readonly group = { name: "root", items: this.props.items };
  override state = { selected: this.getLast() };

  private readonly typedRow = new TypedRow();

  /**
   * Attached to the capture phase, so it sees a key before the elements inside the list do.
   */
  private readonly onKeyDown = (event: KeyboardEvent): void => {
    const { items } = this.group;
    // The rows keep the order of the items, so the index that comes back fits both arrays.
    const rows = items.map(({ prefix, text }) => ({ name: prefix, text }));
    // No match becomes index -1, which gives undefined for an array, and the selection stays as it
    // is. Index 0 is a real match, hence "??" and not "||".
    const item = items[this.typedRow.find(event, rows) ?? -1];
    if (item) this.setState({ selected: { group: this.group, item } });
  };

  /**
   * Undefined for an empty list, where the message is shown instead of the grid.
   */
  private getLast(): GroupedItem<ReferenceItem> | undefined {
    const item = this.group.items.at(-1);
    return item && { group: this.group, item };
  }

  override render(): ReactNode {
    const { emptyMessage, onClose, onSelect, title } = this.props;
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title={title}
          size="medium"
          scroll="body"
          headerHidden
          backDrop
          showOk={false}
          style={{
            ...modalService.getCenterStyle(),
            width: "min(100vw - 100px, 400px)",
            height: "min(100vh - 100px, 250px)",
          }}
          onCancel={onClose}
        >
          <div className="reference-select" onKeyDownCapture={this.onKeyDown}>
            {this.group.items.length === 0 ? (
              <div className="no-items">{emptyMessage}</div>
            ) : (
              <GroupedItemGrid
                groups={[this.group]}
                numberOfItemsPerLine={1}
                ariaLabel={title}
                scrollToSelectedOnOpen
                selected={this.state.selected}
                itemContainerStyle={{ padding: "3px 6px" }}
                renderItem={({ prefix, text }) => (
                  <>
                    <b style={{ marginRight: "0.3em" }}>{prefix}</b>
                    {text}
                  </>
                )}
                onSelect={(selected) => this.setState({ selected })}
                onCommit={({ item }) => onSelect(item.id)}
              />
            )}
          </div>
        </DialogFrame>
      </DialogLayer>
    );
  }
}
