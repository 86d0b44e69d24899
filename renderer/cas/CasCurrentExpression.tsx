/*
 * Shows the expression that a run would take now, as a read-only formula, with a button for each
 * suggested operation below it. The blocks are wrapped in a display-style math area for drawing,
 * while the suggestions are made from the bare blocks and the field models. Without blocks a hint
 * takes the place of both.
 */
import { type ComponentClass, useMemo } from "react";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { CompositeBlock } from "../model/records/types.ts";
import { Button } from "../ui/controls/Button.tsx";
import type { CasFieldModels } from "./casFieldModels.ts";
import { casOperations } from "./casOperations.ts";
import { keepFocus } from "./keepFocus.ts";
import { suggestCasRuns } from "./suggestCasRuns.ts";
import type { CasBlocks, CasOperationType } from "./types.ts";

interface CasCurrentExpressionProps {
  readonly blocks: CasBlocks | undefined;
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  readonly fieldModels: CasFieldModels;
  readonly isDisabled: boolean;
  readonly onRun: (type: CasOperationType, fieldModels: CasFieldModels) => void;
}

/** What an operation would work on now, and those that suit it. */
export function CasCurrentExpression(props: CasCurrentExpressionProps) {
  const { blocks, fieldModels, isDisabled, MathTypeClss, onRun } = props;
  // Hooks must run in the same order at each render, so this stands before the early return and
  // takes an empty list for missing blocks. The memo hands the editor the same model until the
  // blocks change.
  const model = useMemo(() => {
    const area: CompositeBlock = {
      ...modelFactory.createComposite("\\math-container"),
      style: { mathModeType: "\\displaystyle" },
      elements: { mathValue: modelFactory.createEditorWithSingleLineBlocks(blocks ?? []) },
    };
    return modelFactory.createEditorWithSingleLineBlocks([area]);
  }, [blocks]);
  if (!blocks) {
    return (
      <p className="cas-no-expression">
        Put the caret into a formula, or select a part of one, to compute with it.
      </p>
    );
  }
  // An empty list of blocks still comes here, as only undefined gives the hint. Each button runs
  // with the field models of its own suggestion, which may differ from those in the props.
  return (
    <section className="cas-current" aria-label="Current expression">
      <div className="cas-current-math">
        <MathTypeClss model={model} readOnly preventFocusOnCreated darkMode={false} />
      </div>
      <div className="cas-suggestions">
        {suggestCasRuns(blocks, fieldModels).map(({ type, label, fieldModels: models }) => (
          <Button
            key={type}
            compact
            title={casOperations.find((operation) => operation.type === type)?.description}
            disabled={isDisabled}
            onMouseDown={keepFocus}
            onClick={() => onRun(type, models)}
          >
            {label}
          </Button>
        ))}
      </div>
    </section>
  );
}
