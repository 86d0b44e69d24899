/*
 * Draws the section in which assumptions for all runs are typed, one per line, with examples in a
 * tooltip. The props go on unchanged to a math field with a fixed cache key, so the field keeps
 * its own edits and hands each change to onModelChanged.
 */
import type { ComponentClass } from "react";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import type { EditorModel } from "../model/records/types.ts";
import { InfoIconTooltip } from "../ui/controls/InfoIconTooltip.tsx";
import { CasFieldMathInput } from "./CasFieldMathInput.tsx";

interface CasAssumingAreaProps {
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  readonly model: EditorModel | undefined;
  readonly onModelChanged: (model: EditorModel) => void;
}

export function CasAssumingArea(props: CasAssumingAreaProps) {
  const examples = (
    <>
      Examples:
      <code>positive(x)</code>
      <code>integer(n)</code>
      <code>j=i</code>
    </>
  );
  // The ref is a function of the module, so React calls it only on mounting and unmounting; an
  // inline one would scroll at each render.
  return (
    <section ref={bringIntoView} className="cas-assuming" aria-label="Assuming">
      <div className="cas-assuming-head">
        <h3>Assuming</h3>
        <span>One assumption per line, applied to every run</span>
        <InfoIconTooltip msg={examples} label="Examples of assumptions" />
      </div>
      <CasFieldMathInput
        {...props}
        cacheKey="global-assumptions"
        label="Assumptions"
        width="100%"
        height={74}
        multiline
      />
    </section>
  );
}

/** It stands above the cards, which may have been scrolled when it is asked for. */
function bringIntoView(area: HTMLElement | null): void {
  area?.scrollIntoView({ block: "nearest" });
}
