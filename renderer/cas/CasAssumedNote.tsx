import type { EditorModel } from "../model/records/types.ts";
import { Button } from "../ui/controls/Button.tsx";

interface CasAssumedNoteProps {
  readonly model: EditorModel | undefined;
  readonly onShow: () => void;
}

/** What is assumed goes on counting while its area is hidden, so it has to be seen. */
export function CasAssumedNote({ model, onShow }: CasAssumedNoteProps) {
  const assumptions = (model?.lines ?? [])
    .map(({ blocks }) =>
      blocks.map(({ type, text }) => (type === "composite" ? "…" : text)).join(""),
    )
    .filter((text) => text.trim());
  if (assumptions.length === 0) return null;
  return (
    <div className="cas-assumed">
      <span>Assuming {assumptions.join(", ")}</span>
      <Button compact onClick={onShow}>
        Show
      </Button>
    </div>
  );
}
