// Test files that run one after another share an origin, and stores read storage when their module loads.
localStorage.clear();
sessionStorage.clear();
// Nobody waits for the end of it: whoever opens one of them comes after its removal, however long the file before still
// holds it.
for (const { name } of await indexedDB.databases()) indexedDB.deleteDatabase(String(name));

// What the file before has written reaches this page as another window's doing, late on a busy machine.
addEventListener(
  'storage',
  (event) => {
    if (event.url.includes('iframeId=')) event.stopImmediatePropagation();
  },
  { capture: true },
);

// The runner would wait for ever for a page that has left.
navigation.addEventListener('navigate', (event) => {
  if (event.hashChange || event.destination.sameDocument || event.downloadRequest !== null) return;
  event.preventDefault();
  throw new Error(`The page wanted to leave for ${event.destination.url}`);
});

export {};
