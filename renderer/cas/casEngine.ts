import type { CasBlocks, CasContext, CasRawResult, CasRequest } from "./types.ts";

type ProgressCallback = (loaded: number, total: number) => void;

/** The page's way to the computer algebra worker. */
export class CasEngineClient {
  onRunLog: ((log: string) => void) | undefined;

  get isInitialized(): boolean {
    return false;
  }

  async init(_context: CasContext, _onProgress: ProgressCallback): Promise<void> {
    throw new Error("not yet");
  }

  async run(_request: CasRequest): Promise<CasBlocks> {
    throw new Error("not yet");
  }

  async runRawCode(_code: string, _dump: boolean): Promise<CasRawResult> {
    throw new Error("not yet");
  }
}

export const casEngine = new CasEngineClient();
