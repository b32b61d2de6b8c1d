import { expect, test, vi } from 'vitest';
import { sentTo, settle, startHost } from '../../testing/startHost';

const noticeOf = (body: string) => ({ title: 'Ben', body, subject: { tag: 'message', data: { roomID: body } } });

async function startNotices() {
  const host = await startHost();
  const { desktop } = host.runtime;
  const standing = new Set<string>();
  const { notify } = host.runtime;
  vi.spyOn(host.runtime, 'notify').mockImplementation(async (notice) => {
    const shown = await notify(notice);
    standing.add(notice.body);
    shown.on('closed', () => standing.delete(notice.body));
    return shown;
  });
  return { host, desktop, standing: () => [...standing] };
}

test('only the last notification of the page stands, silent, and its click comes back with its subject', async () => {
  const { host, desktop, standing } = await startNotices();
  await host.page.invoke('ipc-show-notification', noticeOf('one'));
  await Promise.all([
    host.page.invoke('ipc-show-notification', noticeOf('two')),
    host.page.invoke('ipc-show-notification', { ...noticeOf('three'), iconBase64: 'AQID' }),
  ]);
  expect(standing()).toEqual(['three']);
  expect(desktop.notices[0]?.notice.icon?.png.length).toBeGreaterThan(0);
  expect(desktop.notices[2]?.notice).toMatchObject({
    isSilent: true,
    clickLabel: 'Показать',
    icon: { png: Buffer.from([1, 2, 3]) },
  });

  desktop.notices[2]?.emit('click');
  expect(sentTo(host.main, 'ipc-notification-clicked')).toEqual([[noticeOf('three').subject]]);
});

test.each(['ipc-close-notification', 'ipc-user-logged-out'])(
  '"%s" takes the notification away, also one that is still on its way',
  async (message) => {
    const { host, standing } = await startNotices();
    await host.page.invoke('ipc-show-notification', noticeOf('one'));
    host.page.send(message);
    await settle();
    expect(standing()).toEqual([]);

    const showing = host.page.invoke('ipc-show-notification', noticeOf('two'));
    host.page.send(message);
    await showing;
    expect(standing()).toEqual([]);
  },
);
