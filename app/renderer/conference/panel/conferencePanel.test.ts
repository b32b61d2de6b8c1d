import { beforeEach, expect, test } from 'vitest';
import { type ConferenceModel, callManager } from '../../call-engine';
import { callStageEachTest } from '../../call-engine/testing/callStage';
import { PATIENTLY } from '../../call-engine/testing/sights';
import { visibleLines } from '../../testing';
import { loadConferenceView } from '..';

const stage = callStageEachTest({ loadConferenceView });
const eventually = <Value>(read: () => Value) => expect.poll(read, PATIENTLY);
const lines = () => [...document.querySelectorAll<HTMLElement>('.people-list li')].map((row) => visibleLines(row)[0]);

beforeEach(() => {
  const className = 'conference conference--full';
  stage.page.append(Object.assign(document.createElement('div'), { id: 'conference-full-mode', className }));
});

async function openPanel(people: number): Promise<ConferenceModel> {
  const conference = await stage.joinGroupCall(people);
  await eventually(() => callManager.conferenceView?.isRendered).toBe(true);
  document.querySelector<HTMLElement>('.js-info-panel-switch')?.click();
  return conference;
}

test('lists everybody who belongs to the call, and follows who comes and goes', async () => {
  const conference = await openPanel(2);
  await eventually(() => lines().slice(0, 6)).toEqual([
    'Connected (inner)',
    '(Me) Anna Lindgren',
    'Ben Okafor',
    'Вера Соколова',
    "Didn't join",
    'Дмитрий Орлов',
  ]);
  const confId = String(conference.id);
  await stage.server.knobs.leaveCall(confId, stage.idOf('benjamin'));
  await stage.server.knobs.joinCall(confId, stage.idOf('clara'));
  await eventually(() => lines().slice(0, 5)).toEqual([
    'Connected (inner)',
    '(Me) Anna Lindgren',
    'Вера Соколова',
    'Clara Mendes',
    "Didn't join",
  ]);
  expect(lines()).toContain('Ben Okafor');
});
