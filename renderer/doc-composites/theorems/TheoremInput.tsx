/*
 * Shows one kind of theorem as a row of controls for its environment, name, numbering and style.
 * The values come from the `theorem` prop, and the only state kept here is whether the style
 * dialog is open. An edit goes up through `onTheoremChange` as a complete new definition, and the
 * row shows it once the parent passes it back down.
 */
import { Component, type ReactNode } from "react";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import type { TheoremDefinition } from "../../model/records/types.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { TextInput } from "../../ui/controls/formParts.tsx";
import { pressOrKey } from "../../ui/controls/pressOrKey.ts";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import "../elements.ts";
import { TheoremStyleDialog } from "./TheoremStyleDialog.tsx";
import "./theoremOptions.css";

interface TheoremInputProps {
  readonly theorem: TheoremDefinition;
  /**
   * May contain `theorem` itself, which `getSharable` leaves out by its key.
   */
  readonly allTheorems: readonly TheoremDefinition[];
  /** How many theorems of the kind the document has. */
  readonly usage: number;
  readonly isContentItalicAll: boolean;
  readonly requestPickerSettings: MathTypeFuncs["requestColorPickerSettings"];
  /**
   * Gets the whole definition, not just the changed fields, or the word "removed" when the kind is
   * to go.
   */
  readonly onTheoremChange: (changed: TheoremDefinition | "removed") => void;
}

/**
 * The definition may lack a type; the select box then shows "default".
 */
type NumberingType = NonNullable<TheoremDefinition["numeringType"]>;

const numberingTypes: readonly { readonly key: NumberingType; readonly value: string }[] = [
  { key: "default", value: "Default" },
  { key: "share", value: "Share With" },
  { key: "section", value: "Section" },
  { key: "with", value: "Nested With " },
];

/**
 * The first key is also what `getNumbering` sets when numbering by section is chosen, and what the
 * select box shows while no level is stored.
 */
const sectionLevels = [
  { key: "section", value: "First Level" },
  { key: "subsection", value: "Second Level" },
  { key: "subsubsection", value: "Third Level" },
] as const;

/** One kind of theorem in the list of all. */
export class TheoremInput extends Component<TheoremInputProps, { readonly showStyle: boolean }> {
  override state = { showStyle: false };

  private change(change: Partial<TheoremDefinition>): void {
    // Starts from the props, which stay the same until the parent renders again. Fields that
    // belong together have to go in one call, as a second call would still build on the old
    // definition. A field given as `undefined` is cleared, while one that is left out keeps its
    // value.
    this.props.onTheoremChange({ ...this.props.theorem, ...change });
  }

  /** The kinds that it can be counted with. */
  private getSharable() {
    // A kind without numbers has no count to offer, and none can refer to itself. With kinds a, b
    // and c, where c ignores numbering, a is offered only b.
    const { allTheorems, theorem } = this.props;
    return allTheorems
      .filter(({ ignoreNumbering, key }) => !ignoreNumbering && key !== theorem.key)
      .map(({ key, name }) => ({ key, value: name }));
  }

  /**
   * Gives the fields that have to change along with the type, for `change` to merge in one go.
   */
  private getNumbering(numeringType: NumberingType): Partial<TheoremDefinition> {
    const { nestedWith, shareWith } = this.props.theorem;
    // Spread first in the cases below, so that what the new type needs is set after it and the
    // other references are cleared. Going from "share" to "with" empties `shareWith` and fills
    // `nestedWith`.
    const none = { shareWith: undefined, nestedWith: undefined, section: undefined };
    // Empty where no other kind is numbered; the select box then has nothing to offer either.
    const firstSharable = this.getSharable()[0]?.key ?? "";
    switch (numeringType) {
      case "share":
        // `||` also replaces an empty key, so a choice made while there was nothing to share with
        // is filled in the next time.
        return { ...none, numeringType, shareWith: shareWith || firstSharable };
      case "with":
        return { ...none, numeringType, nestedWith: nestedWith || firstSharable };
      case "section":
        return { ...none, numeringType, section: "section" };
      case "default":
        return { numeringType };
    }
  }

  /**
   * A kind that the document uses shows its count in place of the remove button, so only an unused
   * one can be removed here.
   */
  override render(): ReactNode {
    const { theorem, usage } = this.props;
    return (
      <theorem-input>
        <Button {...pressOrKey(false, () => this.setState({ showStyle: true }))}>Options</Button>
        <TextInput
          aria-label="Latex Env"
          className="theorem-env"
          value={theorem.env}
          onChange={({ target }) => this.change({ env: target.value })}
        />
        <TextInput
          aria-label="Name"
          className="theorem-name-input"
          value={theorem.name}
          onChange={({ target }) => this.change({ name: target.value })}
        />
        <theorem-input-options>
          {this.renderNumbering()}
          {this.state.showStyle && this.renderStyleDialog()}
        </theorem-input-options>
        {usage > 0 ? (
          <span className="theorem-usage">({usage} used)</span>
        ) : (
          <Button
            variant="toolbar"
            className="deletable"
            aria-label={`Remove ${theorem.name}`}
            title="Remove"
            {...pressOrKey(false, () => this.props.onTheoremChange("removed"))}
          >
            <Icon name="delete" size={14} />
          </Button>
        )}
      </theorem-input>
    );
  }

  private renderStyleDialog(): ReactNode {
    const { isContentItalicAll, requestPickerSettings, theorem } = this.props;
    return (
      <TheoremStyleDialog
        theorem={theorem}
        isContentItalicAll={isContentItalicAll}
        requestPickerSettings={requestPickerSettings}
        onOk={(changed) => {
          // The dialog returns a complete definition, so it goes to the parent as it is, without
          // `change`. Closing the dialog only hides it and sends nothing.
          this.setState({ showStyle: false });
          this.props.onTheoremChange(changed);
        }}
        onClose={() => this.setState({ showStyle: false })}
      />
    );
  }

  private renderNumbering(): ReactNode {
    const { theorem } = this.props;
    // Without numbering only the unchecked box remains, as type and detail have no meaning then.
    if (theorem.ignoreNumbering) {
      return (
        <CheckBox
          name="Numbering"
          checked={false}
          onValueChanged={() => this.change({ ignoreNumbering: false })}
        />
      );
    }
    return (
      <>
        <CheckBox
          name="Numbering on"
          checked
          onValueChanged={() =>
            this.change({ ignoreNumbering: true, section: undefined, shareWith: undefined })
          }
        />
        <SelectBox
          width={116}
          ariaLabel="Numbering"
          data={numberingTypes}
          value={theorem.numeringType ?? "default"}
          onChange={(type) => this.change(this.getNumbering(type))}
        />
        {this.renderNumberingDetail()}
      </>
    );
  }

  private renderNumberingDetail(): ReactNode {
    const { nestedWith, numeringType, section, shareWith } = this.props.theorem;
    // The level has a field of its own, so a new one leaves `numeringType` alone.
    if (numeringType === "section") {
      return (
        <SelectBox
          width={100}
          ariaLabel="Section level"
          data={sectionLevels}
          value={section ?? "section"}
          onChange={(level) => this.change({ section: level })}
        />
      );
    }
    // Covers the default type and a missing one, which need no detail.
    if (numeringType !== "share" && numeringType !== "with") return null;
    // Both remaining types pick another kind from the same list. This decides which field is read
    // and written, so the choice always lands in the one that belongs to the type.
    const isShared = numeringType === "share";
    return (
      <SelectBox
        width={120}
        ariaLabel="Counted with"
        data={this.getSharable()}
        value={(isShared ? shareWith : nestedWith) ?? ""}
        onChange={(key) => this.change(isShared ? { shareWith: key } : { nestedWith: key })}
      />
    );
  }
}
