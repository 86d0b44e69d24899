/*
 * Holds a working copy of the theorem kinds and draws one row for each, below a checkbox for
 * italic content. The copy is taken from the props when the panel is mounted; after that the edits
 * live in the state alone. Rows report through `change`, which replaces or drops the kind with the
 * same key, and `render` checks the resulting list again with `findError`. Saving is left to the
 * owner, which holds a ref to the panel, asks `isValid` and then reads `state`.
 */
import { Component, createRef, type ReactNode } from "react";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { theoremRules } from "../../model/records/theoremRules.ts";
import type { TheoremDefinition, TheoremInfo } from "../../model/records/types.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { pressOrKey } from "../../ui/controls/pressOrKey.ts";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import "../elements.ts";
import { TheoremInput } from "./TheoremInput.tsx";
import "./theoremOptions.css";

interface TheoremManagementPanelProps {
  readonly theoremInfo: TheoremInfo | undefined;
  /**
   * Counts by the key of the kind, without the choice made in the panel; a key that is absent
   * counts as 0.
   */
  readonly theoremUsages: ReadonlyMap<string, number>;
  /**
   * Stays the kind from before the edit, while the state holds the chosen one. `countUsage` needs
   * both.
   */
  readonly ownKind?: string | undefined;
  readonly requestPickerSettings: MathTypeFuncs["requestColorPickerSettings"];
}

interface TheoremManagementPanelState {
  readonly theorems: readonly TheoremDefinition[];
  readonly italic: boolean;
  /** The key of the kind that the one theorem is to have. */
  readonly ownKind: string | undefined;
}

/** The list of kinds while the user edits it. */
export class TheoremManagementPanel extends Component<
  TheoremManagementPanelProps,
  TheoremManagementPanelState
> {
  /**
   * Set once for each mount, so new props don't overwrite what the user has edited. Italic is on
   * where the info says nothing; an explicit `false` is kept.
   */
  override state: TheoremManagementPanelState = {
    theorems: theoremRules.getTheorems(this.props.theoremInfo),
    italic: this.props.theoremInfo?.theoremContentStyle?.isItalic ?? true,
    ownKind: this.props.ownKind,
  };

  private readonly list = createRef<HTMLElement>();

  /**
   * The same check gives the message in `render`, so a list that is refused also shows why.
   */
  isValid = (): boolean => findError(this.state.theorems) === undefined;

  /**
   * The key has to differ from the others in the list, because rows, edits and usage counts find a
   * kind by it. An added kind starts with a fixed name and environment, so adding a second one
   * before the first is renamed brings up the duplicate message.
   */
  private readonly add = (): void => {
    const added = { key: `trr${Math.random()}`, env: "new theorem", name: "New Theorem" };
    // The callback runs once the new row is in the DOM. Called directly, `selectLastName` could
    // still find the row that was last before.
    this.setState(({ theorems }) => ({ theorems: [...theorems, added] }), this.selectLastName);
  };

  /** Which is below what can be seen of a long list. */
  private readonly selectLastName = (): void => {
    const name = this.list.current?.querySelector<HTMLInputElement>(
      ":scope > :last-child .theorem-name-input",
    );
    name?.focus();
    name?.select();
  };

  /**
   * Keeps the order of the list. For the matching key `flatMap` puts in the changed kind, or
   * nothing when it gets the empty array for "removed". The updater works on the latest state, so
   * two changes in quick succession don't undo each other.
   */
  private change(key: string, changed: TheoremDefinition | "removed"): void {
    this.setState(({ theorems }) => ({
      theorems: theorems.flatMap((theorem) => {
        if (theorem.key !== key) return theorem;
        return changed === "removed" ? [] : changed;
      }),
    }));
  }

  /** With the one theorem in its new kind. */
  private countUsage(key: string): number {
    const { ownKind, theoremUsages } = this.props;
    const count = theoremUsages.get(key) ?? 0;
    // Moves one theorem from its old kind to the chosen one. With 3 uses of a, none of b and a
    // change from a to b, a gives 3 + 0 - 1 = 2 and b gives 0 + 1 - 0 = 1. If the choice is
    // unchanged, the two terms cancel out.
    return count + Number(key === this.state.ownKind) - Number(key === ownKind);
  }

  override render(): ReactNode {
    const { requestPickerSettings } = this.props;
    const { italic, ownKind, theorems } = this.state;
    // Worked out from the list while rendering and not kept in the state, so the message can't lag
    // behind the edits.
    const error = findError(theorems);
    return (
      <theorem-management>
        <div className="theorem-content-style">
          <CheckBox
            name="Italic Content"
            checked={italic}
            onValueChanged={(checked) => this.setState({ italic: checked })}
          />
          {ownKind && (
            <div className="theorem-own-kind">
              This one is a:
              <SelectBox
                width={120}
                ariaLabel="This one is a"
                data={theorems.map((theorem) => ({
                  key: theorem.key,
                  value: theoremRules.getTitle(theorem, theorems),
                }))}
                value={ownKind}
                onChange={(key) => this.setState({ ownKind: key })}
              />
            </div>
          )}
        </div>
        <theorem-header>
          <span>Latex Env</span>
          <span>Name</span>
        </theorem-header>
        <theorem-content ref={this.list}>
          {theorems.map((theorem) => (
            <TheoremInput
              key={theorem.key}
              theorem={theorem}
              allTheorems={theorems}
              usage={this.countUsage(theorem.key)}
              isContentItalicAll={italic}
              requestPickerSettings={requestPickerSettings}
              onTheoremChange={(changed) => this.change(theorem.key, changed)}
            />
          ))}
        </theorem-content>
        <div className="theorem-add">
          {error && <validation-error-message role="alert">{error}</validation-error-message>}
          <Button style={{ width: 60 }} {...pressOrKey(false, this.add)}>
            Add
          </Button>
        </div>
      </theorem-management>
    );
  }
}

/**
 * Returns the first problem found: equal names, then equal environments, then empty fields. Two
 * numbered kinds that both lack a name are therefore reported as duplicates.
 */
function findError(theorems: readonly TheoremDefinition[]): string | undefined {
  // A set drops equal names, so it is smaller than the list once two of them agree: Lemma, Lemma,
  // Remark gives 2 < 3. The comparison is exact, so capitals and blanks make a difference.
  const hasTwins = (getName: (theorem: TheoremDefinition) => string) =>
    new Set(theorems.map(getName)).size < theorems.length;
  // Papers have remarks with numbers and others without.
  if (hasTwins(({ ignoreNumbering, name }) => `${name}${ignoreNumbering ? "*" : ""}`))
    return "Duplication of theorem name is not allowed";
  // Numbering makes no difference here: two kinds that may share a name, because one has no
  // numbers, still need different environments.
  if (hasTwins(({ env }) => env)) return "Duplication of theorem Latex environment is not allowed";
  return theorems.some(({ env, name }) => !env || !name)
    ? "Name and Latex Environemnt must have value"
    : undefined;
}
