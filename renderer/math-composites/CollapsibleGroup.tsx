/*
 * Draws content that folds, with a handle to fold and unfold it, once for groups inside a line and
 * once for groups that are lines of the document. A press on the handle runs toggle, which gets
 * new data from collapsibleGroupHelper, reports it, and then may move the selection. The fold
 * state is read from the data at each rendering, so the view keeps none of its own. The subclass
 * changes the folded mode, the rule for the caret and the markup, but shares toggle and the
 * handle.
 */
import type { MouseEvent, ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { EditArea } from "../editor-view/lines/EditArea.tsx";
import {
  type CollapsibleBlock,
  collapsibleGroupHelper,
} from "../model/records/collapsibleGroup.ts";
import { classNames } from "../ui/dom/classNames.ts";
import { pointerEvents } from "../ui/dom/pointerEvents.ts";
import { Icon } from "../ui/icons/icons.tsx";
import { ElementArea } from "./ElementArea.tsx";
import "./collapsibleGroup.css";

/** Content inside a line that folds to a summary, which the user may write. */
export class CollapsibleGroup extends CompositeBlockView<CollapsibleBlock> {
  /**
   * The written type is needed: without it the field would have the type "math", and the subclass
   * could not set "text".
   */
  protected readonly foldedMode: "math" | "text" = "math";

  private readonly toggle = (event: MouseEvent): void => {
    // Runs on mouse down, where the default action of the browser would move the focus and start a
    // text selection. Stopping the event keeps the handlers of enclosing blocks from acting on the
    // same press.
    event.preventDefault();
    event.stopPropagation();
    const { data, onDataChanged, onSelectedChanged } = this.props;
    const { data: toggled, selected } = collapsibleGroupHelper.toggleShowHide(
      data,
      this.foldedMode,
    );
    onDataChanged(toggled, { focusAcquired: true, preventScroll: true, force: true });
    // The selection comes from the toggled data, so that data is reported first. Without
    // takesCaret, folding a group that the user isn't in would pull the caret into it.
    if (this.takesCaret()) onSelectedChanged({ key: selected.key, selected: selected.selected });
  };

  /** Whether what shows now is to be written on. */
  protected takesCaret = (): boolean => this.isSelected();

  protected renderHandle(className: string, icon: ReactNode): ReactNode {
    return (
      <span
        className={className}
        role="button"
        tabIndex={-1}
        aria-label={this.props.data.collapsed ? "Unfold" : "Fold"}
        onMouseDown={this.toggle}
        onDoubleClick={pointerEvents.onDoubleClickStopPropagation}
      >
        {icon}
      </span>
    );
  }

  /**
   * Cuts the backslash off the command to build the names: a folded \math-mode-group gets
   * math-mode-group-collapsed and role-math-mode-group. The style sheet depends on the command's
   * spelling through this.
   */
  protected override getClassName(): string | undefined {
    const name = this.props.data.text.slice(1);
    const isFolded = collapsibleGroupHelper.isCollapsed(this.props.data);
    return classNames(`${name}-${isFolded ? "collapsed" : "expanded"}`, `role-${name}`);
  }

  protected override renderComponent(): ReactNode {
    const { data, displayMode, fracLevel } = this.props;
    const isFolded = collapsibleGroupHelper.isCollapsed(data);
    // Folded or not, the element drawn is "value"; which content appears there is decided by the
    // data that toggle reports.
    const area = this.buildMetaDataFromName("value");
    return (
      <>
        {this.renderHandle(
          isFolded ? "unfold" : "settings-show-hide no-print",
          <>
            {isFolded && <Icon name="caret-left" />}
            <Icon name="caret-right" />
          </>,
        )}
        {data.text === "\\math-mode-group" ? (
          <ElementArea {...area} displayMode={displayMode} fracLevel={fracLevel} />
        ) : (
          <EditArea {...area} isTextMode showBorderOnSelected={!isFolded} />
        )}
      </>
    );
  }
}

/** Lines of a document that fold. */
export class TextModeGroup extends CollapsibleGroup {
  protected override readonly foldedMode = "text";
  /**
   * An arrow field like the one it overrides. A method of this name would lose to the field that
   * the base class sets on the instance.
   */
  protected override takesCaret = (): boolean => !this.getMtFuncs().isReadOnly();

  override isInlineMode(): boolean {
    return false;
  }

  protected override getClassName(): string | undefined {
    const { data } = this.props;
    return classNames(
      "role-text-mode-group",
      collapsibleGroupHelper.isCollapsed(data)
        ? collapsibleGroupHelper.getCompositeBlockClassName()
        : "text-mode-group-expanded",
    );
  }

  protected override renderComponent(): ReactNode {
    const { data, isRootLine } = this.props;
    // Has to come before the fold state and "value" are read, since both are taken from this same
    // data object.
    collapsibleGroupHelper.upgrade(data);
    const isFolded = collapsibleGroupHelper.isCollapsed(data);
    return (
      <>
        <EditArea
          {...this.buildMetaDataFromName("value")}
          isTextMode
          showBorderOnSelected={!isFolded}
        />
        {(isRootLine || this.isChildSelected()) &&
          this.renderHandle(
            "settings-show-hide no-print",
            <svg width="10" height="10" stroke="currentColor" aria-hidden="true">
              <path d={isFolded ? "M1 5H9M5 1V9" : "M1 5H9"} />
            </svg>,
          )}
      </>
    );
  }
}
