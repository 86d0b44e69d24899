/*
 * Plays the server's part of the collaboration protocol in memory, with peers as its connections.
 * A peer first sends a connect text, which makes or finds its participant; a sync request then
 * gives that participant a site and sends the document with the changes behind it. From then on
 * changes are stored, acknowledged and relayed to the others, while commands are answered to the
 * one who asked. The stored list of changes and each participant's count into it decide what is
 * sent after a reconnection, so the list only grows and keeps its order.
 */
import type { EditorModel } from "../../model/records/types.ts";
import { colDocDataConverter } from "../colDocDataConverter.ts";
import { colMessageCodec } from "../colMessageCodec.ts";
import { MessageIdSet, toIdKey } from "../MessageIdSet.ts";
import { closeCodes } from "../sessionTypes.ts";
import type { ColDocData, MessageId, Party } from "../types.ts";

/** One end of a websocket. */
export interface Peer {
  send(text: string): void;
  close(code?: number, reason?: string): void;
}

interface Participant {
  /**
   * Sent to the client after "###ready:" and expected back as `resumeKey` when it reconnects.
   */
  readonly key: string;
  /**
   * Undefined until the participant asks for a sync. Without it nothing is relayed to them, and
   * their own messages are dropped unless the header has no site either.
   */
  party: Party | undefined;
  /**
   * Undefined while the connection is broken; the participant stays in the list and can be resumed
   * by key.
   */
  peer: Peer | undefined;
  /** How many of the room's changes it was sent. */
  received: number;
}

/**
 * The frame is kept as it was relayed, so a later catch-up sends the same text again.
 */
interface StoredChange {
  readonly id: MessageId;
  readonly frame: string;
}

/**
 * A collaboration service for tests: it keeps one document, passes on what its participants send,
 * and can be told to lose messages or to break connections.
 */
export class CollaborationService {
  readonly log: string[] = [];
  /** Relays that are dropped before they reach anybody. */
  losses = 0;
  /** Milliseconds by which relays come late. */
  delay = 0;
  isDown = false;
  /** What comes in is lost, and nobody is told. */
  isDeaf = false;
  /** As if the programs of those who write now made other messages of theirs. */
  tamper: ((body: string) => string) | undefined;
  /** The newest copy of the document, which a newcomer gets with the changes behind it. */
  #document: ColDocData;
  /** So many changes are in that copy. */
  #includedChanges = 0;
  /**
   * Number of changes at the moment a copy was asked for. It becomes `#includedChanges` only when
   * the answer comes, because changes may be stored in between.
   */
  #requestedChanges = 0;
  readonly #changes: StoredChange[] = [];
  readonly #participants: Participant[] = [];
  /**
   * Sites count up from 1 and aren't given twice, not even after `forgetParticipants`; 0 belongs
   * to the service as owner of the first document.
   */
  #lastSite = 0;

  constructor(model: EditorModel) {
    this.#document = colDocDataConverter.toDocData({
      type: "in-sync",
      model,
      messageIds: [],
      dataOwner: { rd: "service", siteId: 0 },
    });
  }

  get changeCount(): number {
    return this.#changes.length;
  }

  /** Gives what the peer's texts and its end are handed to. */
  accept(peer: Peer): { receive(text: string): void; closed(): void } {
    // Set by the connect text; whatever comes before it is ignored. Comparing peers also shuts out
    // an old connection once the participant has resumed on a new one.
    let participant: Participant | undefined;
    return {
      receive: (text) => {
        if (text.startsWith("###connect:")) {
          participant = this.#connect(peer, JSON.parse(text.slice("###connect:".length)));
        } else if (participant?.peer === peer && !this.isDeaf) this.#receive(participant, text);
      },
      closed: () => {
        // A late end of the old connection must not remove the peer that has replaced it.
        if (participant?.peer === peer) participant.peer = undefined;
      },
    };
  }

  /** Every connection breaks; what is on its way is lost. */
  breakConnections(): void {
    for (const participant of this.#participants) {
      const { peer } = participant;
      // Cleared before closing, so that a `closed` call set off by `close` finds nothing left to
      // do.
      participant.peer = undefined;
      peer?.close();
    }
  }

  /** As after a restart: nobody can take up a broken connection. */
  forgetParticipants(): void {
    // Has to come first, since it walks the list that is emptied next. The document and the
    // changes stay.
    this.breakConnections();
    this.#participants.length = 0;
  }

  /** Tells the others that somebody has left for good. */
  dismiss(siteId: number): void {
    for (const each of this.#participants) {
      sendCommand(each, { type: "s2c-party-removed", siteId });
    }
  }

  /** Asks a participant for the document, so that newcomers don't need the old changes. */
  requestDocument(): void {
    const msIdentifiers = this.#changes.slice(-100).map(({ id }) => id);
    // Noted together with the request: if 5 changes exist now and 2 more arrive before the answer,
    // the copy counts as holding 5, and a newcomer is sent the other 2.
    this.#requestedChanges = this.#changes.length;
    const participant = this.#participants.find(({ peer }) => peer);
    if (participant) {
      sendCommand(participant, { type: "s2c-request-save", msgId: "save", msIdentifiers });
    }
  }

  getDocument = (): ColDocData => this.#document;

  #connect(
    peer: Peer,
    { resumeKey, token }: { resumeKey?: string; token: string },
  ): Participant | undefined {
    const known = this.#participants.find(({ key }) => key === resumeKey);
    if (known) {
      // The participant keeps party and site. The client is told that it is ready, then gets the
      // changes it missed, and only then the start of the resync with the last 300 ids.
      known.peer = peer;
      peer.send(`###ready:${known.key}`);
      this.#catchUp(known);
      const msIdentifiers = this.#changes.slice(-300).map(({ id }) => id);
      sendCommand(known, { type: "s2c-resync-start", msIdentifiers });
      return known;
    }
    if (resumeKey) {
      // A key that no participant has can't be resumed. The client gets a closing with a reason
      // text that the message presenter knows.
      peer.close(closeCodes.reloadRequired, "No Active Session on Server");
      return undefined;
    }
    const participant = { key: `${token}-${Math.random()}`, party: undefined, peer, received: 0 };
    this.#participants.push(participant);
    peer.send(`###ready:${participant.key}`);
    return participant;
  }

  #catchUp(participant: Participant): void {
    // With `received` at 3 and 5 changes stored, the last two frames go out and the count becomes
    // 5. The bulk message is sent even when nothing was missed.
    const missed = this.#changes.slice(participant.received).map(({ frame }) => frame);
    participant.received = this.#changes.length;
    participant.peer?.send(colMessageCodec.bulk(missed));
  }

  #receive(from: Participant, text: string): void {
    // The check comes back unchanged as its own answer.
    if (text.startsWith("###wsStatusCheck:")) from.peer?.send(text);
    else if (text.startsWith("###$log:")) this.log.push(text);
    else {
      const frame = colMessageCodec.parseMessage(text);
      if (frame.type === "001") this.#handleCommand(from, frame.command as Command, frame.rawTexts);
      if (frame.type !== "002") return;
      const { header, rawTexts } = frame;
      // A tampered message keeps its header, and thus its id, but carries only the changed first
      // text.
      const sent = this.tamper
        ? colMessageCodec.syncMessage(header as Header, [this.tamper(rawTexts[0] ?? "")])
        : text;
      this.#takeMessage(from, header as Header, sent);
    }
  }

  #takeMessage(from: Participant, header: Header, frame: string): void {
    // Nobody writes in another's name.
    if (header.siteId !== from.party?.siteId) return;
    if (header.type === "crdt") {
      const id: MessageId = [header.siteId, header.lamport];
      // A change that is already stored stops here: it is neither acknowledged nor relayed again.
      if (!this.#store(id, frame)) return;
      for (const each of this.#participants) {
        sendCommand(each, { type: "s2c-sent-messages-received", msIdentifiers: [id] });
      }
    }
    // Messages that aren't changes are passed on without being stored, so a participant who is
    // away never gets them.
    this.#relay(from, frame, header.type === "crdt");
  }

  #store(id: MessageId, frame: string): boolean {
    if (this.#changes.some((change) => toIdKey(change.id) === toIdKey(id))) return false;
    this.#changes.push({ id, frame });
    return true;
  }

  #relay(from: Participant, frame: string, isChange: boolean): void {
    const isLost = isChange && this.losses > 0;
    if (isLost) this.losses -= 1;
    for (const each of this.#participants) {
      if (!each.peer || !each.party) continue;
      // Counted even when the change is lost or late, so a catch-up won't bring it. A client has
      // to notice the gap and ask for the message by id. Participants who are away were skipped
      // above and keep their old count.
      if (isChange) each.received = this.#changes.length;
      if (each === from || isLost) continue;
      // The peer is looked up when the timer fires: after a break the frame is dropped, after a
      // reconnection it goes to the new peer.
      if (this.delay > 0) setTimeout(() => each.peer?.send(frame), this.delay);
      else each.peer.send(frame);
    }
  }

  #handleCommand(from: Participant, command: Command, rawTexts: readonly (string | undefined)[]) {
    const { msIdentifiers = [], msgId } = command;
    const wanted = new MessageIdSet(msIdentifiers);
    const held = new MessageIdSet(this.#changes.map(({ id }) => id));
    const missingIds = held.exclude(msIdentifiers);
    switch (command.type) {
      case "c2s-request-sync":
        this.#startSync(from);
        break;
      case "c2s-request-server-messages": {
        const found = this.#changes.filter(({ id }) => wanted.hasId(id));
        from.peer?.send(colMessageCodec.bulk(found.map(({ frame }) => frame)));
        const type = "s2c-request-server-messages-response";
        sendCommand(from, { type, msgId, rsSentCount: found.length });
        break;
      }
      case "c2s-check-server-ids-for-mine": {
        const type = "s2c-server-ids-check-for-mine-result";
        sendCommand(from, { type, msgId, msIdentifiers, missingIds });
        break;
      }
      case "c2s-check-server-ids": {
        const valid = missingIds.length === 0;
        sendCommand(from, { type: "s2c-server-ids-check-result", msgId, msIdentifiers, valid });
        break;
      }
      case "c2s-resend-missing-messages": {
        // Each resent frame runs through the same path as a fresh one, so the site check and the
        // duplicate check hold for it too. All of them are handled before the answer is sent.
        for (const frame of rawTexts) this.#receive(from, frame ?? "");
        const type = "s2c-resend-missing-messages-response";
        sendCommand(from, { type, msgId, msIdentifiers, value: "ok" });
        break;
      }
      case "c2s-request-save-response": {
        const [model, crdt, meta] = rawTexts;
        // An answer without model or meta leaves the old copy in place; `crdt` may be absent.
        if (!model || !meta) break;
        this.#document = { model, crdt, meta };
        this.#includedChanges = this.#requestedChanges;
      }
    }
  }

  #startSync(from: Participant): void {
    const siteId = ++this.#lastSite;
    // Set before the parties are collected, so the newcomer is in the list that it receives.
    from.party = { siteId, displayName: `Person ${siteId}`, anonymous: false };
    const parties = this.#participants.flatMap(({ party }) => party ?? []);
    // One above the highest number in use: stored lamports 3 and 7 give 8, and an empty list gives
    // 1.
    const lamport = 1 + Math.max(0, ...this.#changes.map(({ id }) => id[1]));
    const { crdt, meta, model } = this.#document;
    const command = { type: "s2c-sync-start", lamport, siteId, parties };
    from.peer?.send(colMessageCodec.command(command, [model, crdt, meta]));
    // The document just sent holds this many changes, so the catch-up starts right behind them. It
    // has to follow the sync start, which brings the document that the changes build on.
    from.received = this.#includedChanges;
    this.#catchUp(from);
    for (const each of this.#participants) {
      if (each !== from) sendCommand(each, { type: "s2c-party-added", party: from.party });
    }
  }
}

interface Header {
  readonly type: string;
  readonly siteId: number;
  readonly lamport: number;
}

interface Command {
  readonly type: string;
  readonly msgId?: string;
  readonly msIdentifiers?: readonly MessageId[];
}

/**
 * Does nothing for a participant whose connection is broken; commands aren't kept for later.
 */
function sendCommand({ peer }: Participant, command: object): void {
  peer?.send(colMessageCodec.command(command));
}
