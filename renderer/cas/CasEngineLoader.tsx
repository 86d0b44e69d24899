/*
 * Starts the engine when mounted and shows its progress until it is ready, or the failure with a
 * button to try again. The effect and that button share one start function, and its outcome
 * reaches the component only while it is mounted.
 */
import { useCallback, useEffect, useRef, useState } from "react";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { Button } from "../ui/controls/Button.tsx";
import { UiNote } from "../ui/controls/UiNote.tsx";
import type { CasEngineClient } from "./casEngine.ts";
import "./CasEngineLoader.css";
import { createCasContext } from "./createCasContext.ts";

interface CasEngineLoaderProps {
  readonly casEngine: Pick<CasEngineClient, "init">;
  readonly onLoaded: () => void;
}

/** Stands in the panel's place until the engine is ready, and starts it. */
export function CasEngineLoader({ casEngine, onLoaded }: CasEngineLoaderProps) {
  const [{ loaded, total }, setProgress] = useState({ loaded: 0, total: 2 });
  const [failure, setFailure] = useState<string>();
  const isMounted = useRef(true);
  // Holds the newest callback without making start depend on it. CasDialog passes a new function
  // at each render, which would otherwise run the effect and the start again.
  const showLoaded = useRef(onLoaded);
  showLoaded.current = onLoaded;

  const start = useCallback(() => {
    setFailure(undefined);
    const onProgress = (loaded: number, total: number) => {
      if (isMounted.current) setProgress({ loaded, total });
    };
    casEngine.init(createCasContext(symbolRegistry), onProgress).then(
      () => isMounted.current && showLoaded.current(),
      (error: Error) => isMounted.current && setFailure(error.message),
    );
  }, [casEngine]);

  useEffect(() => {
    // Set again here because the cleanup of an earlier run of the effect has made it false.
    isMounted.current = true;
    start();
    return () => {
      isMounted.current = false;
    };
  }, [start]);

  if (failure) {
    const retry = (
      <Button compact onClick={start}>
        Try again
      </Button>
    );
    return (
      <div className="cas-engine-loader">
        <UiNote tone="error" title="Computer algebra can't start" action={retry}>
          {failure}
        </UiNote>
      </div>
    );
  }
  return (
    <div className="cas-engine-loader" role="status">
      <div>CAS Engine (using SymPy) is Loading ...</div>
      <div>{getStepText(loaded, total)}</div>
      <div>{getProgressText(loaded, total)}</div>
    </div>
  );
}

/**
 * With two steps, 0 is the Python runtime, 1 the SymPy package and 2 the context, which is still
 * being started when all steps are counted.
 */
function getStepText(loaded: number, total: number): string {
  if (total <= 0) return "Preparing resources";
  if (loaded <= 0) return "Loading Python runtime";
  return loaded < total ? "Loading SymPy package" : "Starting CAS context";
}

function getProgressText(loaded: number, total: number): string {
  // Keeps a total of zero out of the division below; 1 of 2 gives "50.00% (1/2 steps)".
  if (total <= 0) return "Preparing CAS engine...";
  return `${((100 * loaded) / total).toFixed(2)}% (${loaded}/${total} steps)`;
}
