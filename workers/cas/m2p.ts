import type { CasRequest } from "../../renderer/cas/types.ts";

/** Turns a request into the Python program that answers it. */
export class ProgramConverter {
  readonly constantTextFuncSet: ReadonlySet<string>;

  constructor(constantTextFuncSet: ReadonlySet<string>) {
    this.constantTextFuncSet = constantTextFuncSet;
  }

  convert(_request: CasRequest): string {
    throw new Error("not yet");
  }
}
