import type { CaptionKind } from "../../editor-view/types.ts";
import { captionModels } from "../../model/records/captionModels.ts";
import type { CaptionKindSettings, PageSettings } from "../../model/records/types.ts";
import { captionPrefixBuilder, type ResolvedCaptions } from "./captionPrefixBuilder.ts";

interface PageRequests {
  readonly getRootElement: () => HTMLElement | null;
  readonly getPageSettings: () => PageSettings;
}

type KindSettings = Readonly<Record<CaptionKind, CaptionKindSettings | undefined>>;

const kinds = ["diagram", "image", "table"] as const;

/** All sequences of captions in a document. Kinds can share one, so there may be fewer than three. */
export class CaptionNumberingStates {
  private readonly requests: PageRequests;
  private internalStateArr: readonly CaptionNumberingState[] = [];
  /** What the list was built from: other entries make another list. */
  private lastCaps: KindSettings | undefined;
  private anyCaptionNotified = true;

  constructor(requests: PageRequests) {
    this.requests = requests;
  }

  notifyCaptionNumbering(kind: CaptionKind): void {
    this.anyCaptionNotified = true;
    for (const state of this.getInternalStates()) state.notifyCaptionNumbering(kind);
  }

  notifyCaptionRef(): void {
    this.anyCaptionNotified = true;
  }

  /** Captions that are numbered within sections take their number from them. */
  notifySectionChange(): void {
    for (const state of this.getInternalStates()) {
      if (state.numeringType === "default") continue;
      this.anyCaptionNotified = true;
      for (const kind of state.rTypes) state.notifyCaptionNumbering(kind);
    }
  }

  /** Returns all captions by the ids of their blocks, when one or a reference has changed. */
  processCaptionNumbering(): ResolvedCaptions | undefined {
    const states = this.getInternalStates();
    if (!this.anyCaptionNotified) return undefined;
    this.anyCaptionNotified = false;
    return new Map(states.flatMap((state) => [...state.processCaptionNumbering()]));
  }

  getInternalStates(
    settings: PageSettings = this.requests.getPageSettings(),
  ): readonly CaptionNumberingState[] {
    const { lastCaps } = this;
    const isCurrent =
      lastCaps &&
      kinds.every((kind) => lastCaps[kind] === captionModels.captionModelFromType(settings, kind));
    if (isCurrent) return this.internalStateArr;
    const caps = {
      diagram: captionModels.captionModelFromType(settings, "diagram"),
      image: captionModels.captionModelFromType(settings, "image"),
      table: captionModels.captionModelFromType(settings, "table"),
    };
    this.lastCaps = caps;
    this.anyCaptionNotified = true;
    this.internalStateArr = findSequences(caps).map(
      ([types, rule]) => new CaptionNumberingState(types, rule, this.requests),
    );
    return this.internalStateArr;
  }
}

/** The captions that are counted together. */
export class CaptionNumberingState {
  readonly rTypes: readonly CaptionKind[];
  readonly numeringType: string;
  private readonly requests: PageRequests;
  private needCaption = true;
  private lastResolvedMap: ResolvedCaptions = new Map();

  constructor(rTypes: readonly CaptionKind[], numeringType: string, requests: PageRequests) {
    this.rTypes = rTypes;
    this.numeringType = numeringType;
    this.requests = requests;
  }

  notifyCaptionNumbering(kind: CaptionKind): void {
    if (this.rTypes.includes(kind)) this.needCaption = true;
  }

  processCaptionNumbering(): ResolvedCaptions {
    const root = this.requests.getRootElement();
    if (root && this.needCaption) {
      this.needCaption = false;
      this.lastResolvedMap = captionPrefixBuilder.buildPrefix(
        root,
        this.rTypes,
        this.numeringType,
        this.requests.getPageSettings(),
      );
    }
    return this.lastResolvedMap;
  }
}

/**
 * A kind that shares with another one is counted with it, also over a third one. Where the sharing
 * goes round in a circle, each kind counts for itself.
 */
function findSequences(caps: KindSettings): (readonly [readonly CaptionKind[], string])[] {
  const sharedWith = (kind: CaptionKind): CaptionKind | undefined =>
    kinds.find((other) => caps[kind]?.numeringType === `sw-${other}`);
  const withFollowers = (kind: CaptionKind): CaptionKind[] => [
    kind,
    ...kinds.filter((other) => sharedWith(other) === kind).flatMap(withFollowers),
  ];
  const sequences = kinds
    .filter((kind) => !sharedWith(kind))
    .map((kind) => [withFollowers(kind), caps[kind]?.numeringType ?? "default"] as const);
  const counted = new Set(sequences.flatMap(([types]) => types));
  const left = kinds.filter((kind) => !counted.has(kind));
  return [...sequences, ...left.map((kind) => [[kind], "default"] as const)];
}
