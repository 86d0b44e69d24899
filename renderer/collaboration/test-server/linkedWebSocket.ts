import type { CollaborationService } from "./CollaborationService.ts";

/** A class to stand in for the page's `WebSocket`: its other end is a service in the same page. */
export function createLinkedWebSocket(service: CollaborationService) {
  return class LinkedWebSocket {
    onopen: (() => void) | null = null;
    onmessage: ((event: { data: string }) => void) | null = null;
    onclose: ((event: { code: number; reason: string }) => void) | null = null;
    #end: ReturnType<CollaborationService["accept"]> | undefined;

    constructor() {
      setTimeout(() => {
        if (service.isDown) {
          this.#leave(1006);
          return;
        }
        this.#end = service.accept({
          send: (data) => setTimeout(() => this.#end && this.onmessage?.({ data })),
          close: (code = 1006, reason = "") => this.#leave(code, reason),
        });
        this.onopen?.();
      });
    }

    /** Like the browser's: on a broken connection nothing tells that the text is lost. */
    send(text: string): void {
      const end = this.#end;
      setTimeout(() => end?.receive(text));
    }

    close(): void {
      const end = this.#end;
      setTimeout(() => end?.closed());
    }

    #leave(code: number, reason = ""): void {
      this.#end = undefined;
      setTimeout(() => this.onclose?.({ code, reason }));
    }
  };
}
