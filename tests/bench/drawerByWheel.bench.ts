/*
 * Turns the wheel steadily through the drawer of 500 pinned messages in a chat of 2,000, and gives
 * the figures of both directions. Chat and pins are made on the server before the app starts. The
 * way down uses the drawer as the way up has left it, so the turns must keep their order.
 */
import type { Figure } from '../../app/shared/Figure';
import { chatRow, openChat } from '../support/chats';
import { World } from '../support/World';
import { steadyWheelFigures, turnSteadily } from './steadyWheel';

const [MESSAGES, PINS] = [2000, 500];

/** Up through the drawer of pinned messages, its older pages included, and down again. */
export default function measureDrawer(): Promise<Figure[]> {
  return World.during(async (world) => {
    const { knobs, accounts, state } = world.server;
    const roomID = knobs.addLongChat(MESSAGES);
    const sql = 'SELECT id FROM messages WHERE roomID = ? ORDER BY id DESC';
    const ids = state.store.all<{ id: string }>(sql, roomID).map(({ id }) => id);
    knobs.pin(
      accounts[1].id,
      ids.filter((_, index) => index % (MESSAGES / PINS) === 0),
    );
    const app = await (await world.launch()).signIn(accounts[0]);
    await chatRow(app, `${MESSAGES} messages`).waitFor();
    await openChat(app, `${MESSAGES} messages`);
    await app.button('All pinned messages').click();
    await app.page.locator('#message-list article').last().waitFor();

    const turn = async (direction: 'up' | 'down', rowCount: number) => {
      const wheeled = await turnSteadily(app.page, { list: '#message-list', rows: 'article', direction, rowCount });
      return steadyWheelFigures(`${PINS} pinned messages, ${direction}wards`, wheeled);
    };
    // Down go fewer rows than up, so the second turn does not run out of rows.
    return [...(await turn('up', 300)), ...(await turn('down', 200))];
  });
}
