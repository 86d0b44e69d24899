/*
 * Shows a tooltip, an expanding picker, shared icons, a link popup and a context menu. The picker
 * is a small subclass defined here: it supplies the closed and the expanded content, while the
 * base class provides the container registration, the style and the selection method that the
 * expanded content uses. The menu stands directly in the page, without a trigger to open it.
 */
import { ExpandableComponent, type ExpandableProps } from "../controls/ExpandableComponent.tsx";
import { InfoIconTooltip } from "../controls/InfoIconTooltip.tsx";
import { ItemOptions } from "../controls/ItemOptions.tsx";
import { HyperlinkInfoPopup } from "../dialogs/HyperlinkInfoPopup.tsx";
import { sharedIcons } from "../icons/sharedIcons.tsx";
import { ContextSubMenuItem } from "../menus/ContextSubMenuItem.tsx";
import type { GallerySection } from "./Try.tsx";

class SizePicker extends ExpandableComponent<ExpandableProps<number>> {
  /**
   * As a class field, this is set after the base constructor has finished, so that constructor
   * can't see the value.
   */
  override closedOnEscape = true;

  override renderComponent() {
    return <div className="ui-button btn-normal">Size</div>;
  }

  /**
   * The list hands its element to the base class through `onHtmlRef` and takes its style from
   * there. Choosing acts on mousedown, which comes before the click and before focus moves. The
   * mark on 2 is a constant: pressing 3 reports 3 through `onItemSelect`, but 2 stays marked.
   */
  override renderExpandComponent() {
    return (
      <ItemOptions onHtmlRef={this.registerExpandContainer} style={this.getSuggestExpandStyle()}>
        <pair-option>
          {[1, 2, 3, 4].map((size) => (
            <item-option
              key={size}
              className={size === 2 ? "selected" : ""}
              onMouseDown={(event) => this.onItemSelect(size, event)}
            >
              {size}
            </item-option>
          ))}
        </pair-option>
      </ItemOptions>
    );
  }
}

/**
 * The plain menu entries are written out by hand. Their tabIndex of -1 lets scripts focus them but
 * keeps them out of the Tab order, and "Merge cells" needs `aria-disabled` beside its class
 * because a custom element has no disabled state of its own.
 */
export const popupSections: GallerySection[] = [
  {
    title: "Popups",
    content: (
      <>
        <div className="gallery-row">
          <span>
            Baseline grid{" "}
            <InfoIconTooltip msg="Lines of text stand at the same height on facing pages." />
          </span>
          <SizePicker />
          {sharedIcons.separator()}
          {sharedIcons.svgNumberIcon()}
          {sharedIcons.svgAxisIcon()}
          {sharedIcons.getRemoveItem(() => {})}
        </div>
        <HyperlinkInfoPopup link="https://example.org/lecture-notes" />
      </>
    ),
  },
  {
    title: "Menu",
    content: (
      <div className="gallery-menu">
        <context-menu-container role="menu" style={{ width: 190 }}>
          <ct-item role="menuitem" tabIndex={-1}>
            <ct-icon />
            <ct-name>Copy</ct-name>
          </ct-item>
          <ct-separator />
          <ContextSubMenuItem
            text="Borders"
            items={[
              { value: "all", display: "All" },
              { value: "none", display: "None" },
              {},
              { value: "custom", display: "Custom", disabled: true },
            ]}
            containerWidth={140}
            onItemSelect={() => {}}
          />
          <ct-item className="disabled" role="menuitem" aria-disabled="true" tabIndex={-1}>
            <ct-icon />
            <ct-name>Merge cells</ct-name>
          </ct-item>
        </context-menu-container>
      </div>
    ),
  },
];
