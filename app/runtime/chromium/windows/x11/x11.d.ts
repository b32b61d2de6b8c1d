declare module 'x11' {
  /** Requests are methods by their protocol names; those with an answer take a callback last. */
  export interface XClient extends NodeJS.EventEmitter {
    atoms: Record<string, number>;
    screenNum: string | number;
    AllocID(): number;
    terminate(): void;
  }

  export interface XDisplay {
    screen: { root: number }[];
  }

  const x11: {
    createClient(
      options: { display: string; shm: boolean },
      onOpen: (error: Error | undefined, display: XDisplay) => void,
    ): XClient;
  };
  export default x11;
}
