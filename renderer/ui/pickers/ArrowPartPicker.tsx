import { type CSSProperties, cloneElement, type ReactElement, type ReactNode } from "react";
import "./ArrowPartPicker.css";
import "./ColorPicker.css";
import {
  ExpandableComponent,
  type ExpandableProps,
  type ExpandableState,
} from "../controls/ExpandableComponent.tsx";
import { classNames } from "../dom/classNames.ts";

export interface ArrowPartPickerProps<Part = string> extends ExpandableProps<Part> {
  /** The key of a choice, "no" for none, or a part of the user's own. */
  part: Part;
}

/** A picture whose list key is the part that it stands for. */
export type Picture = ReactElement<{ style?: CSSProperties }>;

/**
 * The base of the pickers of arrow heads, tails and shafts. A subclass lists its pictures; the
 * trigger shows the one of the current part.
 */
export abstract class ArrowPartPicker<
  Part = string,
  Props extends ArrowPartPickerProps<Part> = ArrowPartPickerProps<Part>,
> extends ExpandableComponent<Props> {
  override closedOnEscape = true;
  private readonly partMap = new Map<string | null, Picture>();

  /** The whole popup; without a style it is drawn for its pictures only and dropped. */
  abstract renderOptions(style?: CSSProperties): ReactNode;

  /** A picture for a part that is no choice of the list, such as the user's own dashes. */
  customRenderSelected(_part: Part): ReactNode {
    return null;
  }

  /** What stands beside the trigger, such as a dialog of the picker. */
  renderMore(): ReactNode {
    return null;
  }

  getItemStyle(): CSSProperties | undefined {
    return undefined;
  }

  getItemOptionStyle(): CSSProperties | undefined {
    return undefined;
  }

  getCustomClass(): string {
    return "";
  }

  override getComponentClassName(): string {
    return classNames("arrow-part", this.getCustomClass()) ?? "";
  }

  override shouldComponentUpdate(
    props: Readonly<Props>,
    state: Readonly<ExpandableState>,
  ): boolean {
    return super.shouldComponentUpdate(props, state) || props.part !== this.props.part;
  }

  override renderExpandContainer(): ReactNode {
    // The trigger, which is drawn after this, needs the pictures before the popup ever opened.
    if (!this.state.expand && this.partMap.size === 0) this.renderOptions();
    return super.renderExpandContainer();
  }

  override renderExpandComponent(): ReactNode {
    return this.renderOptions(this.getSuggestExpandStyle());
  }

  render2Pair(a: Picture, b: Picture, c: Picture, d: Picture): ReactNode {
    return this.renderRow([a, b, c, d]);
  }

  private renderRow(pictures: readonly Picture[]): ReactNode {
    return (
      <pair-option key={pictures[0]?.key}>
        {pictures.map((picture) => this.renderOne(picture))}
      </pair-option>
    );
  }

  renderOne(picture: Picture): ReactNode {
    const { key } = picture;
    this.partMap.set(key, picture);
    return (
      <item-option
        key={key}
        role="button"
        aria-label={key ?? undefined}
        className={this.props.part === key ? "selected" : ""}
        style={this.getItemOptionStyle()}
        onMouseDown={(event) => this.onItemSelect(key, event)}
      >
        {picture}
      </item-option>
    );
  }

  private renderSelected(): ReactNode {
    const { part } = this.props;
    if (part === "no") {
      return (
        <svg width="20" height="24" aria-hidden="true">
          <rect x="4" y="7" width="10" height="10" rx="1" fill="var(--ui-border-strong)" />
        </svg>
      );
    }
    const custom = this.customRenderSelected(part);
    if (custom) return custom;
    const picture = typeof part === "string" ? this.partMap.get(part) : undefined;
    return (
      picture &&
      cloneElement(picture, { style: { ...picture.props.style, transform: "translateY(2px)" } })
    );
  }

  override renderComponent(): ReactNode {
    return (
      <item className="setting" style={this.getItemStyle()}>
        {this.renderSelected()}
        {this.renderMore()}
      </item>
    );
  }
}
