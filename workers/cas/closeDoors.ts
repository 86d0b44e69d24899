const doors = [
  ...["fetch", "XMLHttpRequest", "WebSocket", "WebSocketStream", "WebTransport", "EventSource"],
  ...["importScripts", "Worker", "BroadcastChannel", "indexedDB", "caches", "navigator"],
];

/** Takes the network and the page's storage from the worker once it is loaded. Python code comes from
 * anywhere, and requests of this page may read and change the user's documents. */
export function closeDoors() {
  for (let owner: object | null = self; owner; owner = Object.getPrototypeOf(owner)) {
    for (const door of doors) Reflect.deleteProperty(owner, door);
  }
  const open = doors.filter((door) => door in self);
  if (open.length > 0) throw new Error(`Python would reach ${open.join(", ")}`);
}
