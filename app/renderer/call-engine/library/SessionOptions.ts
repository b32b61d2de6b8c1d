/**
 * Holds the settings of one session: the codec choice and the STUN and TURN servers. Passing an
 * instance to the constructor copies it, which is how a join keeps its own values when the caller
 * changes his later.
 */
export class SessionOptions {
  private useVp9ForSendingVideo: boolean | null = false;
  private stunServerURL: string | null = null;
  private turnServerURL: string | null = null;
  private turnServerUsername: string | null = null;
  // Out of reach of whatever prints or serialises the options.
  #turnServerPassword: string | null = null;

  constructor(original?: SessionOptions) {
    if (!original) return;
    // Copies the ordinary fields only. A #private field is not an enumerable property, so
    // Object.assign passes it by and the password needs the line below.
    Object.assign(this, original);
    this.#turnServerPassword = original.#turnServerPassword;
  }

  /** Null leaves the choice to the global options. */
  isUseVp9ForSendingVideo(): boolean | null {
    return this.useVp9ForSendingVideo;
  }

  setUseVp9ForSendingVideo(isUsed: boolean | null): void {
    this.useVp9ForSendingVideo = isUsed;
  }

  getStunServerURL(): string | null {
    return this.stunServerURL;
  }

  setStunServer(url: string | null): void {
    this.stunServerURL = url;
  }

  getTurnServerURL(): string | null {
    return this.turnServerURL;
  }

  getTurnServerUsername(): string | null {
    return this.turnServerUsername;
  }

  getTurnServerPassword(): string | null {
    return this.#turnServerPassword;
  }

  /**
   * Sets all three together, so a new address never keeps old credentials. A null address means
   * that no TURN server is used.
   */
  setTurnServer(url: string | null, username: string | null, password: string | null): void {
    this.turnServerURL = url;
    this.turnServerUsername = username;
    this.#turnServerPassword = password;
  }
}
