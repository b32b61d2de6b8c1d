import { expect, test } from 'vitest';
import { TYPES } from '../../shell/container';
import { startHost } from '../../testing/startHost';
import { ServiceControllerFactory } from './ServiceControllerFactory';

const elevated = (command: string) =>
  `powershell -Command "Start-Process cmd -Verb RunAs -ArgumentList '/c "${command}"' -WindowStyle Hidden"`;

test.each([
  ['win32', 'absent', [[], [], []]],
  ['win32', 'STOPPED', [['sc start Input'], [], ['sc start Input']]],
  ['win32', 'RUNNING', [[], ['sc stop Input'], ['sc stop Input && sc start Input']]],
  ['darwin', 'RUNNING', [[], [], []]],
])(
  'on %s, start, stop and restart of a service that is %s ask for no more than is due',
  async (platform, state, due) => {
    const host = await startHost();
    const commands: string[] = [];
    const controller = new ServiceControllerFactory(platform, host.container.get(TYPES.Logger), (line) => {
      if (line !== 'sc query Input') commands.push(line);
      else if (state === 'absent') throw new Error('no such service');
      return Buffer.from(`STATE : ${state}`);
    }).create();

    const issued = (['start', 'stop', 'restart'] as const).map((operation) => {
      controller[operation]('Input');
      return commands.splice(0);
    });

    expect(issued).toEqual(due.map((lines) => lines.map(elevated)));
  },
);

test('a command gives its output, and one that fails costs a log line', async () => {
  const host = await startHost();
  const controller = host.container.get(TYPES.ServiceController);

  expect(String(controller.executeCommand('echo fine')).trim()).toBe('fine');
  expect(controller.executeCommand('exit 3')).toBe(false);
  expect(host.log()).toMatch(/\[error\] .*Error: Command failed: exit 3/);
});
