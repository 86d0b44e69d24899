/*
 * Renders a link that opens in a new tab and, unless `noEdit` is set, buttons that hand changing
 * and removing it to the owner.
 */
import { safeLinkAddress } from "../../model/records/safeLinkAddress.ts";
import { Button } from "../controls/Button.tsx";
import "./HyperlinkInfoPopup.css";

interface HyperlinkInfoPopupProps {
  link: string;
  noEdit?: boolean;
  /**
   * Leaving out a callback does not hide its button; only `noEdit` does, and it hides both.
   */
  onRequestChange?: () => void;
  onClear?: () => void;
}

/** Shown under a linked text. */
export function HyperlinkInfoPopup(props: HyperlinkInfoPopupProps) {
  const { link, noEdit, onRequestChange, onClear } = props;
  return (
    <div className="ui-link-popup">
      <a href={safeLinkAddress(link)} target="_blank" rel="noopener noreferrer" title={link}>
        {link}
      </a>
      {!noEdit && (
        <>
          <Button compact onClick={onRequestChange}>
            Change
          </Button>
          <Button compact onClick={onClear}>
            Remove
          </Button>
        </>
      )}
    </div>
  );
}
