import type { CasPython } from "./CasRequestProcessor.ts";
import { prelude } from "./prelude.ts";

/** What the service answers to a program. */
type ServiceAnswer =
  | { readonly type?: undefined; readonly json: string; readonly log: string }
  | { readonly type: "error"; readonly errorMessage: string; readonly log: string };

/** Runs programs in a Python service on this machine, in place of the embedded runtime. The service
 * remembers nothing, so the prelude travels with every program. */
export class PythonServiceRunner implements CasPython {
  readonly hasStopped = false;
  private readonly servicePort: number;

  constructor(servicePort = 4892) {
    this.servicePort = servicePort;
  }

  async run(program: string): Promise<readonly [dump: unknown, log: string]> {
    const response = await this.runRequest("run", `\n${prelude}\n${program}`);
    const answer: ServiceAnswer = await response.json();
    if (answer.type === "error") throw new Error(`${answer.log}\n${answer.errorMessage}`);
    return [JSON.parse(answer.json), `${answer.log}\n${answer.json}`];
  }

  async runRaw(code: string): Promise<string> {
    try {
      return await (await this.runRequest("raw-run", code)).text();
    } catch (error) {
      console.error(error);
      return (error as Error).message;
    }
  }

  private async runRequest(path: "run" | "raw-run", code: string): Promise<Response> {
    const response = await fetch(`http://127.0.0.1:${this.servicePort}/${path}`, {
      method: "POST",
      headers: { "Content-Type": "application/json" },
      body: JSON.stringify({ code }),
    }).catch((cause) => {
      throw new Error("NetworkError for: ", { cause });
    });
    if (!response.ok) throw new Error(`${response.statusText} : ${response.url}`);
    return response;
  }
}
