// Paths by height and font size. The whole cache is emptied a while after its first entry came in:
// a drag or a zoom asks for many sizes that nobody needs again.
export class SvgPathCache<Paths> {
  #entries = new Map<number, Map<number, Paths>>();
  #timer: ReturnType<typeof setTimeout> | undefined;

  get(height: number, fontSize: number): Paths | undefined {
    return this.#entries.get(height)?.get(fontSize);
  }

  set(height: number, fontSize: number, paths: Paths): void {
    this.#timer ??= setTimeout(() => this.#clear(), 5000);
    const bySize = this.#entries.get(height) ?? new Map<number, Paths>();
    this.#entries.set(height, bySize.set(fontSize, paths));
  }

  #clear(): void {
    const sizes = [...this.#entries.values()];
    console.log(`svg cache count: ${sizes.reduce((count, { size }) => count + size, 0)}`);
    this.#entries = new Map();
    this.#timer = undefined;
    console.log("svg cache timeout clear");
  }
}
