import { useEffect, useRef } from "react";
import { Button } from "../ui/controls/Button.tsx";

interface SmartReloadButtonProps {
  readonly onReload: () => void;
  readonly reloadReason?: string | undefined;
  readonly loading?: boolean | undefined;
}

/** After these a reload always helps. */
const reasonsForReload = [
  "Client state is too old!",
  "Connection Token expired",
  "Can not reacquire, siteid exists",
  "No Active Session on Server",
];
const mostAutomaticReloads = 41;
const reloadDelay = 500;

/** Of the whole page: a service that always refuses must not be asked for ever. */
let automaticReloads = 0;

/** Reloads the document; for known reasons by itself, once. */
export function SmartReloadButton({ loading, onReload, reloadReason }: SmartReloadButtonProps) {
  const hasReloaded = useRef(false);
  const reload = useRef(onReload);
  reload.current = onReload;
  useEffect(() => {
    const isKnown = reasonsForReload.some((reason) => reloadReason?.includes(reason));
    if (!isKnown) return undefined;
    const timer = setTimeout(() => {
      if (hasReloaded.current || automaticReloads >= mostAutomaticReloads) return;
      automaticReloads += 1;
      hasReloaded.current = true;
      reload.current();
    }, reloadDelay);
    return () => clearTimeout(timer);
  }, [reloadReason]);
  return (
    <Button dialogAction className="btn-large" loading={loading} onClick={onReload}>
      {" Reload "}
    </Button>
  );
}
