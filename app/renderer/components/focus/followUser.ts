export interface FollowedUser {
  /** Something has been pressed since: the user no longer waits for what comes now. */
  readonly hasGoneOn: boolean;
  end(): void;
}

/** From a wish on whose answer takes a moment. */
export function followUser(): FollowedUser {
  const listening = new AbortController();
  const followed = { hasGoneOn: false, end: () => listening.abort() };
  const goOn = () => {
    followed.hasGoneOn = true;
  };
  const options = { signal: listening.signal, capture: true };
  for (const type of ['keydown', 'pointerdown']) document.addEventListener(type, goOn, options);
  return followed;
}
