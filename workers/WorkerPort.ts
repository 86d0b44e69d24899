/** The worker's end of the channel to the page; the compiler knows `self` as a window. */
export interface WorkerPort<Request, Answer> {
  onmessage: ((event: { readonly data: Request }) => void) | null;
  postMessage(message: Answer): void;
}
