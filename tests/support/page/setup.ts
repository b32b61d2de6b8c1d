// Test files that run one after another share an origin, and stores read storage when their module loads.
localStorage.clear();
sessionStorage.clear();
for (const { name } of await indexedDB.databases()) {
  await new Promise((resolve, reject) => {
    Object.assign(indexedDB.deleteDatabase(String(name)), { onsuccess: resolve, onerror: reject });
  });
}

// What the file before has written reaches this page as another window's doing, late on a busy machine. The engine tells
// of changes in their order, so the runner's own page hears of this one last.
await new Promise<void>((resolve) => {
  parent.addEventListener('storage', function listen({ key }) {
    if (key !== 'page-begins') return;
    parent.removeEventListener('storage', listen);
    resolve();
  });
  localStorage.setItem('page-begins', location.href);
});
localStorage.clear();

// The runner would wait for ever for a page that has left.
navigation.addEventListener('navigate', (event) => {
  if (event.hashChange || event.destination.sameDocument || event.downloadRequest !== null) return;
  event.preventDefault();
  throw new Error(`The page wanted to leave for ${event.destination.url}`);
});

export {};
