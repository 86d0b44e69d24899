/*
 * Draws the dialog shared by the settings of anchors and of references to them: the caller's own
 * fields first, then the style, the font and the choice to apply the settings to others. It keeps
 * no state. Each change goes out as a whole new block through `onBlockChange`, and shows once the
 * caller passes that block back in. `withSettings` makes such blocks, here and in the callers.
 */
import type { ReactNode } from "react";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { BlockStyleSettingsBar } from "../../fields/BlockStyleSettingsBar.tsx";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { FormField } from "../../ui/controls/formParts.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import "./anchors.css";
import type { AnchorBlock, AnchorRefSettings } from "../../model/records/anchorRecords.ts";

interface AnchorSettingsFormProps {
  readonly title: string;
  readonly block: AnchorBlock;
  /** The text's font is in use anyway. */
  readonly isTextMode: boolean;
  readonly applyToAllText: string;
  readonly applyToAll: boolean;
  readonly requestPickerSettings: MathTypeFuncs["requestColorPickerSettings"];
  readonly onBlockChange: (block: AnchorBlock) => void;
  /**
   * Reports just the tick. What applying to all means is up to the caller, when it handles `onOk`.
   */
  readonly onApplyToAllChange: (applyToAll: boolean) => void;
  readonly onOk: () => void;
  readonly onClose: () => void;
  readonly children: ReactNode;
}

/**
 * Fetched once for the module, so that every render uses the same component type. React would
 * otherwise discard the open dialog, with the focus in its fields, whenever the type changed.
 */
const DialogLayer = modalService.getModalDialog();

/** What the settings of anchors and of references to them have in common. */
export function AnchorSettingsForm(props: AnchorSettingsFormProps): ReactNode {
  const { block, onBlockChange } = props;
  return (
    <DialogLayer show>
      <DialogFrame
        show
        title={props.title}
        size="medium"
        scroll="body"
        style={{ ...modalService.getCenterStyle(), width: "auto" }}
        okLabel="OK"
        onOk={props.onOk}
        onCancel={props.onClose}
      >
        <div className="anchor-settings">
          {props.children}
          <FormField label="Style" labelWidth={labelWidth}>
            <span>
              <BlockStyleSettingsBar
                blockStyle={block.style}
                isFontNameHidden
                isFontSizeHidden
                fontBaseSize={17}
                requestFontSizeRatio={() => 1}
                showClearButton
                clearButtonText="Reset"
                requestPickerSettings={props.requestPickerSettings}
                onBlockStyleChange={(style) => onBlockChange({ ...block, style })}
                onClear={() => onBlockChange({ ...block, style: undefined })}
              />
            </span>
          </FormField>
          {!props.isTextMode && (
            <CheckBox
              name="Use the font of the text"
              checked={Boolean(block.refSettings?.useTextModeFont)}
              onValueChanged={(useTextModeFont) =>
                onBlockChange(withSettings(block, { useTextModeFont }))
              }
            />
          )}
          <CheckBox
            name={props.applyToAllText}
            checked={props.applyToAll}
            onValueChanged={props.onApplyToAllChange}
          />
        </div>
      </DialogFrame>
    </DialogLayer>
  );
}

/**
 * Exported so that the callers' fields can line up with the style field.
 */
export const labelWidth = 90;

/**
 * Changes the named settings and keeps the others: `{ name: "a", display: "x" }` with the change
 * `{ display: "y" }` becomes `{ name: "a", display: "y" }`. A block without settings gets its
 * first ones. A key that is passed as undefined still overwrites the old value.
 */
export const withSettings = (block: AnchorBlock, change: AnchorRefSettings): AnchorBlock => ({
  ...block,
  refSettings: { ...block.refSettings, ...change },
});
