import type { SpellCheckLoadingEvent } from "../editor-view/types.ts";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { logService } from "../model/environment/logService.ts";
import { spellLanguages } from "../model/environment/spellLanguages.ts";
import { WorkerRpcClient, type WorkerRpcResult } from "../model/environment/WorkerRpcClient.ts";
import type { SpellCheckLanguage } from "../model/records/types.ts";
import type {
  SpellCheckAnswer,
  SpellCheckMessage,
  SpellCheckQuestion,
  SpellCheckRequest,
} from "./types.ts";

type LoadingListener = (language: SpellCheckLanguage, event: SpellCheckLoadingEvent) => void;

interface SpellCheckWall {
  readonly wall: WorkerRpcClient<SpellCheckRequest, SpellCheckMessage>;
  readonly language: SpellCheckLanguage;
  hasFailed: boolean;
}

const walls = new Map<string, SpellCheckWall>();
const listeners = new Set<LoadingListener>();

/**
 * One worker for each language in use, shared by all documents. It keeps its dictionary as long as
 * the page lives.
 */
export const spellCheckWorkers = {
  /** Starts to load the dictionary before the first word is asked for. */
  preload(language: SpellCheckLanguage): void {
    if (language !== "none") getWall(language);
  },

  /** Of requests with one id that wait, only the newest is asked. */
  request: (
    question: SpellCheckQuestion,
    language: SpellCheckLanguage,
    requestId: string,
  ): Promise<WorkerRpcResult<SpellCheckAnswer>> =>
    // Everything else the worker says goes to everybody.
    getWall(language).wall.request(question, requestId) as Promise<
      WorkerRpcResult<SpellCheckAnswer>
    >,

  /** A dictionary that failed to load is tried again only when the user asks for it. */
  retryLoadingSpellCheck(language: SpellCheckLanguage): void {
    const key = spellLanguages.langToUniqkey(language);
    const known = walls.get(key);
    if (!known?.hasFailed) return;
    logService.info("retry to load spellcheck");
    known.wall.terminate();
    walls.set(key, initWall(language));
  },

  /** Hears how every language loads, until the returned function is called. */
  onLoading(listener: LoadingListener): () => void {
    listeners.add(listener);
    return () => listeners.delete(listener);
  },
};

function getWall(language: SpellCheckLanguage): SpellCheckWall {
  const key = spellLanguages.langToUniqkey(language);
  const known = walls.get(key);
  if (known && versionOf(known.language) === versionOf(language)) return known;
  if (known) {
    logService.info("language version changed");
    known.wall.terminate();
  }
  const wall = initWall(language);
  walls.set(key, wall);
  return wall;
}

const versionOf = (language: SpellCheckLanguage) =>
  typeof language === "string" ? undefined : language.ver;

function initWall(language: SpellCheckLanguage): SpellCheckWall {
  const handleLoading = (event: SpellCheckLoadingEvent) => {
    if (event.type === "spell-check-loaded-result" && event.status === "error") {
      entry.hasFailed = true;
    }
    for (const listener of listeners) listener(language, event);
  };
  const wall = new WorkerRpcClient<SpellCheckRequest, SpellCheckMessage>(
    () =>
      new Worker(new URL("../../workers/spell-check.worker.ts", import.meta.url), {
        type: "module",
      }),
    {
      onAllMsg: (message) => handleLoading(message as SpellCheckLoadingEvent),
      onWorkerError: () =>
        handleLoading({
          type: "spell-check-loaded-result",
          status: "error",
          errMsg: "Error on Loading Worker",
        }),
    },
  );
  const entry: SpellCheckWall = { wall, language, hasFailed: false };
  wall.requestAndIgnore({
    action: "init",
    language,
    downloadAndUsingLocalDic: appEnvironment.downloadAndUsingLocalDic(),
    dictionaryHost: appEnvironment.getDictionaryHost(),
  });
  return entry;
}
