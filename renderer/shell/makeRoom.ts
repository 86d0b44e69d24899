/**
 * The page begins below what stands over its top: the Find bar, and messages under that. What is
 * scrolled stays where it is on the screen.
 */
export function makeRoom(
  element: HTMLElement,
  room: "--find-room" | "--message-room",
): (() => void) | undefined {
  const tab = element.closest<HTMLElement>(".document-tab");
  if (!tab) return undefined;
  const setRoom = (height: number) => {
    const page = tab.querySelector(".doc-scroll-container");
    const [start, scrollTop] = [page?.getBoundingClientRect().top ?? 0, page?.scrollTop];
    tab.style.setProperty(room, `${height}px`);
    if (page && scrollTop) page.scrollTop = scrollTop + page.getBoundingClientRect().top - start;
  };
  const observer = new ResizeObserver(() => {
    // The tab may be hidden.
    if (element.offsetHeight > 0) setRoom(element.offsetHeight + gap);
  });
  observer.observe(element);
  return () => {
    observer.disconnect();
    setRoom(0);
  };
}

const gap = 16;
