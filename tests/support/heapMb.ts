import type { CDPSession } from 'playwright';
import type { RunningApp } from './RunningApp';

/** What the page's scripts hold after a collection. */
export async function heapMb({ page }: RunningApp): Promise<number> {
  const session = await page.context().newCDPSession(page);
  for (const _pass of [1, 2]) await session.send('HeapProfiler.collectGarbage');
  const { usedSize } = await session.send('Runtime.getHeapUsage');
  await session.detach();
  return usedSize / 2 ** 20;
}

/** The engine goes on compiling hot functions for hundreds of rounds; its debugger's log of requests is "native". */
export async function dataInHeapMb(session: CDPSession): Promise<number> {
  const chunks: string[] = [];
  const keep = ({ chunk }: { chunk: string }) => chunks.push(chunk);
  session.on('HeapProfiler.addHeapSnapshotChunk', keep);
  await session.send('HeapProfiler.takeHeapSnapshot');
  session.off('HeapProfiler.addHeapSnapshotChunk', keep);
  const { snapshot, nodes } = JSON.parse(chunks.join(''));
  const { node_fields: fields, node_types: types } = snapshot.meta;
  const [typeAt, sizeAt] = [fields.indexOf('type'), fields.indexOf('self_size')];
  let bytes = 0;
  for (let node = 0; node < nodes.length; node += fields.length) {
    if (!['code', 'native'].includes(types[typeAt][nodes[node + typeAt]])) bytes += nodes[node + sizeAt];
  }
  return bytes / 2 ** 20;
}
