/*
 * Offers the known citation styles in one select box, followed by two entries that open dialogs
 * for getting another. A style picked from the list is reported through `onCslStyleChange` alone,
 * while one from a dialog is also reported as recent. The list is put together at each render from
 * the built-in styles, the loader's cache and the recent ones, and the chosen style itself is kept
 * by the owner.
 */
import { Component, type ReactNode } from "react";
import type { CslStyleRef } from "../../model/records/citationRecords.ts";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { AddCustomCslDialog } from "./AddCustomCslDialog.tsx";
import { CslStylesDialog } from "./CslStylesDialog.tsx";
import { cslLoader } from "./cslLoader.ts";
import { cslStyles } from "./cslStyles.ts";

interface CslStyleSelectProps {
  readonly cslStyle: CslStyleRef;
  readonly recentCslStyles: readonly CslStyleRef[];
  readonly disabled: boolean;
  readonly onCslStyleChange: (style: CslStyleRef) => void;
  readonly onRecentCslStyleAdded: (style: CslStyleRef) => void;
}

/**
 * These two keys stand in the same list as those of the styles, so `choose` tests for them before
 * it looks for a style.
 */
const others = { key: "@others-tv", value: "Others..." };
const inputXml = { key: "@input-xml-tv", value: "Input CSL XML..." };

/** The styles that were used before, and the ways to others. */
export class CslStyleSelect extends Component<
  CslStyleSelectProps,
  { readonly dialog: "others" | "input-xml" | undefined }
> {
  override state = { dialog: undefined };

  private readonly choose = (key: string): void => {
    if (key === others.key) this.setState({ dialog: "others" });
    else if (key === inputXml.key) this.setState({ dialog: "input-xml" });
    else {
      const style = this.getStyles().find((known) => known.key === key);
      if (style) this.props.onCslStyleChange(style);
    }
  };

  private readonly closeDialog = (): void => this.setState({ dialog: undefined });

  /**
   * The common end of both dialogs. A style from the list skips this and isn't added to the recent
   * ones again.
   */
  private readonly take = (style: CslStyleRef): void => {
    this.closeDialog();
    this.props.onCslStyleChange(style);
    this.props.onRecentCslStyleAdded(style);
  };

  private getStyles(): readonly CslStyleRef[] {
    const { cslStyle, recentCslStyles } = this.props;
    // The text of an entered style stays in the bibliography that uses it, and nowhere else.
    const recent = recentCslStyles.filter(
      ({ key }) => !key.startsWith(cslStyles.customKey) || cslLoader.getCachedCsl(key),
    );
    const known = [...cslStyles.builtIn, ...cslLoader.getCacheBibData(), ...recent];
    // Of styles with the same key the Map keeps the place of the first and the value of the last,
    // so a recent style replaces a built-in one without moving it.
    const byKey = new Map(known.map((style) => [style.key, style]));
    // The select box needs an entry for its current value, even when the style is neither built
    // in, cached nor recent. It then comes last.
    if (!byKey.has(cslStyle.key)) byKey.set(cslStyle.key, cslStyle);
    return [...byKey.values()];
  }

  override render(): ReactNode {
    const { cslStyle, disabled } = this.props;
    const { dialog } = this.state;
    return (
      <>
        <SelectBox
          className="bib-style-select"
          ariaLabel="Citation style"
          expansionWidth={360}
          data={[
            ...this.getStyles().map(({ display, key }) => ({ key, value: display })),
            others,
            inputXml,
          ]}
          value={cslStyle.key}
          disabled={disabled}
          itemsStyle={{ maxHeight: 250, overflowY: "auto" }}
          onChange={this.choose}
        />
        {dialog === "others" && <CslStylesDialog onOk={this.take} onClose={this.closeDialog} />}
        {dialog === "input-xml" && (
          <AddCustomCslDialog
            onOk={(style, xml) => {
              // The text has to be cached before the style is reported: `getStyles` leaves out a
              // recent custom style whose text the cache doesn't have.
              cslLoader.addStyleToCache(style, xml);
              this.take(style);
            }}
            onClose={this.closeDialog}
          />
        )}
      </>
    );
  }
}
