/**
 * Moves scroll offsets and style lengths frame by frame, with one animation at most per element.
 * The map holds the handle of each element in motion: a new animation cancels the one found there
 * before it reads its start values, and stopping or finishing goes through the same entry. Each
 * frame is computed from those start values, so rounding doesn't add up.
 */
interface AnimationHandle {
  cancel(): void;
  finish(): void;
}

type Targets = Record<string, number | undefined>;

const running = new Map<HTMLElement, AnimationHandle>();

/** Moves scroll offsets and style lengths to their targets with a soft start and end. */
export function animateTo(
  elements: HTMLElement[],
  targets: Targets,
  duration = 400,
  done?: () => void,
) {
  // `done` runs once per element that arrives by itself; not for an empty list, nor after a stop,
  // a finish from outside or a new animation.
  for (const element of elements) animateElement(element, targets, duration, done);
}

export function stopAnimation(elements: HTMLElement[]) {
  for (const element of elements) running.get(element)?.cancel();
}

/** Puts what moves where it was going. */
export function finishAnimation(elements: HTMLElement[]) {
  for (const element of elements) running.get(element)?.finish();
}

function animateElement(
  element: HTMLElement,
  targets: Targets,
  duration: number,
  done?: () => void,
) {
  running.get(element)?.cancel();
  const steps = Object.entries(targets).flatMap(([name, target]) =>
    target === undefined ? [] : [valueStep(element, name, target)],
  );
  const apply = (progress: number) => {
    for (const step of steps) step(progress);
  };
  if (duration <= 0) {
    apply(1);
    done?.();
    return;
  }

  let frame = 0;
  let begin: number | undefined;
  const handle = {
    cancel() {
      cancelAnimationFrame(frame);
      element.removeEventListener("wheel", handle.cancel, true);
      element.removeEventListener("touchstart", handle.cancel, true);
      // Takes away its own entry only, so that a newer animation of the element stays reachable.
      if (running.get(element) === handle) running.delete(element);
    },
    finish() {
      // Cancelling first drops the pending frame, which would otherwise draw over the final
      // values.
      handle.cancel();
      apply(1);
    },
  };
  const draw = (time: number) => {
    begin ??= time;
    const t = Math.min(1, (time - begin) / Math.max(1, duration));
    if (t === 1) {
      handle.finish();
      done?.();
      return;
    }
    // Half a cosine wave: a quarter of the time covers about 0.15 of the way, half of it 0.5.
    apply(0.5 - Math.cos(t * Math.PI) / 2);
    frame = requestAnimationFrame(draw);
  };
  running.set(element, handle);
  // A reader who scrolls by hand takes over at once.
  if (Object.keys(targets).some(isScrollName)) {
    const listener = { passive: true, capture: true };
    element.addEventListener("wheel", handle.cancel, listener);
    element.addEventListener("touchstart", handle.cancel, listener);
  }
  frame = requestAnimationFrame(draw);
}

const isScrollName = (name: string): name is "scrollTop" | "scrollLeft" =>
  name === "scrollTop" || name === "scrollLeft";

/** Sets one value of the element to a part of the way from where it stands now. */
function valueStep(element: HTMLElement, name: string, target: number) {
  if (isScrollName(name)) {
    const start = element[name];
    return (progress: number) => {
      element[name] = start + (target - start) * progress;
    };
  }
  const property = name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);
  const unit = property === "opacity" ? "" : "px";
  // A start such as "auto" counts as 0.
  const start = Number.parseFloat(getComputedStyle(element).getPropertyValue(property)) || 0;
  return (progress: number) => {
    element.style.setProperty(property, `${start + (target - start) * progress}${unit}`);
  };
}
