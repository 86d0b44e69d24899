/*
 * Speaks the server side of the WebSocket protocol by hand, on the raw sockets of Node's HTTP
 * server. An upgrade request gets the handshake, and from then on `connect` owns the traffic: it
 * cuts the incoming bytes into frames, joins fragments to messages and passes them to a room's
 * service. The room is unknown at the handshake; it is picked by the first message that names a
 * document in `rooms`. Answers go back through `writeFrame`.
 */
import { createHash } from "node:crypto";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import type { Duplex } from "node:stream";
import type { CollaborationService } from "./CollaborationService.ts";

const text = 1;
const close = 8;
const ping = 9;
const pong = 10;

/** Serves each room to the websockets that ask for its document. Gives the port. */
export async function serveWebSockets(rooms: ReadonlyMap<string, CollaborationService>) {
  const sockets = new Set<Duplex>();
  // A plain HTTP request gets 426, "Upgrade Required".
  const server = createServer((_request, response) => response.writeHead(426).end());
  server.on("upgrade", ({ headers }, socket) => {
    // The handshake of RFC 6455: the client's key with the protocol's fixed text behind it, hashed
    // and sent back. A browser gives up the connection if the result differs.
    const key = `${headers["sec-websocket-key"]}258EAFA5-E914-47DA-95CA-C5AB0DC85B11`;
    const accept = createHash("sha1").update(key).digest("base64");
    socket.write(
      `HTTP/1.1 101 Switching Protocols\r\nUpgrade: websocket\r\nConnection: Upgrade\r\nSec-WebSocket-Accept: ${accept}\r\n\r\n`,
    );
    // Closing the server does not end sockets that are open, so `stop` needs its own list of them.
    sockets.add(socket);
    connect(socket, rooms);
    socket.on("close", () => sockets.delete(socket));
  });
  // Port 0 lets the system choose a free one, which is known only once the server listens.
  await new Promise<void>((resolve) => server.listen(0, "127.0.0.1", resolve));
  return {
    port: (server.address() as AddressInfo).port,
    stop() {
      for (const socket of sockets) socket.destroy();
      server.close();
    },
  };
}

function connect(socket: Duplex, rooms: ReadonlyMap<string, CollaborationService>): void {
  let end: ReturnType<CollaborationService["accept"]> | undefined;
  const receive = (message: string) => {
    const docUniqId = /"docUniqId":"([^"]*)"/.exec(message)?.[1] ?? "";
    // Later messages stay with this end, whatever document they name. Until a known room is found,
    // messages are dropped.
    end ??= rooms.get(docUniqId)?.accept({
      send: (answer) => socket.write(writeFrame(text, Buffer.from(answer))),
      close(code, reason = "") {
        const status = Buffer.alloc(code ? 2 : 0);
        if (code) status.writeUInt16BE(code);
        socket.end(writeFrame(close, Buffer.concat([status, Buffer.from(reason)])));
      },
    });
    end?.receive(message);
  };
  let rest = Buffer.alloc(0);
  let parts: Buffer[] = [];
  socket.on("data", (data: Buffer) => {
    // TCP keeps no frame borders: a chunk may hold half a frame or several. What is incomplete
    // waits here for the next chunk.
    rest = Buffer.concat([rest, data]);
    for (let frame = readFrame(rest); frame; frame = readFrame(rest)) {
      rest = rest.subarray(frame.size);
      if (frame.type === close) socket.end(writeFrame(close, frame.payload));
      else if (frame.type === ping) socket.write(writeFrame(pong, frame.payload));
      else if (frame.type !== pong) {
        parts.push(frame.payload);
        // Fragments are joined as bytes before they are decoded, since a character of several
        // bytes may be split between two frames.
        if (!frame.isLast) continue;
        receive(Buffer.concat(parts).toString());
        parts = [];
      }
    }
  });
  // Without a listener, Node would throw the error and end the process.
  socket.on("error", () => socket.destroy());
  socket.on("close", () => end?.closed());
}

/** Nothing until the whole frame is there. A browser always masks what it sends. */
function readFrame(data: Buffer) {
  if (data.length < 2) return undefined;
  // Seven bits of the second byte are the length itself up to 125; 126 and 127 say that it follows
  // in 2 or 8 bytes.
  const [head = 0, shortLength = 0] = [data[0], (data[1] ?? 0) & 127];
  const extra = { 126: 2, 127: 8 }[shortLength] ?? 0;
  const start = 2 + extra + 4;
  if (data.length < start) return undefined;
  const length =
    extra === 0 ? shortLength : Number.parseInt(data.toString("hex", 2, 2 + extra), 16);
  if (data.length < start + length) return undefined;
  const mask = data.subarray(start - 4, start);
  // A copy, as `subarray` shares its memory with the received data, which unmasking would change.
  const payload = Buffer.from(data.subarray(start, start + length));
  for (const [index, byte] of payload.entries()) payload[index] = byte ^ (mask[index % 4] ?? 0);
  return { isLast: head >= 128, type: head & 15, payload, size: start + length };
}

/**
 * Writes one unmasked, final frame, as a server must. 5 bytes of text get the head 129, 5; 300
 * bytes get 129, 126, 1, 44, because 300 is 1 * 256 + 44.
 */
function writeFrame(type: number, payload: Buffer): Buffer {
  const { length } = payload;
  const head = Buffer.alloc(length < 126 ? 2 : length < 65_536 ? 4 : 10);
  head[0] = 128 + type;
  head[1] = { 2: length, 4: 126, 10: 127 }[head.length] ?? 0;
  if (head.length === 4) head.writeUInt16BE(length, 2);
  if (head.length === 10) head.writeBigUInt64BE(BigInt(length), 2);
  return Buffer.concat([head, payload]);
}
