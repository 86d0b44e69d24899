// What headers and footers say of their page. In the editor these blocks are placeholders: printing
// finds them by their classes and fills them in for each page.
import type { CSSProperties, ReactElement, ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { SettingsBulb } from "../editor-view/SettingsBulb.tsx";
import { SettingsPanel } from "../editor-view/SettingsPanel.tsx";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { CompositeBlock, ModelMeta } from "../model/records/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type { ConvertOptions, SymbolInfo } from "../symbols/types.ts";
import { CheckBox } from "../ui/controls/CheckBox.tsx";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { classNames } from "../ui/dom/classNames.ts";
import "./elements.ts";
import "./pageItems.css";

/**
 * Which of the two settings matters depends on the item: the view reads `displayType` for items
 * with samples and `isolateStyle` for the others.
 */
interface PageItemBlock extends CompositeBlock {
  /** Of a number: arabic, or small or capital Roman numerals. */
  readonly displayType?: "1" | "i" | "I" | undefined;
  /** Of a section's title: it takes the style of the text around it. */
  readonly isolateStyle?: boolean | undefined;
}

interface PageItem {
  readonly name: string;
  /** Where printing writes the value. */
  readonly role: string;
  /** What a number shows in the editor, by its display type; titles have none. */
  readonly samples?: Readonly<Record<"1" | "i" | "I", string>>;
}

/**
 * The keys are the commands, which blocks carry as their `text`, so the view finds its entry by
 * the block alone. An entry with `samples` is treated as a number, one without as a section's
 * title. A new entry gets its definition at the end of the file without further code.
 */
const pageItems: Readonly<Record<string, PageItem>> = {
  "\\page-number": {
    name: "Page Number",
    role: "role-page-number-value",
    samples: { "1": "1", i: "i", I: "I" },
  },
  "\\page-count": {
    name: "Page Count",
    role: "role-page-count-value",
    samples: { "1": "10", i: "x", I: "X" },
  },
  "\\page-section-level-1": { name: "Section Level 1", role: "role-page-section-level-1" },
  "\\page-section-level-2": { name: "Section Level 2", role: "role-page-section-level-2" },
  "\\page-section-level-3": { name: "Section Level 3", role: "role-page-section-level-3" },
};

/**
 * One instance stands for one command of `pageItems`, and looks up there whatever differs between
 * the items.
 */
class PageItemSc extends CustomSymbolComponent {
  private readonly command: string;

  constructor(command: string) {
    super();
    this.command = command;
  }

  /**
   * The view class is declared further down. Reading it inside a function puts that off until the
   * module has been evaluated; a direct reference in a field would also work only because the
   * instances are created last.
   */
  getViewComponent = () => PageItemView;
  override getModelMeta = (): ModelMeta => ({ text: this.command, elements: {} });

  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: [this.command],
      symbol: pageItems[this.command]?.name,
      insertInTextModeOnly: true,
    });

  /**
   * Inserted and parsed blocks are made by the same method, so they start with the same settings.
   */
  override getModel = (): PageItemBlock => this.toModel();

  toModel(): PageItemBlock {
    const block = modelFactory.createComposite(this.command);
    // Titles start with `isolateStyle` on. A number gets no `displayType` here, and the view takes
    // a missing one as "1".
    return pageItems[this.command]?.samples ? block : { ...block, isolateStyle: true };
  }

  /** LaTeX has headers of its own. */
  toLatex = (_block: CompositeBlock, { textType }: ConvertOptions): string =>
    this.command === "\\page-number" && textType === "latex-latex" ? "\\thepage " : "";
}

/**
 * The keys are the values of `displayType`. `as const` keeps their literal types, so that the
 * chosen key can be stored in the block without a cast.
 */
const numberStyles = [
  { key: "1", value: "1,2,.." },
  { key: "i", value: "i,ii,.." },
  { key: "I", value: "I,II,.." },
] as const;

class PageItemView extends CompositeBlockView<PageItemBlock> {
  protected override renderComponent(): ReactNode {
    const { displayType = "1", isolateStyle, text } = this.props.data;
    // Relies on `text` being a key of `pageItems`, which holds for blocks made by the definitions
    // below. With any other text there would be nothing to destructure, and drawing would throw.
    const { name, role, samples } = pageItems[text] as PageItem;
    const frame = <span className="role-page-info-bg" />;
    // Titles show their name as the placeholder and offer the style setting in place of the number
    // styles.
    if (!samples) {
      return (
        <span className={classNames("page-print-item", role, isolateStyle && "isolate-style")}>
          {frame}
          <span>{name}</span>
          {this.renderSettings(
            <CheckBox
              name="Do not Copy Section Style"
              checked={Boolean(isolateStyle)}
              onValueChanged={(checked) => this.change({ isolateStyle: checked })}
            />,
          )}
        </span>
      );
    }
    // The sample stands alone in the element with the role's class, and the name is kept outside
    // it, so that filling in the value doesn't touch the name. With `displayType` "i" a page count
    // shows "x" here, and the attribute carries the "i".
    return (
      <span className="page-print-item">
        {frame}
        <span className={role} data-display-type={displayType}>
          {samples[displayType]}
        </span>
        <span className="page-print-item-hover">{name}</span>
        {this.renderSettings(
          <SelectBox
            width={80}
            ariaLabel="Number style"
            data={numberStyles}
            value={displayType}
            onChange={(chosen) => this.change({ displayType: chosen })}
          />,
        )}
      </span>
    );
  }

  /**
   * Hands on a copy with the changed setting, and the block in the props stays as it was. Settings
   * that aren't named in `changed` are kept.
   */
  private change(changed: Partial<PageItemBlock>): void {
    const { data, onDataChanged } = this.props;
    onDataChanged({ ...data, ...changed }, { focusAcquired: true, preventScroll: true });
  }

  private renderSettings(control: ReactElement): ReactNode {
    // Both conditions are checked on each render, so the settings go away as soon as the block
    // loses the selection or editing is no longer allowed.
    if (!this.isSelected() || !this.getMtFuncs().allowEdit()) return null;
    const zoom = this.getDzContainer();
    const place: CSSProperties = { left: -20, top: "100%" };
    return (
      <SettingsBulb
        smaller
        closeOnClickOutside
        style={{ left: -13, top: -20 }}
        appliedDzContainer={zoom}
        reversedScaleDZOrigin="right bottom"
      >
        <SettingsPanel zoom={zoom} origin="left top" className="page-item-settings" style={place}>
          {control}
        </SettingsPanel>
      </SettingsBulb>
    );
  }
}

/**
 * The definitions come in the order of the entries above. This has to stay below the classes,
 * which can't be used before their declarations have run.
 */
export const pageItemDefinitions = Object.keys(pageItems).map((command) => new PageItemSc(command));
