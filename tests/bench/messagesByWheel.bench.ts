/*
 * Measures how smoothly a long, varied chat scrolls when the wheel is turned steadily upwards
 * through 2,000 messages. This code only prepares the chat and names its rows; turnSteadily does
 * the turning, and steadyWheelFigures makes the figures of it.
 */
import type { Figure } from '../../app/shared/Figure';
import { openChat } from '../support/chats';
import { World } from '../support/World';
import { steadyWheelFigures, turnSteadily } from './steadyWheel';

const ROWS = { list: '.dialog-chat', rows: '.message[id]' };
const ROW_COUNT = 2000;

export default function measureReading(): Promise<Figure[]> {
  return World.during(async (world) => {
    const { knobs, accounts } = world.server;
    // 500 messages more than are read, 2,500 in all, so that the wheel does not run into the
    // beginning of the chat.
    knobs.addLivelyChat(ROW_COUNT + 500);
    const app = await (await world.launch()).signIn(accounts[0]);
    await openChat(app, `${ROW_COUNT + 500} lively messages`);
    await app.page.locator('.dialog-chat .message[id]').last().waitFor();
    const wheeled = await turnSteadily(app.page, { ...ROWS, direction: 'up', rowCount: ROW_COUNT });
    return steadyWheelFigures('2,000 messages', wheeled);
  });
}
