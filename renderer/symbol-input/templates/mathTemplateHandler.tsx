/*
 * Shows the template manager as a dialog drawn by the editor. Opening asks the target to render
 * this handler, render then builds the dialog from the provider's templates, and closing takes the
 * handler away again.
 */
import type { ReactNode } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { MathTemplates } from "../../services/MathTemplateProvider.ts";
import { CustomMathManagerDialog } from "./CustomMathManagerDialog.tsx";

/** Lets the user manage the templates that the suggestion box offers. */
export class MathTemplateHandler extends EditorHandler {
  showMathTemplate = (): void => {
    const { mathTemplateProvider, mathTemplatesDisable } = this.target.props;
    // Without a provider, or with templates disabled, the call does nothing.
    if (mathTemplateProvider && !mathTemplatesDisable) this.target.requestRender(this);
  };

  private readonly close = (): void => this.target.closeRender(this);

  /**
   * The promise settles with the provider's own, so its failure reaches the dialog.
   */
  private readonly save = async (templates: MathTemplates): Promise<void> =>
    this.target.props.mathTemplateProvider?.saveTemplates(templates);

  render(): ReactNode {
    return (
      <CustomMathManagerDialog
        templates={this.target.props.mathTemplateProvider?.getTemplates() ?? { items: [] }}
        mtSettings={this.target.getMathTypeSettings()}
        onSaveTemplates={this.save}
        onClose={this.close}
      />
    );
  }
}
