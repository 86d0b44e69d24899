/*
 * Shows the controls for an image block and turns each input into a complete new block for
 * onDataChanged. Sizes go through imageSizes, which needs the size on screen and the picture's
 * natural size; the other edits are merged into the current block by change(). The panel stores no
 * values of its own, only whether the accessibility dialog is open, so its fields show what the
 * owner passes back.
 */
import { Component, type ReactNode } from "react";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { NumericInput } from "../../ui/controls/NumericInput.tsx";
import { NumericSlider } from "../../ui/controls/NumericSlider.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { ToggleButtonGroup } from "../../ui/controls/ToggleButtonGroup.tsx";
import { AccessibilityInfoDialog } from "../../ui/dialogs/AccessibilityInfoDialog.tsx";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { ColorSelect } from "../../ui/pickers/ColorSelect.tsx";
import { StrokeThicknessPicker } from "../../ui/pickers/StrokeThicknessPicker.tsx";
import "../elements.ts";
import type { ImageBlock, ImageBorder, ImageSize } from "./imageRecords.ts";
import { imageSizes } from "./imageSizes.ts";
import "./images.css";

interface ImageSettingsPanelProps {
  readonly data: ImageBlock;
  readonly inline: boolean;
  /**
   * Comes from the viewer, which fills in a fallback when the block has no imageSize, so the
   * fields have numbers to show in that case too.
   */
  readonly shownSize: ImageSize;
  /**
   * A function, because the natural size is known only once the picture has loaded; it is read at
   * the moment of the edit.
   */
  readonly getNaturalSize: () => ImageSize;
  readonly editor: MathTypeFuncs;
  readonly onDataChanged: (block: ImageBlock) => void;
  readonly onSwitchInlineContainer: () => void;
}

/**
 * The base for the first border edit. A color or thickness picked before a type is stored with
 * type "none", which draws nothing, and shows once a type is chosen.
 */
const noBorder: ImageBorder = { color: [0, 0, 0], thickness: 1, type: "none" };

/**
 * The const assertion keeps the keys as literals, so that a chosen key fits the border's type
 * field without a cast.
 */
const borderTypes = [
  { key: "none", value: "None" },
  { key: "solid", value: "Solid" },
  { key: "dotted", value: "Dotted" },
  { key: "dashed", value: "Dashed" },
] as const;

const alignments = [
  { key: "left", label: "Align left", element: <Icon name="align-left" /> },
  { key: "center", label: "Align center", element: <Icon name="align-center" /> },
  { key: "right", label: "Align right", element: <Icon name="align-right" /> },
] as const;

/** Size, place and frame of a selected image. */
export class ImageSettingsPanel extends Component<
  ImageSettingsPanelProps,
  { readonly showAccessibility: boolean }
> {
  /**
   * Kept in the panel, so an open dialog goes away when the panel is unmounted.
   */
  override state = { showAccessibility: false };

  /**
   * A shallow merge: a nested record such as border must be passed whole, and a key given as
   * undefined clears that field.
   */
  private change(change: Partial<ImageBlock>): void {
    this.props.onDataChanged({ ...this.props.data, ...change });
  }

  override render(): ReactNode {
    const { data, inline } = this.props;
    return (
      <detail
        className="mt-common-dialog image-settings no-print"
        onMouseDown={(event) => {
          pointerEvents.focusAndCursorSelectAcquired(event);
          // The viewer around the panel closes the settings on any press that reaches it, so a
          // press in here must stop before that.
          event.stopPropagation();
        }}
        onDoubleClick={pointerEvents.onDoubleClickStopPropagation}
      >
        {this.renderSize()}
        {!inline && (
          <div className="image-settings-row">
            <span className="image-settings-label">Align:</span>
            <ToggleButtonGroup
              ariaLabel="Align"
              items={alignments}
              selectedKeys={[data.align ?? "left"]}
              onSelect={({ key: align }) => this.change({ align })}
            />
          </div>
        )}
        {this.renderBorder()}
        <div className="image-settings-row">
          <Button compact onClick={() => this.setState({ showAccessibility: true })}>
            Accessibility
          </Button>
          <Button compact onClick={this.props.onSwitchInlineContainer}>
            {inline ? "To Container" : "To Inline"}
          </Button>
        </div>
        {this.state.showAccessibility && this.renderAccessibility()}
      </detail>
    );
  }

  /**
   * Two number fields and a lock for the proportions. A cleared field or a 0 is dropped and leaves
   * the block as it was. Typing a size doesn't change which side leads: with "height" leading, a
   * new width also sets the height, and "height" stays the option.
   */
  private renderSize(): ReactNode {
    const { data, getNaturalSize, onDataChanged, shownSize } = this.props;
    // Both "width" and "height" count as locked, and so does a block without the option, which is
    // read as "width".
    const isLocked = imageSizes.getOption(data) !== "both";
    // Opening the lock keeps the size on screen. Closing it lets the width lead: a picture of 400
    // by 100 shown at 300 by 300 becomes 300 by 75. A block that was led by its height therefore
    // comes back led by its width.
    const toggleLock = () =>
      onDataChanged(
        imageSizes.fitBlock(data, shownSize, isLocked ? "both" : "width", getNaturalSize()),
      );
    // Shared by both fields, so that width and height have the same limits.
    const input = {
      min: 1,
      max: 10000,
      decimals: 0,
      disableSlider: true,
      reportsTypedAtEnd: true,
      style: { width: 56 },
    };
    return (
      <div className="image-settings-size">
        <div className="image-settings-row">
          <span className="image-settings-label">Width:</span>
          <NumericInput
            {...input}
            ariaLabel="Width"
            value={shownSize.width}
            onValueChanged={(width) =>
              width && onDataChanged(imageSizes.withWidth(data, width, shownSize, getNaturalSize()))
            }
          />
          px
        </div>
        <div className="image-settings-row">
          <span className="image-settings-label">Height:</span>
          <NumericInput
            {...input}
            ariaLabel="Height"
            value={shownSize.height}
            onValueChanged={(height) =>
              height &&
              onDataChanged(imageSizes.withHeight(data, height, shownSize, getNaturalSize()))
            }
          />
          px
        </div>
        <button
          type="button"
          className={isLocked ? "settings__item selected" : "settings__item"}
          aria-pressed={isLocked}
          title="Keep the proportions"
          onClick={toggleLock}
        >
          <Icon name={isLocked ? "lock" : "unlock"} />
        </button>
      </div>
    );
  }

  /**
   * Choosing "None" removes the border record with its color and thickness, so the next border
   * starts from noBorder. The corner radius is a field of the block, not of the border, and works
   * without one.
   */
  private renderBorder(): ReactNode {
    const { data, editor } = this.props;
    const border = data.border ?? noBorder;
    // The current border is spread first, because change() replaces the whole record and would
    // otherwise lose the parts that were not edited.
    const changeBorder = (change: Partial<ImageBorder>) =>
      this.change({ border: { ...border, ...change } });
    return (
      <div className="image-settings-row">
        <span className="image-settings-label">Border:</span>
        <SelectBox
          width={70}
          ariaLabel="Border"
          data={borderTypes}
          value={border.type}
          onChange={(type) =>
            type === "none" ? this.change({ border: undefined }) : changeBorder({ type })
          }
        />
        <ColorSelect
          title="Border color"
          disableNoColor
          value={border.color ?? "#000"}
          requestPickerSettings={editor.requestColorPickerSettings}
          onItemSelect={(color) => color && changeBorder({ color })}
        />
        <StrokeThicknessPicker
          value={border.thickness}
          onItemSelect={(thickness) => changeBorder({ thickness })}
        />
        <NumericSlider
          title="Corner Radius"
          icon={<Icon name="corner-radius" />}
          min={0}
          max={1000}
          step={1}
          decimals={0}
          style={{ width: 40 }}
          value={data.cornerRadius ?? 0}
          onValueChanged={(cornerRadius) => this.change({ cornerRadius })}
        />
      </div>
    );
  }

  /**
   * A block without accessibility info opens the dialog with both fields undefined. OK replaces
   * the whole record, while closing the dialog leaves the block untouched.
   */
  private renderAccessibility(): ReactNode {
    const { title, description } = this.props.data.accessibility ?? {};
    const close = () => this.setState({ showAccessibility: false });
    return (
      <AccessibilityInfoDialog
        info={{ title, description }}
        onOk={(accessibility) => {
          close();
          this.change({ accessibility });
        }}
        onClose={close}
      />
    );
  }
}
