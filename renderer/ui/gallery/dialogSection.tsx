/*
 * Shows five dialogs from a row of buttons, with one component's state deciding which of them are
 * drawn. A button adds its dialog's name to `shown`, render draws a dialog for each name found
 * there, and the dialog's own callbacks take the name out again. Several dialogs can be open
 * together: OK in the page settings adds the confirmation and leaves the settings beneath it. The
 * floating dialog also reports its position and size, which are stored here and passed back to it.
 */
import { Component, type ReactNode } from "react";
import { Button } from "../controls/Button.tsx";
import { FormField, FormLayout, TextInput } from "../controls/formParts.tsx";
import { InfoIconTooltip } from "../controls/InfoIconTooltip.tsx";
import { SelectBox } from "../controls/SelectBox.tsx";
import { AccessibilityInfoDialog } from "../dialogs/AccessibilityInfoDialog.tsx";
import { ConfirmDialog } from "../dialogs/ConfirmDialog.tsx";
import { DialogFrame } from "../dialogs/DialogFrame.tsx";
import { modalService } from "../dialogs/modalService.tsx";
import { ProcessingDialog } from "../dialogs/ProcessingDialog.tsx";
import type { ScreenPoint } from "../dom/ElementMovingHandler.ts";
import type { GallerySection } from "./Try.tsx";

/**
 * These names also give the button labels: "settings" becomes "Settings". A new one needs an entry
 * in the `names` array of render and a branch that draws it; the compiler reports neither
 * omission.
 */
type Shown = "settings" | "confirm" | "processing" | "accessibility" | "floating";

interface DialogsState {
  shown: readonly Shown[];
  /**
   * Left and top of the floating dialog, in pixels from the viewport's corner, as its style is
   * `position: fixed`.
   */
  position: ScreenPoint;
  /**
   * `x` is the width and `y` the height.
   */
  size: ScreenPoint;
}

const paperSizes = ["A4", "A5", "Letter", "Legal"].map((name) => ({ key: name, value: name }));

class Dialogs extends Component<object, DialogsState> {
  override state: DialogsState = {
    shown: [],
    position: { x: 80, y: 90 },
    size: { x: 320, y: 220 },
  };
  /**
   * Both modal components are obtained once per instance. React remounts a subtree when its
   * component type changes, so a type that differed from render to render would lose what was
   * entered in the dialog.
   */
  private readonly SettingsModal = modalService.getModalDialog();
  private readonly ConfirmModal = modalService.getModalDialog();

  /**
   * The updater form builds on the latest state even when several calls are batched. A name may be
   * added twice: render only asks whether it is included, and `close` filters out every copy. For
   * example, ["settings"] becomes ["settings", "confirm"], and closing the confirmation gives
   * ["settings"] again.
   */
  private open = (name: Shown) => this.setState(({ shown }) => ({ shown: [...shown, name] }));
  private close = (name: Shown) =>
    this.setState(({ shown }) => ({ shown: shown.filter((other) => other !== name) }));

  override render() {
    const { shown } = this.state;
    const names: Shown[] = ["settings", "confirm", "processing", "accessibility", "floating"];
    return (
      <div className="gallery-row">
        {names.map((name) => (
          <Button key={name} onClick={() => this.open(name)}>
            {name[0]?.toUpperCase() + name.slice(1)}
          </Button>
        ))}
        {shown.includes("settings") && this.renderSettings()}
        {shown.includes("confirm") && this.renderConfirm()}
        {shown.includes("processing") && (
          <ProcessingDialog
            title="Export"
            processingMessage="Writing 12 pages"
            onClose={() => this.close("processing")}
          />
        )}
        {shown.includes("accessibility") && (
          <AccessibilityInfoDialog
            onOk={() => this.close("accessibility")}
            onClose={() => this.close("accessibility")}
          />
        )}
        {shown.includes("floating") && this.renderFloating()}
      </div>
    );
  }

  private renderSettings(): ReactNode {
    return (
      <this.SettingsModal show>
        <DialogFrame
          show
          title="Page settings"
          size="medium"
          style={modalService.getCenterStyle()}
          message="The margins leave no room for text."
          onOk={() => this.open("confirm")}
          onClose={() => this.close("settings")}
        >
          <FormLayout>
            <FormField label="Paper">
              <SelectBox ariaLabel="Paper" data={paperSizes} />
            </FormField>
            <FormField
              label="Margin"
              action={<InfoIconTooltip msg="From the paper's edge to the text." />}
            >
              <TextInput defaultValue="20 mm" />
            </FormField>
          </FormLayout>
        </DialogFrame>
      </this.SettingsModal>
    );
  }

  /**
   * OK never succeeds here: after 900 ms it calls `fail` with a message, to show the waiting and
   * the error state. The dialog leaves the page only when `onClose` takes "confirm" out of
   * `shown`.
   */
  private renderConfirm(): ReactNode {
    return (
      <this.ConfirmModal show>
        <ConfirmDialog
          show
          title="Delete images"
          label="Delete the 3 selected images? Documents that use them show an empty frame."
          okLabel="Delete"
          okVariant="danger"
          onOk={(_succeed, fail) => setTimeout(() => fail("Error on save, please try again"), 900)}
          onClose={() => this.close("confirm")}
        />
      </this.ConfirmModal>
    );
  }

  /**
   * Position and size go to the dialog twice, as the values for dragging and as its CSS, so both
   * must come from the same state. Setting them merges into the state and leaves `shown` alone.
   * Since they live outside the dialog, it reopens where it was closed. The minimums act in CSS
   * only: a stored width of 200 would still be drawn 240 wide.
   */
  private renderFloating(): ReactNode {
    const { position, size } = this.state;
    return (
      <DialogFrame
        show
        title="Calculator"
        noOverlay
        showOk={false}
        cancelLabel="Close"
        resizeAndMoveable={{ pos: position, size }}
        onPosSizeChange={(newPosition, newSize) =>
          this.setState({ position: newPosition, size: newSize })
        }
        style={{
          position: "fixed",
          left: position.x,
          top: position.y,
          width: size.x,
          height: size.y,
          minWidth: 240,
          minHeight: 140,
        }}
        onClose={() => this.close("floating")}
      >
        Drag the header or an edge.
      </DialogFrame>
    );
  }
}

export const dialogSection: GallerySection = { title: "Dialogs", content: <Dialogs /> };
