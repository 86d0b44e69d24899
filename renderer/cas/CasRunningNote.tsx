/*
 * Shows nothing at first, and a note with a Stop button once it has been mounted for the time of
 * patience.
 */
import { useEffect, useState } from "react";
import { Button } from "../ui/controls/Button.tsx";
import { keepFocus } from "./keepFocus.ts";

/** Most answers come at once; what takes longer may take forever. */
const patience = 2000;

export function CasRunningNote({ onStop }: { readonly onStop: () => void }) {
  const [isLong, setIsLong] = useState(false);
  // The timer starts on mounting only and isLong never goes back, so each run needs a newly
  // mounted note.
  useEffect(() => {
    const timer = setTimeout(() => setIsLong(true), patience);
    return () => clearTimeout(timer);
  }, []);
  if (!isLong) return null;
  return (
    <div className="cas-status running" role="status">
      Still computing. You can write on meanwhile.
      <Button compact onMouseDown={keepFocus} onClick={onStop}>
        Stop
      </Button>
    </div>
  );
}
