/**
 * A change anywhere in a document has the browser gather anew all that is painted, on and off the
 * screen, which in a long document took longer than the rest of a typed letter. So a group of lines
 * is painted only while it is near the window. It keeps its place and size: everything that measures
 * lines works as if it were there. In a group of groups that is far away nobody has to look at each:
 * the browser does so for every frame.
 */
export function paintNearWindow(group: HTMLElement | null): (() => void) | undefined {
  if (!group) return undefined;
  observer ??= new IntersectionObserver(markDistant, {
    rootMargin: distance,
    scrollMargin: distance,
  } as IntersectionObserverInit);
  observer.observe(group);
  return () => observer?.unobserve(group);
}

/** Enough that scrolling by pages never shows an empty place. */
const margin = 800;
const distance = `${margin}px`;

let observer: IntersectionObserver | undefined;

function markDistant(entries: readonly IntersectionObserverEntry[]): void {
  for (const { boundingClientRect, isIntersecting, target } of entries) {
    // A tab in the background has no size, and is there at once when it comes back.
    if (boundingClientRect.height > 0) target.classList.toggle("distant", !isIntersecting);
    const isInDistant = !isIntersecting && target.parentElement?.matches("line-group.distant");
    if (isInDistant) observer?.unobserve(target);
    const inner = Array.from(target.children).filter(({ localName }) => localName === "line-group");
    if (isIntersecting) showNear(inner);
    else for (const group of inner) observer?.unobserve(group);
  }
}

/** At once: the observer tells of them one frame later. */
function showNear(groups: readonly Element[]): void {
  const near = groups.filter((group) => {
    const { bottom, top } = group.getBoundingClientRect();
    return bottom > -margin && top < innerHeight + margin;
  });
  for (const group of near) group.classList.remove("distant");
  for (const group of groups) observer?.observe(group);
}

/** Draws an element's lines while `read` looks at how they are painted, wherever they are. */
export async function whilePainted<Result>(
  element: Element,
  read: () => Promise<Result>,
): Promise<Result> {
  const end = keepPainted(element);
  try {
    return await read();
  } finally {
    end();
  }
}

/** The browser scrolls to nothing whose group isn't drawn. */
export function scrollIntoView(element: Element, options: ScrollIntoViewOptions): void {
  const end = keepPainted(element);
  element.scrollIntoView(options);
  end();
}

/** Far groups have the height that they had when they were near; this has the browser look again. */
export function measureHeight(page: HTMLElement): number {
  page.classList.add("painted");
  const { offsetHeight } = page;
  page.classList.remove("painted");
  return offsetHeight;
}

const keepPainted = (element: Element): (() => void) => markGroups(element, "painted");

/** Marks all groups that an element stands in; returns what ends that. */
export function markGroups(element: Element, mark: "painted" | "with-panel"): () => void {
  const groups: Element[] = [];
  let group = element.closest("line-group");
  for (; group; group = group.parentElement?.closest("line-group") ?? null) groups.push(group);
  for (const each of groups) each.classList.add(mark);
  return () => {
    for (const each of groups) each.classList.remove(mark);
  };
}
