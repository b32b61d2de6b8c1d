/** Databases work in turn: one that answers a question has taken in all that the page wrote before. */
export async function settleDatabases(): Promise<void> {
  // An empty page has no databases. Asked for them there, the browser reports an error that nobody can catch.
  if (origin === 'null') return;
  const settle = (name: string) =>
    new Promise<unknown>((resolve) => {
      const opening = indexedDB.open(name);
      opening.onerror = resolve;
      // It has been deleted meanwhile, and must not come back without its stores.
      opening.onupgradeneeded = () => opening.transaction?.abort();
      opening.onsuccess = () => {
        const { result: database } = opening;
        const [store] = database.objectStoreNames;
        if (store === undefined) return resolve(undefined);
        const transaction = database.transaction([...database.objectStoreNames]);
        transaction.objectStore(store).count();
        transaction.oncomplete = resolve;
        transaction.onabort = resolve;
        database.close();
      };
    });
  const settleAll = async () => Promise.all((await indexedDB.databases()).map(({ name = '' }) => settle(name)));
  // What waited for a write to end has begun by the second time.
  await settleAll();
  await settleAll();
}
