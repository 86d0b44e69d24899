import { type ComponentClass, useMemo } from "react";
import type { MathEditorProps } from "../editor-view/editorProps.ts";
import { modelFactory } from "../model/modelFactory.ts";
import { Button } from "../ui/Button.tsx";
import { casOperations } from "./casOperations.ts";
import { findSuitableOperations } from "./findSuitableOperations.ts";
import type { CasBlocks, CasOperationType } from "./types.ts";

interface CasCurrentExpressionProps {
  readonly blocks: CasBlocks | undefined;
  readonly MathTypeClss: ComponentClass<MathEditorProps>;
  readonly isDisabled: boolean;
  readonly onRun: (type: CasOperationType) => void;
}

/** What an operation would work on now, and those that suit it. */
export function CasCurrentExpression(props: CasCurrentExpressionProps) {
  const { blocks, isDisabled, MathTypeClss, onRun } = props;
  const model = useMemo(() => {
    const area = {
      ...modelFactory.createComposite("\\math-container"),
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
  return (
    <section className="cas-current" aria-label="Current expression">
      <div className="cas-current-math">
        <MathTypeClss model={model} readOnly preventFocusOnCreated darkMode={false} />
      </div>
      <div className="cas-suggestions">
        {findSuitableOperations(blocks).map((type) => {
          const { title, description } = casOperations.find((other) => other.type === type) ?? {};
          return (
            <Button
              key={type}
              compact
              title={description}
              disabled={isDisabled}
              onClick={() => onRun(type)}
            >
              {title}
            </Button>
          );
        })}
      </div>
    </section>
  );
}
