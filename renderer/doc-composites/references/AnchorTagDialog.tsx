/*
 * Lets the user edit an anchor's counter name and text in a draft kept in the state. Nothing
 * reaches the document before OK, which hands over the draft together with the choice to apply it
 * to the anchors of the same name. Closing the dialog drops both. The other anchors serve for
 * suggesting names and for taking over their text.
 */
import { Component, type ReactNode } from "react";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { countTemplate } from "../../model/numbering/countTemplate.ts";
import type { AnchorBlock } from "../../model/records/anchorRecords.ts";
import { FormField, TextInput } from "../../ui/controls/formParts.tsx";
import { AnchorSettingsForm, labelWidth, withSettings } from "./AnchorSettingsForm.tsx";

interface AnchorTagDialogProps {
  readonly block: AnchorBlock;
  readonly isTextMode: boolean;
  readonly anchors: readonly AnchorBlock[];
  readonly requestPickerSettings: MathTypeFuncs["requestColorPickerSettings"];
  readonly onOk: (block: AnchorBlock, forAllOfName: boolean) => void;
  readonly onClose: () => void;
}

interface AnchorTagDialogState {
  readonly block: AnchorBlock;
  readonly applyToAll: boolean;
}

/** The counter of an anchor, and the text around its number. */
export class AnchorTagDialog extends Component<AnchorTagDialogProps, AnchorTagDialogState> {
  /**
   * The block is copied from the props once, when the dialog is mounted. A later change of the
   * prop doesn't reach the draft.
   */
  override state: AnchorTagDialogState = { block: this.props.block, applyToAll: false };

  private readonly setBlock = (block: AnchorBlock): void => this.setState({ block });

  /** An anchor of a known name begins with the text of the others. */
  private setName(name: string): void {
    const { anchors, block: original } = this.props;
    const { block } = this.state;
    // The anchor itself is left out by its id, as it may be in the list under its old name. Of
    // several others with the name, the first one counts.
    const other = anchors.find(
      ({ id, refSettings }) => id !== block.id && refSettings?.name === name,
    );
    // Text that differs from the original is kept. If the original is "A" and the typed name
    // belongs to an anchor with "B", the draft becomes "B". It then counts as touched, so going on
    // to another known name leaves "B" in place.
    const isUntouched = block.refSettings?.display === original.refSettings?.display;
    const display = name && isUntouched ? other?.refSettings?.display : undefined;
    // `display` is passed only when there is one to take over. An undefined value would erase the
    // present text in `withSettings`.
    this.setBlock(withSettings(block, display ? { name, display } : { name }));
  }

  override render(): ReactNode {
    const { anchors, isTextMode, onClose, onOk, requestPickerSettings } = this.props;
    const { applyToAll, block } = this.state;
    const { display = "", name = "" } = block.refSettings ?? {};
    // Each name is suggested once, and anchors without a name or with an empty one add nothing.
    // The options below use the names as keys, so they have to be unique.
    const names = new Set(anchors.map(({ refSettings }) => refSettings?.name).filter(Boolean));
    return (
      <AnchorSettingsForm
        title="Anchor"
        block={block}
        isTextMode={isTextMode}
        applyToAllText={
          name ? `Apply to all anchors named "${name}"` : "Apply to all anchors without a name"
        }
        applyToAll={applyToAll}
        requestPickerSettings={requestPickerSettings}
        onBlockChange={this.setBlock}
        onApplyToAllChange={(all) => this.setState({ applyToAll: all })}
        onOk={() => onOk(block, applyToAll)}
        onClose={onClose}
      >
        <FormField
          label="Counter"
          labelWidth={labelWidth}
          description="Anchors of the same name are numbered together."
        >
          <TextInput
            autoFocus
            style={{ width: 300 }}
            list="anchor-names"
            value={name}
            onChange={(event) => this.setName(event.target.value)}
          />
        </FormField>
        <datalist id="anchor-names">
          {[...names].map((known) => (
            <option key={known} value={known} />
          ))}
        </datalist>
        <FormField
          label="Text"
          labelWidth={labelWidth}
          description={`${countTemplate.placeholder} stands for the number.`}
        >
          <TextInput
            style={{ width: 300 }}
            value={display}
            onChange={(event) =>
              this.setBlock(withSettings(block, { display: event.target.value }))
            }
          />
        </FormField>
      </AnchorSettingsForm>
    );
  }
}
