type Finder = () => HTMLElement | null | undefined;

let find: Finder | undefined;

/** What stays in reach whatever lies over the page, if there is such a part now. */
export function partInReach(): HTMLElement | undefined {
  const part = find?.();
  return part?.checkVisibility() ? part : undefined;
}

/** Answers the way to give that place up. */
export function setPartInReach(finder: Finder): () => void {
  find = finder;
  return () => {
    if (find === finder) find = undefined;
  };
}
