/*
 * Shows a modal list of the captions of one kind in the root editor and tells its owner which one
 * was picked. The list is read once, while the dialog is constructed, and the last caption starts
 * out selected. Moving the selection changes local state alone. A commit passes the caption's id
 * together with the requested kind to onSelect, and cancelling calls onClose; closing after a
 * commit is left to the owner.
 */
import { Component, type ReactNode } from "react";
import type { CaptionKind } from "../editor-view/types.ts";
import { DialogFrame } from "../ui/DialogFrame.tsx";
import { type GroupedItem, GroupedItemGrid } from "../ui/GroupedItemGrid.tsx";
import { modalService } from "../ui/modalService.tsx";
import { type CaptionRefItem, captionRefListBuilder } from "./captionRefListBuilder.ts";
import "./captions.css";

interface CaptionRefSelectDialogProps {
  readonly refType: CaptionKind;
  readonly requestRootEditor: () => HTMLElement | null;
  readonly onSelect: (blockId: string, kind: CaptionKind) => void;
  readonly onClose: () => void;
}

/**
 * Fetched once for the module, so React meets the same component type at each render and keeps
 * what is mounted inside it.
 */
const DialogLayer = modalService.getModalDialog();

/** Lets the user choose the caption that a new reference is to. The newest one is proposed. */
export class CaptionRefSelectDialog extends Component<
  CaptionRefSelectDialogProps,
  { readonly selected: GroupedItem<CaptionRefItem> | undefined }
> {
  /**
   * Must stay above the state field: fields are set in order, and getLast reads this group.
   * Captions added while the dialog is open don't appear.
   */
  private readonly group = { name: "captions", items: this.findItems() };
  override state = { selected: this.getLast() };

  private findItems(): readonly CaptionRefItem[] {
    // Without a root editor the list is empty, and the dialog shows its message in place of the
    // grid.
    const root = this.props.requestRootEditor();
    return root ? captionRefListBuilder.select(root, this.props.refType) : [];
  }

  private getLast(): GroupedItem<CaptionRefItem> | undefined {
    // For an empty list this is undefined and nothing is selected; with three captions it is the
    // one at index 2.
    const item = this.group.items.at(-1);
    return item && { group: this.group, item };
  }

  override render(): ReactNode {
    const { onClose, onSelect, refType } = this.props;
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title="Select caption"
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
          <div className="caption-ref-select">
            {this.group.items.length === 0 ? (
              <div className="no-items">There is no caption to select</div>
            ) : (
              <GroupedItemGrid
                groups={[this.group]}
                numberOfItemsPerLine={1}
                ariaLabel="Captions"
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
                onCommit={({ item }) => onSelect(item.id, refType)}
              />
            )}
          </div>
        </DialogFrame>
      </DialogLayer>
    );
  }
}
