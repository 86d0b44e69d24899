/*
 * Draws the toolbar controls for the current selection, one set for text and list bullets and
 * another for formulas. Everything shown comes in through info, and each choice goes out through
 * actions; no state is kept here, so a control changes its look only when the owner passes new
 * info. A cover lies over the controls when the selection has no style of its own. Exporting,
 * copying a style and adding a note are shared by both sets where they apply.
 */
import type { ReactNode, Ref } from "react";
import type { FixedContextHandler } from "../editor-view/types.ts";
import { ImageExportButton } from "../image-export/ImageExportButton.tsx";
import type { BlockStyle, ColorValue, FontSizeValue } from "../model/records/types.ts";
import { Icon } from "../ui/icons/icons.tsx";
import { toolbarTooltips } from "../ui/menus/toolbarTooltips.ts";
import type { ColorPickerSettings } from "../ui/pickers/PresetColorPicker.tsx";
import { CopyFormatButton } from "./CopyFormatButton.tsx";
import { CopyLatexButton } from "./CopyLatexButton.tsx";
import "../fields/elements.ts";
import { CoveredSettings } from "../fields/CoveredSettings.tsx";
import { MathFontSelect } from "../format/MathFontSelect.tsx";
import "../ui/menus/hotkeyBadges.css";
import "./SelectionSettings.css";
import { TextBackgroundColorPicker, TextColorPicker } from "../fields/TextColorPickers.tsx";
import { TextStyleSettingsBar } from "../fields/TextStyleSettingsBar.tsx";
import { ToolbarButton } from "../fields/ToolbarButton.tsx";

/** What the toolbar shows of the selection, or of the caret when nothing is selected. */
export interface SelectionSettingInfo {
  /**
   * Picks the set of controls: "math" has its own, and "list-bullets" gets the text set with
   * several controls left out.
   */
  readonly kind: "text" | "list-bullets" | "math";
  /**
   * Fields may be undefined; the math controls then show the default font, black text and a white
   * background.
   */
  readonly style: BlockStyle;
  /** Nothing here has a style of its own. */
  readonly isDisabled: boolean;
  /**
   * Read for text and bullets only; the math controls do not look at it.
   */
  readonly isInsideLatexTable: boolean;
  /** A part of a dialog is exported with its document. */
  readonly canExport: boolean;
  /**
   * Lights the copy button while a copied style waits for its target.
   */
  readonly styleCopiedSelected: boolean;
  readonly fontBaseSize: number;
  readonly fontSizeRatio: number;
  readonly baseMathModeFontFamily: string;
}

/** What the user may ask for; the owner changes the document. */
export interface SelectionSettingActions {
  /**
   * An undefined value clears the style, as when the default math font is chosen or an active math
   * mode is pressed again.
   */
  setStyle<K extends keyof BlockStyle>(name: K, value: BlockStyle[K]): void;
  /** Off when all that is selected has the value, otherwise on. */
  toggleStyle<K extends keyof BlockStyle>(name: K, value: BlockStyle[K]): void;
  /** The picker stays open and keeps the focus. */
  setColor(name: "color" | "bgColor", value: ColorValue): void;
  /**
   * Handed to the button as a bare function, like the copy, remove, caption and picker requests,
   * so an implementation must not rely on being called as a method of actions.
   */
  requestLinkInput(): void;
  onCopyStyle(): void;
  onRemoveFormat(): void;
  onLatexTableAddingCaption(): void;
  /** Of the LaTeX table or the math area around the caret. */
  exportLatex(isCopy: boolean): void;
  requestMathAreaElement(): HTMLElement | undefined;
  readonly fixedContextHandler: FixedContextHandler;
  requestColorPickerSettings(): ColorPickerSettings;
  /** There where a document takes notes. */
  readonly requestAddNote?: (() => void) | undefined;
  /**
   * Reaches the font controls of the text set; formulas have no use for it.
   */
  readonly requestLocalFont?: (() => void) | undefined;
}

interface SelectionSettingsProps {
  /**
   * Goes to the outer element alone; the inner components share these props but are given just
   * info and actions.
   */
  readonly ref?: Ref<HTMLElement>;
  readonly info: SelectionSettingInfo;
  readonly actions: SelectionSettingActions;
}

/** The character style of the selection, in the toolbar. */
export function SelectionSettings({ ref, info, actions }: SelectionSettingsProps) {
  // Without this handler the note button is not drawn at all; with it, the button comes last for
  // every kind and is disabled along with the rest.
  const { requestAddNote } = actions;
  return (
    <selection-settings ref={ref} data-kind={info.kind}>
      <CoveredSettings isCovered={info.isDisabled}>
        {info.kind === "math" ? (
          <MathSettings info={info} actions={actions} />
        ) : (
          <TextSettings info={info} actions={actions} />
        )}
        {requestAddNote && (
          <ToolbarButton title="Add note" disabled={info.isDisabled} onPress={requestAddNote}>
            <Icon name="note" />
          </ToolbarButton>
        )}
      </CoveredSettings>
    </selection-settings>
  );
}

/**
 * Underline and line-through are two values of the single field textDecoration, so a text shows
 * one or the other and switching one on replaces the other.
 */
function TextSettings({ info, actions }: SelectionSettingsProps): ReactNode {
  const { style } = info;
  // Bullets lose the font name, underline and background colour, and further down the link and
  // copy buttons as well. The table controls do not depend on this, so a bullet inside a LaTeX
  // table still gets them.
  const isForBullets = info.kind === "list-bullets";
  return (
    <>
      <TextStyleSettingsBar
        fontName={style.fontName}
        fontSize={style.fontSize}
        isBold={style.isBold}
        isItalic={style.isItalic}
        isUnderline={style.textDecoration === "underline"}
        isLineThrough={style.textDecoration === "line-through"}
        fontColor={style.color}
        fontBgColor={style.bgColor}
        isFontNameHidden={isForBullets}
        isUnderlineHidden={isForBullets}
        isFontBgColorHidden={isForBullets}
        showChangingPresetColorBtn
        fontBaseSize={info.fontBaseSize}
        requestFontSizeRatio={() => info.fontSizeRatio}
        onFontNameChange={(name) => actions.setStyle("fontName", name)}
        onFontSizeChange={(size: FontSizeValue | undefined) => actions.setStyle("fontSize", size)}
        onFontBoldSelected={() => actions.toggleStyle("isBold", true)}
        onFontItalicSelected={() => actions.toggleStyle("isItalic", true)}
        onFontUnderlineSelectd={() => actions.toggleStyle("textDecoration", "underline")}
        onFontLineThroughSelectd={() => actions.toggleStyle("textDecoration", "line-through")}
        onFontColorChange={(color) => actions.setColor("color", color)}
        onFontBgColorChange={(color) => actions.setColor("bgColor", color)}
        onRequestLocalFont={actions.requestLocalFont}
        requestPickerSettings={actions.requestColorPickerSettings}
      />
      {!isForBullets && (
        <>
          <separate-hbar />
          <ToolbarButton
            title={toolbarTooltips.getToolTipByKey("hyper-link")}
            hotkey="K"
            onPress={actions.requestLinkInput}
          >
            <Icon name="link" />
          </ToolbarButton>
          <CopyStyle info={info} actions={actions} />
        </>
      )}
      {info.isInsideLatexTable && (
        <>
          <separate-hbar />
          {info.canExport && <ExportLatex actions={actions} />}
          <ToolbarButton
            title="Add a caption to the table"
            className="text-button"
            onPress={actions.onLatexTableAddingCaption}
          >
            Caption
          </ToolbarButton>
        </>
      )}
    </>
  );
}

/**
 * The font list has no entry for undefined, so "default" stands in for it in both directions: a
 * missing mathType is shown as "default", and choosing "default" stores undefined.
 */
function MathSettings({ info, actions }: SelectionSettingsProps): ReactNode {
  const { style } = info;
  // Shared by both colour pickers. They stay open after a choice, so several colours can be tried
  // in a row, and a choice without a colour is ignored by their handlers.
  const pickerProps = {
    requestPickerSettings: actions.requestColorPickerSettings,
    showChangingPresetColorBtn: true,
    preventCloseOnSelect: true,
  };
  // The two modes exclude each other, and neither has to be set: pressing \displaystyle while
  // \textstyle is active switches over, and pressing it once more stores undefined.
  const toggleMode = (mode: "\\displaystyle" | "\\textstyle") =>
    actions.setStyle("mathModeType", style.mathModeType === mode ? undefined : mode);
  return (
    <>
      <styled-select className="font-select" data-hotkey="F">
        <MathFontSelect
          value={style.mathType ?? "default"}
          width={110}
          baseMathModeFontFamily={info.baseMathModeFontFamily}
          onChange={(key) => actions.setStyle("mathType", key === "default" ? undefined : key)}
        />
      </styled-select>
      <separate-hbar />
      <ToolbarButton
        className="displaystyle"
        title={toolbarTooltips.getToolTipByKey("displayStyle")}
        selected={style.mathModeType === "\\displaystyle"}
        hotkey="D"
        onPress={() => toggleMode("\\displaystyle")}
      >
        <SizeChange from="small" to="big" />
      </ToolbarButton>
      <ToolbarButton
        className="textstyle"
        title={toolbarTooltips.getToolTipByKey("textStyle")}
        selected={style.mathModeType === "\\textstyle"}
        hotkey="T"
        onPress={() => toggleMode("\\textstyle")}
      >
        <SizeChange from="big" to="small" />
      </ToolbarButton>
      <separate-hbar />
      <TextColorPicker
        {...pickerProps}
        value={style.color ?? "#000"}
        onItemSelect={(color) => color && actions.setColor("color", color)}
      />
      <TextBackgroundColorPicker
        {...pickerProps}
        value={style.bgColor ?? "#FFF"}
        onItemSelect={(color) => color && actions.setColor("bgColor", color)}
      />
      <separate-hbar />
      <CopyStyle info={info} actions={actions} />
      {info.canExport && (
        <>
          <separate-hbar />
          <span className="export-label">Export:</span>
          <ImageExportButton
            fixedContextHandler={actions.fixedContextHandler}
            requestMathAreaElement={actions.requestMathAreaElement}
          />
          <ExportLatex actions={actions} />
        </>
      )}
    </>
  );
}

/**
 * Both handlers end in the same action; true asks for the clipboard and false for the export.
 */
function ExportLatex({ actions }: Pick<SelectionSettingsProps, "actions">) {
  return (
    <CopyLatexButton
      onExportLatex={() => actions.exportLatex(false)}
      onCopyLatexToClipboard={() => actions.exportLatex(true)}
    />
  );
}

/**
 * Used by the text and the math controls, so a copied style lights the button whichever of them is
 * shown.
 */
function CopyStyle({ info, actions }: SelectionSettingsProps) {
  return (
    <CopyFormatButton
      selected={info.styleCopiedSelected}
      onCopyStyle={actions.onCopyStyle}
      onRemoveFormat={actions.onRemoveFormat}
    />
  );
}

interface SizeChangeProps {
  /**
   * Limits the names to the keys of sums, so a new size needs its path and width there first.
   */
  readonly from: keyof typeof sums;
  readonly to: keyof typeof sums;
}

/** One sum sign with an arrow to the other. */
function SizeChange({ from, to }: SizeChangeProps) {
  const [first, second] = [sums[from], sums[to]];
  // Leaves a gap of 3 after the first sign. From small to big, 5.5 + 3 = 8.5, so the arrow starts
  // at 9.5 and the second sign at 18.5, ending at 27.5; from big to small they start at 13 and 22
  // and end at 27.5 too, within the 30 of the view box.
  const arrow = first.width + 3;
  return (
    <svg
      width="30"
      height="16"
      viewBox="0 0 30 16"
      fill="none"
      stroke="currentColor"
      strokeWidth="1.2"
      strokeLinecap="round"
      strokeLinejoin="round"
      aria-hidden="true"
    >
      <path d={first.path} transform="translate(1)" />
      <path d="M0 8h5.5M3.5 6l2 2-2 2" transform={`translate(${arrow + 1})`} />
      <path d={second.path} transform={`translate(${arrow + 10})`} />
    </svg>
  );
}

/**
 * Each width must match the extent of its path, because SizeChange places the arrow and the second
 * sign by it. Both paths are centred on a height of 8, the line on which the arrow runs.
 */
const sums = {
  small: { path: "M5.5 5.6V4.7H0L3 8l-3 3.3h5.5v-.9", width: 5.5 },
  big: { path: "M9 4.2V2H0l5 6-5 6h9v-2.2", width: 9 },
};
