// The server as a process of its own, for a test that kills it.
import { startLocalServer } from '..';

const server = await startLocalServer({ folder: process.argv[2] });
const [anna] = server.accounts;
process.on('disconnect', () => process.exit());
process.send?.({ address: server.address, roomId: server.roomId, id: anna.id, ...server.issueSession(anna.id) });
