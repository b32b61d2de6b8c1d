import { chatRoutes } from './chats';
import { linkRoutes } from './links';
import { roomRoutes } from './rooms';
import { signInRoutes } from './signIn';
import { systemRoutes } from './system';
import { userRoutes } from './users';

/** The first route that fits answers: "/room/info/:linkId" must stand before "/room/:id/users". */
export const routes = [...systemRoutes, ...signInRoutes, ...linkRoutes, ...userRoutes, ...chatRoutes, ...roomRoutes];
