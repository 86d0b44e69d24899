/*
 * Edits a draft of one reference to an anchor: which anchor it is to, and whether it shows that
 * anchor's text or a text of its own. Each control builds a new block from the one last rendered
 * with withSettings and stores it through setBlock, so the form always draws from state. Nothing
 * leaves the dialog before OK, which hands the draft to onOk together with a name if the change is
 * for more than this reference. Closing drops the draft.
 */
import { Component, type ReactNode } from "react";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { countTemplate } from "../../model/numbering/countTemplate.ts";
import type { AnchorBlock, ResolvedAnchor } from "../../model/records/anchorRecords.ts";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { FormField, TextInput } from "../../ui/controls/formParts.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { AnchorSettingsForm, labelWidth, withSettings } from "./AnchorSettingsForm.tsx";

interface AnchorTagRefDialogProps {
  readonly block: AnchorBlock;
  readonly isTextMode: boolean;
  readonly anchors: readonly ResolvedAnchor[];
  readonly requestPickerSettings: MathTypeFuncs["requestColorPickerSettings"];
  /** With a name, the change is for all references to anchors of that name. */
  readonly onOk: (block: AnchorBlock, forAllToName: string | undefined) => void;
  readonly onClose: () => void;
}

interface AnchorTagRefDialogState {
  readonly block: AnchorBlock;
  readonly applyToAll: boolean;
}

/** The anchor that a reference is to, and what it shows of it. */
export class AnchorTagRefDialog extends Component<
  AnchorTagRefDialogProps,
  AnchorTagRefDialogState
> {
  /**
   * The draft is taken from the props once. A block that changes in the props while the dialog is
   * open doesn't reach it.
   */
  override state: AnchorTagRefDialogState = { block: this.props.block, applyToAll: false };

  private readonly setBlock = (block: AnchorBlock): void => this.setState({ block });

  override render(): ReactNode {
    const { anchors, isTextMode, onClose, onOk, requestPickerSettings } = this.props;
    const { applyToAll, block } = this.state;
    // A block without refSettings gets these defaults. An empty display is replaced by the
    // placeholder as soon as the check box is switched, so the text field doesn't come back empty
    // after unticking.
    const { display = "", refBlockId, useAnchorDisplay = false } = block.refSettings ?? {};
    // Undefined when nothing is chosen yet or no anchor in the list has this id any more. The
    // select box then shows its empty entry.
    const target = anchors.find((anchor) => anchor.block.id === refBlockId)?.block;
    // An empty name means either a nameless anchor or no target at all, so onOk tests target as
    // well. With the box ticked, a target named "a" gives "a", a nameless one gives "", and no
    // target gives undefined. The receiver has to compare with undefined, since "" is a valid
    // answer.
    const name = target?.refSettings?.name ?? "";
    const items = anchors.map((anchor) => ({
      key: anchor.block.id,
      value: describe(anchor),
    }));
    return (
      <AnchorSettingsForm
        title="Reference to Anchor"
        block={block}
        isTextMode={isTextMode}
        applyToAllText={
          name
            ? `Apply to all references to anchors named "${name}"`
            : "Apply to all references to anchors without a name"
        }
        applyToAll={applyToAll}
        requestPickerSettings={requestPickerSettings}
        onBlockChange={this.setBlock}
        onApplyToAllChange={(all) => this.setState({ applyToAll: all })}
        onOk={() => onOk(block, applyToAll && target ? name : undefined)}
        onClose={onClose}
      >
        <FormField
          label="Anchor"
          labelWidth={labelWidth}
          description={items.length === 0 && "This document has no anchors yet."}
        >
          <SelectBox
            width={300}
            data={items}
            value={refBlockId ?? ""}
            showEmpty={!target}
            disabled={items.length === 0}
            onChange={(id) => this.setBlock(withSettings(block, { refBlockId: id }))}
          />
        </FormField>
        <CheckBox
          name="Show the text of the anchor"
          checked={useAnchorDisplay}
          onValueChanged={(checked) =>
            this.setBlock(
              withSettings(block, {
                useAnchorDisplay: checked,
                display: display || countTemplate.placeholder,
              }),
            )
          }
        />
        {!useAnchorDisplay && (
          <FormField
            label="Text"
            labelWidth={labelWidth}
            description={`${countTemplate.placeholder} stands for the anchor's number.`}
          >
            <TextInput
              style={{ width: 300 }}
              value={display}
              onChange={(event) =>
                this.setBlock(withSettings(block, { display: event.target.value }))
              }
            />
          </FormField>
        )}
      </AnchorSettingsForm>
    );
  }
}

/**
 * An anchor that shows "(1)" and is named "a" is listed as "(1) (a)"; without a name it is just
 * "(1)", and "(empty)" if it shows nothing either.
 */
function describe({ block, resolvedDisplay }: ResolvedAnchor): string {
  const { name } = block.refSettings ?? {};
  return name ? `${resolvedDisplay} (${name})` : resolvedDisplay || "(empty)";
}
