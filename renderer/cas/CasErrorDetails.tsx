import { Icon } from "../ui/icons/icons.tsx";
import { describeCasFailure } from "./casFailure.ts";

interface CasErrorDetailsProps {
  readonly message: string;
  readonly onClose: () => void;
}

export function CasErrorDetails({ message, onClose }: CasErrorDetailsProps) {
  return (
    // biome-ignore lint/a11y/useKeyWithClickEvents: the close mark is there for the keyboard
    <div className="cas-error-layer" onClick={onClose}>
      {/* biome-ignore lint/a11y/useKeyWithClickEvents: only keeps the press from the layer */}
      <div
        role="dialog"
        aria-label="Error Details"
        className="cas-error-box"
        onClick={(event) => event.stopPropagation()}
      >
        <header>
          <Icon name="warning" />
          <h3>Error Details</h3>
          <button type="button" className="cas-icon-button" aria-label="Close" onClick={onClose}>
            <Icon name="close" size={14} />
          </button>
        </header>
        <pre>{describeCasFailure(message).text}</pre>
      </div>
    </div>
  );
}
