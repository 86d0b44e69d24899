/*
 * Renders read-only editors for the headers and footers of a print job and gives out their HTML
 * elements. The models are built once from the print info, and refs collect the mounted editors by
 * region and side. After mounting, `waitForReady` comes first and `extractHtmlElements` second,
 * since the elements may be incomplete while an editor still has updates to do.
 */
import { Component, type ReactNode } from "react";
import { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { FixedContextHandler } from "../editor-view/types.ts";
import { idGenerator } from "../model/records/idGenerator.ts";
import type {
  EditorModel,
  HeaderFooterRegion,
  LineModel,
  PageSettings,
} from "../model/records/types.ts";
import type { PrintContext } from "./PrintContext.ts";
import { printInfoDefaults } from "./printInfoDefaults.ts";
import type { HeaderFooterElements, PageMargins, PageSide } from "./types.ts";

interface HeaderFooterPrintRendererProps {
  readonly fixedContextHandler: FixedContextHandler;
  readonly context: PrintContext;
}

const sides: readonly PageSide[] = ["header", "footer"];

/**
 * Gives the lines a new id on each call, so two models of the same lines count as different ones.
 * The page settings are reduced to what a header or footer uses.
 */
export function createHeaderFooterModel(
  lines: readonly LineModel[],
  settings: PageSettings,
): EditorModel {
  const pageSettings = printInfoDefaults.extractPageSettingsForHeaderFooter(settings);
  return { id: idGenerator.nextId(), lines, pageSettings };
}

/** Draws the header and the footer of every region out of sight, so that pages can copy them. */
export class HeaderFooterPrintRenderer extends Component<HeaderFooterPrintRendererProps> {
  /** By region, the main one first. */
  private readonly models = this.getRegions().map((region) => this.createModels(region));
  /**
   * One empty record for each region, filled by the refs in `render`. It has to come after
   * `models`, because fields are initialized in the order they are written.
   */
  private readonly editors: Partial<Record<PageSide, MathEditor>>[] = this.models.map(() => ({}));

  private getRegions(): readonly HeaderFooterRegion[] {
    // Documents with a single region may have no `moreHdFtRegions`; the list then holds just the
    // main one.
    const { headerFooterModel, moreHdFtRegions = [] } = this.props.context.printInfo;
    return [headerFooterModel, ...moreHdFtRegions];
  }

  private createModels(region: HeaderFooterRegion): Readonly<Record<PageSide, EditorModel>> {
    const settings = this.props.fixedContextHandler.getMtFuncs().getPageSettings();
    return {
      header: createHeaderFooterModel(region.header, settings),
      footer: createHeaderFooterModel(region.footer, settings),
    };
  }

  /**
   * The models are fixed at creation, so a render for new props would show nothing new in them.
   * Another print context needs a new instance.
   */
  override shouldComponentUpdate(): boolean {
    return false;
  }

  async waitForReady(): Promise<void> {
    // A ref that was cleared leaves an undefined entry, which is dropped here.
    const editors = this.editors.flatMap((region) => Object.values(region)).filter(Boolean);
    // Without this, waiting for an empty list would succeed at once, and the caller would go on to
    // extract elements that don't exist.
    if (editors.length === 0) throw new Error("Header/footer editors are not mounted");
    await Promise.all(editors.map((editor) => editor.rootBatchUpdater.waitFree()));
  }

  extractHtmlElements(): HeaderFooterElements {
    // The order of `getRegions` carries through: with two further regions, index 0 becomes `main`
    // and indexes 1 and 2 become `others`. The cast takes it that both sides are mounted.
    const [main, ...others] = this.editors.map(
      ({ header, footer }) =>
        ({
          header: header?.getMathTypeHtmlElement(),
          footer: footer?.getMathTypeHtmlElement(),
        }) as PageMargins,
    );
    return { main: main as PageMargins, others };
  }

  override render(): ReactNode {
    // The editors get the width of the page's content, so that lines wrap as they will on the
    // page.
    const { width } = this.props.context.contentSizePixel();
    return (
      <div className="hd-ft-cloned" style={{ width }} aria-hidden>
        {this.models.flatMap((region, index) =>
          sides.map((side) => (
            <MathEditor
              key={region[side].id}
              ref={(editor) => {
                // React passes null when the editor unmounts; it is stored as undefined, so that
                // no unmounted editor is waited for or read.
                Object.assign(this.editors[index] ?? {}, { [side]: editor ?? undefined });
              }}
              readOnly
              restrictedView
              darkMode={false}
              model={region[side]}
              style={printInfoDefaults.mathtypeStyleForHeaderFooter}
            />
          )),
        )}
      </div>
    );
  }
}
