export interface PageRequest {
  url: string;
  method: string;
  headers: Record<string, string>;
  /** In Base64. */
  body: string | undefined;
}

/** Runs, as source, in a blank page at the server's own address. Leaves behind `readOn`, which gives the answer bit by bit. */
export async function requestHere({ url, body, ...options }: PageRequest): Promise<void> {
  const answer = await fetch(url, {
    ...options,
    body: body === undefined ? undefined : Uint8Array.from(atob(body), (letter) => letter.charCodeAt(0)),
    credentials: 'omit',
    redirect: 'manual',
    cache: 'no-store',
    referrerPolicy: 'no-referrer',
  });
  const reader = answer.body?.getReader();
  let next = reader?.read();
  let turn: Promise<unknown> = Promise.resolve();

  /** In Base64: what comes within a moment, or a megabyte. Nothing at the end. */
  async function readPiece(): Promise<string> {
    const chunks: Uint8Array[] = [];
    const moment = new Promise<undefined>((resolve) => setTimeout(resolve, 50));
    let sizeBytes = 0;
    while (sizeBytes < 1_000_000) {
      const { value } = (await (chunks.length > 0 ? Promise.race([next, moment]) : next)) ?? {};
      if (!value) break;
      chunks.push(value);
      sizeBytes += value.length;
      next = reader?.read();
    }
    const bytes = new Uint8Array(sizeBytes);
    chunks.reduce((position, chunk) => {
      bytes.set(chunk, position);
      return position + chunk.length;
    }, 0);
    return (bytes as Uint8Array & { toBase64(): string }).toBase64();
  }
  /** May be called before the last piece is there. */
  function readOn(): Promise<string> {
    const piece = turn.then(readPiece);
    turn = piece;
    return piece;
  }
  Object.assign(globalThis, { readOn });
}
