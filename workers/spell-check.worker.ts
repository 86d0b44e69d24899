// Checks spelling in one language, which the first message names. The page starts another worker
// for another language or dictionary.
import type {
  WorkerRpcAnswer,
  WorkerRpcRequest,
} from "../renderer/model/environment/WorkerRpcClient.ts";
import type {
  SpellCheckInit,
  SpellCheckMessage,
  SpellCheckRequest,
} from "../renderer/spellcheck/types.ts";
import { dictionaryLoader } from "./spell-check/dictionaryLoader.ts";
import { LoadReporter } from "./spell-check/LoadReporter.ts";
import { SpellChecker } from "./spell-check/SpellChecker.ts";
import { createHunspell, loadHunspell } from "./spell-check/spellEngine.ts";
import type { WorkerPort } from "./WorkerPort.ts";

const port = self as unknown as WorkerPort<
  WorkerRpcRequest<SpellCheckRequest>,
  WorkerRpcAnswer<SpellCheckMessage>
>;
/**
 * Undefined until an init comes, then the one load that later requests wait for.
 */
let ready: Promise<SpellChecker> | undefined;

port.onmessage = async ({ data: { id, data: request } }) => {
  if (request.action === "init") {
    // A second init finds the promise there and starts nothing. An init gets no answer under its
    // own id; the events of the reporter tell how it went.
    ready ??= load(request);
    // Whoever asks for something hears of a failure, too.
    ready.catch(() => {});
    return;
  }
  try {
    if (!ready) throw new Error("Error on Init Spellcheck");
    // Requests that come in during the load wait here and are answered once it ends.
    const checker = await ready;
    port.postMessage({ id, data: checker.answer(request) });
  } catch (error) {
    port.postMessage({ id, errorMsg: messageOf(error) });
  }
};

async function load(init: SpellCheckInit): Promise<SpellChecker> {
  const reporter = new LoadReporter((event) => port.postMessage({ id: "all", data: event }));
  reporter.start();
  // Reports the problem and throws the error on, so that `ready` rejects and whoever waits for it
  // gets an errorMsg.
  const fail = (problem: string) => (error: unknown) => {
    reporter.fail(`${problem} (${messageOf(error)})`);
    throw error;
  };
  // Not awaited yet, so that engine and dictionary load side by side.
  const engine = loadHunspell().catch(fail("Error on Loading Spell Checker"));
  const dictionary = dictionaryLoader
    .load(init, reporter.progress)
    .catch(fail("Error on Loading Spell check Dictionaries"));
  // A branch of its own, whose catch only prevents an unhandled rejection here. The failure itself
  // still reaches the Promise.all below.
  dictionary.then(reporter.dictionaryLoaded).catch(() => {});
  // The engine gives no value that is needed, but it has to be loaded before createHunspell runs.
  const [files] = await Promise.all([dictionary, engine]);
  const hunspell = await createHunspell(files).catch(fail("Error on Loading Spell Checker"));
  reporter.finish();
  return new SpellChecker(hunspell, init.language);
}

const messageOf = (error: unknown): string =>
  (error instanceof Error && error.message) || "Error on Init Spellcheck";
