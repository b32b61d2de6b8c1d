// Runs in the test runner's own page. The runner tells each test file's frame once to prepare, and waits for ever when
// the frame was not listening yet. No test has begun by then, so the frame is simply loaded again and told anew.
const PATIENCE_MS = 15_000;

const { sessionId } = Reflect.get(window, '__vitest_browser_runner__');
let timer: number | undefined;

new BroadcastChannel(`vitest:${sessionId}`).addEventListener('message', ({ data }) => {
  if (data.event !== 'prepare' && data.event !== 'response:prepare') return;
  clearTimeout(timer);
  if (data.event === 'prepare') {
    timer = window.setTimeout(() => document.querySelector('iframe')?.contentWindow?.location.reload(), PATIENCE_MS);
  }
});

export {};
